#include <gtest/gtest.h>

#include "engine/objects/Stage.h"
#include "engine/widgets/Toggle.h"
#include "support/AppDriver.h"
#include "ui/CoverTab.h"
#include "ui/ProgressBar.h"
#include "ui/Slider.h"
#include "ui/keys/Keypad.h"

TEST(SliderTest, SlidesFreelyAndSnapsWhenReleased) {
  AppDriver app("gallery/Controls");  // the slider goes from 0 to 10 in whole steps, except during a drag
  auto slider = app.Get<Slider>("slider");
  app.Press("slider/track/handle");
  app.MoveTo(slider->PositionOfValue(6.7f));
  EXPECT_NEAR(slider->Value(), 6.7f, 0.01f);
  app.Release();
  EXPECT_EQ(slider->Value(), 7) << "the nearest whole number";
  EXPECT_LT(Distance(slider->handle->object->Position(), slider->PositionOfValue(7)), 0.01f);

  app.TapAt(slider->PositionOfValue(1.8f));
  EXPECT_EQ(slider->Value(), 2);
  app.TapAt(slider->PositionOfValue(2.7f));  // this is near enough to hit the handle
  EXPECT_EQ(slider->Value(), 2);
  app.Drag("slider/track/handle", slider->PositionOfValue(14));
  EXPECT_EQ(slider->Value(), 10);
}

TEST(SliderTest, ReportsTheChangesThatKeepItsValueInRange) {
  AppDriver app("ui/Slider");  // its value is 0
  auto slider = app.Root()->Get<Slider>();
  std::vector<float> reportedValues;
  slider->onChange.Add(slider.Get(), [&](float value) { reportedValues.push_back(value); });
  slider->SetRange(1, 11);  // raises the value to 1
  slider->SetValue(9.5f);
  slider->SetValue(9.5f);  // changes nothing, so it isn't reported
  slider->SetMaximum(4);
  slider->SetMaximum(1);
  EXPECT_EQ(reportedValues, (std::vector<float>{1, 9.5f, 4, 1}));
  EXPECT_LT(Distance(slider->handle->object->Position(), slider->PositionOfValue(1)), 0.01f);
}

TEST(SwitchTest, CanBeTappedAnywhereInItsRow) {
  AppDriver app("ui/Switch");
  const Vec2 leftEndOfRow = app.Root()->Position() + Vec2(-380, 50);
  app.TapAt(leftEndOfRow);
  EXPECT_TRUE(app.Root()->Get<Toggle>()->IsOn());
  EXPECT_TRUE(app.Root()->Find("track/mark")->IsActive());
}

namespace {
// A keypad whose digits can be normal, or small and raised or lowered.
struct ScriptKeypadTest : testing::Test {
  AppDriver app{"gallery/Controls"};
  Ref<Keypad> keypad = app.Get<Keypad>("scripts");
  const std::vector<std::string> layouts = {"Superscript", "Subscript", "Script"};
};
}  // namespace

TEST_F(ScriptKeypadTest, KeysShowOnlyTheCaptionOfTheLayout) {
  for (const std::string& layout : layouts) {
    keypad->ShowLayout(layout);
    const std::vector<Ref<Text>> visibleCaptions = app.Find("Digits4/0")->GetAllInSubtree<Text>();
    ASSERT_EQ(visibleCaptions.size(), 1u);
    EXPECT_EQ(visibleCaptions.front()->object->name, layout);
  }
}

TEST_F(ScriptKeypadTest, TypesTheSameInEachLayout) {
  std::string typed;
  keypad->numberOverride = {keypad.Get(), [&](const std::string& key) { typed += key; }};
  for (const std::string& layout : layouts) {
    keypad->ShowLayout(layout);
    app.Frame();
    app.Tap("Digits3/7");
    app.Type("0");  // on a real keyboard
    app.Tap("Point");
  }
  EXPECT_EQ(typed, "70.70.70.");
}

