// List functions that return a new list: Select(Where(rows, isHidden), nameOf).
#pragma once

#include <algorithm>
#include <functional>
#include <type_traits>
#include <vector>

namespace ListQuery {

template <class T, class Predicate>
std::vector<T> Where(const std::vector<T>& list, Predicate predicate) {
  std::vector<T> result;
  std::ranges::copy_if(list, std::back_inserter(result), predicate);
  return result;
}

template <class T, class Projection>
auto Select(const std::vector<T>& list, Projection projection) {
  std::vector<std::decay_t<std::invoke_result_t<Projection&, const T&>>> result;
  result.reserve(list.size());
  for (const T& item : list) result.push_back(std::invoke(projection, item));
  return result;
}

template <class T, class Predicate>
bool Any(const std::vector<T>& list, Predicate predicate) {
  return std::ranges::any_of(list, predicate);
}

// Sorts by key, smallest first. Elements with equal keys keep their order.
template <class T, class Key>
std::vector<T> OrderBy(const std::vector<T>& list, Key key) {
  std::vector<const T*> order;
  for (const T& item : list) order.push_back(&item);
  std::ranges::sort(order, [&](const T* a, const T* b) {
    const auto keyA = std::invoke(key, *a);
    const auto keyB = std::invoke(key, *b);
    if (keyA < keyB) return true;
    const bool areEqual = !(keyB < keyA);
    return areEqual && a < b;
  });
  return Select(order, [](const T* item) { return *item; });
}

}  // namespace ListQuery
