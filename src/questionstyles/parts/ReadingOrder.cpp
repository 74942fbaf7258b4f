#include "questionstyles/parts/ReadingOrder.h"

#include <cmath>

#include "core/helpers/ListQueries.h"

std::vector<int> IndicesInReadingOrder(const std::vector<Vec2>& places, const std::vector<Ref<SceneObject>>& rows,
                                       float reach) {
  const float lowestY = rows.back()->LocalPosition().y - reach;
  std::vector<int> indices;
  for (int i = 0; i < std::ssize(places); ++i) {
    if (places[i].y > lowestY) indices.push_back(i);
  }

  auto rowAndX = [&](int index) {
    const Vec2 place = places[index];
    auto distance = [&](const Ref<SceneObject>& row) { return std::abs(row->LocalPosition().y - place.y); };
    const auto nearestRow = std::ranges::min_element(rows, {}, distance);
    return std::pair(nearestRow - rows.begin(), place.x);
  };
  return ListQuery::OrderBy(indices, rowAndX);
}
