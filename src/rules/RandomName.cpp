/*
 * Puts a random name together from the lists for women or men, each part drawn evenly from the
 * entries that are not empty.
 */
#include "rules/RandomName.h"

#include <vector>

namespace {

const std::string& draw(const Table<RandomName>& names, std::string RandomName::*list,
                        Random& random) {
  std::vector<const std::string*> entries;
  for (const RandomName& row : names) {
    if (!(row.*list).empty()) entries.push_back(&(row.*list));
  }
  return *random.pick(entries);
}

}  // namespace

std::string drawName(const Table<RandomName>& names, bool woman, Random& random) {
  const std::string& first = draw(names, woman ? &RandomName::girl1 : &RandomName::boy1, random);
  // In UTF-8 only ASCII characters begin with a byte below 0x80. draw never returns an empty text,
  // so there is a first byte.
  const bool latin = static_cast<unsigned char>(first.front()) < 0x80;
  if (latin) return first;
  return first + draw(names, woman ? &RandomName::girl2 : &RandomName::boy2, random);
}
