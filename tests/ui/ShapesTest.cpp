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
  Ref<Shape> Make(Vec2 size) {
    auto shape = SceneObject::Create("shape", &Stage::Scene())->Add<Shape>();
    shape->object->SetSizeDelta(size);
    return shape;
  }
  static std::vector<Vec2> Places(Graphic& shape) {
    shape.MarkDirty();
    std::vector<Vec2> places;
    for (const Vertex& vertex : shape.CurrentMesh().vertices) places.push_back(vertex.position);
    return places;
  }
  static void ExpectNear(const std::vector<Vec2>& found, const std::vector<Vec2>& wanted) {
    ASSERT_EQ(found.size(), wanted.size());
    for (size_t i = 0; i < found.size(); ++i) EXPECT_LT(Distance(found[i], wanted[i]), 0.01f) << "corner " << i;
  }
};
using Points = std::vector<Vec2>;
}  // namespace

TEST_F(ShapesTest, LinesHavePointedJoints) {
  auto line = Make<UILineRenderer>({200, 200});
  line->Thickness = 10;
  line->Positions = {{0, 0}};
  EXPECT_TRUE(Places(*line).empty());
  line->Positions = {{0, 0}, {100, 0}};
  ExpectNear(Places(*line), {{0.5f, 5.5f}, {0.5f, -4.5f}, {100.5f, 5.5f}, {100.5f, -4.5f}});
  EXPECT_EQ(line->CurrentMesh().vertices[3].uv, Vec2(1, 100));
  line->Positions.push_back({100, 100});
  Points corner = Places(*line);
  ExpectNear({corner[2], corner[3]}, {{95.5f, 5.5f}, {105.5f, -4.5f}});
}

TEST_F(ShapesTest, JointHasNoEndlessPointIfTheLineTurnsBack) {
  auto line = Make<UILineRenderer>({200, 200});
  line->Thickness = 10;
  for (float off : {0.f, 0.001f, -0.001f}) {
    line->Positions = {{0, 0}, {100, 0}, {0, off}};
    for (Vec2 place : Places(*line)) EXPECT_LT(place.Length(), 125);
  }
}

TEST_F(ShapesTest, LineFollowsItsAnchorsAndSurvivesTheirEnd) {
  auto line = Make<UILineRenderer>({200, 200});
  line->UseAnchors = true;
  for (float x : {0, 50, 100}) {
    line->PositionAnchors.push_back(SceneObject::Create("anchor", line->object.Get()));
    line->PositionAnchors.back()->SetLocalPosition({x, 0});
  }
  EXPECT_EQ(Places(*line).size(), 8u);
  line->PositionAnchors[2]->SetLocalPosition({100, 80});
  Places(*line);
  EXPECT_LT(Distance(line->Positions[2], {100, 80}), 0.01f);
  Destroy(line->PositionAnchors[1]);
  EXPECT_EQ(Places(*line).size(), 4u);
  Destroy(line->PositionAnchors[2]);
  EXPECT_EQ(Places(*line).size(), 0u);
}

TEST_F(ShapesTest, CurvesAreLinesOfManyPieces) {
  EXPECT_EQ(Bezier::GetPoint({0, 0}, {0, 1}, {1, 1}, {1, 0}, 0.5f), Vec2(0.5f, 0.75f));
  auto curve = Make<UIBezierCurve>({200, 200});
  EXPECT_EQ(Places(*curve).size(), 0u);
  curve->Positions = {{0, 0}, {100, 0}};
  EXPECT_EQ(Places(*curve).size(), 0u);
  curve->SmoothingSteps = 10;
  EXPECT_EQ(Places(*curve).size(), 40u);

  auto spline = Make<UIBezierSpline>({100, 40});
  EXPECT_EQ(Places(*spline).size(), 0u);
  EXPECT_EQ(spline->Positions, (Points{{0, 0}, {50, 50}, {100, 100}, {150, 150}}));
  EXPECT_EQ(Places(*spline).size(), 4 * 30u);
}

