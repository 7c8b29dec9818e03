#pragma once

#include <algorithm>
#include <functional>
#include <type_traits>
#include <utility>
#include <vector>

// Features register before main() begins, in the order in which their files were linked. Moving a
// file changes that order, and must change nothing else: lists of features are sorted.

// Adds an entry to a list that is sorted by `key`, behind those with an equal one.
template <class Entry, class Key>
void insertSorted(std::vector<Entry>& all, std::type_identity_t<Entry> entry, Key key) {
  const auto place = std::ranges::upper_bound(all, std::invoke(key, entry), {}, key);
  all.insert(place, std::move(entry));
}
