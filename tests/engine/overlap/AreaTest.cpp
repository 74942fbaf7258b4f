#include <gtest/gtest.h>

#include <cmath>

#include "engine/objects/Stage.h"
#include "engine/overlap/Area.h"

namespace {

struct AreaFixture : testing::Test {
  // One world unit is 10 canvas units.
  void SetUp() override { Stage::SetScene(SceneObject::Create("Scene"), 10); }
  void TearDown() override {
    Layouts::SetSource({});
    Stage::Clear();
  }

  Ref<Area> Make(Vec2 position, Vec2 size, float degrees, AreaShape form, std::vector<Vec2> corners = {}) {
    auto object = SceneObject::Create("area", &Stage::Scene());
    object->SetSize(size);
    object->SetPosition(position);
    object->SetRotation(degrees);
    auto area = object->Add<Area>();
    area->area = form;
    area->areaCorners = std::move(corners);
    return area;
  }
  Ref<Area> Box(Vec2 position, Vec2 size, float degrees = 0) { return Make(position, size, degrees, AreaShape::Box); }
  // The radius is half the shorter side.
  Ref<Area> Circle(Vec2 position, Vec2 size) { return Make(position, size, 0, AreaShape::Circle); }
  Ref<Area> Polygon(Vec2 position, Vec2 size, std::vector<Vec2> corners) {
    return Make(position, size, 0, AreaShape::Polygon, std::move(corners));
  }
};

}  // namespace

TEST_F(AreaFixture, MeasuresTheDistanceBetweenRotatedAreas) {
  const std::vector<Vec2> hook = {{-50, -50}, {50, -50}, {50, -30}, {-30, -30}, {-30, 50}, {-50, 50}};
  // The middles of the two rotated boxes are this far apart, and each box reaches 50 canvas units towards the other.
  const float betweenMiddles = 90 * std::sqrt(2.f);
  struct {
    const char* about;
    Ref<Area> a, b;
    float distance;  // in world units
  } cases[] = {
      {"boxes apart", Box({0, 0}, {100, 100}), Box({130, 0}, {100, 100}), 3},
      {"boxes that touch", Box({0, 0}, {100, 100}), Box({100, 0}, {100, 100}), 0},
      {"boxes 20 deep", Box({0, 0}, {100, 100}), Box({80, 10}, {100, 100}), -2},
      {"a box in a box", Box({0, 0}, {100, 100}), Box({0, 0}, {20, 20}), -6},
      {"only the upright boxes around them overlap", Box({0, 0}, {100, 100}, 45), Box({90, 90}, {100, 100}, 45),
       (betweenMiddles - 50 - 50) / 10},
      {"circles", Circle({0, 0}, {100, 100}), Circle({60, 80}, {100, 60}), 2},
      {"a circle at a corner", Box({0, 0}, {100, 100}), Circle({80, 90}, {60, 60}), 2},
      {"a circle over an edge", Box({0, 0}, {100, 100}), Circle({60, 0}, {60, 60}), -2},
      {"a box in the hollow of a hook", Polygon({0, 0}, {100, 100}, hook), Box({20, 20}, {40, 40}), 3},
  };
  for (auto& [about, a, b, distance] : cases) {
    EXPECT_NEAR(Distance(*a, *b), distance, 1e-3) << about;
    EXPECT_NEAR(Distance(*b, *a), distance, 1e-3) << about;
    EXPECT_EQ(Overlap(*a, *b), distance <= 0) << about;
  }
}

TEST_F(AreaFixture, RotatedBoxHasUprightBoundsAndContainsOnlyItsOwnPoints) {
  const auto box = Box({100, 50}, {100, 100}, 45);
  // In world units
  const Vec2 middle(10, 5);
  const float toCorner = 7.0710f;
  EXPECT_NEAR(box->Bounds().width, 2 * toCorner, 1e-3);
  EXPECT_NEAR(box->Bounds().Left(), middle.x - toCorner, 1e-3);

  EXPECT_TRUE(box->Contains(middle + Vec2(0, 7)));
  EXPECT_TRUE(box->Contains(middle + Vec2(0, toCorner)));
  EXPECT_FALSE(box->Contains(middle + Vec2(6, 6))) << "this is only inside its bounds";
  box->object->SetScale(2);
  EXPECT_TRUE(box->Contains(middle + Vec2(6, 6)));
}

TEST_F(AreaFixture, DisabledOrHiddenAreaOverlapsNothing) {
  const auto box = Box({100, 50}, {100, 100});
  const auto inside = Box({100, 50}, {10, 10});
  EXPECT_TRUE(Overlap(*box, *inside));
  box->SetEnabled(false);
  EXPECT_FALSE(Overlap(*box, *inside));
  box->SetEnabled(true);
  box->object->SetActive(false);
  EXPECT_FALSE(Overlap(*inside, *box));
}

TEST_F(AreaFixture, LayoutFileCanGiveAnObjectAnArea) {
  Layouts::SetSource([](auto&) { return R"(<object size="40 40" area="polygon" areaCorners="0 0  30 0  0 30"/>)"; });
  Layouts::ClearCache();
  auto area = Instantiate<Area>({"Triangle"}, &Stage::Scene());
  EXPECT_EQ(area->Bounds().Size(), Vec2(3, 3));
}
