#include <gtest/gtest.h>

#include "engine/widgets/Toggle.h"
#include "support/AppDriver.h"
#include "ui/Slider.h"
#include "ui/keys/Keypad.h"

TEST(SliderTest, SlidesFreelyAndSnapsWhenItIsLetGo) {
  AppDriver app("gallery/Controls");  // from 0 to 10, with whole steps but for the time of a drag
  auto slider = app.Get<Slider>("slider");
  app.Press("slider/track/handle");
  app.MoveTo(slider->PositionOf(6.7f));
  EXPECT_NEAR(slider->Value(), 6.7f, 0.01f);
  app.Release();
  EXPECT_EQ(slider->Value(), 7);
  EXPECT_LT(Distance(slider->handle->object->Position(), slider->PositionOf(7)), 0.01f);

  app.TapAt(slider->PositionOf(1.8f));
  EXPECT_EQ(slider->Value(), 2);
  app.TapAt(slider->PositionOf(2.7f));  // still on the handle
  EXPECT_EQ(slider->Value(), 2);
  app.Drag("slider/track/handle", slider->PositionOf(14));
  EXPECT_EQ(slider->Value(), 10);
}

TEST(SliderTest, TheValueStaysInItsRange) {
  AppDriver app("ui/Slider");
  auto slider = app.Root()->Get<Slider>();
  std::vector<float> heard;
  slider->onChange.Add(slider.Get(), [&](float value) { heard.push_back(value); });
  slider->SetRange(1, 11);
  slider->SetValue(9.5f);
  slider->SetValue(9.5f);
  slider->SetMaximum(4);
  slider->SetMaximum(1);
  EXPECT_EQ(heard, (std::vector<float>{1, 9.5f, 4, 1}));
  EXPECT_LT(Distance(slider->handle->object->Position(), slider->PositionOf(1)), 0.01f);
}

TEST(SwitchTest, ItsWholeRowTakesTheTap) {
  AppDriver app("ui/Switch");
  app.TapAt(app.Root()->Position() + Vec2(-380, 50));
  EXPECT_TRUE(app.Root()->Get<Toggle>()->IsOn());
  EXPECT_TRUE(app.Root()->Find("track/mark")->IsActive());
}

TEST(ScriptKeypadTest, EveryFaceTypesItsDigit) {
  AppDriver app("gallery/Controls");
  auto keypad = app.Get<Keypad>("scripts");
  std::string typed;
  keypad->numberOverride = {keypad.Get(), [&](const std::string& key) { typed += key; }};
  for (const char* face : {"Superscript", "Subscript", "Script"}) {
    keypad->ShowFace(face);
    app.Frame();
    auto shown = app.Find("Digits4/0")->GetAllBelow<Text>();
    ASSERT_EQ(shown.size(), 1u);
    EXPECT_EQ(shown.front()->object->name, face);
    app.Tap("Digits3/7");
    app.Type("0");
    app.Tap("Point");
  }
  EXPECT_EQ(typed, "70.70.70.");
}
