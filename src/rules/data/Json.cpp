/*
 * Turns JSON text into a read-only tree and hands out handles to its nodes. simdjson reads the
 * text, copy() moves the result into Nodes, and a Json then points at one Node while it shares
 * ownership of the whole tree. Merging and writing go through treeOf(), which builds an nlohmann
 * tree that can patch and print. eachField() and appendQuoted() work on bare text and build no
 * Node.
 */
#include "rules/data/Json.h"

#include <simdjson.h>

#include <algorithm>
#include <nlohmann/json.hpp>
#include <vector>

namespace {

// A tree of our own is built and dropped in half the time of the library's.
struct Node {
  // Large is a whole number above the range of int64_t, kept apart so that integer() can refuse
  // it.
  enum class Kind : char { Null, Truth, Integer, Large, Real, Text, Object, List };
  Kind kind = Kind::Null;
  std::string name;  // in an object
  std::string text;
  int64_t integer = 0;  // or a truth; a Large one as its bits
  double real = 0;
  std::vector<Node> parts;
};

// Lets the readers treat an empty handle as a JSON null, so only exists() tells a missing field
// from one that is null.
const Node& nodeOf(const std::shared_ptr<const void>& node) {
  static const Node null;
  return node ? *static_cast<const Node*>(node.get()) : null;
}

// The copy is needed because simdjson's elements point into the parser, which parse() uses again
// for the next text. The recursion adds only to the child's own parts, so the reference to the
// child holds.
void copy(const simdjson::dom::element& element, Node& node) {
  using Type = simdjson::dom::element_type;
  switch (element.type()) {
    case Type::OBJECT: {
      node.kind = Node::Kind::Object;
      const simdjson::dom::object fields(element);
      node.parts.reserve(fields.size());
      for (const auto& [name, value] : fields) {
        node.parts.emplace_back().name = name;
        copy(value, node.parts.back());
      }
      break;
    }
    case Type::ARRAY: {
      node.kind = Node::Kind::List;
      const simdjson::dom::array values(element);
      node.parts.reserve(values.size());
      for (const auto& value : values) copy(value, node.parts.emplace_back());
      break;
    }
    case Type::STRING:
      node.kind = Node::Kind::Text;
      node.text = std::string_view(element);
      break;
    case Type::INT64:
      node.kind = Node::Kind::Integer;
      node.integer = int64_t(element);
      break;
    case Type::UINT64:
      node.kind = Node::Kind::Large;
      // 18446744073709551615 is kept as -1, and treeOf() casts it back to the same number.
      node.integer = static_cast<int64_t>(uint64_t(element));
      break;
    case Type::DOUBLE:
      node.kind = Node::Kind::Real;
      node.real = double(element);
      break;
    case Type::BOOL:
      node.kind = Node::Kind::Truth;
      node.integer = bool(element);
      break;
    case Type::NULL_VALUE:
      break;
  }
}

nlohmann::json treeOf(const Node& node) {
  switch (node.kind) {
    case Node::Kind::Null:
      return nullptr;
    case Node::Kind::Truth:
      return node.integer != 0;
    case Node::Kind::Integer:
      return node.integer;
    case Node::Kind::Large:
      return static_cast<uint64_t>(node.integer);
    case Node::Kind::Real:
      return node.real;
    case Node::Kind::Text:
      return node.text;
    case Node::Kind::Object: {
      nlohmann::json::object_t fields;
      // A later field replaces an earlier one of the same name, in line with operator[]. The map
      // sorts by name, so {"b":1,"a":2} is dumped as {"a":2,"b":1}.
      for (const Node& part : node.parts) fields.insert_or_assign(part.name, treeOf(part));
      return fields;
    }
    case Node::Kind::List: {
      nlohmann::json::array_t values;
      for (const Node& part : node.parts) values.push_back(treeOf(part));
      return values;
    }
  }
  return nullptr;
}

[[noreturn]] void fail(const char* wanted) {
  throw JsonError(std::string("a JSON value isn't ") + wanted);
}

}  // namespace

