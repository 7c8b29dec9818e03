/*
 * Finds a table's JSON file and hands its rows one by one to a reader, which takes typed fields
 * from them. TableFile::eachRow parses the file and wraps each row in a Source, which searches the
 * fields, and a Record, which converts them. Absent and empty fields come back as nothing, while a
 * value of the wrong kind throws a DataError that names table, row and field. Rows refer to the
 * parsed file, so they are valid only during the call that receives them.
 */
#include "rules/Record.h"

#include <simdjson.h>

#include <charconv>

#include "rules/TableFile.h"

using simdjson::dom::element;
using simdjson::dom::element_type;

// What a Record reads from. The Record only refers to it, so it has to be a variable that outlives
// the Record.
struct Record::Source {
  const std::string& table;
  std::string_view key;
  element value;
  simdjson::dom::object fields;
  simdjson::dom::object::iterator next;  // where the previous search ended

  Source(const std::string& table, std::string_view key, element value)
      : table(table), key(key), value(value) {
    // A row may also be a list or a plain value; then `fields` and `next` stay unset, and find
    // returns before using them.
    if (value.get(fields) == simdjson::SUCCESS) next = fields.begin();
  }

  // Rows read their fields in the order of the file, so the next one is usually right here.
  std::optional<element> find(std::string_view name) {
    if (!value.is_object()) return {};
    const auto start = next;
    for (auto field = start; field != fields.end(); ++field) {
      if (field.key_equals(name)) return take(field);
    }
    // Goes round to the fields before the start. With fields a, b, c and b read last, a search for
    // a looks at c, then a. A name that is not there costs one full round and leaves the position
    // as it was.
    for (auto field = fields.begin(); field != start; ++field) {
      if (field.key_equals(name)) return take(field);
    }
    return {};
  }

 private:
  std::optional<element> take(simdjson::dom::object::iterator field) {
    next = field;
    ++next;
    const element found = field.value();
    // An empty text or object counts as an absent field, though the search still moves past it. An
    // empty list is passed on.
    if (found.type() == element_type::STRING && found.get_string_length().value() == 0) return {};
    if (found.type() == element_type::OBJECT && found.get_object().value().size() == 0) return {};
    return found;
  }
};

namespace {

std::optional<int64_t> parseWhole(std::string_view text) {
  // Numbers may carry this prefix: "b_12" gives 12.
  if (text.starts_with("b_")) text.remove_prefix(2);
  int64_t value = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  // The whole text must be used up, so "12x" is refused, as are an empty text and a number too
  // large for 64 bits.
  if (error != std::errc() || end != text.data() + text.size()) return {};
  return value;
}

// Takes a number or a text that holds one. A number written with a fraction is refused, even 3.0.
std::optional<int64_t> whole(element value) {
  if (value.type() == element_type::INT64) return value.get_int64().value();
  if (value.type() == element_type::STRING) return parseWhole(value.get_string().value());
  return {};
}

std::optional<double> realNumber(element value) {
  if (value.type() == element_type::DOUBLE) return value.get_double().value();
  if (value.type() == element_type::STRING) {
    const std::string_view text = value.get_string().value();
    double real = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), real);
    if (error == std::errc() && end == text.data() + text.size()) return real;
  }
  // Reached by whole numbers and by texts that are no plain number, such as "b_5".
  if (const auto number = whole(value)) return static_cast<double>(*number);
  return {};
}

}  // namespace

std::string_view Record::key() const {
  return source_.key;
}

int64_t Record::keyNumber() const {
  const auto number = parseWhole(source_.key);
  if (!number) fail("its key", "is not a whole number");
  return *number;
}

std::optional<int64_t> Record::wholeNumber(std::string_view field) const {
  const auto value = source_.find(field);
  // Absence is left to the caller to judge; only a value that is there and cannot be read is an
  // error.
  if (!value) return {};
  const auto number = whole(*value);
  if (!number) fail(field, "is not a whole number");
  return number;
}

std::optional<double> Record::findReal(std::string_view field) const {
  const auto value = source_.find(field);
  if (!value) return {};
  const auto number = realNumber(*value);
  if (!number) fail(field, "is not a number");
  return number;
}

std::string Record::text(std::string_view field) const {
  const auto value = source_.find(field);
  if (!value) return {};
  if (!value->is_string()) fail(field, "is not a text");
  return std::string(value->get_string().value());
}

AwardList Record::awards(std::string_view field) const {
  const auto value = source_.find(field);
  if (!value) return {};
  if (!value->is_array()) fail(field, "is not a list of awards");
  AwardList entries;
  for (const element entry : value->get_array()) {
    // Each entry gets a search position of its own, but the table and key of the row around it, so
    // that errors name that row.
    Source source(source_.table, source_.key, entry);
    const Record award(source);
    if (!entry.is_object()) fail(field, "holds something that is no award");
    entries.push_back({.num = award.integer<int64_t>("num"),
                       .type = award.integer<AwardType>("type"),
                       .id = award.integer("id")});
  }
  return entries;
}

std::vector<Record::Point> Record::points(std::string_view field) const {
  const auto value = source_.find(field);
  if (!value) return {};
  if (!value->is_array()) fail(field, "is not a list of points");
  std::vector<Point> points;
  for (const element entry : value->get_array()) {
    Source source(source_.table, source_.key, entry);
    const Record point(source);
    points.push_back({.x = point.real("x"), .y = point.real("y")});
  }
  return points;
}

// For rows that are themselves a list of numbers instead of an object with fields.
std::vector<int64_t> Record::list() const {
  if (!source_.value.is_array()) fail("its value", "is not a list");
  std::vector<int64_t> numbers;
  for (const element entry : source_.value.get_array()) {
    const auto number = whole(entry);
    if (!number) fail("its list", "holds something that is no whole number");
    numbers.push_back(*number);
  }
  return numbers;
}

void Record::fail(std::string_view field, std::string_view why) const {
  // Reads like "pub 7: weight is not a whole number".
  throw DataError(source_.table + " " + std::string(source_.key) + ": " + std::string(field) + " " +
                  std::string(why));
}

TableFile::TableFile(const std::vector<std::filesystem::path>& folders, std::string_view table)
    : table_(table) {
  // The first folder that has the file wins, so earlier folders take precedence over later ones;
  // path_ stays at the one found.
  for (const auto& folder : folders) {
    path_ = folder / (table_ + ".json");
    if (std::filesystem::exists(path_)) return;
  }
  throw DataError("there is no table " + table_);
}

void TableFile::eachRow(const std::function<void(const Record&)>& read) const {
  // Owns the texts and values of all rows and ends with this call. A reader must copy what it
  // wants to keep, as Record::text does.
  simdjson::dom::parser parser;
  simdjson::dom::object rows;
  // Fails if the file cannot be read or parsed, and also if its outermost value is not an object.
  if (const auto error = parser.load(path_.string()).get(rows)) {
    throw DataError(path_.string() + ": " + simdjson::error_message(error));
  }
  for (const auto& [key, value] : rows) {
    Record::Source source(table_, key, value);
    read(Record(source));
  }
}
