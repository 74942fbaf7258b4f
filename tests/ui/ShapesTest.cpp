#include <gtest/gtest.h>

#include "engine/drawing/graphics/UIRoundedRect.h"
#include "support/AppDriver.h"
#include "ui/shapes/Bezier.h"
#include "ui/shapes/UIParallelogram.h"
#include "ui/shapes/UIRegularPolygon.h"

namespace {
struct ShapesTest : testing::Test {
  AppDriver app;

  template <class Shape>
  Ref<Shape> Create(Vec2 size) {
    auto shape = SceneObject::Create("shape", &Stage::Scene())->Add<Shape>();
    shape->object->SetSizeDelta(size);
    return shape;
  }
  static std::vector<Vec2> VertexPositions(Graphic& shape) {
    shape.MarkDirty();
    std::vector<Vec2> positions;
    for (const Vertex& vertex : shape.CurrentMesh().vertices) positions.push_back(vertex.position);
    return positions;
  }
  static void ExpectNear(const std::vector<Vec2>& points, const std::vector<Vec2>& expected) {
    ASSERT_EQ(points.size(), expected.size());
    for (size_t i = 0; i < points.size(); ++i) EXPECT_LT(Distance(points[i], expected[i]), 0.01f) << "corner " << i;
  }
};
using Points = std::vector<Vec2>;
}  // namespace

TEST_F(ShapesTest, LinesHavePointedJoints) {
  auto line = Create<UILineRenderer>({200, 200});
  line->Thickness = 10;
  line->Positions = {{0, 0}};
  EXPECT_TRUE(VertexPositions(*line).empty());

  // Each corner is half the thickness away from the line. The pivot adds another (0.5, 0.5).
  line->Positions = {{0, 0}, {100, 0}};
  ExpectNear(VertexPositions(*line), {{0.5f, 5.5f}, {0.5f, -4.5f}, {100.5f, 5.5f}, {100.5f, -4.5f}});
  EXPECT_EQ(line->CurrentMesh().vertices[3].uv, Vec2(1, 100));

  line->Positions.push_back({100, 100});
  const Points withJoint = VertexPositions(*line);
  ExpectNear({withJoint[2], withJoint[3]}, {{95.5f, 5.5f}, {105.5f, -4.5f}});
}

TEST_F(ShapesTest, JointHasNoEndlessPointIfTheLineTurnsBack) {
  auto line = Create<UILineRenderer>({200, 200});
  line->Thickness = 10;
  for (const float endY : {0.f, 0.001f, -0.001f}) {
    line->Positions = {{0, 0}, {100, 0}, {0, endY}};
    for (const Vec2 position : VertexPositions(*line)) EXPECT_LT(position.Length(), 125);
  }
}

TEST_F(ShapesTest, LineFollowsItsAnchorsAndSurvivesTheirEnd) {
  auto line = Create<UILineRenderer>({200, 200});
  line->UseAnchors = true;
  for (float x : {0, 50, 100}) {
    line->PositionAnchors.push_back(SceneObject::Create("anchor", line->object.Get()));
    line->PositionAnchors.back()->SetLocalPosition({x, 0});
  }
  constexpr size_t cornersPerPiece = 4;
  EXPECT_EQ(VertexPositions(*line).size(), 2 * cornersPerPiece);

  line->PositionAnchors[2]->SetLocalPosition({100, 80});
  VertexPositions(*line);  // also updates the line
  EXPECT_LT(Distance(line->Positions[2], {100, 80}), 0.01f);

  Destroy(line->PositionAnchors[1]);
  EXPECT_EQ(VertexPositions(*line).size(), cornersPerPiece);
  Destroy(line->PositionAnchors[2]);
  EXPECT_EQ(VertexPositions(*line).size(), 0u) << "a single point isn't a line";
}

TEST_F(ShapesTest, CurvesAreLinesOfManyPieces) {
  constexpr size_t cornersPerPiece = 4;
  EXPECT_EQ(Bezier::GetPoint({0, 0}, {0, 1}, {1, 1}, {1, 0}, 0.5f), Vec2(0.5f, 0.75f));
  auto curve = Create<UIBezierCurve>({200, 200});
  EXPECT_EQ(VertexPositions(*curve).size(), 0u);
  curve->Positions = {{0, 0}, {100, 0}};
  EXPECT_EQ(VertexPositions(*curve).size(), 0u);
  curve->SmoothingSteps = 10;
  EXPECT_EQ(VertexPositions(*curve).size(), 10 * cornersPerPiece);

  auto spline = Create<UIBezierSpline>({100, 40});
  EXPECT_EQ(VertexPositions(*spline).size(), 0u);
  EXPECT_EQ(spline->Positions, (Points{{0, 0}, {50, 50}, {100, 100}, {150, 150}}));
  EXPECT_EQ(VertexPositions(*spline).size(), 30 * cornersPerPiece);
}

