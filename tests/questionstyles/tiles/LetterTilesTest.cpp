#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "questionstyles/StyleDriver.h"
#include "questionstyles/tiles/LetterTiles.h"

class SpellingChild : public StyleDriver {
 public:
  explicit SpellingChild(const Question& question, bool inAssessment = false)
      : StyleDriver(question, "spell", Window::Kind::NoDrawing, inAssessment) {}

  // Returns the letters in the spaces, with "_" for an empty space.
  std::string Row() {
    std::string row;
    for (int i = 0; i < std::ssize(Style<LetterTiles>().spaces); ++i) {
      const Ref<DragTile> tile = Style<LetterTiles>().TileIn(i);
      row += tile ? tile->value : "_";
    }
    return row;
  }
  // Returns the position of a tile that has this letter and isn't in a space yet. Letters can occur twice.
  Vec2 TileAtHome(const std::string& letter) {
    for (const Ref<DragTile>& tile : Style<LetterTiles>().tiles) {
      if (tile->value == letter && tile->IsAtHome()) return tile->object->Position();
    }
    ADD_FAILURE() << "no tile " << letter << " is free";
    return {};
  }
  Vec2 Space(int number) { return Style<LetterTiles>().spaces[number]->Position(); }
  void TapLetters(const std::string& letters) {
    for (char letter : letters) TapAt(TileAtHome({letter}));
    Wait(0.6);
  }
  void DragTo(Vec2 from, Vec2 to) {
    constexpr int steps = 5;
    Input::ReportPointerPressed(0, from);
    Frame();
    for (int step = 1; step <= steps; ++step) {
      Input::ReportPointerMoved(0, Lerp(from, to, float(step) / steps));
      Frame();
    }
    Input::ReportPointerReleased(0, to);
    Wait(0.6);
  }
};

TEST(LetterTilesTest, WordCanBeSpeltByTaps) {
  SpellingChild child({.question = "planet", .question_type = "anat"});
  child.TapLetters("plante");
  child.Tap("doneButton");
  EXPECT_TRUE(child.IsWrong());
  EXPECT_EQ(child.Row(), "plante");

  child.TapAt(child.Space(4));
  child.TapAt(child.Space(5));
  child.Wait(0.6);
  child.TapLetters("et");
  child.Tap("doneButton");
  EXPECT_TRUE(child.IsCorrect());
}

TEST(LetterTilesTest, WordCanBeSpeltOnAKeyboard) {
  SpellingChild child({.question = "cat", .question_type = "anatwe"});
  EXPECT_EQ(child.Style<LetterTiles>().tiles.size(), 6u) << "this style adds three letters";
  child.Type("Ct");
  child.Wait(0.6);
  child.PressKey(Key::Return);
  EXPECT_TRUE(child.IsWrong());

  child.PressKey(Key::Backspace);
  child.Wait(0.6);
  child.Type("at");
  EXPECT_EQ(child.Row(), "cat");
  child.PressKey(Key::Return);
  EXPECT_TRUE(child.IsCorrect());
}

TEST(LetterTilesTest, ReturnIsIgnoredBeforeTheFirstLetter) {
  SpellingChild child({.question = "cat", .question_type = "anatwe"});
  child.PressKey(Key::Return);  // an extra press that was meant for the previous word
  EXPECT_FALSE(child.HasAnswered());
}

TEST(LetterTilesTest, ReturnIsIgnoredWhileTheScreenMarksAnAnswer) {
  SpellingChild child({.question = "cat", .question_type = "anatwe"});
  child.Type("cat");
  child.style->SetKeyboardInteractionEnabled(false);  // as the screen does
  child.PressKey(Key::Return);
  EXPECT_FALSE(child.HasAnswered());
}

TEST(LetterTilesTest, WordWithACapitalCanBeTypedAndCorrectedQuickly) {
  for (std::string word : {"October", "Europe", "Anna", "Bob"}) {
    SpellingChild child({.question = word, .question_type = "anatwe"});
    child.Type(word);
    for (int i = 0; i < 2; ++i) child.PressKey(Key::Backspace);
    child.Type(word.substr(word.size() - 2));
    child.Wait(0.6);
    EXPECT_EQ(child.Row(), word);
    child.PressKey(Key::Return);
    EXPECT_TRUE(child.IsCorrect()) << word;
  }
}

