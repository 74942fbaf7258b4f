#include <gmock/gmock.h>

#include "questionstyles/StyleDriver.h"
#include "questionstyles/choice/QSMCPW.h"

static const Question mistake{.question = "mistake", .question_type = "mcpw", .a = "mis|mistayk|| |misteak"};

// Returns the wheel's items without the "?" and the empty ones at both ends.
static std::vector<Ref<SceneObject>> OptionsOnWheel(StyleDriver& child) {
  std::vector<Ref<SceneObject>> options = child.Style<QSMCPW>().pickerWheel->pickerWheelContent->Children();
  std::erase_if(options, [](const auto& item) { return !item->name.starts_with("pickerWheelOption"); });
  return options;
}

static std::string TextOn(const Ref<SceneObject>& option) { return option->GetInSubtree<Text>()->GetText(); }

TEST(QSMCPWTest, WheelCanBeTurnedByTouch) {
  StyleDriver child(mistake, "spell");
  child.Wait(0.3);
  const std::vector<Ref<SceneObject>> options = OptionsOnWheel(child);
  std::vector<std::string> words;
  for (const Ref<SceneObject>& option : options) words.push_back(TextOn(option));
  EXPECT_THAT(words, testing::UnorderedElementsAre("mistake", "mistayk", "misteak"));
  child.Tap("doneButton");
  EXPECT_FALSE(child.HasAnswered()) << "no word has been chosen";

  for (const Ref<SceneObject>& option : options) {
    const Vec2 middle = child.Style<QSMCPW>().pickerWheel->object->Position();
    child.Press("pickerWheel");
    child.MoveTo(middle + Vec2(0, middle.y - option->Position().y));
    child.Release();
    child.Wait(0.4);
    child.Tap("doneButton");
    EXPECT_EQ(child.IsCorrect(), TextOn(option) == "mistake");
  }
}

TEST(QSMCPWTest, WordIsOnTheWheelIfThereIsASpaceAfterMis) {
  StyleDriver child({.question = "friend", .question_type = "mcpw", .a = "mis |freind|frend"}, "spell");
  std::vector<std::string> words;
  for (const Ref<SceneObject>& option : OptionsOnWheel(child)) words.push_back(TextOn(option));
  EXPECT_THAT(words, testing::UnorderedElementsAre("friend", "freind", "frend"));
}

TEST(QSMCPWTest, ArrowsTurnTheWheelByOneAndCanDragIt) {
  StyleDriver child(mistake, "spell");
  child.Wait(0.3);
  const Ref<PickerWheel> wheel = child.Style<QSMCPW>().pickerWheel;
  auto selectedIndex = [&] { return wheel->currentlySelectedItem->SiblingIndex(); };
  auto tap = [&](const char* arrow) {
    child.Tap(arrow);
    child.Wait(0.5);
  };
  auto drag = [&](const char* arrow, Vec2 way) {
    const Vec2 start = child.Find(arrow)->CanvasCentre();
    child.Drag(start, start + way);
    child.Wait(0.5);
  };

  tap("downArrow");
  const int first = selectedIndex();
  tap("downArrow");
  EXPECT_EQ(selectedIndex(), first + 1);
  tap("upArrow");
  EXPECT_EQ(selectedIndex(), first);

  drag("downArrow", {0, 160});  // pulls the wheel up by one word
  EXPECT_EQ(selectedIndex(), first + 1);
  drag("upArrow", {12, 24});  // a tap during which the finger slides
  EXPECT_EQ(selectedIndex(), first);
}

TEST(QSMCPWTest, WheelCanBeTurnedByKeys) {
  StyleDriver child(mistake, "spell");
  child.PressKey(Key::Return);
  EXPECT_FALSE(child.HasAnswered());

  for (int presses = 0; presses < 4; ++presses) child.PressKey(Key::Up);  // to the first option
  int correctCount = 0;
  for (int option = 0; option < 3; ++option) {
    child.PressKey(Key::Return);
    if (child.IsCorrect()) ++correctCount;
    child.PressKey(Key::Down);
  }
  EXPECT_EQ(correctCount, 1);
}

TEST(QSMCPWTest, VisibleOptionCountsEvenIfTheWheelIsStillTurning) {
  StyleDriver child(mistake, "spell");
  child.Wait(0.3);
  const Ref<PickerWheel> wheel = child.Style<QSMCPW>().pickerWheel;
  Input::ReportPointerMoved(Input::mouse, wheel->object->CanvasCentre());
  Input::ReportWheelTurned({0, -1});
  child.Wait(0.3);
  ASSERT_NE(wheel->pickerWheelScrollView->Velocity(), Vec2()) << "the wheel has already stopped";

  const std::string visibleWord = TextOn(wheel->GetMostOverlappingItem());
  child.Tap("doneButton");
  EXPECT_EQ(wheel->currentlySelectedItemText->GetText(), visibleWord);
  EXPECT_EQ(child.IsCorrect(), visibleWord == "mistake");
}
