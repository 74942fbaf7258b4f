#include <gtest/gtest.h>

#include "core/colours/BrandColor.h"
#include "core/colours/Palette.h"
#include "questionstyles/StyleDriver.h"
#include "questionstyles/sorting/QSSorting.h"
#include "questionstyles/sorting/QSSvac.h"

class SortingChild : public StyleDriver {
 public:
  using StyleDriver::StyleDriver;

  std::vector<Ref<DragTile>>& Tiles() { return Style<ZoneStyle>().tiles; }
  Ref<DragTile> Tile(const std::string& value) {
    for (const Ref<DragTile>& tile : Tiles()) {
      if (tile->value == value) return tile;
    }
    return {};
  }
  size_t UnsortedCount() {
    constexpr int outside = -1;
    return Style<ZoneStyle>().TilesIn(outside).size();
  }
  void TapInTurn(const std::vector<Target>& targets) {
    for (const Target& target : targets) {
      Tap(target);
      Settle();
    }
  }
  void Put(const Ref<DragTile>& tile, const char* zone) {
    Drag(tile, zone);
    Settle();
  }
  void ExpectAllInside(const SceneObject& area) {
    for (const Ref<DragTile>& tile : Tiles()) {
      for (Vec2 corner : tile->object->Corners()) {
        EXPECT_TRUE(area.LocalRect().Contains(area.CanvasToLocal(corner))) << tile->object->name;
      }
    }
  }
};

TEST(SortingTest, BoxesHaveTheirColourIfItIsKnown) {
  SortingChild child({.question_type = "sorting", .a = "Even{RED}|2, 4", .b = "Odd{purple}|1,3"});
  EXPECT_EQ(child.Find("box1")->Get<Graphic>()->GetColor(), BrandColor::Red);
  EXPECT_EQ(child.Find("box2")->Get<Graphic>()->GetColor(), BrandColor::GetBackgroundColor())
      << "authors can't choose purple for a box, so it should have the default colour";
}

TEST(SortingTest, SelectedTileGoesToTheTappedBox) {
  SortingChild child({.question_type = "sorting", .a = "Even|2,4", .b = "Odd|1,3"});
  const Ref<DragTile> one = child.Tile("1");
  const Ref<DragTile> two = child.Tile("2");
  const Ref<DragTile> three = child.Tile("3");
  constexpr int firstBox = 0, secondBox = 1;
  child.TapInTurn({two, "box1"});
  EXPECT_EQ(two->index, firstBox);
  child.TapInTurn({one, two});  // tapping a tile in a box counts as tapping the box
  EXPECT_EQ(one->index, firstBox);
  child.TapInTurn({three, "box2/TopFill"});  // the box's heading
  EXPECT_EQ(three->index, secondBox);
}

TEST(SortingTest, BoxOnlyHasRoomForAsManyTilesAsTheLargerCategory) {
  SortingChild child({.question_type = "sorting", .a = "Even|2,4", .b = "Odd|1,3"});
  const Ref<DragTile> three = child.Tile("3");
  const Ref<DragTile> four = child.Tile("4");
  for (const char* number : {"1", "2"}) child.Put(child.Tile(number), "box1");

  child.TapInTurn({three, "box1/TopFill"});  // the heading, which no tile covers
  child.Put(four, "box1");
  EXPECT_TRUE(three->IsAtHome() && four->IsAtHome());
}

TEST(SortingTest, OnlyWrongTilesFlyBack) {
  SortingChild child({.question_type = "sorting", .a = "Even|2,4", .b = "Odd|1,3"});
  for (const char* number : {"1", "2"}) child.Put(child.Tile(number), "box1");
  for (const char* number : {"3", "4"}) child.Put(child.Tile(number), "box2");
  EXPECT_TRUE(child.IsWrong()) << "1 isn't even, and 4 isn't odd";
  EXPECT_TRUE(child.Tile("1")->IsAtHome() && child.Tile("4")->IsAtHome());

  const float middleOfBox = child.Find("box1")->Position().x;
  EXPECT_NEAR(child.Tile("2")->object->Position().x, middleOfBox, 1) << "it's alone in its box, so it moves there";
}

