// Where pieces lie that share a zone.
#pragma once

#include <algorithm>

// Along one axis, from the middle of a zone that is `room` long inside. The pieces lie side by side, and closer
// together only when there is no room for that.
inline float SpreadInZone(int rank, int count, float room, float pieceSize) {
  if (count < 2) return 0;
  const float distance = std::clamp((room - pieceSize) / float(count - 1), 0.f, pieceSize + 8);
  return (float(rank) - float(count - 1) / 2) * distance;
}
