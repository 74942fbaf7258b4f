#include <gtest/gtest.h>

#include "core/helpers/SceneObjectExtensions.h"
#include "engine/drawing/graphics/Image.h"
#include "engine/objects/Layouts.h"
#include "engine/objects/Stage.h"
#include "engine/text/Text.h"
#include "engine/text/formulas/FormulaText.h"
#include "engine/ui/ScrollView.h"
#include "support/AppDriver.h"

namespace {

struct SceneObjectExtensionsTest : testing::Test {
  AppDriver app;

  Ref<SceneObject> Build(const std::string& content) {
    Layouts::ClearCache();
    Layouts::SetSource([=](const std::string&) { return content; });
    return Instantiate({"Panel"}, &Stage::Scene());
  }
};

}  // namespace

TEST_F(SceneObjectExtensionsTest, PanelsShowPicturesFormulasAndTexts) {
  auto panel = Build(R"(<object><text name="plain" active="no"/><formula name="formula" active="no"/></object>)");
  auto plain = panel->Find("plain");
  auto formula = panel->Find("formula");
  EXPECT_FALSE(LoadContent(*panel, "#cat"));  // the panel has no image
  EXPECT_FALSE(plain->ActiveSelf() || formula->ActiveSelf());

  LoadContent(*panel, "5 sheep");
  EXPECT_EQ(plain->Get<Text>()->GetText(), "5 sheep");
  EXPECT_TRUE(plain->ActiveSelf());
  EXPECT_FALSE(formula->ActiveSelf());
  for (const char* content : {"{{1/2}} of it", "\\LaTeX x^2"}) {
    formula->SetActive(false);
    LoadContent(*panel, content);
    EXPECT_TRUE(formula->ActiveSelf()) << content;
  }

  auto withPicture = Build(R"(<object><image name="picture" active="no"/><text name="plain"/></object>)");
  EXPECT_EQ(LoadContent(*withPicture, "#cat"), withPicture);
  EXPECT_TRUE(withPicture->Find("picture")->ActiveSelf());
  LoadContent(*withPicture, "{{1/2}}");  // there's no formula text to show it
  EXPECT_EQ(withPicture->Find("plain")->Get<Text>()->GetText(), "{{1/2}}");
}

TEST_F(SceneObjectExtensionsTest, EachChildShowsItsPartOfTheContent) {
  auto panel = Build(R"(<object><text name="a" text="-"/><text name="b" text="-"/></object>)");
  auto textOf = [&](const char* name) { return panel->Find(name)->Get<Text>()->GetText(); };
  LoadContent(*panel, "1", /*hasChildren=*/true);
  EXPECT_EQ(textOf("a"), "1");
  EXPECT_EQ(textOf("b"), "-") << "there's no second part, so the second child keeps its text";
  LoadContent(*panel, ",2,3", /*hasChildren=*/true);
  EXPECT_EQ(textOf("a"), "");
  EXPECT_EQ(textOf("b"), "2");
}

// A move takes 0.1 s per world unit, or 0.01 s per local unit, but no more than half a second.
TEST_F(SceneObjectExtensionsTest, LongerMovesTakeMoreTime) {
  auto object = SceneObject::Create("tile", &Stage::Scene());
  object->SetLocalPosition({0, 0});
  const Vec2 start = object->PositionInWorldUnits();
  auto secondsOf = [](const Tween& move) { return move.Length(); };
  EXPECT_FLOAT_EQ(secondsOf(DONaturalMove(*object, start + Vec2(0, 2))), 0.2f);
  EXPECT_FLOAT_EQ(secondsOf(DONaturalMove(*object, start + Vec2(10, 0))), 0.5f);
  EXPECT_FLOAT_EQ(secondsOf(DONaturalLocalMove(*object, {30, 0})), 0.3f);
  EXPECT_FLOAT_EQ(secondsOf(DONaturalLocalMove(*object, {80, 0})), 0.5f);
}

TEST_F(SceneObjectExtensionsTest, ObjectCanMoveAlongBothAxesAtTheSameTime) {
  auto object = SceneObject::Create("tile", &Stage::Scene());
  object->SetLocalPosition({0, 0});
  const Vec2 world = object->PositionInWorldUnits();
  DOTranslateY(*object, 1, 0.1f);
  DOTranslateX(*object, 2, 0.1f);
  app.Wait(0.3);
  EXPECT_EQ(object->PositionInWorldUnits(), world + Vec2(2, 1));
}

TEST_F(SceneObjectExtensionsTest, ChangingThePivotDoesntMoveTheObject) {
  auto object = SceneObject::Create("box", &Stage::Scene());
  object->SetSize({100, 50});
  object->SetPivot({0, 0});
  object->SetRotation(30);
  const auto cornersBefore = object->Corners();
  SetPivot(*object, {1, 1});
  EXPECT_EQ(object->Pivot(), Vec2(1, 1));
  for (int i = 0; i < 4; ++i) EXPECT_LT(Distance(object->Corners()[i], cornersBefore[i]), 0.01f);
}

TEST_F(SceneObjectExtensionsTest, DelayedCallsNeverRunImmediatelyOrWithoutTheirOwner) {
  auto owner = SceneObject::Create("owner", &Stage::Scene());
  int runs = 0;
  OnDelay(owner.Get(), 0, [&] { ++runs; });
  EXPECT_EQ(runs, 0);
  app.Frame();
  EXPECT_EQ(runs, 1);

  OnDelay(owner.Get(), 0.1, [&] { ++runs; });
  Destroy(owner);
  app.Wait(0.3);
  EXPECT_EQ(runs, 1);
}

TEST(SnapPosition, CentresAChildAsFarAsTheContentAllows) {
  AppDriver app;
  Layouts::SetSource([](auto&) {
    return R"(<scroll size="400 300"><object name="content" anchor="top" size="400 1000">
      <repeat count="10"><object name="row{i}" anchor="top" size="400 100"/></repeat></object></scroll>)";
  });
  auto view = Instantiate<ScrollView>({"List"}, &Stage::Scene());
  for (int i = 0; i < 10; ++i) view->content->Child(i)->SetAnchoredPosition({0, -100.f * float(i)});
  constexpr int viewHeight = 300, rowHeight = 100, contentHeight = 1000;
  constexpr int centreOfRowFive = 5 * rowHeight + rowHeight / 2;
  for (auto [row, y] : {std::pair{0, 0}, {5, centreOfRowFive - viewHeight / 2}, {9, contentHeight - viewHeight}}) {
    const Vec2 snapPosition = GetSnapToPositionToBringChildIntoView(*view, *view->content->Child(row));
    EXPECT_NEAR(snapPosition.y, y, 0.1) << row;
  }
}