TEST(LetterTilesTest, TileDroppedOnAnotherSwapsPlacesWithIt) {
  SpellingChild child({.question = "dog", .question_type = "anat"});
  child.DragTo(child.TileAtHome("o"), child.Space(0));
  child.DragTo(child.TileAtHome("d"), child.Space(1));
  EXPECT_EQ(child.Row(), "od_");
  child.DragTo(child.Space(1), child.Space(0));
  EXPECT_EQ(child.Row(), "do_");
  child.DragTo(child.TileAtHome("g"), child.Space(1));
  EXPECT_EQ(child.Row(), "dg_");
  child.DragTo(child.Space(0), child.Space(2) + Vec2(0, -400));  // far below the spaces
  EXPECT_EQ(child.Row(), "_g_");
}

TEST(LetterTilesTest, WordCanBeChangedIntoItsNewForm) {
  struct Case {
    std::string word, change;  // the kind of change, and the new word
    std::string rowAtFirst, takenOut, typed, rowAtLast;
  };
  const Case cases[] = {
      {"jump", "ed|jumped", "jump__", "", "ed", "jumped"},
      {"happy", "er|happier", "happy__", "y", "ier", "happier"},
      {"do not", "apos|don't", "do_not", "not", "n't", "don't_"},
  };
  for (const Case& example : cases) {
    SpellingChild child({.question = example.word, .question_type = "add", .a = example.change});
    EXPECT_EQ(child.Row(), example.rowAtFirst);
    for (size_t i = 0; i < example.takenOut.size(); ++i) child.PressKey(Key::Backspace);
    child.Wait(0.6);
    child.Type(example.typed);
    child.Wait(0.6);
    EXPECT_EQ(child.Row(), example.rowAtLast);
    child.Tap("doneButton");
    EXPECT_TRUE(child.IsCorrect()) << example.word;
  }
}

TEST(LetterTilesTest, OldWordCantBeMarkedUntilATileHasMoved) {
  SpellingChild child({.question = "happy", .question_type = "add", .a = "er|happier"});
  child.Tap("doneButton");
  EXPECT_FALSE(child.HasAnswered());
  child.PressKey(Key::Backspace);
  child.Wait(0.6);
  child.Tap("doneButton");
  EXPECT_TRUE(child.IsWrong());
}

TEST(LetterTilesTest, GapOrExtraLetterInTheNewWordIsAMistake) {
  // There's a sixth space, because the old word has six characters.
  struct Case {
    std::string typed, letterInSixthSpace, row;
  };
  for (const auto& [typed, letterInSixthSpace, row] : {Case{"n'", "t", "don'_t"}, Case{"n't", "o", "don'to"}}) {
    SpellingChild child({.question = "do not", .question_type = "add", .a = "apos|don't"});
    for (int i = 0; i < 3; ++i) child.PressKey(Key::Backspace);  // takes out "not"
    child.Wait(0.6);
    child.Type(typed);
    child.Wait(0.6);
    child.DragTo(child.TileAtHome(letterInSixthSpace), child.Space(5));
    EXPECT_EQ(child.Row(), row);
    child.Tap("doneButton");
    EXPECT_TRUE(child.IsWrong());
  }
}

TEST(LetterTilesSpaces, AreAllCreatedEvenWithFewTiles) {
  StyleDriver child({.question = "a b c d e", .question_type = "add", .a = "ing|a"}, "spell");
  EXPECT_EQ(child.Root()->GetInSubtree<LetterTiles>()->spaces.size(), 9u) << "one for each character of the old word";
}

TEST(LetterTilesTest, NoBadWordCanBeReadOnTheTiles) {
  constexpr int rounds = 60;  // in each, a random order would show it with a chance of one in ten
  for (int round = 0; round < rounds; ++round) {
    SpellingChild child({.question = "grass", .question_type = "anat"});
    std::string letters;
    for (const Ref<DragTile>& tile : child.Style<LetterTiles>().tiles) letters += tile->value;
    EXPECT_THAT(letters, testing::Not(testing::HasSubstr("ass")));
  }
}
