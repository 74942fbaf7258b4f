// Small list functions: shuffling, picking, and lookups that may find nothing.
#pragma once

#include <algorithm>
#include <utility>
#include <vector>

#include "core/helpers/ListQueries.h"
#include "engine/values/Random.h"

inline namespace ArrayExtensions {

// Swaps each element in turn with a random one from the whole list.
template <class List>
List& Shuffle(List& list) {
  using std::swap;
  for (int i = 0, count = int(std::size(list)); i < count; ++i) swap(list[i], list[Random::Whole(0, count)]);
  return list;
}

// Never keeps the current order, because tiles that are already in the right order would give away the answer.
template <class List>
List& ShuffleToNewOrder(List& list) {
  const List solved = list;
  // Stops after 20 tries, because all elements may be equal.
  for (int tries = 0; tries < 20 && list == solved; ++tries) Shuffle(list);
  return list;
}

// Returns a random element, not its index. The list mustn't be empty.
template <class List>
auto GetRandomIndex(const List& list) {
  return list.at(Random::Whole(0, int(std::size(list))));
}

// Takes a random element from `remaining`. If `remaining` is empty, refills it from `all` first. So every element comes
// up once before any is repeated.
template <class T>
T PickWithoutRepeats(std::vector<T>& remaining, const std::vector<T>& all) {
  if (remaining.empty()) {
    remaining = all;
    Random::Shuffle(remaining);
  }
  T drawn = remaining.back();
  remaining.pop_back();
  return drawn;
}

// Returns the element at this index. If there is none, returns the first or last element, whichever is nearer. An empty
// list returns a default value.
template <class List>
typename List::value_type GetSafeIndex(const List& list, double index) {
  if (std::empty(list)) return {};
  return list[size_t(std::min(std::max(0.0, index), double(std::size(list) - 1)))];
}

// The condition gets each element and its index. Both functions stop at the first element that decides the result.
template <class List, class Condition>
bool Every(const List& list, Condition condition) {
  int index = 0;
  return std::ranges::all_of(list, [&](const auto& item) { return condition(item, index++); });
}
template <class List, class Condition>
bool Some(const List& list, Condition condition) {
  int index = 0;
  return std::ranges::any_of(list, [&](const auto& item) { return condition(item, index++); });
}

// Returns the row and column of the first element that equals `value`, or -1 and -1 if there is none.
template <class Rows, class T>
std::pair<int, int> IndexOf(const Rows& rows, const T& value) {
  for (int row = 0; row < int(std::size(rows)); ++row) {
    auto found = std::ranges::find(rows[row], value);
    if (found != std::end(rows[row])) return {row, int(found - std::begin(rows[row]))};
  }
  return {-1, -1};
}

template <class T, class Predicate>
std::vector<T> TryWhere(const std::vector<T>& list, Predicate predicate) {
  return ListQuery::Where(list, predicate);
}

// Returns the first match, or a default value.
template <class T, class Predicate>
T TryFind(const std::vector<T>& list, Predicate predicate) {
  auto found = std::ranges::find_if(list, predicate);
  return found == list.end() ? T() : *found;
}

template <class Table>
typename Table::mapped_type GetValue(const Table& table, const typename Table::key_type& key) {
  auto found = table.find(key);
  return found == table.end() ? typename Table::mapped_type() : found->second;
}

// Keeps only the first element for each key.
template <class T, class Key>
std::vector<T> DistinctBy(const std::vector<T>& list, Key key) {
  std::vector<T> result;
  for (const T& item : list) {
    auto isSame = [&](const T& other) { return std::invoke(key, other) == std::invoke(key, item); };
    if (!ListQuery::Any(result, isSame)) result.push_back(item);
  }
  return result;
}

}  // namespace ArrayExtensions
