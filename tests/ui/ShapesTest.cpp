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
  static float DistanceToNearestVertex(Graphic& shape, Vec2 point) {
    float distance = 1000;
    for (const Vertex& vertex : shape.CurrentMesh().vertices)
      distance = std::min(distance, Distance(vertex.position, point));
    return distance;
  }
};
using Points = std::vector<Vec2>;

constexpr size_t cornersPerPiece = 4;  // of a line or curve
}  // namespace

TEST_F(ShapesTest, SinglePointIsntALine) {
  auto line = Create<UILineRenderer>({200, 200});
  line->Positions = {{0, 0}};
  EXPECT_TRUE(VertexPositions(*line).empty());
}

TEST_F(ShapesTest, LinesHavePointedJoints) {
  auto line = Create<UILineRenderer>({200, 200});
  line->Thickness = 10;
  // Each corner is half the thickness away from the line. The pivot adds another (0.5, 0.5).
  line->Positions = {{0, 0}, {100, 0}};
  ExpectNear(VertexPositions(*line), {{0.5f, 5.5f}, {0.5f, -4.5f}, {100.5f, 5.5f}, {100.5f, -4.5f}});

  // Where the line turns up, its upper edge ends earlier, and its lower edge goes on to the point of the joint.
  line->Positions.push_back({100, 100});
  const Points withJoint = VertexPositions(*line);
  ExpectNear({withJoint[2], withJoint[3]}, {{95.5f, 5.5f}, {105.5f, -4.5f}});
}

TEST_F(ShapesTest, PictureRunsAlongALine) {
  auto line = Create<UILineRenderer>({200, 200});
  constexpr float length = 100;
  line->Positions = {{0, 0}, {length, 0}};
  VertexPositions(*line);  // updates the mesh
  EXPECT_EQ(line->CurrentMesh().vertices[3].uv, Vec2(1, length)) << "the right edge's end";
}

TEST_F(ShapesTest, JointHasNoEndlessPointIfTheLineTurnsBack) {
  auto line = Create<UILineRenderer>({200, 200});
  line->Thickness = 10;
  constexpr float turnsAt = 100;
  constexpr float roomForJoint = 25;  // a joint is at most twice as long as the line is thick
  for (const float endY : {0.f, 0.001f, -0.001f}) {
    line->Positions = {{0, 0}, {turnsAt, 0}, {0, endY}};
    for (const Vec2 position : VertexPositions(*line)) EXPECT_LT(position.Length(), turnsAt + roomForJoint);
  }
}

TEST_F(ShapesTest, LineFollowsItsAnchorsAndSurvivesTheirEnd) {
  auto line = Create<UILineRenderer>({200, 200});
  line->UseAnchors = true;
  for (float x : {0, 50, 100}) {
    line->PositionAnchors.push_back(SceneObject::Create("anchor", line->object.Get()));
    line->PositionAnchors.back()->SetLocalPosition({x, 0});
  }
  EXPECT_EQ(VertexPositions(*line).size(), 2 * cornersPerPiece);

  line->PositionAnchors[2]->SetLocalPosition({100, 80});
  VertexPositions(*line);  // also updates the line
  EXPECT_LT(Distance(line->Positions[2], {100, 80}), 0.01f);

  Destroy(line->PositionAnchors[1]);
  EXPECT_EQ(VertexPositions(*line).size(), cornersPerPiece);
  Destroy(line->PositionAnchors[2]);
  EXPECT_EQ(VertexPositions(*line).size(), 0u) << "a single point isn't a line";
}

TEST_F(ShapesTest, CurveIsPulledTowardsItsHandles) {
  const Vec2 start = {0, 0}, end = {1, 0}, startHandle = {0, 1}, endHandle = {1, 1};
  constexpr float halfway = 0.5f;
  EXPECT_EQ(Bezier::GetPoint(start, startHandle, endHandle, end, halfway), Vec2(0.5f, 0.75f));
}

TEST_F(ShapesTest, CurveNeedsTwoPointsAndANumberOfPieces) {
  auto curve = Create<UIBezierCurve>({200, 200});
  EXPECT_EQ(VertexPositions(*curve).size(), 0u) << "it has neither";
  curve->Positions = {{0, 0}, {100, 0}};
  EXPECT_EQ(VertexPositions(*curve).size(), 0u) << "it has no pieces yet";
  curve->SmoothingSteps = 10;
  EXPECT_EQ(VertexPositions(*curve).size(), 10 * cornersPerPiece);
}

// Its first curve goes up by half the spline's width from point to point.
TEST_F(ShapesTest, EmptySplineGetsItsFirstCurveWhenItIsDrawn) {
  auto spline = Create<UIBezierSpline>({100, 40});
  EXPECT_EQ(VertexPositions(*spline).size(), 0u);
  EXPECT_EQ(spline->Positions, (Points{{0, 0}, {50, 50}, {100, 100}, {150, 150}}));
  constexpr size_t defaultPieces = 30;
  EXPECT_EQ(VertexPositions(*spline).size(), defaultPieces * cornersPerPiece) << "it's only visible the next time";
}

// A spline's positions are its joints, with two handles between each of them. So 2 and 4 are the handles of joint 3.
TEST_F(ShapesTest, HandlesOfAJointMoveTogether) {
  struct {
    BezierControlPointMode mode;
    Vec2 otherHandle;
  } cases[] = {{BezierControlPointMode::Free, {3, 5}},      // stays above the joint, at a distance of 2
               {BezierControlPointMode::Mirrored, {4, 3}},  // opposite the moved handle, at the same distance
               {BezierControlPointMode::Aligned, {5, 3}}};  // opposite the moved handle, still at a distance of 2
  for (const auto& [mode, otherHandle] : cases) {
    auto spline = Create<UIBezierSpline>({100, 40});
    spline->Positions = {{0, 0}, {1, 0}, {1, 2}, {3, 3}, {3, 5}, {6, 5}, {6, 6}};
    spline->SetControlPointMode(4, mode);
    spline->Positions[4] = {3, 5};  // setting the mode may have moved it
    const Vec2 leftOfJoint = {2, 3};
    spline->SetControlPoint(2, leftOfJoint);
    EXPECT_LT(Distance(spline->Positions[4], otherHandle), 0.01f) << int(mode);
  }
}