TEST(SortingTest, SelectedTileGoesHomeIfTheBackgroundIsTapped) {
  SortingChild child({.question_type = "sorting", .a = "Even|2,4", .b = "Odd|1,3"});
  const Ref<DragTile> two = child.Tile("2");
  child.Put(two, "box1");
  EXPECT_FALSE(two->IsAtHome());
  const StyleDriver::Target background = {*child.style->object, {850, -300}};
  child.TapInTurn({two, background});
  EXPECT_TRUE(two->IsAtHome());
}

TEST(SortingTest, DoubleTappedTileStaysSelected) {
  SortingChild child({.question_type = "sorting", .a = "A|1,2", .b = "B|3,4"});
  const auto one = child.Tile("1");
  child.Tap(one);
  child.TapAt(one->object->CanvasBounds().Centre());
  child.Tap("box1");
  EXPECT_EQ(one->index, 0);
}

TEST(SortingTest, SlidingTapPutsNothingIntoTheBoxAbove) {
  SortingChild child({.question_type = "sorting", .a = "A|1,2", .b = "B|3,4"});
  for (const Ref<DragTile>& tile : child.Tiles()) {
    child.Drag(tile, tile->object->CanvasCentre() + Vec2(0, 35));
    child.Settle();
  }
  EXPECT_EQ(child.UnsortedCount(), 4u);
}

TEST(SortingTest, NothingFliesBackInThePlacementTest) {
  SortingChild child({.question_type = "sorting", .a = "A|1,2|B|3,4"}, "maths", TestWindowKind(),
                     /*inAssessment=*/true);
  child.AnswerWrong();
  EXPECT_TRUE(child.IsWrong());
  EXPECT_EQ(child.UnsortedCount(), 0u);
}

TEST(SortingTest, ManyValuesInUnevenCategoriesCanBeSorted) {
  for (const char* product : {"maths", "english"}) {
    SortingChild child({.question_type = "sorting", .a = "A|1,2,3,4,5,6,7", .b = "B|8,9,10,11"}, product);
    child.ExpectAllInside(*child.style->object);
    child.AnswerRight();
    EXPECT_TRUE(child.IsCorrect()) << product;
  }
}

TEST(SortingTest, ASumIsKeptOnOneLine) {
  EXPECT_EQ(QSSorting::ReplaceLineBreakingCharacters("5 - 3"), "5\u00A0\u2011\u00A03");
}

TEST(SortingTest, OnlyTheLettersOfATeachersSentenceAreSorted) {
  SortingChild child({.question = "My well-read Aunt Ida isn't at home today.", .question_type = "svac"}, "spell");
  const std::string letters = "MywellreadAuntIdaisntathometoday";
  EXPECT_EQ(child.Tiles().size(), letters.size());
  child.ExpectAllInside(*child.style->object);
  child.AnswerRight();
  EXPECT_TRUE(child.IsCorrect());
  constexpr int vowels = 0, consonants = 1;
  EXPECT_EQ(child.Tile("A")->index, vowels);
  EXPECT_EQ(child.Tile("y")->index, consonants);
}

TEST(SortingTest, TapTakesALetterOutOfItsZone) {
  SortingChild child({.question = "cat", .question_type = "svac"}, "spell");
  const Ref<DragTile> letter = child.Tile("a");
  child.Put(letter, "vowels");
  EXPECT_FALSE(letter->IsAtHome());
  child.Tap(letter);
  EXPECT_TRUE(letter->IsAtHome());
}

TEST(SortingTest, AccentedVowelsAreVowels) {
  SortingChild child({.question = "café", .question_type = "svac"}, "spell");
  for (auto [letter, zone] : {std::pair("c", "consonants"), {"a", "vowels"}, {"f", "consonants"}, {"é", "vowels"}})
    child.Put(child.Tile(letter), zone);
  EXPECT_TRUE(child.IsCorrect());
}

