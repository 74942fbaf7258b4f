#include <gtest/gtest.h>

#include "engine/values/Geometry.h"

TEST(Transform, InverseUndoesMoveTurnAndScale) {
  const Transform outer = Transform::Of({30, -20}, 30, {2, 0.5f});
  const Transform inner = Transform::Of({5, 7}, -75, {1, 3});
  const Transform both = outer * inner;
  const Vec2 point(11, 13);
  const Vec2 transformed = both.Point(point);
  EXPECT_NEAR(transformed.x, outer.Point(inner.Point(point)).x, 1e-3);
  const Vec2 back = both.Inverse().Point(transformed);
  EXPECT_NEAR(back.x, point.x, 1e-3);
  EXPECT_NEAR(back.y, point.y, 1e-3);
}
