#include <gtest/gtest.h>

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
};

}  // namespace

TEST_F(AreaFixture, MeasuresTheDistanceBetweenRotatedAreas) {
  const std::vector<Vec2> hook = {{-50, -50}, {50, -50}, {50, -30}, {-30, -30}, {-30, 50}, {-50, 50}};
  struct {
    const char* about;
    Ref<Area> a, b;
    float distance;
  } cases[] = {
      {"boxes apart", Make({0, 0}, {100, 100}, 0, AreaShape::Box), Make({130, 0}, {100, 100}, 0, AreaShape::Box), 3},
      {"boxes that touch", Make({0, 0}, {100, 100}, 0, AreaShape::Box), Make({100, 0}, {100, 100}, 0, AreaShape::Box),
       0},
      {"boxes 20 deep", Make({0, 0}, {100, 100}, 0, AreaShape::Box), Make({80, 10}, {100, 100}, 0, AreaShape::Box), -2},
      {"a box in a box", Make({0, 0}, {100, 100}, 0, AreaShape::Box), Make({0, 0}, {20, 20}, 0, AreaShape::Box), -6},
      {"only the upright boxes around them overlap", Make({0, 0}, {100, 100}, 45, AreaShape::Box),
       Make({90, 90}, {100, 100}, 45, AreaShape::Box), 2.7279f},
      {"circles", Make({0, 0}, {100, 100}, 0, AreaShape::Circle), Make({60, 80}, {100, 60}, 0, AreaShape::Circle), 2},
      {"a circle at a corner", Make({0, 0}, {100, 100}, 0, AreaShape::Box),
       Make({80, 90}, {60, 60}, 0, AreaShape::Circle), 2},
      {"a circle over an edge", Make({0, 0}, {100, 100}, 0, AreaShape::Box),
       Make({60, 0}, {60, 60}, 0, AreaShape::Circle), -2},
      {"a box in the hollow of a hook", Make({0, 0}, {100, 100}, 0, AreaShape::Polygon, hook),
       Make({20, 20}, {40, 40}, 0, AreaShape::Box), 3},
  };
  for (auto& [about, a, b, distance] : cases) {
    EXPECT_NEAR(Distance(*a, *b), distance, 1e-3) << about;
    EXPECT_NEAR(Distance(*b, *a), distance, 1e-3) << about;
    EXPECT_EQ(Overlap(*a, *b), distance <= 0) << about;
  }
}

TEST_F(AreaFixture, HasBoundsContainsPointsAndCanBeDisabled) {
  auto box = Make({100, 50}, {100, 100}, 45, AreaShape::Box), other = Make({100, 50}, {10, 10}, 0, AreaShape::Box);
  EXPECT_NEAR(box->Bounds().width, 14.142, 1e-3);
  EXPECT_NEAR(box->Bounds().Left(), 10 - 7.071, 1e-3);
  EXPECT_TRUE(box->Contains({10, 12}));
  EXPECT_TRUE(box->Contains({10, 5 + 7.0710f}));
  EXPECT_FALSE(box->Contains({16, 11}));
  box->object->SetScale(2);
  EXPECT_TRUE(box->Contains({16, 11}));

  box->SetEnabled(false);
  EXPECT_FALSE(Overlap(*box, *other));
  box->SetEnabled(true);
  box->object->SetActive(false);
  EXPECT_FALSE(Overlap(*other, *box));
}

TEST_F(AreaFixture, LayoutFileCanGiveAnObjectAnArea) {
  Layouts::SetSource([](auto&) { return R"(<object size="40 40" area="polygon" areaCorners="0 0  30 0  0 30"/>)"; });
  Layouts::ClearCache();
  auto area = Instantiate<Area>({"Triangle"}, &Stage::Scene());
  EXPECT_EQ(area->Bounds().Size(), Vec2(3, 3));
}
