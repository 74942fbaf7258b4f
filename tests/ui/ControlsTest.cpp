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

TEST(SliderTest, TheValueStaysInItsRange) {
  AppDriver app("ui/Slider");
  auto slider = app.Root()->Get<Slider>();
  std::vector<float> reportedValues;
  slider->onChange.Add(slider.Get(), [&](float value) { reportedValues.push_back(value); });
  slider->SetRange(1, 11);
  slider->SetValue(9.5f);
  slider->SetValue(9.5f);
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

TEST(ScriptKeypadTest, EveryScriptKeyTypesItsDigit) {
  AppDriver app("gallery/Controls");
  auto keypad = app.Get<Keypad>("scripts");
  std::string typed;
  keypad->numberOverride = {keypad.Get(), [&](const std::string& key) { typed += key; }};
  for (const char* layout : {"Superscript", "Subscript", "Script"}) {
    keypad->ShowLayout(layout);
    app.Frame();
    const std::vector<Ref<Text>> captions = app.Find("Digits4/0")->GetAllInSubtree<Text>();
    ASSERT_EQ(captions.size(), 1u);
    EXPECT_EQ(captions.front()->object->name, layout);
    app.Tap("Digits3/7");
    app.Type("0");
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
  EXPECT_FLOAT_EQ(bar->progressFill->object->AnchoredPosition().x, 100);
}

TEST(CoverTabTest, UncoversAsFarAsItIsDragged) {
  AppDriver app;
  auto cover = SceneObject::Create("cover", &Stage::Scene())->Add<Image>();
  auto object = SceneObject::Create("tab", &Stage::Scene());
  object->Add<Image>();
  auto tab = object->Add<CoverTab>();
  tab->cover = cover;
  tab->coverWidth = 400 / Stage::CanvasUnitsPerWorldUnit();
  tab->minX = 600 / Stage::CanvasUnitsPerWorldUnit();
  tab->maxX = 1000 / Stage::CanvasUnitsPerWorldUnit();
  object->SetPosition({1000, 500});
  app.Frame();

  app.Drag("tab", Vec2(700, 900));  // released over an empty area
  EXPECT_NEAR(tab->cover->Fill(), 0.25f, 0.001f) << "the tab goes from 600 to 1000";
  EXPECT_NEAR(object->Position().x, 700, 0.1f);
  EXPECT_NEAR(object->Position().y, 500, 0.1f);
  app.Drag("tab", Vec2(100, 500));
  EXPECT_FLOAT_EQ(tab->cover->Fill(), 0);

  tab->shifted = true;
  app.Drag("tab", Vec2(1000, 500));
  EXPECT_FLOAT_EQ(tab->cover->Fill(), 0);
}
