#include <gtest/gtest.h>

#include "core/colours/BrandColor.h"
#include "questionstyles/StyleDriver.h"
#include "questionstyles/parts/AnswerPanel.h"
#include "ui/DraggablePiece.h"
#include "ui/buttons/CTAButton.h"

static std::vector<Ref<DraggablePiece>> PiecesOf(StyleDriver& child) {
  return child.style->object->GetAllInSubtree<DraggablePiece>();
}
static void DragMany(StyleDriver& child, int times, const char* from, const char* to) {
  for (int i = 0; i < times; ++i) child.Drag(from, to);
}

TEST(QSDDPVTest, TenOnesBecomeATenAndTenTensAHundred) {
  StyleDriver child({.question_type = "ddpv", .a = "300"});  // the child first builds 299
  DragMany(child, 2, "Hundreds", "platform");
  DragMany(child, 9, "Tens", "platform");
  DragMany(child, 9, "Ones", "platform");
  child.Drag("Tens", "platform");  // there's no space for another ten
  child.Settle();
  EXPECT_EQ(PiecesOf(child).size(), 20u);
  child.Picture("blocks-299");

  child.Drag("Ones", "platform");
  child.Wait(3.2);
  EXPECT_EQ(PiecesOf(child).size(), 3u) << "three hundreds";
  child.Tap("doneButton");
  EXPECT_TRUE(child.IsCorrect());
}

TEST(QSDDPVTest, ResetStopsTheRegrouping) {
  StyleDriver child({.question_type = "ddpv", .a = "1"});
  DragMany(child, 10, "Ones", "platform");  // would become a ten
  child.Tap("resetButton");
  child.Wait(2);
  EXPECT_TRUE(PiecesOf(child).empty());
}

TEST(QSDDPVTest, RemovedBlockLeavesNoGap) {
  StyleDriver child({.question_type = "ddpv", .a = "1"});
  DragMany(child, 2, "Ones", "platform");
  child.Settle();
  const Vec2 firstPosition = PiecesOf(child).at(1)->object->Position();
  child.Drag(firstPosition, "Tens");  // off the platform
  child.Settle();
  EXPECT_LT(Distance(PiecesOf(child).at(0)->object->Position(), firstPosition), 1);
  child.Tap("doneButton");
  EXPECT_TRUE(child.IsCorrect());
}

static const std::string promptWhenOpen = "Cover.", promptWhenClosed = "Hidden?";

// When the box closes, only the hidden counters stay inside. It can be opened again this many times.
static Question HiddenCounterQuestion(int allCounters, int hiddenCounters, int reopenings) {
  return {.question = promptWhenOpen + "|" + promptWhenClosed,
          .question_type = "hiddencounter",
          .a = std::to_string(hiddenCounters),
          .b = std::to_string(allCounters),
          .d = std::to_string(reopenings)};
}

TEST(QSHiddenCounterTest, BoxCanOnlyBeReopenedAsOftenAsTheQuestionAllows) {
  constexpr int allCounters = 10, hiddenCounters = 4;  // the others slide out when the box closes
  StyleDriver child(HiddenCounterQuestion(allCounters, hiddenCounters, /*reopenings=*/1));
  auto countInBox = [&] {
    const Ref<SceneObject> box = child.Find("cover");
    return std::ranges::count_if(child.Find("counterLayoutGroup")->Children(), [&](const Ref<SceneObject>& counter) {
      return box->LocalRect().Contains(counter->ConvertPointTo(*box, {}));
    });
  };
  child.Drag("sliderTab", {*child.Find("rail"), {1000, 0}});  // not far enough to close the box
  child.Settle();
  EXPECT_EQ(countInBox(), allCounters);

  for (bool isClosed : {true, false, true, true}) {  // the last tap can't open the box again
    child.Tap("sliderTab");
    child.Tap(child.Find("sliderTab")->Position());  // ignored, because it comes too soon
    child.Settle();
    EXPECT_EQ(countInBox(), isClosed ? hiddenCounters : allCounters);
    EXPECT_EQ(child.screen->questionLabel->GetText(), isClosed ? promptWhenClosed : promptWhenOpen);
  }
  child.Picture("hiddencounter-locked");
}

TEST(QSHiddenCounterTest, SlidingTapClosesAndOpensTheBox) {
  StyleDriver child(HiddenCounterQuestion(/*allCounters=*/10, /*hiddenCounters=*/4, /*reopenings=*/1));
  for (const std::string& prompt : {promptWhenClosed, promptWhenOpen}) {
    child.Drag("sliderTab", child.Find("sliderTab")->CanvasCentre() + Vec2(25, 0));
    child.Settle();
    EXPECT_EQ(child.screen->questionLabel->GetText(), prompt);
  }
}

