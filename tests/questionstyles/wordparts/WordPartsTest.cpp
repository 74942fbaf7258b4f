#include <gtest/gtest.h>

#include "engine/values/Chars.h"
#include "questionstyles/StyleDriver.h"
#include "questionstyles/wordparts/QSAffix.h"
#include "questionstyles/wordparts/QSAnaPW.h"
#include "questionstyles/wordparts/QSSyl.h"

TEST(AffixTest, OnlyOneAffixAtATimeIsJoinedToTheWord) {
  StyleDriver child({.question = "help", .question_type = "suffix", .a = "ful|ness|ment"}, "spell");
  const Ref<Text> word = child.Style<QSAffix>().wordLabel;
  EXPECT_NEAR(child.Find("ful")->LocalPosition().x + child.Find("ness")->LocalPosition().x,
              -child.Find("ment")->LocalPosition().x, 0.1);
  child.Tap("ness");
  for (int doubleTap = 0; doubleTap < 2; ++doubleTap) child.TapAt(child.Find("ful")->CanvasCentre());
  EXPECT_EQ(word->GetText(), "help<color=#0085fdff>ful</color>");
  child.Tap("ful");
  EXPECT_EQ(word->GetText(), "help");
  child.Tap("doneButton");
  EXPECT_FALSE(child.HasAnswered()) << "the Done button is disabled again";

  child.Tap("ful");
  child.Tap("doneButton");
  child.Tap("ness");
  EXPECT_EQ(word->GetText(), "helpful");
  EXPECT_FALSE(child.HasAnswered());
  child.Wait(1);
  EXPECT_TRUE(child.IsCorrect());
}

TEST(AnaPWTest, AllWheelsOfferTheSameLetters) {
  for (auto [code, count] : {std::pair("anapw", 4u), {"anapwwe", 7u}}) {
    StyleDriver child({.question = "book", .question_type = code}, "spell");
    std::vector<std::string> offers;
    for (const Ref<PickerWheel>& wheel : child.style->object->GetAllInSubtree<PickerWheel>()) {
      offers.emplace_back();
      for (const Ref<Text>& letter : wheel->pickerWheelContent->GetAllInSubtree<Text>())
        offers.back() += letter->GetText();
    }
    EXPECT_EQ(offers, std::vector(4, offers.at(0)));
    EXPECT_EQ(offers[0].size(), count);
    EXPECT_GE(std::ranges::count(offers[0], 'o'), 2);
  }
}

TEST(AnaPWTest, VisibleLetterCountsEvenIfTheWheelIsStillTurning) {
  StyleDriver child({.question = "ab", .question_type = "anapw"}, "spell");
  const std::vector<Ref<PickerWheel>> wheels = child.style->object->GetAllInSubtree<PickerWheel>();
  child.Settle();
  const int wrong = wheels.at(0)->currentlySelectedItemText->GetText() == "a" ? 1 : 0;
  Input::ReportPointerMoved(Input::mouse, wheels.at(wrong)->object->CanvasCentre());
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

  void Cut(int afterLetters, Vec2 way = {0, -240}) {
    const Ref<Text> word = Style<QSSyl>().wordLabel;
    const Vec2 middle =
        word->object->LocalToCanvas().Point(word->Layout().Characters().at(2 * afterLetters).box.Centre());
    Drag(middle - way / 2, middle + way / 2);
  }
  std::string Syllables() { return Chars::Join(Style<QSSyl>().Syllables(), "|"); }
};
}  // namespace

TEST(SylTest, OnlyALongDownwardStrokeInsideTheWordCuts) {
  CuttingChild child("butter", "but|ter,butt|er");
  for (Vec2 way : {Vec2(240, -100), Vec2(0, 240), Vec2(0, -80)}) child.Cut(3, way);
  child.Cut(0);
  child.Cut(6);
  EXPECT_EQ(child.Syllables(), "");
  child.Cut(4, {200, -200});
  child.Cut(4);
  EXPECT_EQ(child.Syllables(), "butt|er");
  child.Picture("syl-cut");
  child.Tap("doneButton");
  EXPECT_TRUE(child.IsCorrect());
  child.Cut(1);
  EXPECT_EQ(child.Syllables(), "butt|er");
}

TEST(SylTest, RightCutsStayAfterAMistake) {
  struct Case {
    std::vector<int> cuts;
    const char* left;
    bool inAssessment = false;
  };
  for (const Case& one : {Case{{2, 5}, "ba|nana"}, Case{{1, 5}, "banana"}, Case{{3, 4}, "bana|na"}, Case{{1, 2, 4}, ""},
                          Case{{1, 5}, "b|anan|a", true}}) {
    CuttingChild child("banana", "ba|na|na", one.inAssessment);
    for (int cut : one.cuts) child.Cut(cut);
    child.Tap("doneButton");
    EXPECT_TRUE(child.IsWrong());
    EXPECT_EQ(child.Syllables(), one.left);
    EXPECT_EQ(child.Style<QSSyl>().doneButton->Interactable(), one.inAssessment);
  }
}

TEST(SylTest, SpaceInTheWordBelongsToNoSyllable) {
  for (int afterLetters : {4, 3}) {
    CuttingChild child("ice cream", "ice|cream");
    child.Cut(afterLetters);
    EXPECT_EQ(child.Syllables(), "ice|cream");
    child.Tap("doneButton");
    EXPECT_TRUE(child.IsCorrect());
  }
}