TEST(SortingTest, CorrectingAWordLetterByLetterIsNotAnotherMistake) {
  SortingChild child({.question = "rabbit", .question_type = "svac"}, "spell");
  const auto& letters = child.Tiles();
  constexpr int r = 0, a = 1, firstB = 2, secondB = 3;

  // Puts all letters except the t among the vowels.
  for (int i = 0; i < 6; ++i) child.Put(letters[i], i < 5 ? "vowels" : "consonants");
  EXPECT_TRUE(child.IsWrong());

  for (int letter : {r, firstB}) {
    child.Put(letters[letter], "consonants");
    EXPECT_FALSE(child.HasAnswered()) << letters[letter]->value;
  }
  child.Put(letters[a], "consonants");
  EXPECT_TRUE(child.IsWrong()) << "a isn't a consonant";
  child.Put(letters[a], "vowels");
  EXPECT_FALSE(child.HasAnswered());
  child.Put(letters[secondB], "consonants");
  EXPECT_TRUE(child.IsCorrect());
}

TEST(SortingTest, RemainingMistakesAreShownAfterSortingAgain) {
  SortingChild child({.question = "oak", .question_type = "svac"}, "spell");
  const auto& letters = child.Tiles();
  const Graphic& ring = *child.Style<QSSvac>().answerBox->ring;
  constexpr int o = 0, a = 1, k = 2;
  for (int vowel : {o, a}) child.Put(letters[vowel], "consonants");
  child.Put(letters[k], "vowels");
  EXPECT_TRUE(child.IsWrong());

  child.Wait(1);
  for (const Ref<DragTile>& letter : letters) child.TapInTurn({letter});  // takes each letter out of its zone
  for (const Ref<DragTile>& letter : letters) child.Put(letter, "vowels");
  EXPECT_NE(ring.GetColor(), Palette::error) << "the child may still add letters";
  bool isShown = false;
  for (int i = 0; i < 20 && !isShown; ++i) {
    child.Wait(0.2);
    isShown = ring.GetColor() == Palette::error;
  }
  EXPECT_TRUE(isShown);
  EXPECT_FALSE(child.HasAnswered());
}

TEST(SortingTest, CountersStayApartAndInsideTheirBox) {
  SortingChild child({.question_type = "sortingcounter", .a = "25", .b = "<=", .c = "Left|Right"});
  ASSERT_EQ(child.Tiles().size(), 10u) << "that's the limit";
  for (size_t i = 1; i < 10; ++i) {
    const DragTile& counter = *child.Tiles()[i];
    EXPECT_GE(Distance(*counter.home, *child.Tiles()[i - 1]->home), counter.object->Width());
  }

  for (const Ref<DragTile>& counter : child.Tiles()) child.Put(counter, "leftBox");
  child.ExpectAllInside(*child.Find("leftBox"));
}

TEST(SortingTest, PuttingACounterBackIsNotAnotherMistake) {
  // There mustn't be more counters on the left than on the right.
  SortingChild child({.question_type = "sortingcounter", .a = "10", .b = "<=", .c = "Left|Right"});
  for (const Ref<DragTile>& counter : child.Tiles()) child.Put(counter, "leftBox");
  EXPECT_TRUE(child.IsWrong());
  child.Put(child.Tiles()[0], "leftBox");
  EXPECT_FALSE(child.HasAnswered());

  for (int i = 0; i < 5; ++i) child.Put(child.Tiles()[i], "rightBox");
  EXPECT_TRUE(child.IsCorrect()) << "five on each side";
}

TEST(SortingTest, CorrectingCounterByCounterIsNotAnotherMistake) {
  // The child puts eight of the ten counters on the left, where only five should be.
  SortingChild child({.question_type = "sortingcounter", .a = "10", .b = "=", .c = "Left|Right"});
  const auto& counters = child.Tiles();
  for (int i = 0; i < 10; ++i) child.Put(counters[i], i < 8 ? "leftBox" : "rightBox");
  EXPECT_TRUE(child.IsWrong());
  child.Put(counters[0], "rightBox");
  EXPECT_FALSE(child.HasAnswered()) << "7 and 3";
  child.Put(counters[0], "leftBox");
  EXPECT_TRUE(child.IsWrong()) << "and back";
  for (int i : {0, 1}) {
    child.Put(counters[i], "rightBox");
    EXPECT_FALSE(child.HasAnswered()) << i;
  }
  child.Put(counters[2], "rightBox");
  EXPECT_TRUE(child.IsCorrect());
}
