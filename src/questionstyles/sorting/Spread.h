// Spreads out pieces that share a zone.
#pragma once

#include <algorithm>

// Returns a piece's offset from the middle of a zone along one axis. `room` is the length of the zone's inside. The
// pieces are next to each other, and only overlap if there isn't enough room.
inline float OffsetInZoneAlongAxis(int rank, int count, float room, float pieceSize) {
  if (count < 2) return 0;
  const float distance = std::clamp((room - pieceSize) / float(count - 1), 0.f, pieceSize + 8);
  return (float(rank) - float(count - 1) / 2) * distance;
}