TEST(QSPartWholeTest, SumMatchesThePlatesFromLeftToRight) {
  struct Case {
    std::string counters;
    size_t onLeftPlate;
    std::string sum;
  };
  const Case cases[] = {{"5", 2, "2 + 3 = 5"},
                        {"5", 0, "0 + 5 = 5"},
                        {"14", 10, "10 + 0 = 10"},  // ten is the limit
                        {"x", 1, "1 + 1 = 2"}};     // at least two, even if it isn't a number
  for (const Case& example : cases) {
    StyleDriver child({.question_type = "partwhole", .a = example.counters, .b = "split"});
    const std::vector<Ref<DraggablePiece>> counters = PiecesOf(child);
    for (size_t i = 0; i < counters.size(); ++i) {
      child.Drag(counters[i], i < example.onLeftPlate ? "plate2" : "plate3");
    }
    child.Wait(2.6);
    child.Tap(child.Get<AnswerPanel>("mcStage")->FindButton(example.sum));
    EXPECT_TRUE(child.IsCorrect()) << example.sum;
  }
}

TEST(QSPartWholeTest, LateTapOnACounterDoesntChooseASum) {
  StyleDriver child({.question_type = "partwhole", .a = "2", .b = "combine"});
  for (const Ref<DraggablePiece>& counter : PiecesOf(child)) child.Drag(counter, "plate1");
  child.Wait(1.7);  // the sums are only just appearing, where the counters were
  const Vec2 sumButton = child.Get<AnswerPanel>("mcStage")->FindButton("1 + 1 = 2")->Position();
  child.TapAt(sumButton);
  EXPECT_FALSE(child.HasAnswered());
  child.Settle();
  child.TapAt(sumButton);
  EXPECT_TRUE(child.IsCorrect());
}

TEST(TenFrameTest, CountersFillTheSecondFrameDownwardsInTheColourOfTheirSlot) {
  constexpr Color slotFilledAtTheStart = BrandColor::Red, laterSlot = BrandColor::Yellow;
  // There are 12 counters at first: ten in the first frame, and two in the first column of the second.
  StyleDriver child({.question_type = "tenframe", .a = "17", .b = "12", .c = "down"});
  auto slot = [&](int row, int column) { return child.Find("frame1")->Child(row)->Child(column)->Position(); };
  child.Drag("counterSource", "frame0");
  child.Settle();
  const Ref<SceneObject> added = PiecesOf(child).back()->object;
  EXPECT_LT(Distance(added->Position(), slot(0, 1)), 1) << "at the top of the second column";
  EXPECT_EQ(added->GetInDirectChild<Graphic>()->GetColor(), laterSlot);

  child.Drag(PiecesOf(child).front(), "counterSource");  // the others close the gap
  child.Settle();
  EXPECT_LT(Distance(added->Position(), slot(1, 0)), 1) << "at the bottom of the first column";
  EXPECT_EQ(added->GetInDirectChild<Graphic>()->GetColor(), slotFilledAtTheStart);
}

TEST(TenFrameTest, TapOnThePileAddsNoCounter) {
  StyleDriver child({.question_type = "tenframe", .a = "17", .b = "12", .c = "down"});  // starts with 12
  child.Tap("counterSource");
  EXPECT_EQ(PiecesOf(child).size(), 12u);
}

TEST(TenFrameTest, DoneIsIgnoredWhileThereAreAsManyCountersAsAtTheStart) {
  // With "skipmc", Done marks the number of counters, so it would be a mistake.
  StyleDriver child({.question_type = "tenframe", .a = "17", .b = "12", .c = "down", .d = "skipmc"});
  child.Drag("counterSource", "frame0");
  child.Drag(PiecesOf(child).front(), "counterSource");
  child.Settle();
  child.Tap("doneButton");
  EXPECT_FALSE(child.HasAnswered());
}

TEST(TenFrameTest, DroppedCountersDisappearIfTheAnswerIsZero) {
  StyleDriver child({.question_type = "tenframe", .a = "0", .b = "0"});
  child.Drag("counterSource", "frame0");
  EXPECT_TRUE(PiecesOf(child).empty());
  child.AnswerRight();
  EXPECT_TRUE(child.IsCorrect());
}

TEST(TenFrameTest, SetOfCountersIsAddedIfItFitsAndMostOfThemTouchAFrame) {
  StyleDriver child({.question_type = "tenframebuild", .a = "7"});
  const Ref<SceneObject> frame = child.Find("frame0");
  const Vec2 edgeOfFrame = {frame->LocalRect().Right(), 0};
  const Vec2 oneCounterFarther = edgeOfFrame + Vec2(child.Find("counterSource")->Width(), 0);
  child.Drag("counterSetSource", {*frame, oneCounterFarther});
  EXPECT_EQ(PiecesOf(child).size(), 0u) << "only two of the five counters touch the frame";
  child.Drag("counterSetSource", {*frame, edgeOfFrame});
  EXPECT_EQ(PiecesOf(child).size(), 5u) << "three counters touch the frame";

  child.Settle();
  DragMany(child, 2, "counterSource", "frame0");
  child.Drag("counterSetSource", "frame0");  // another five don't fit
  child.Tap("doneButton");
  EXPECT_TRUE(child.IsCorrect());
}

TEST(TenFrameTest, ResetEmptiesTheFrames) {
  StyleDriver child({.question_type = "tenframebuild", .a = "7"});
  const Ref<CTAButton> doneButton = child.Get<CTAButton>("doneButton");
  child.Drag("counterSetSource", "frame0");
  EXPECT_TRUE(doneButton->Interactable());
  child.Tap("resetButton");
  EXPECT_FALSE(doneButton->Interactable()) << "there are still counters";
}
