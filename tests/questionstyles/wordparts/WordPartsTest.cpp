#include <gtest/gtest.h>

#include "engine/values/Chars.h"
#include "questionstyles/StyleDriver.h"
#include "questionstyles/wordparts/QSAffix.h"
#include "questionstyles/wordparts/QSAnaPW.h"
#include "questionstyles/wordparts/QSSyl.h"

// The affix is in blue until the word has been marked as right.
static std::string Blue(const std::string& affix) { return "<color=#0085fdff>" + affix + "</color>"; }

TEST(AffixTest, OnlyOneAffixAtATimeIsJoinedToTheWord) {
  StyleDriver child({.question = "help", .question_type = "suffix", .a = "ful|ness|ment"}, "spell");
  const Ref<Text> word = child.Style<QSAffix>().wordLabel;
  child.Tap("ness");
  for (int doubleTap = 0; doubleTap < 2; ++doubleTap) child.TapAt(child.Find("ful")->CanvasCentre());
  EXPECT_EQ(word->GetText(), "help" + Blue("ful"));

  child.Tap("ful");  // takes it off again
  EXPECT_EQ(word->GetText(), "help");
  child.Tap("doneButton");
  EXPECT_FALSE(child.HasAnswered()) << "there's no affix to mark";
}

TEST(AffixTest, RightWordIsShownForASecondAndIgnoresTaps) {
  StyleDriver child({.question = "help", .question_type = "suffix", .a = "ful|ness|ment"}, "spell");
  child.Tap("ful");
  child.Tap("doneButton");
  child.Tap("ness");
  EXPECT_EQ(child.Style<QSAffix>().wordLabel->GetText(), "helpful");
  EXPECT_FALSE(child.HasAnswered());
  child.Wait(1);
  EXPECT_TRUE(child.IsCorrect());
}

TEST(AffixTest, AffixesAreInTheMiddle) {
  StyleDriver child({.question = "help", .question_type = "suffix", .a = "ful|ness|ment"}, "spell");
  float sumOfPositions = 0;  // relative to the middle
  for (const char* affix : {"ful", "ness", "ment"}) sumOfPositions += child.Find(affix)->LocalPosition().x;
  EXPECT_NEAR(sumOfPositions, 0, 0.1);
}

TEST(AnaPWTest, AllWheelsOfferTheSameLetters) {
  for (auto [code, letterCount] : {std::pair("anapw", 4u), {"anapwwe", 7u}}) {  // the second has extra letters
    StyleDriver child({.question = "book", .question_type = code}, "spell");
    std::vector<std::string> lettersByWheel;
    for (const Ref<PickerWheel>& wheel : child.style->object->GetAllInSubtree<PickerWheel>()) {
      std::string& letters = lettersByWheel.emplace_back();
      for (const Ref<Text>& label : wheel->pickerWheelContent->GetAllInSubtree<Text>()) letters += label->GetText();
    }
    const std::string letters = lettersByWheel.at(0);
    EXPECT_EQ(lettersByWheel, std::vector(4, letters));
    EXPECT_EQ(letters.size(), letterCount);
    EXPECT_GE(std::ranges::count(letters, 'o'), 2) << "\"book\" needs two";
  }
}

TEST(AnaPWTest, VisibleLetterCountsEvenIfTheWheelIsStillTurning) {
  StyleDriver child({.question = "ab", .question_type = "anapw"}, "spell");
  const std::vector<Ref<PickerWheel>> wheels = child.style->object->GetAllInSubtree<PickerWheel>();
  child.Settle();
  // All wheels show the same letter, so the first or the second one is right already.
  const bool isFirstRight = wheels.at(0)->currentlySelectedItemText->GetText() == "a";
  const Ref<PickerWheel> wrongWheel = wheels.at(isFirstRight ? 1 : 0);
  Input::ReportPointerMoved(Input::mouse, wrongWheel->object->CanvasCentre());
  Input::ReportWheelTurned({0, 1});
  child.Wait(0.3);

  child.Tap("doneButton");
  child.Wait(1.2);
  EXPECT_TRUE(child.IsCorrect());
}