TEST_F(ShapesTest, SplineDropsPointsThatDontFormACurve) {
  auto spline = Create<UIBezierSpline>({100, 40});
  for (int i = 0; i < 20; ++i) spline->Positions.push_back({float(i), 0});
  spline->Validate();
  EXPECT_EQ(spline->Positions.size(), 19u) << "one joint, and six curves with three more points each";
}

TEST_F(ShapesTest, JointsOfASplineAreFreeByDefault) {
  auto spline = Create<UIBezierSpline>({100, 40});
  for (int i = 0; i < 19; ++i) spline->Positions.push_back({float(i), 0});
  const Vec2 newEnd = {18, 4};
  spline->SetControlPoint(18, newEnd);
  EXPECT_EQ(spline->GetControlPointMode(18), BezierControlPointMode::Free);
  EXPECT_EQ(spline->GetPointLocal(/*t=*/1), newEnd);
}

TEST_F(ShapesTest, ParallelogramLeansByAFractionOfHalfItsWidth) {
  auto shape = Create<UIParallelogram>({100, 50});
  shape->Skew = 0.2f;
  ExpectNear(VertexPositions(*shape), {{50, 25}, {-40, 25}, {-50, -25}, {40, -25}});
  shape->Skew = -0.2f;
  ExpectNear(VertexPositions(*shape), {{40, 25}, {-50, 25}, {-40, -25}, {50, -25}});
}

TEST_F(ShapesTest, PuncturedParallelogramIsAnOutline) {
  auto shape = Create<UIParallelogram>({100, 50});
  shape->Puncture = true;
  shape->Thickness = 0.1f;  // of half the size, so 5 at the sides, and 2.5 above and below
  const Points corners = VertexPositions(*shape);
  const Points innerCorners = {corners[0], corners[2], corners[4], corners[6]};
  ExpectNear(innerCorners, {{45, 22.5f}, {-45, 22.5f}, {-45, -22.5f}, {45, -22.5f}});
}

TEST_F(ShapesTest, PolygonStaysATriangleIfItIsToldToHaveTwoCorners) {
  auto shape = Create<UIRegularPolygon>({100, 30});
  shape->SetCornerCount(2);
  EXPECT_EQ(VertexPositions(*shape).size(), 5u) << "the centre, three corners, and the first one again";
}

TEST_F(ShapesTest, SquareTurnedBy45DegreesStandsOnItsSide) {
  auto shape = Create<UIRegularPolygon>({100, 30});
  shape->SetCornerCount(4);
  shape->OffsetAngle = 45;
  constexpr float halfSide = 35.355f;
  ExpectNear(VertexPositions(*shape), {{0, 0},  // the centre
                                       {halfSide, halfSide},
                                       {-halfSide, halfSide},
                                       {-halfSide, -halfSide},
                                       {halfSide, -halfSide},
                                       {halfSide, halfSide}});
}

TEST_F(ShapesTest, HalfFilledPolygonEndsHalfwayRound) {
  auto shape = Create<UIRegularPolygon>({100, 30});
  shape->SetCornerCount(6);
  shape->SetFill(0.5f);
  const Points corners = VertexPositions(*shape);  // after the centre, the first corner is on the right
  const Vec2 right = {50, 0}, left = {-50, 0};
  ExpectNear({corners[1], corners[4]}, {right, left});
  ExpectNear({corners[5], corners[7]}, {left, left});  // all further corners are where the fill ends
}

TEST_F(ShapesTest, RoundedRectHasTheRadiiSetByCode) {
  auto shape = Create<UIRoundedRect>({200, 100});
  const Vec2 topRight = {100, 50}, topLeft = {-100, 50};
  auto gapInRoundedCorner = [](float radius) { return radius * (std::sqrt(2.f) - 1); };

  shape->SetRadius(999);  // is limited to half the height
  EXPECT_NEAR(DistanceToNearestVertex(*shape, topRight), gapInRoundedCorner(50), 1);
  shape->SetCornerRadii({0, 40, 0, 0});
  EXPECT_NEAR(DistanceToNearestVertex(*shape, topRight), 0, 0.01f);
  EXPECT_NEAR(DistanceToNearestVertex(*shape, topLeft), gapInRoundedCorner(40), 1);
}

TEST_F(ShapesTest, RoundedRectBecomesARingOfTheThicknessSetByCode) {
  auto shape = Create<UIRoundedRect>({200, 100});
  // The ring's inner edge has a corner that is as far from the shape's top left corner as the ring is thick.
  auto expectThickness = [&](float thickness) {
    const Vec2 innerCorner = Vec2(-100, 50) + Vec2(thickness, -thickness);
    EXPECT_NEAR(DistanceToNearestVertex(*shape, innerCorner), 0, 0.01f) << thickness;
  };
  shape->SetRingThickness(10);
  expectThickness(10);
  shape->SetRingThicknessFraction(0.4f);  // of half the height
  expectThickness(20);
  EXPECT_FALSE(shape->FilledRoundedRect());
  shape->SetRingThicknessFraction(1);
  EXPECT_NEAR(DistanceToNearestVertex(*shape, {0, 0}), 0, 0.01f) << "nothing is left of the hole";
}