// A spline's positions are its joints, with two handles between each of them. So 2 and 4 are the handles of joint 3.
TEST_F(ShapesTest, HandlesOfAJointMoveTogether) {
  struct {
    BezierControlPointMode mode;
    Vec2 otherHandle;
  } cases[] = {{BezierControlPointMode::Free, {3, 5}},
               {BezierControlPointMode::Mirrored, {4, 3}},
               {BezierControlPointMode::Aligned, {5, 3}}};
  for (const auto& [mode, otherHandle] : cases) {
    auto spline = Create<UIBezierSpline>({100, 40});
    spline->Positions = {{0, 0}, {1, 0}, {1, 2}, {3, 3}, {3, 5}, {6, 5}, {6, 6}};
    spline->SetControlPointMode(4, mode);
    spline->Positions[4] = {3, 5};
    spline->SetControlPoint(2, {2, 3});
    EXPECT_LT(Distance(spline->Positions[4], otherHandle), 0.01f) << int(mode);
  }
}

TEST_F(ShapesTest, SplineDropsPointsThatDontFormACurve) {
  auto spline = Create<UIBezierSpline>({100, 40});
  for (int i = 0; i < 20; ++i) spline->Positions.push_back({float(i), 0});
  spline->Validate();
  EXPECT_EQ(spline->Positions.size(), 19u) << "one joint, and six curves with three more points each";
  spline->SetControlPoint(18, {18, 4});  // a joint without a mode counts as free
  EXPECT_EQ(spline->GetControlPointMode(18), BezierControlPointMode::Free);
  EXPECT_EQ(spline->GetPointLocal(1), Vec2(18, 4));
}

TEST_F(ShapesTest, Parallelograms) {
  auto shape = Create<UIParallelogram>({100, 50});
  shape->Skew = 0.2f;
  ExpectNear(VertexPositions(*shape), {{50, 25}, {-40, 25}, {-50, -25}, {40, -25}});
  shape->Skew = -0.2f;
  ExpectNear(VertexPositions(*shape), {{40, 25}, {-50, 25}, {-40, -25}, {50, -25}});

  shape->Skew = 0;
  shape->Puncture = true;
  shape->Thickness = 0.1f;
  const Points band = VertexPositions(*shape);
  ExpectNear({band[0], band[2], band[4], band[6]}, {{45, 22.5f}, {-45, 22.5f}, {-45, -22.5f}, {45, -22.5f}});
}

TEST_F(ShapesTest, RegularPolygons) {
  auto shape = Create<UIRegularPolygon>({100, 30});
  shape->SetCornerCount(2);
  EXPECT_EQ(VertexPositions(*shape).size(), 5u);

  shape->SetCornerCount(4);
  shape->OffsetAngle = 45;
  constexpr float halfSide = 35.355f;
  ExpectNear(VertexPositions(*shape), {{0, 0},
                                       {halfSide, halfSide},
                                       {-halfSide, halfSide},
                                       {-halfSide, -halfSide},
                                       {halfSide, -halfSide},
                                       {halfSide, halfSide}});

  shape->OffsetAngle = 0;
  shape->SetCornerCount(6);
  shape->SetFill(0.5f);
  const Points halfHexagon = VertexPositions(*shape);
  ExpectNear({halfHexagon[1], halfHexagon[4], halfHexagon[5], halfHexagon[7]}, {{50, 0}, {-50, 0}, {-50, 0}, {-50, 0}});
}

TEST_F(ShapesTest, RoundedRectDrawsWhatCodeSets) {
  auto shape = Create<UIRoundedRect>({200, 100});
  auto distanceToNearestVertex = [&](Vec2 point) {
    float distance = 1000;
    for (const Vertex& vertex : shape->CurrentMesh().vertices)
      distance = std::min(distance, Distance(vertex.position, point));
    return distance;
  };
  auto gapInRoundedCorner = [](float radius) { return radius * (std::sqrt(2.f) - 1); };

  shape->SetRadius(999);  // is limited to half the height
  EXPECT_NEAR(distanceToNearestVertex({100, 50}), gapInRoundedCorner(50), 1);
  shape->SetCornerRadii({0, 40, 0, 0});
  EXPECT_NEAR(distanceToNearestVertex({100, 50}), 0, 0.01f);
  EXPECT_NEAR(distanceToNearestVertex({-100, 50}), gapInRoundedCorner(40), 1);

  shape->SetRadius(0);
  shape->SetRingThickness(10);
  EXPECT_NEAR(distanceToNearestVertex({-90, 40}), 0, 0.01f);
  shape->SetRingThicknessFraction(0.4f);
  EXPECT_NEAR(distanceToNearestVertex({-80, 30}), 0, 0.01f);
  EXPECT_FALSE(shape->FilledRoundedRect());
  shape->SetRingThicknessFraction(1);
  EXPECT_NEAR(distanceToNearestVertex({0, 0}), 0, 0.01f);
}
