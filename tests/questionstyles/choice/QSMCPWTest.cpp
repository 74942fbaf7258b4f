#include <gmock/gmock.h>

#include "questionstyles/StyleDriver.h"
#include "questionstyles/choice/QSMCPW.h"

static const Question mistake{.question = "mistake", .question_type = "mcpw", .a = "mis|mistayk|| |misteak"};

static std::vector<std::string> OptionsOnWheel(StyleDriver& child) {
  std::vector<std::string> options;
  for (const Ref<SceneObject>& item : child.Style<QSMCPW>().pickerWheel->pickerWheelContent->Children())
    if (item->name.starts_with("pickerWheelOption")) options.push_back(item->GetInSubtree<Text>()->GetText());
  return options;
}

TEST(QSMCPWTest, WheelCanBeTurnedByTouch) {
  StyleDriver child(mistake, "spell");
  child.Wait(0.3);
  EXPECT_THAT(OptionsOnWheel(child), testing::UnorderedElementsAre("mistake", "mistayk", "misteak"));
  child.Tap("doneButton");
  EXPECT_FALSE(child.HasAnswered());

  QSMCPW& style = child.Style<QSMCPW>();
  for (const Ref<SceneObject>& item : style.pickerWheel->pickerWheelContent->Children()) {
    if (!item->name.starts_with("pickerWheelOption")) continue;
    Vec2 middle = style.pickerWheel->object->Position();
    child.Press("pickerWheel");
    child.MoveTo(middle + Vec2(0, middle.y - item->Position().y));
    child.Release();
    child.Wait(0.4);
    child.Tap("doneButton");
    EXPECT_EQ(child.IsCorrect(), item->GetInSubtree<Text>()->GetText() == "mistake");
  }
}

TEST(QSMCPWTest, ArrowsTurnTheWheelByOneAndKeepTurningWhileHeld) {
  StyleDriver child(mistake, "spell");
  child.Wait(0.3);
  const Ref<PickerWheel> wheel = child.Style<QSMCPW>().pickerWheel;
  auto place = [&] { return wheel->currentlySelectedItem->SiblingIndex(); };
  auto after = [&](const char* arrow) {
    child.Tap(arrow);
    child.Wait(0.5);
    return place();
  };
  const int first = after("downArrow");
  EXPECT_EQ(after("downArrow"), first + 1);
  EXPECT_EQ(after("upArrow"), first);
  const Vec2 down = child.Find("downArrow")->CanvasCentre(), up = child.Find("upArrow")->CanvasCentre();
  child.Drag(down, down + Vec2(0, 160));
  child.Wait(0.5);
  EXPECT_EQ(place(), first + 1);
  child.Drag(up, up + Vec2(12, 24));  // a tap during which the finger slides
  child.Wait(0.5);
  EXPECT_EQ(place(), first);
}

TEST(QSMCPWTest, WheelCanBeTurnedByKeys) {
  StyleDriver child(mistake, "spell");
  child.PressKey(Key::Return);
  EXPECT_FALSE(child.HasAnswered());
  for (int i = 0; i < 4; ++i) child.PressKey(Key::Up);
  int right = 0;
  for (int i = 0; i < 3; ++i) {
    child.PressKey(Key::Return);
    right += child.IsCorrect();
    child.PressKey(Key::Down);
  }
  EXPECT_EQ(right, 1);
}

TEST(QSMCPWTest, VisibleOptionCountsEvenIfTheWheelIsStillTurning) {
  StyleDriver child(mistake, "spell");
  child.Wait(0.3);
  const Ref<PickerWheel> wheel = child.Style<QSMCPW>().pickerWheel;
  Input::ReportPointerMoved(Input::mouse, wheel->object->CanvasCentre());
  Input::ReportWheelTurned({0, -1});
  child.Wait(0.3);
  child.Tap("doneButton");
  EXPECT_EQ(child.IsCorrect(), wheel->currentlySelectedItemText->GetText() == "mistake");
}
