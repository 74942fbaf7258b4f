#include <gtest/gtest.h>

#include "questionstyles/StyleDriver.h"
#include "questionstyles/jigsaw/QSJigsaw.h"

TEST(JigsawTest, PieceSnapsToTheNearestCellOrReturnsToTheTraySmall) {
  StyleDriver child({.question = "Make it.", .question_type = "jigsaw", .a = "#farm", .b = "3"});
  const Ref<DragTile> piece = child.Get<DragTile>("Piece4"), other = child.Get<DragTile>("Piece0");
  auto move = [&](const Ref<DragTile>& tile, Vec2 to) {
    child.Drag(tile, to);
    child.Settle();
  };
  move(piece, Lerp(child.Find("Space3")->Position(), child.Find("Space4")->Position(), 0.6f));
  EXPECT_EQ(piece->index, 4);
  EXPECT_EQ(piece->object->Scale().x, 1);
  move(other, child.Find("Space4")->Position());
  EXPECT_TRUE(piece->IsAtHome());
  move(other, child.Find("Tiles")->Position());
  for (const Ref<DragTile>& tile : {piece, other}) {
    EXPECT_EQ(tile->object->LocalPosition(), tile->home);
    EXPECT_FLOAT_EQ(tile->object->Scale().x, 0.35f);
  }
  EXPECT_FALSE(child.HasAnswered());
}

TEST(JigsawTest, TouchingAPieceIsNotAnotherMistake) {
  StyleDriver child({.question = "Make it.", .question_type = "jigsaw", .a = "#farm", .b = "2"});
  child.AnswerWrong();
  EXPECT_TRUE(child.IsWrong());
  child.Settle();
  const Ref<SceneObject> piece = child.Find("Piece0");
  const Vec2 place = piece->Position();
  for (float way : {25.f, 100.f}) {  // a tap during which the finger slides, then a drag that puts the piece back
    child.Drag(piece, piece->CanvasCentre() + Vec2(way, 0));
    child.Settle();
    EXPECT_FALSE(child.HasAnswered()) << way;
    EXPECT_LT(Distance(piece->Position(), place), 1) << way;
  }
}

TEST(JigsawTest, CorrectingPieceByPieceIsNotAnotherMistake) {
  StyleDriver child({.question = "Make it.", .question_type = "jigsaw", .a = "#farm", .b = "2"});
  auto put = [&child](int part, int cell) {
    child.Drag("Piece" + std::to_string(part), "Space" + std::to_string(cell));
    child.Settle();
  };
  for (int part = 0; part < 4; ++part) put(part, (part + 1) % 4);
  EXPECT_TRUE(child.IsWrong());
  for (int part : {0, 1}) {  // each piece swaps places with another one
    put(part, part);
    EXPECT_FALSE(child.HasAnswered()) << part;
  }
  put(2, 2);
  EXPECT_TRUE(child.IsCorrect());
}
