#include <gtest/gtest.h>

#include "engine/input/CancelledTouches.h"
#include "questionstyles/StyleDriver.h"
#include "questionstyles/gaps/QSCursor.h"

namespace {

struct RackChild : StyleDriver {
  RackChild(const char* code, const char* a, const char* b = "")
      : StyleDriver({.id = 77, .question = "Fill.", .question_type = code, .a = a, .b = b}, "english") {}

  TileRack& Rack() { return Style<TileRack>(); }
  Vec2 Gap(int gap) { return Rack().spaces.at(gap)->Position(); }
  void Move(int tile, Vec2 to) {
    Drag(Rack().tiles.at(tile)->object->Position(), to);
    Settle();
  }
  // Returns the text as the child sees it, with "_" for each empty gap: "I saw a _."
  std::string Shown() {
    const std::vector<std::string>& textAroundGaps = Rack().paragraph->between;
    std::string text = textAroundGaps[0];
    for (size_t gap = 0; gap < Rack().spaces.size(); ++gap) {
      const std::string word = Rack().spaces[gap]->GetInSubtree<Text>()->GetText();
      text += (word.empty() ? "_" : word) + textAroundGaps[gap + 1];
    }
    return text;
  }
  // Taps Done, and returns true if the answer is right.
  bool Done() {
    Tap("doneButton");
    return IsCorrect();
  }
};

}  // namespace

TEST(TileRackTest, TilesCanBeSwappedAndReturnedAndEqualOnesFitEitherGap) {
  RackChild child("insertwe", "I {saw} a {saw}, you {see}.", " |seen");
  ASSERT_EQ(child.Rack().tiles.size(), 4u);
  constexpr int firstSaw = 0, secondSaw = 1, see = 2, seen = 3;  // the tiles' numbers
  child.Move(secondSaw, child.Gap(0));
  child.Move(see, child.Gap(1));
  child.Move(seen, child.Gap(2));
  child.Move(see, child.Gap(2));
  EXPECT_EQ(child.Shown(), "I saw a seen, you see.") << "the last two have swapped places";
  EXPECT_FALSE(child.Done());

  child.Settle();
  child.Move(secondSaw, child.Gap(0) - Vec2(0, 200));  // back to the rack
  EXPECT_EQ(child.Shown(), "I _ a seen, you see.");

  child.Move(secondSaw, child.Gap(0));
  child.Move(firstSaw, child.Gap(1));
  EXPECT_TRUE(child.Rack().tiles[seen]->IsAtHome()) << "it has been replaced";
  EXPECT_TRUE(child.Done());
}

TEST(TileRackTest, TapFillsAFreeGapAndCountsBeforeTheTileLands) {
  RackChild child("insertwe", "We {ran}.", "running");
  const char *ran = "Tile0", *running = "Tile1";
  child.Tap(ran);
  EXPECT_TRUE(child.Done());

  child.Settle();
  child.Tap(running);
  child.Settle();
  EXPECT_EQ(child.Shown(), "We ran.") << "the only gap isn't free";
  child.Tap(child.Gap(0));
  child.Settle();
  EXPECT_EQ(child.Shown(), "We _.") << "a tap on a gap takes its tile out again";
}

TEST(TileRackTest, GapHasRoomForTheWidestWord) {
  RackChild child("insertwe", "We {ran}.", "running");
  const float widthOfRunning = GapParagraph::WidthInEms("running") * child.Rack().paragraph->FontSize();
  EXPECT_GT(child.Rack().spaces[0]->Width(), widthOfRunning);
}

TEST(TileRackTest, TileDroppedOnTheRackStaysThereEvenNearTheLastLine) {
  RackChild child("insertwe", R"(One\nTwo\nThree\n{nevertheless} {consequently} {furthermore} {meanwhile})",
                  "subsequently|additionally|alternatively|unfortunately");
  for (int tile = 0; tile < 8; ++tile) {
    child.Move(tile, child.Rack().tiles[tile]->object->Position() + Vec2(0, 42));
    EXPECT_TRUE(child.Rack().tiles[tile]->IsAtHome()) << tile;
  }
}

TEST(TileRackTest, EmptyGapIsSkippedAndLogged) {
  RackChild child("insert", "{a} {} {b}");
  child.IgnorePastErrors("Question 77");
  EXPECT_EQ(child.Shown(), "_  _");
}

TEST(TileRackTest, ReplacedWordComesBackAndCorrectWordsNeedTheirTileToo) {
  RackChild child("insertreplace", "She {goed|travelled} {home}.");
  const float nextWordBefore = child.Gap(1).x;
  const float fontSizeBefore = child.Rack().paragraph->FontSize();
  child.Move(0, child.Gap(0));
  EXPECT_EQ(child.Shown(), "She travelled home.");
  EXPECT_GT(child.Gap(1).x, nextWordBefore + 20) << "the longer word needs more space";
  EXPECT_EQ(child.Rack().paragraph->FontSize(), fontSizeBefore);
  EXPECT_FALSE(child.Done()) << "the tile for \"home\" is still on the rack";

  child.Settle();
  child.Move(0, child.Gap(0) - Vec2(0, 250));  // back to the rack
  EXPECT_EQ(child.Shown(), "She goed home.");
}