TEST(AnaPWTest, AnswerCountsAfterTheLastWheelHasBounced) {
  StyleDriver child({.question = "ooo", .question_type = "anapw"}, "spell");
  child.Tap("doneButton");
  child.Wait(1.3);
  child.Picture("anapw-right");
  EXPECT_FALSE(child.HasAnswered());
  child.Wait(0.3);
  EXPECT_TRUE(child.IsCorrect());
}

namespace {
struct CuttingChild : StyleDriver {
  CuttingChild(const char* word, const char* splits, bool inAssessment = false)
      : StyleDriver({.question = word, .question_type = "syl", .a = splits}, "spell", TestWindowKind(), inAssessment) {}

  // `way` is the stroke's length and direction. The label has a space before and after each letter.
  void Cut(int afterLetters, Vec2 way = {0, -240}) {
    const Ref<Text> word = Style<QSSyl>().wordLabel;
    const Vec2 space = word->Layout().Characters().at(2 * afterLetters).box.Centre();
    const Vec2 middle = word->object->LocalToCanvas().Point(space);
    Drag(middle - way / 2, middle + way / 2);
  }
  std::string Syllables() { return Chars::Join(Style<QSSyl>().Syllables(), "|"); }
};
}  // namespace

TEST(SylTest, OnlyALongDownwardStrokeInsideTheWordCuts) {
  CuttingChild child("butter", "but|ter,butt|er");
  const Vec2 tooFlat(240, -100);
  const Vec2 upwards(0, 240);
  const Vec2 tooShort(0, -80);
  for (Vec2 way : {tooFlat, upwards, tooShort}) child.Cut(3, way);
  for (int edgeOfWord : {0, 6}) child.Cut(edgeOfWord);
  EXPECT_EQ(child.Syllables(), "");

  child.Cut(4, {200, -200});
  child.Cut(4);  // the word is already cut there
  EXPECT_EQ(child.Syllables(), "butt|er");
  child.Picture("syl-cut");
  child.Tap("doneButton");
  EXPECT_TRUE(child.IsCorrect());

  child.Cut(1);  // too late
  EXPECT_EQ(child.Syllables(), "butt|er");
}

TEST(SylTest, RightCutsStayAfterAMistake) {
  struct Case {
    std::vector<int> cuts;  // the number of letters before each
    const char* left;       // the syllables after the mistake
    bool inAssessment = false;
  };
  const Case cases[] = {
      {{2, 5}, "ba|nana"},                          // the first cut is right
      {{3, 4}, "bana|na"},                          // the second cut is right
      {{1, 5}, "banana"},                           // both are wrong, so the word is in one piece
      {{1, 2, 4}, ""},                              // too many cuts, so the child starts from the beginning
      {{1, 5}, "b|anan|a", /*inAssessment=*/true},  // the placement test doesn't show which cuts are wrong
  };
  for (const Case& example : cases) {
    CuttingChild child("banana", "ba|na|na", example.inAssessment);
    for (int cut : example.cuts) child.Cut(cut);
    child.Tap("doneButton");
    EXPECT_TRUE(child.IsWrong());
    EXPECT_EQ(child.Syllables(), example.left);
    EXPECT_EQ(child.Style<QSSyl>().doneButton->Interactable(), example.inAssessment);
  }
}

TEST(SylTest, SpaceInTheWordBelongsToNoSyllable) {
  for (int afterLetters : {4, 3}) {  // after the space, and before it
    CuttingChild child("ice cream", "ice|cream");
    child.Cut(afterLetters);
    EXPECT_EQ(child.Syllables(), "ice|cream");
    child.Tap("doneButton");
    EXPECT_TRUE(child.IsCorrect());
  }
}
