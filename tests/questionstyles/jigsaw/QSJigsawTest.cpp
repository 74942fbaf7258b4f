#include <gtest/gtest.h>

#include "core/colours/Palette.h"
#include "questionstyles/StyleDriver.h"
#include "questionstyles/jigsaw/QSJigsaw.h"

TEST(JigsawTest, PieceSnapsToTheNearestCellOrReturnsToTheTraySmall) {
  // A jigsaw of three by three pieces. Space 3 is on the left of the middle row, and space 4 in its middle.
  StyleDriver child({.question = "Make it.", .question_type = "jigsaw", .a = "#farm", .b = "3"});
  const Ref<DragTile> piece = child.Get<DragTile>("Piece4");
  const Ref<DragTile> other = child.Get<DragTile>("Piece0");
  auto move = [&](const Ref<DragTile>& tile, Vec2 to) {
    child.Drag(tile, to);
    child.Settle();
  };
  const Vec2 left = child.Find("Space3")->Position();
  const Vec2 middle = child.Find("Space4")->Position();
  move(piece, Lerp(left, middle, 0.6f));  // slightly nearer to the middle
  EXPECT_EQ(piece->index, 4);
  EXPECT_EQ(piece->object->Scale().x, 1);
  move(other, middle);
  EXPECT_TRUE(piece->IsAtHome()) << "the other piece has taken its cell";

  move(other, child.Find("Tiles")->Position());  // back to the tray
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
  const Vec2 position = piece->Position();
  for (float distance : {25.f, 100.f}) {  // a tap during which the finger slides, then a drag that puts the piece back
    child.Drag(piece, piece->CanvasCentre() + Vec2(distance, 0));
    child.Settle();
    EXPECT_FALSE(child.HasAnswered()) << distance;
    EXPECT_LT(Distance(piece->Position(), position), 1) << distance;
  }
}

TEST(JigsawTest, CorrectingPieceByPieceIsNotAnotherMistake) {
  StyleDriver child({.question = "Make it.", .question_type = "jigsaw", .a = "#farm", .b = "2"});
  auto put = [&child](int piece, int cell) {
    child.Drag("Piece" + std::to_string(piece), "Space" + std::to_string(cell));
    child.Settle();
  };
  for (int piece = 0; piece < 4; ++piece) put(piece, (piece + 1) % 4);  // each in the wrong cell
  EXPECT_TRUE(child.IsWrong());

  for (int piece : {0, 1}) {  // each piece swaps places with another one
    put(piece, piece);
    EXPECT_FALSE(child.HasAnswered()) << piece;
  }
  put(2, 2);
  EXPECT_TRUE(child.IsCorrect());
}

TEST(JigsawTest, MistakesAreNotShownWhileThePieceThatCorrectsThemIsHeld) {
  StyleDriver child({.question = "Make it.", .question_type = "jigsaw", .a = "#farm", .b = "2"});
  const Graphic& ring = *child.Style<QSJigsaw>().answerBox->ring;
  for (int piece = 0; piece < 4; ++piece) {
    child.Drag("Piece" + std::to_string(piece), "Space" + std::to_string((piece + 1) % 4));
    child.Settle();
  }
  EXPECT_TRUE(child.IsWrong());
  child.Wait(1);
  child.Drag("Piece0", "Space0");
  child.Settle();

  auto isMistakeShownWithin = [&](double seconds) {
    for (double time = 0; time < seconds; time += 0.2) {
      child.Wait(0.2);
      if (ring.GetColor() == Palette::error) return true;
    }
    return false;
  };
  child.Press("Piece1");
  child.MoveTo("Space1");
  EXPECT_FALSE(isMistakeShownWithin(4));
  child.MoveTo("Space2");  // the child puts the piece back
  child.Release();
  EXPECT_TRUE(isMistakeShownWithin(4));
}
