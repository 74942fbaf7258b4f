#include <gtest/gtest.h>

#include "engine/objects/Layouts.h"
#include "support/AppDriver.h"
#include "ui/CoverTab.h"
#include "ui/ProgressBar.h"
#include "ui/forms/SlideInputField.h"

TEST(ProgressBarTest, ShowsHowFarItIs) {
  AppDriver app("ui/ProgressBar");
  auto bar = app.Root()->Get<ProgressBar>();
  struct Case {
    int current, most;
    std::string text;
    float width;  // 0: hidden
    bool isFull;
  };
  const Case cases[] = {{3, 10, "3 out of 10", 240, false},  {12, 10, "10 out of 10", 800, true},
                        {0, 10, "0 out of 10", 0, false},    {1, 100, "1 out of 100", 48, false},
                        {10, 10, "10 out of 10", 800, true}, {2, 0, "0 out of 0", 0, false}};
  for (const Case& one : cases) {
    bar->UpdateProgress(one.current, one.most);
    EXPECT_EQ(bar->completionText->GetText(), one.text);
    EXPECT_EQ(bar->progressFill->object->ActiveSelf(), one.width > 0) << one.text;
    if (one.width > 0) EXPECT_FLOAT_EQ(bar->progressFill->object->Width(), one.width);
    EXPECT_EQ(bar->completionIcon->ActiveSelf(), one.isFull) << one.text;
  }
}

TEST(ProgressBarTest, TakesAFractionAndNeedsNoTextOrIcon) {
  AppDriver app("ui/ProgressBar");
  auto bar = app.Root()->Get<ProgressBar>();
  Destroy(*bar->completionText->object);
  Destroy(*bar->completionIcon);
  for (auto [given, shown] : {std::pair(0.25f, 0.25f), {7, 1}, {-1, 0}, {NAN, 0}}) {
    bar->SetFraction(given);
    EXPECT_EQ(bar->Fraction(), shown);
    EXPECT_EQ(bar->progressFill->object->ActiveSelf() ? bar->progressFill->object->Width() : 0, shown * 800);
  }
  bar->UpdateProgress(1, 2);
  EXPECT_EQ(bar->Fraction(), 0.5f);
}

TEST(CoverTabTest, UncoversAsFarAsItIsDragged) {
  AppDriver app;
  auto cover = SceneObject::Create("cover", &Stage::Scene())->Add<Image>();
  auto object = SceneObject::Create("tab", &Stage::Scene());
  object->Add<Image>();
  auto tab = object->Add<CoverTab>();
  tab->cover = cover;
  tab->coverWidth = 400 / Stage::WorldUnit();
  tab->minX = 600 / Stage::WorldUnit();
  tab->maxX = 1000 / Stage::WorldUnit();
  object->SetPosition({1000, 500});
  app.Frame();
  app.Drag("tab", Vec2(700, 900));  // over nothing
  EXPECT_NEAR(tab->cover->Fill(), 0.25f, 0.001f);
  EXPECT_NEAR(object->Position().x, 700, 0.1f);
  EXPECT_NEAR(object->Position().y, 500, 0.1f);
  app.Drag("tab", Vec2(100, 500));
  EXPECT_FLOAT_EQ(tab->cover->Fill(), 0);
  tab->shifted = true;
  app.Drag("tab", Vec2(1000, 500));
  EXPECT_FLOAT_EQ(tab->cover->Fill(), 0);
}

TEST(SlideInputFieldTest, LiftsTheFormAboveTheKeyboardAndBringsItBack) {
  AppDriver app;
  auto form = SceneObject::Create("form", &Stage::Scene());
  auto field = SceneObject::Create("field", form.Get());
  field->SetSize({400, 100});
  form->SetPosition({900, 500});
  field->SetPosition({900, 200});
  auto slide = form->Add<SlideInputField>();
  slide->canvas = SceneObject::Create("canvas", &Stage::Scene());
  slide->canvas->SetSize(Stage::Size());
  slide->canvas->SetPosition(Stage::Size() / 2);
  slide->container = form;
  app.Frame();
  slide->activeInputField = field;
  slide->inputFieldActive = true;
  app.Wait(1);
  EXPECT_NEAR(form->Position().y, 500, 0.1) << "there is no keyboard on the screen";

  slide->createTestKeyboard = true;
  slide->relativeKeyboardHeight = 400;
  app.Wait(1.5);
  EXPECT_NEAR(field->Position().y - field->Height(), 400, 6);
  slide->inputFieldActive = false;
  app.Wait(1);
  EXPECT_NEAR(form->Position().y, 500, 6);
}
