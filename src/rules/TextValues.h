#pragma once

#include <functional>
#include <string>
#include <string_view>

class Tables;

// A value of the rules that texts name, so that it stands only once. Each is beside its rule:
//
//   const TextValue supplies{"free_supplies", freeSupplies};
//
// and a table says "每天免费补给{free_supplies}次": whoever reads its row finds the number there.
// The level at which a feature opens is there for all of them: "{open:arena}级开启". A value that a
// rule takes from a table can't stand in that table.
class TextValue {
 public:
  using Tell = std::function<std::string(const Tables&)>;
  TextValue(const char* name, int64_t number);
  TextValue(const char* name, Tell tell);
};

// A count as a sentence has it: "两", "三"; beyond ten in digits.
TextValue::Tell inWords(int number);

// The text with its values. Throws DataError for a name that nobody has given.
std::string withValues(const Tables& tables, std::string_view text);
