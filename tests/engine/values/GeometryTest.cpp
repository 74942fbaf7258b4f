#include <gtest/gtest.h>

#include "engine/values/Geometry.h"

TEST(Transform, InverseUndoesMoveTurnAndScale) {
  Transform outer = Transform::Of({30, -20}, 30, {2, 0.5f}), inner = Transform::Of({5, 7}, -75, {1, 3});
  Vec2 there = (outer * inner).Point({11, 13});
  Vec2 back = (outer * inner).Inverse().Point(there);
  EXPECT_NEAR(back.x, 11, 1e-3);
  EXPECT_NEAR(back.y, 13, 1e-3);
  EXPECT_NEAR(there.x, outer.Point(inner.Point({11, 13})).x, 1e-3);
}
