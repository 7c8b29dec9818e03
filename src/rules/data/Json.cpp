#include "rules/data/Json.h"

#include <simdjson.h>

#include <nlohmann/json.hpp>

namespace {

const nlohmann::json& nodeOf(const std::shared_ptr<const void>& node) {
  static const nlohmann::json null;
  return node ? *static_cast<const nlohmann::json*>(node.get()) : null;
}

nlohmann::json copyOf(const simdjson::dom::element& element) {
  using Type = simdjson::dom::element_type;
  switch (element.type()) {
    case Type::OBJECT: {
      nlohmann::json::object_t fields;
      for (const auto& [name, value] : simdjson::dom::object(element)) {
        fields.insert_or_assign(std::string(name), copyOf(value));
      }
      return fields;
    }
    case Type::ARRAY: {
      nlohmann::json::array_t values;
      for (const auto& value : simdjson::dom::array(element)) values.push_back(copyOf(value));
      return values;
    }
    case Type::STRING:
      return std::string_view(element);
    case Type::INT64:
      return int64_t(element);
    case Type::UINT64:
      return uint64_t(element);
    case Type::DOUBLE:
      return double(element);
    case Type::BOOL:
      return bool(element);
    case Type::NULL_VALUE:
      break;
  }
  return nullptr;
}

[[noreturn]] void fail(const nlohmann::json& node, const char* wanted) {
  throw JsonError(std::string("found ") + node.type_name() + " in place of " + wanted);
}

}  // namespace

Json Json::parse(std::string_view text) {
  thread_local simdjson::dom::parser parser;
  simdjson::dom::element root;
  if (parser.parse(text.data(), text.size()).get(root)) throw JsonError("not a JSON text");
  return Json(std::make_shared<nlohmann::json>(copyOf(root)));
}

bool Json::isNull() const {
  return nodeOf(node_).is_null();
}
bool Json::isObject() const {
  return nodeOf(node_).is_object();
}

bool Json::truth() const {
  const auto& node = nodeOf(node_);
  if (!node.is_boolean()) fail(node, "true or false");
  return node.get<bool>();
}

int64_t Json::integer() const {
  const auto& node = nodeOf(node_);
  if (!node.is_number_integer()) fail(node, "a whole number");
  if (node.is_number_unsigned() && node.get<uint64_t>() > INT64_MAX) {
    throw JsonError("a number is too large");
  }
  return node.get<int64_t>();
}

const std::string& Json::text() const {
  const auto& node = nodeOf(node_);
  if (!node.is_string()) fail(node, "a text");
  return node.get_ref<const std::string&>();
}

Json Json::operator[](std::string_view field) const {
  const auto& node = nodeOf(node_);
  if (!node.is_object()) return {};
  const auto found = node.find(field);
  if (found == node.end()) return {};
  return Json(std::shared_ptr<const void>(node_, &*found));
}

void Json::each(const std::function<void(const std::string&, const Json&)>& read) const {
  const auto& node = nodeOf(node_);
  if (!node.is_structured()) fail(node, "an object or a list");
  static const std::string unnamed;
  for (auto part = node.begin(); part != node.end(); ++part) {
    read(node.is_object() ? part.key() : unnamed, Json(std::shared_ptr<const void>(node_, &*part)));
  }
}

size_t Json::size() const {
  return nodeOf(node_).size();
}

Json Json::merged(const Json& patch) const {
  auto node = std::make_shared<nlohmann::json>(nodeOf(node_));
  node->merge_patch(nodeOf(patch.node_));
  return Json(std::move(node));
}

std::string Json::dump() const {
  return nodeOf(node_).dump();
}

void eachField(std::string_view object,
               const std::function<void(std::string_view, std::string_view)>& read) {
  thread_local simdjson::ondemand::parser parser;
  const simdjson::padded_string text(object);
  try {
    auto document = parser.iterate(text);
    for (auto field : document.get_object()) {
      const std::string_view name = field.unescaped_key();
      const std::string_view json = simdjson::to_json_string(field.value());
      read(name, json);
    }
  } catch (const simdjson::simdjson_error& error) {
    throw JsonError(error.what());
  }
}

void appendQuoted(std::string& out, std::string_view text) {
  out += '"';
  size_t plain = 0;  // where the characters begin that stay as they are
  for (size_t i = 0; i < text.size(); ++i) {
    const char c = text[i];
    const bool isControl = static_cast<unsigned char>(c) < 0x20;
    if (c != '"' && c != '\\' && !isControl) continue;
    out += text.substr(plain, i - plain);
    plain = i + 1;
    if (isControl) {
      static const char* hex = "0123456789abcdef";
      out += "\\u00";
      out += hex[c >> 4];
      out += hex[c & 15];
    } else {
      out += '\\';
      out += c;
    }
  }
  out += text.substr(plain);
  out += '"';
}
