#include "questionstyles/pieces/ReadingOrder.h"

#include <cmath>

#include "core/helpers/ListQueries.h"

std::vector<int> IndicesInReadingOrder(const std::vector<Vec2>& places, const std::vector<Ref<SceneObject>>& rows,
                                       float reach) {
  std::vector<int> inRows;
  for (int i = 0; i < std::ssize(places); ++i)
    if (places[i].y > rows.back()->LocalPosition().y - reach) inRows.push_back(i);

  return ListQuery::OrderBy(inRows, [&](int i) {
    auto distance = [&](const Ref<SceneObject>& row) { return std::abs(row->LocalPosition().y - places[i].y); };
    return std::pair(std::ranges::min_element(rows, {}, distance) - rows.begin(), places[i].x);
  });
}
