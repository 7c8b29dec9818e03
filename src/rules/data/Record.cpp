/*
 * Reads table files, JSON objects with one field per row, and converts the fields of each row to
 * the type that is asked for. TableFile finds the file, and eachRow() parses it and wraps each row
 * in a Source and a Record. The Record looks up a field through Source::find() and then converts
 * it, or calls fail(). Sources and parsed values live on the stack of the reading call, so neither
 * a Record nor its key() may be kept after the callback returns.
 */
#include "rules/data/Record.h"

#include <simdjson.h>

#include <charconv>

#include "rules/TextValues.h"
#include "rules/data/TableFile.h"

using simdjson::dom::element;

// What a Record reads from: one row, or one element of a list within it. Record holds it by
// reference, so even its const methods move the search position.
struct Record::Source {
  const Tables& tables;
  const std::string& table;
  std::string_view key;
  element value;
  size_t tableSize = 0;
  simdjson::dom::object::iterator begin, end;
  simdjson::dom::object::iterator next;  // where the previous search ended

  Source(const Tables& tables, const std::string& table, std::string_view key, element value)
      : tables(tables), table(table), key(key), value(value) {
    simdjson::dom::object fields;
    // A value that isn't an object has no fields, and find() then fails for each name.
    if (value.get(fields) != simdjson::SUCCESS) return;
    begin = next = fields.begin();
    end = fields.end();
  }

  // Rows read their fields in the order of the file, so the next one is usually right here.
  bool find(std::string_view name, element& found) {
    // With the fields a, b, c and b just read, next is at c. Asking for a compares c, then starts
    // over at a, and next moves to b. A name that isn't there costs a full round and leaves next
    // alone.
    const auto start = next;
    for (auto field = start; field != end; ++field) {
      if (field.key_equals(name)) return take(field, found);
    }
    for (auto field = begin; field != start; ++field) {
      if (field.key_equals(name)) return take(field, found);
    }
    return false;
  }

 private:
  bool take(simdjson::dom::object::iterator field, element& found) {
    found = field.value();
    next = ++field;
    return true;
  }
};

namespace {

// A JSON null is not none: the callers throw for it.
bool isNone(element value) {
  std::string_view text;
  simdjson::dom::object object;
  return (value.get(text) == simdjson::SUCCESS && text.empty()) ||
         (value.get(object) == simdjson::SUCCESS && object.size() == 0);
}

// The whole text must be a number: "b_12" gives 12, while "12a", an empty text and a number beyond
// int64_t fail.
bool parseWhole(std::string_view text, int64_t& number) {
  if (text.starts_with("b_")) text.remove_prefix(2);
  const char* const end = text.data() + text.size();
  const auto [rest, error] = std::from_chars(text.data(), end, number);
  return error == std::errc() && rest == end;
}

bool getWhole(element value, int64_t& number) {
  if (value.get(number) == simdjson::SUCCESS) return true;
  std::string_view text;
  return value.get(text) == simdjson::SUCCESS && parseWhole(text, number);
}

bool getReal(element value, double& number) {
  if (value.get(number) == simdjson::SUCCESS) return true;
  int64_t whole = 0;
  // Comes before the parse as a real because only parseWhole() knows the prefix: "b_12" gives
  // 12.0. "1.5" fails here, as ".5" is left over, and is parsed below.
  if (getWhole(value, whole)) {
    number = static_cast<double>(whole);
    return true;
  }
  std::string_view text;
  if (value.get(text) != simdjson::SUCCESS) return false;
  const char* const end = text.data() + text.size();
  const auto [rest, error] = std::from_chars(text.data(), end, number);
  return error == std::errc() && rest == end;
}

}  // namespace

std::string_view Record::key() const {
  return source_.key;
}

size_t Record::tableSize() const {
  return source_.tableSize;
}

int64_t Record::keyNumber() const {
  int64_t number = 0;
  if (!parseWhole(source_.key, number)) fail("its key", "is not a whole number");
  return number;
}

bool Record::wholeNumber(std::string_view field, int64_t& number) const {
  element value;
  if (!source_.find(field, value)) return false;
  // Conversion goes first, so isNone() is asked only when it fails: "" then returns false, "abc"
  // throws.
  if (getWhole(value, number)) return true;
  if (!isNone(value)) fail(field, "is not a whole number");
  return false;
}

std::optional<double> Record::findReal(std::string_view field) const {
  element value;
  double number = 0;
  if (!source_.find(field, value)) return {};
  if (getReal(value, number)) return number;
  if (!isNone(value)) fail(field, "is not a number");
  return {};
}

std::string Record::text(std::string_view field) const {
  element value;
  std::string_view text;
  if (!source_.find(field, value)) return {};
  // For {} the text stays empty and goes on to withValues() like "".
  if (value.get(text) != simdjson::SUCCESS && !isNone(value)) fail(field, "is not a text");
  return withValues(source_.tables, text);
}

// A missing field and an empty list both give no parts.
template <class Read>
void Record::eachPart(std::string_view field, Read read) const {
  element value;
  simdjson::dom::array parts;
  if (!source_.find(field, value)) return;
  if (value.get(parts) != simdjson::SUCCESS) {
    if (!isNone(value)) fail(field, "is not a list");
    return;
  }
  for (const element part : parts) {
    // Each part gets a search position of its own but the row's key, so that fail() names the row.
    // Its tableSize stays 0, as only eachRow() sets it.
    Source source(source_.tables, source_.table, source_.key, part);
    read(Record(source));
  }
}

AwardList Record::awards(std::string_view field) const {
  AwardList entries;
  eachPart(field, [&](const Record& entry) {
    // The fields are asked for in the order written here: num, type, id.
    entries.push_back({.num = entry.integer<int64_t>("num"),
                       .type = entry.integer<AwardType>("type"),
                       .id = entry.integer("id")});
  });
  return entries;
}

std::vector<Record::Point> Record::points(std::string_view field) const {
  std::vector<Point> points;
  eachPart(field, [&](const Record& point) {
    points.push_back({.x = point.real("x"), .y = point.real("y")});
  });
  return points;
}

void Record::fail(std::string_view field, std::string_view why) const {
  throw DataError(source_.table + " " + std::string(source_.key) + ": " + std::string(field) + " " +
                  std::string(why));
}

// The first folder that has the file wins, so an earlier folder hides the same table in later
// ones. Nothing is parsed yet.
TableFile::TableFile(const Tables& tables, const std::vector<std::filesystem::path>& folders,
                     std::string_view table)
    : tables_(tables), table_(table) {
  for (const auto& folder : folders) {
    path_ = folder / (table_ + ".json");
    if (std::filesystem::exists(path_)) return;
  }
  throw DataError("there is no table " + table_);
}

// Loads the file anew on each call. The error covers a file that can't be read, one that isn't
// JSON and a root that isn't an object.
void TableFile::eachRow(const std::function<void(const Record&)>& read) const {
  simdjson::dom::parser parser;
  simdjson::dom::object rows;
  if (const auto error = parser.load(path_.string()).get(rows)) {
    throw DataError(path_.string() + ": " + simdjson::error_message(error));
  }
  for (const auto& [key, value] : rows) {
    Record::Source source(tables_, table_, key, value);
    source.tableSize = rows.size();
    read(Record(source));
  }
}
