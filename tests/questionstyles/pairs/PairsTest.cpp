#include <gtest/gtest.h>

#include "questionstyles/StyleDriver.h"
#include "questionstyles/pairs/QuestionPairs.h"

// Returns the item in the group that has this text.
static Ref<SceneObject> Reading(StyleDriver& child, const char* group, const std::string& text) {
  for (const Ref<SceneObject>& item : child.Find(group)->Children()) {
    if (item->GetInSubtree<Text>()->GetText() == text) return item;
  }
  return {};
}

TEST(PairsTest, NeverStartWithAllPairsSideBySide) {
  for (int i = 0; i < 20; ++i) EXPECT_EQ(pairs::ShuffledOrder(2), (std::vector{1, 0}));
  EXPECT_EQ(pairs::ShuffledOrder(1), std::vector{0});
}

TEST(QSJoiningTest, TilesCanBeJoinedByTapsAndTappingASpaceAloneDoesNothing) {
  StyleDriver child({.question_type = "joining", .a = "cat|kitten", .b = " | ", .c = "dog|puppy"});
  auto tapSpace = [&](const char* text) { child.Tap(Reading(child, "spaceGroup", text)->Find("Content")->Position()); };
  auto join = [&](const char* tile, const char* space) {
    child.Tap(Reading(child, "tileGroup", tile));
    child.Settle();
    tapSpace(space);
    child.Settle();
  };
  join("cat", "puppy");
  join("dog", "kitten");
  EXPECT_TRUE(child.IsWrong());

  tapSpace("puppy");
  EXPECT_FALSE(child.HasAnswered());

  join("cat", "kitten");  // the dog's tile goes back to its place
  EXPECT_FALSE(child.HasAnswered());
  join("dog", "puppy");
  EXPECT_TRUE(child.IsCorrect());
}

TEST(QSJoiningTest, DoubleTapReturnsATileWithoutAnotherMistake) {
  StyleDriver child({.question_type = "joining", .a = "cat|kitten", .b = "dog|puppy"});
  child.AnswerWrong();
  EXPECT_TRUE(child.IsWrong());
  child.Settle();
  const Vec2 wrongSpace = Reading(child, "tileGroup", "cat")->Position();
  for (int taps = 0; taps < 2; ++taps) child.Tap(wrongSpace);
  child.Settle();
  EXPECT_FALSE(child.HasAnswered());
  EXPECT_NE(Reading(child, "tileGroup", "cat")->Position(), wrongSpace);
}

TEST(QSJoiningTest, ReturningATileIsNotAnotherMistake) {
  // A tap during which the finger slides, which takes the tile back, and then a short drag, which doesn't.
  for (auto [distance, isTakenBack] : {std::pair(25.f, true), {80.f, false}}) {
    StyleDriver child({.question_type = "joining", .a = "cat|kitten", .b = "dog|puppy"});
    child.AnswerWrong();
    EXPECT_TRUE(child.IsWrong());
    child.Settle();
    const Ref<SceneObject> tile = Reading(child, "tileGroup", "cat");
    const Vec2 positionBefore = tile->Position();
    child.Drag(tile, tile->CanvasCentre() + Vec2(distance, 0));
    child.Settle();
    EXPECT_FALSE(child.HasAnswered());
    const bool hasMoved = Distance(tile->Position(), positionBefore) > 1;
    EXPECT_EQ(hasMoved, isTakenBack) << distance;
  }
}

TEST(QSJoiningSentenceTest, RemovedSentenceBeginningCanBeUsedAgain) {
  StyleDriver child({.question_type = "joiningsentence", .a = "Ice|melts.", .b = "Glass|breaks."}, "english");
  auto join = [&](const char* beginning, const char* ending) {
    child.Drag(Reading(child, "leftItems", beginning), Reading(child, "rightItems", ending));
    child.Settle();
  };
  join("Glass", "melts.");
  join("Ice", "melts.");
  child.Tap("doneButton");
  EXPECT_TRUE(child.IsWrong());
  child.Picture("joiningsentence-half");

  join("Glass", "breaks.");
  child.Tap("doneButton");
  EXPECT_TRUE(child.IsCorrect());

  child.Drag(Reading(child, "leftItems", "Ice"), Vec2(200, 200));  // off its ending
  child.Settle();
  child.Tap("doneButton");
  EXPECT_TRUE(child.IsWrong());
}

TEST(QSLinkingTest, PuttingALineBackIsNotAnotherMistake) {
  StyleDriver child({.question_type = "linking", .a = "cat|kitten", .b = "dog|puppy"});
  child.AnswerWrong();
  EXPECT_TRUE(child.IsWrong());
  child.Settle();
  const Ref<SceneObject> socket = Reading(child, "topGroup", "cat")->Find("Socket");
  child.Drag(socket, socket->CanvasCentre() + Vec2(15, 0));
  child.Settle();
  EXPECT_FALSE(child.HasAnswered());
  EXPECT_EQ(child.Find("lines")->ChildCount(), 2u);
}

TEST(QSLinkingTest, SocketIsFreeAsSoonAsItsLineIsRemovedOrReplaced) {
  StyleDriver child({.question_type = "linking", .a = "cat|kitten", .b = "dog|puppy"});
  auto top = [&](const char* text) { return Reading(child, "topGroup", text)->Find("Socket"); };
  auto bottom = [&](const char* text) { return Reading(child, "bottomGroup", text)->Find("Socket"); };
  child.Tap(top("cat"));  // a tap draws no line, and the socket stays free
  child.Drag(top("dog"), bottom("kitten"));
  child.Drag(top("cat"), bottom("kitten"));  // replaces the dog's line
  child.Settle();
  EXPECT_EQ(child.Find("lines")->ChildCount(), 1u);

  child.Drag(bottom("kitten"), "resetButton");  // drops the line off its sockets, which removes it
  child.Drag(bottom("kitten"), top("cat"));     // the line's old end is still moving
  child.Settle();
  EXPECT_FALSE(child.HasAnswered());
  child.Drag(top("dog"), bottom("puppy"));
  EXPECT_TRUE(child.IsCorrect());
}

TEST(QSLinkingTest, LineCanBeDrawnFromWordToWord) {
  StyleDriver child({.question_type = "linking", .a = "cat|kitten", .b = "dog|puppy"});
  for (auto [top, bottom] : {std::pair("cat", "kitten"), {"dog", "puppy"}}) {
    child.Drag(Reading(child, "topGroup", top), Reading(child, "bottomGroup", bottom));
    child.Settle();
  }
  EXPECT_TRUE(child.IsCorrect());
}