TEST(ProgressBarTest, ShowsItsProgress) {
  AppDriver app("ui/ProgressBar");
  auto bar = app.Root()->Get<ProgressBar>();
  constexpr float hidden = 0, barWidth = 800;
  constexpr float minWidth = 48;  // a narrower bar would lose its round ends
  struct Case {
    int progress, maximum;
    std::string text;
    float width;
    bool isFull;
  };
  const Case cases[] = {{3, 10, "3 out of 10", 0.3f * barWidth, false}, {12, 10, "10 out of 10", barWidth, true},
                        {0, 10, "0 out of 10", hidden, false},          {1, 100, "1 out of 100", minWidth, false},
                        {10, 10, "10 out of 10", barWidth, true},       {2, 0, "0 out of 0", hidden, false}};
  for (const auto& [progress, maximum, text, width, isFull] : cases) {
    bar->UpdateProgress(progress, maximum);
    EXPECT_EQ(bar->completionText->GetText(), text);
    EXPECT_EQ(bar->progressFill->object->ActiveSelf(), width > hidden) << text;
    if (width > hidden) EXPECT_FLOAT_EQ(bar->progressFill->object->Width(), width);
    EXPECT_EQ(bar->completionIcon->ActiveSelf(), isFull) << text;
  }
}

TEST(ProgressBarTest, AcceptsAFractionAndWorksWithoutTextOrIcon) {
  AppDriver app("ui/ProgressBar");
  auto bar = app.Root()->Get<ProgressBar>();
  Destroy(*bar->completionText->object);
  Destroy(*bar->completionIcon);
  constexpr float barWidth = 800;
  for (auto [fraction, clampedFraction] : {std::pair(0.25f, 0.25f), {7, 1}, {-1, 0}, {NAN, 0}}) {
    bar->SetFraction(fraction);
    EXPECT_EQ(bar->Fraction(), clampedFraction);
    const SceneObject& fill = *bar->progressFill->object;
    const float visibleWidth = fill.ActiveSelf() ? fill.Width() : 0;
    EXPECT_EQ(visibleWidth, clampedFraction * barWidth);
  }
  bar->UpdateProgress(1, 2);
  EXPECT_EQ(bar->Fraction(), 0.5f);
}

TEST(ProgressBarTest, KeepsItsFractionWhenItsWidthChanges) {
  AppDriver app("ui/ProgressBar");
  auto bar = app.Root()->Get<ProgressBar>();
  bar->SetFraction(0.5f);
  bar->progressFill->object->Parent()->SetWidth(400);
  app.Wait(0.1);
  EXPECT_FLOAT_EQ(bar->progressFill->object->Width(), 200);
  EXPECT_FLOAT_EQ(bar->progressFill->object->AnchoredPosition().x, 100) << "its middle, as it starts at the left end";
}

namespace {
// The tab covers everything while it's at `rightEnd`, and nothing at `leftEnd`.
struct CoverTabTest : testing::Test {
  static constexpr float leftEnd = 600, rightEnd = 1000, rowY = 500;
  AppDriver app;
  Ref<Image> cover = SceneObject::Create("cover", &Stage::Scene())->Add<Image>();
  Ref<SceneObject> object = SceneObject::Create("tab", &Stage::Scene());
  Ref<CoverTab> tab;

  CoverTabTest() {
    object->Add<Image>();
    object->SetPosition({rightEnd, rowY});
    tab = object->Add<CoverTab>();
    tab->cover = cover;
    tab->coverWidth = (rightEnd - leftEnd) / Stage::CanvasUnitsPerWorldUnit();
    tab->minX = leftEnd / Stage::CanvasUnitsPerWorldUnit();
    tab->maxX = rightEnd / Stage::CanvasUnitsPerWorldUnit();
    app.Frame();
  }
  float CoveredFraction() const { return cover->Fill(); }
};
}  // namespace

TEST_F(CoverTabTest, UncoversAsFarAsItIsDragged) {
  const float threeQuartersToTheLeft = 700, farAboveTheRow = 900;
  app.Drag("tab", Vec2(threeQuartersToTheLeft, farAboveTheRow));
  EXPECT_NEAR(CoveredFraction(), 0.25f, 0.001f);
  EXPECT_NEAR(object->Position().x, threeQuartersToTheLeft, 0.1f);
  EXPECT_NEAR(object->Position().y, rowY, 0.1f) << "it only moves sideways";

  const float beyondTheLeftEnd = 100;
  app.Drag("tab", Vec2(beyondTheLeftEnd, rowY));
  EXPECT_FLOAT_EQ(CoveredFraction(), 0);
}

TEST_F(CoverTabTest, IgnoresDragsWhileItIsShifted) {
  tab->shifted = true;
  app.Drag("tab", Vec2(leftEnd, rowY));
  EXPECT_FLOAT_EQ(CoveredFraction(), 1);
}