TEST_F(ShapesTest, HandlesOfAJointMoveTogether) {
  struct {
    BezierControlPointMode mode;
    Vec2 other;
  } cases[] = {{BezierControlPointMode::Free, {3, 5}},
               {BezierControlPointMode::Mirrored, {4, 3}},
               {BezierControlPointMode::Aligned, {5, 3}}};
  for (auto& [mode, other] : cases) {
    auto spline = Make<UIBezierSpline>({100, 40});
    spline->Positions = {{0, 0}, {1, 0}, {1, 2}, {3, 3}, {3, 5}, {6, 5}, {6, 6}};
    spline->SetControlPointMode(4, mode);
    spline->Positions[4] = {3, 5};
    spline->SetControlPoint(2, {2, 3});
    EXPECT_LT(Distance(spline->Positions[4], other), 0.01f) << int(mode);
  }
  auto spline = Make<UIBezierSpline>({100, 40});
  for (int i = 0; i < 20; ++i) spline->Positions.push_back({float(i), 0});
  spline->Validate();
  EXPECT_EQ(spline->Positions.size(), 19u);
  spline->SetControlPoint(18, {18, 4});  // a joint without a mode counts as free
  EXPECT_EQ(spline->GetControlPointMode(18), BezierControlPointMode::Free);
  EXPECT_EQ(spline->GetPointLocal(1), Vec2(18, 4));
}

TEST_F(ShapesTest, Parallelograms) {
  auto shape = Make<UIParallelogram>({100, 50});
  shape->Skew = 0.2f;
  ExpectNear(Places(*shape), {{50, 25}, {-40, 25}, {-50, -25}, {40, -25}});
  shape->Skew = -0.2f;
  ExpectNear(Places(*shape), {{40, 25}, {-50, 25}, {-40, -25}, {50, -25}});
  shape->Skew = 0;
  shape->Puncture = true;
  shape->Thickness = 0.1f;
  Points band = Places(*shape);
  ExpectNear({band[0], band[2], band[4], band[6]}, {{45, 22.5f}, {-45, 22.5f}, {-45, -22.5f}, {45, -22.5f}});
}

TEST_F(ShapesTest, RegularPolygons) {
  auto shape = Make<UIRegularPolygon>({100, 30});
  shape->SetCornerCount(2);
  EXPECT_EQ(Places(*shape).size(), 5u);
  shape->SetCornerCount(4);
  shape->OffsetAngle = 45;
  float side = 35.355f;
  ExpectNear(Places(*shape), {{0, 0}, {side, side}, {-side, side}, {-side, -side}, {side, -side}, {side, side}});
  shape->OffsetAngle = 0;
  shape->SetCornerCount(6);
  shape->SetFill(0.5f);
  Points half = Places(*shape);
  ExpectNear({half[1], half[4], half[5], half[7]}, {{50, 0}, {-50, 0}, {-50, 0}, {-50, 0}});
}

TEST_F(ShapesTest, RoundedRectDrawsWhatCodeSets) {
  auto shape = Make<UIRoundedRect>({200, 100});
  auto nearestTo = [&](Vec2 point) {
    float nearest = 1000;
    for (const Vertex& vertex : shape->CurrentMesh().vertices)
      nearest = std::min(nearest, Distance(vertex.position, point));
    return nearest;
  };
  shape->SetRadius(999);
  EXPECT_NEAR(nearestTo({100, 50}), 50 * (std::sqrt(2.f) - 1), 1);
  shape->SetCornerRadii({0, 40, 0, 0});
  EXPECT_NEAR(nearestTo({100, 50}), 0, 0.01f);
  EXPECT_NEAR(nearestTo({-100, 50}), 40 * (std::sqrt(2.f) - 1), 1);
  shape->SetRadius(0);
  shape->SetRingThickness(10);
  EXPECT_NEAR(nearestTo({-90, 40}), 0, 0.01f);
  shape->SetRingThicknessFraction(0.4f);
  EXPECT_NEAR(nearestTo({-80, 30}), 0, 0.01f);
  EXPECT_FALSE(shape->FilledRoundedRect());
  shape->SetRingThicknessFraction(1);
  EXPECT_NEAR(nearestTo({0, 0}), 0, 0.01f);
}