Json Json::parse(std::string_view text) {
  thread_local simdjson::dom::parser parser;
  simdjson::dom::element root;
  if (parser.parse(text.data(), text.size()).get(root)) throw JsonError("not a JSON text");
  const auto node = std::make_shared<Node>();
  copy(root, *node);
  return Json(node);
}

bool Json::isNull() const {
  return nodeOf(node_).kind == Node::Kind::Null;
}
bool Json::isObject() const {
  return nodeOf(node_).kind == Node::Kind::Object;
}
bool Json::isList() const {
  return nodeOf(node_).kind == Node::Kind::List;
}

bool Json::truth() const {
  const Node& node = nodeOf(node_);
  if (node.kind != Node::Kind::Truth) fail("true or false");
  return node.integer != 0;
}

int64_t Json::integer() const {
  const Node& node = nodeOf(node_);
  // 1.0 is stored as Real, so it throws too, although its value is whole.
  if (node.kind != Node::Kind::Integer) fail("a whole number, or is too large");
  return node.integer;
}

// The reference points into the tree, so it holds only while some Json of that tree lives.
const std::string& Json::text() const {
  const Node& node = nodeOf(node_);
  if (node.kind != Node::Kind::Text) fail("a text");
  return node.text;
}

// Of two fields with the same name the last one counts.
Json Json::operator[](std::string_view field) const {
  const Node& node = nodeOf(node_);
  // Gives an empty handle instead of throwing, so json["a"]["b"] can be asked without a check in
  // between.
  if (node.kind != Node::Kind::Object) return {};
  const auto found = std::find_if(node.parts.rbegin(), node.parts.rend(),
                                  [&](const Node& part) { return part.name == field; });
  if (found == node.parts.rend()) return {};
  // A part is no allocation of its own: the handle shares the count of the root and merely points
  // at the part.
  return Json(std::shared_ptr<const void>(node_, &*found));
}

// Fields of the same name are each read, in the order of the text. Elements of a list come with an
// empty name.
void Json::each(const std::function<void(const std::string&, const Json&)>& read) const {
  const Node& node = nodeOf(node_);
  if (node.kind != Node::Kind::Object && node.kind != Node::Kind::List) fail("an object or a list");
  for (const Node& part : node.parts) {
    read(part.name, Json(std::shared_ptr<const void>(node_, &part)));
  }
}

size_t Json::size() const {
  return nodeOf(node_).parts.size();
}

// A null in the patch removes its field: {"a":1,"b":2} with {"a":null,"c":3} gives {"b":2,"c":3}.
// A patch that isn't an object replaces the whole value. Printing and parsing again gives the
// result a tree of its own.
Json Json::merged(const Json& patch) const {
  auto tree = treeOf(nodeOf(node_));
  tree.merge_patch(treeOf(nodeOf(patch.node_)));
  return parse(tree.dump());
}

std::string Json::dump() const {
  return treeOf(nodeOf(node_)).dump();
}

// Both views hold only during the call of read, as they point into the parser and the local copy
// of the text. The parsers belong to the thread, so read must not call eachField() itself.
void eachField(std::string_view object,
               const std::function<void(std::string_view, std::string_view)>& read) {
  thread_local simdjson::dom::parser checker;
  thread_local simdjson::ondemand::parser parser;
  // simdjson may read some bytes past the end, so it needs a copy with padding.
  const simdjson::padded_string text(object);
  // The other parser skips what nobody asks for, whether it is JSON or not.
  if (checker.parse(text).error()) throw JsonError("not a JSON text");
  try {
    auto document = parser.iterate(text);
    for (auto field : document.get_object()) {
      const std::string_view name = field.unescaped_key();
      // The value's raw text: {"a":[1,2],"b":"x"} gives [1,2] and then "x" with its quotes.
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
    // For a"b this adds a at i = 1 and sets plain to 2; the b follows after the loop.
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