TEST(TileRackTest, ManyTilesAreArrangedInRowsWithoutTouching) {
  constexpr float minGap = 19, distanceOfRows = 96;
  RackChild child("insertreplace", "{a|nevertheless} {b|consequently} {c|furthermore} {d|meanwhile} {e|eventually}");
  const auto& tiles = child.Rack().tiles;
  for (size_t i = 0; i < tiles.size(); ++i) {
    for (size_t k = 0; k < i; ++k) {
      const bool isSameRow = i % 2 == k % 2;  // the tiles for every other gap are in the second row
      const Vec2 distance = *tiles[i]->home - *tiles[k]->home;
      const float distanceIfTouching = (tiles[i]->object->Width() + tiles[k]->object->Width()) / 2;
      if (isSameRow) EXPECT_GT(std::abs(distance.x), distanceIfTouching + minGap);
      EXPECT_EQ(std::abs(distance.y), isSameRow ? 0 : distanceOfRows);
    }
  }
}

TEST(TileRackTest, PunctuationMarkGoesBackIfTheDeviceCancelsTheTouch) {
  RackChild child("cursor", "Yes{/,} I saw a cat{/.}");
  const Ref<DragTile> comma = child.Rack().tiles[0];
  constexpr int afterYes = 1, afterI = 2, afterCat = 5;  // the gaps' numbers
  auto dragAndCancel = [&](const Hand::Target& from) {
    child.Press(from);
    child.MoveTo(child.Gap(afterCat));
    Input::ReportPointerCancelled(0);
    child.Settle();
  };

  dragAndCancel(comma);
  EXPECT_TRUE(comma->IsAtHome());

  child.Move(0, child.Gap(afterI));
  // The tile is wider than the "I", so its edge is closer to the gap on the other side.
  const Vec2 edgeOfTile = child.Gap(afterI) - Vec2(40, 0);
  ASSERT_LT(Distance(edgeOfTile, child.Gap(afterYes)), 40);
  dragAndCancel(edgeOfTile);
  EXPECT_EQ(comma->index, afterI);
}

TEST(TileRackTest, EverySpaceAcceptsAMarkAndTheCaretShowsWhichOne) {
  RackChild child("cursor", "I like cats{/,} dogs and mice{/.}");
  constexpr int comma = 0, fullStop = 1;                      // the tiles' numbers
  constexpr int afterLike = 2, afterCats = 3, afterMice = 6;  // the gaps' numbers
  ASSERT_EQ(child.Shown(), "_I_like_cats_dogs_and_mice_") << "there's a gap at the beginning, and after each word";

  const Ref<SceneObject> caret = child.Style<QSCursor>().cursor;
  child.Press(child.Rack().tiles[comma]);
  child.MoveTo(child.Gap(afterLike) + Vec2(20, -60));
  EXPECT_TRUE(caret->IsActive());
  EXPECT_LT(Distance(caret->Position(), child.Gap(afterLike)), 1);
  child.Picture("cursor-held");
  child.Release();
  child.Settle();
  EXPECT_FALSE(caret->IsActive());

  child.Move(fullStop, child.Gap(afterMice));
  EXPECT_EQ(child.Shown(), "_I_like,cats_dogs_and_mice.");
  EXPECT_FALSE(child.Done());

  child.Settle();
  child.Move(comma, child.Gap(afterCats));
  EXPECT_EQ(child.Shown(), "_I_like_cats,dogs_and_mice.");
  EXPECT_TRUE(child.Done());
}

TEST(TileRackTest, MarksCanBeMissingOnSeveralLines) {
  RackChild child("cursor", R"(He came{/.}\nShe left{/.})");
  EXPECT_LT(child.Gap(4).y, child.Gap(1).y);
  child.AnswerRight();
  EXPECT_TRUE(child.IsCorrect());
}

TEST(TileRackTest, NearestOfTwoAdjacentMarksIsPickedUp) {
  RackChild child("cursor", "Stop{/!}{/\"} he said");
  constexpr int exclamationMark = 0, quotationMark = 1;  // the tiles' numbers
  child.Move(exclamationMark, child.Gap(1));
  child.Move(quotationMark, child.Gap(2));
  ASSERT_EQ(child.Shown(), "_Stop!\"he_said_");

  // The invisible tiles are wider than the marks, so the quotation mark's tile also covers the exclamation mark.
  const Vec2 backToTheRack = child.Gap(1) - Vec2(0, 300);
  child.Move(exclamationMark, backToTheRack);
  EXPECT_EQ(child.Shown(), "_Stop_\"he_said_") << "the quotation mark has been picked up instead";
}

// The child can't see which of the two adjacent gaps the first mark went into.
TEST(TileRackTest, AdjacentMarksAreInTheOrderInWhichTheyWereDropped) {
  constexpr int comma = 0, quotationMark = 1;  // the tiles' numbers
  struct Case {
    int firstMark, gap, secondMark;
    float distance;  // of the second mark from the first, to the right
  };
  for (const Case& example :
       {Case{comma, 2, quotationMark, 20}, Case{quotationMark, 1, comma, -20}, Case{comma, 1, quotationMark, 8}}) {
    RackChild child("cursor", "Come{/,}{/\"} said");
    child.Move(example.firstMark, child.Gap(example.gap));
    child.Move(example.secondMark, child.Gap(example.gap) + Vec2(example.distance, 0));
    EXPECT_EQ(child.Shown(), "_Come,\"said_");
    EXPECT_TRUE(child.Done());
  }
}
