#include <gtest/gtest.h>

#include "questionstyles/StyleDriver.h"

// Returns the point on the clock face to which the minute hand points at this time.
static Hand::Target OnFace(StyleDriver& child, float minutes, float radius = 150) {
  const float angle = minutes * std::numbers::pi_v<float> / 30;
  return child.Find("clock")->LocalToCanvas().Point(Vec2(std::sin(angle), std::cos(angle)) * radius);
}

TEST(QSClockTest, FourMinutesOffIsStillRightEvenAcrossTwelve) {
  struct Case {
    std::string asked, start;  // hours|minutes
    std::vector<float> way;    // where the finger goes, in minutes on the clock face
    bool isCorrect;
    float radius = 150;  // the finger's distance from the middle
  };
  const Case cases[] = {
      {"0|30", "11|50", {50, 58, 6, 16, 25.5f}, true},   // 12:26 is close enough
      {"0|30", "11|50", {50, 58, 6, 16, 24.5f}, false},  // 12:25 is five minutes off
      {"12|0", "11|50", {50, 57.5f}, true},              // 11:58 is close to 12:00
      {"-1|-5", "12|10", {10, 2, 55}, true},             // back to 11:55, which is what the negative numbers mean
      {"3|30", "2|20", {20, 30}, false},                 // 2:30, an hour too early
      {"3|14", "2|46", {46, 14}, true, 40},  // near the middle, where a finger quickly turns the hand by many minutes
      {"2|46", "3|14", {14, 46}, true, 40},
  };
  for (const Case& example : cases) {
    StyleDriver child({.question_type = "clock", .a = example.asked, .b = example.start});
    std::vector<Hand::Target> stroke;
    for (float minutes : example.way) stroke.push_back(OnFace(child, minutes, example.radius));
    child.Stroke(stroke);
    child.Tap("doneButton");
    EXPECT_EQ(child.IsCorrect(), example.isCorrect) << example.asked << " with " << example.way.back();
  }
}

TEST(QSClockTest, FingerThatSlidesOntoTheHandMovesIt) {
  StyleDriver child({.question_type = "clock", .a = "3|15", .b = "3|0"});
  child.Tap("doneButton");
  EXPECT_FALSE(child.HasAnswered());
  // Touches the clock face at 50 minutes, and reaches the hand at 0.
  child.Stroke({OnFace(child, 50), OnFace(child, 0), OnFace(child, 8), OnFace(child, 15)});
  child.Tap("doneButton");
  EXPECT_TRUE(child.IsCorrect());
}

TEST(QSClockTest, DoneButtonShakesAfterAMistakeExceptInThePlacementTest) {
  for (bool inAssessment : {false, true}) {
    StyleDriver child({.question_type = "clock", .a = "3|30", .b = "3|0"}, "maths", TestWindowKind(), inAssessment);
    child.Stroke({OnFace(child, 0), OnFace(child, 8)});
    const Ref<SceneObject> doneButton = child.Find("doneButton");
    const Vec2 restPosition = doneButton->Position();

    child.Tap("doneButton");
    child.Frame();
    const bool isShaking = doneButton->Position() != restPosition;
    EXPECT_EQ(isShaking, !inAssessment);
    child.Settle();
    EXPECT_LT(Distance(doneButton->Position(), restPosition), 0.1f);
    EXPECT_TRUE(child.IsWrong());
  }
}

TEST(QSClockAddTest, FullRomanNumeralSelectsTheNextBlank) {
  // The clock has no 13, so only IV and IX are missing.
  StyleDriver child({.question_type = "clockadd", .a = "4, 9, 13", .c = "roman"});
  auto typed = [&](const char* hour) { return child.Find(hour)->GetInSubtree<Text>()->GetText(); };
  child.Type("iv");
  child.Tap("doneButton");
  EXPECT_FALSE(child.HasAnswered()) << "the IX is still missing";

  child.Type("ixi");  // the last letter goes to the IV again, but there's no number IVI
  EXPECT_EQ(typed("labels/4"), "IV");
  EXPECT_EQ(typed("labels/9"), "IX");
}

TEST(QSClockAddTest, TabReturnsToTheFirstBlankToCorrectIt) {
  StyleDriver child({.question_type = "clockadd", .a = "4, 9", .c = "roman"});
  child.Type("ivix");
  child.Tap("labels/9");
  child.PressKey(Key::Tab);
  child.PressKey(Key::Backspace);
  EXPECT_EQ(child.Find("labels/4")->GetInSubtree<Text>()->GetText(), "I");
  child.PressKey(Key::Return);
  EXPECT_TRUE(child.IsWrong());

  child.Type("v");
  child.PressKey(Key::Return);
  EXPECT_TRUE(child.IsCorrect());
}

TEST(QSClockAddTest, TabAfterAFullBlankSkipsNone) {
  StyleDriver child({.question_type = "clockadd", .a = "1, 7, 12"});
  for (const char* hour : {"1", "7", "12"}) {
    child.Type(hour);
    child.PressKey(Key::Tab);
    child.Wait(0.3);
  }
  child.PressKey(Key::Return);
  EXPECT_TRUE(child.IsCorrect());
}

TEST(QSClockAddTest, TabContinuesFromTheTappedBlank) {
  StyleDriver child({.question_type = "clockadd", .a = "1, 7, 12"});
  child.Type("1");  // the caret moves on to 7
  child.Tap("labels/1");
  child.PressKey(Key::Tab);
  child.Type("712");
  child.PressKey(Key::Return);
  EXPECT_TRUE(child.IsCorrect());
}
