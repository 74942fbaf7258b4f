#include <gtest/gtest.h>

#include <map>

#include "engine/input/CancelledTouches.h"
#include "questionstyles/StyleDriver.h"
#include "ui/DraggablePiece.h"

// Tablets cancel a touch if the child's palm is on the screen, too.
TEST(CancelledTouchTest, CarriedPieceIsNotAnAnswer) {
  struct Move {
    std::string piece, goal;  // a piece is named by its text
  };
  const std::pair<Question, std::vector<Move>> cases[] = {
      {{.question_type = "match", .a = "5", .b = "6"}, {{"5", "6"}}},
      {{.question_type = "sorting", .a = "Even|2", .b = "Odd|1"}, {{"2", "box1"}, {"1", "box2"}}},
      {{.question = "at", .question_type = "svac"}, {{"t", "consonants"}, {"a", "consonants"}}}};
  for (const auto& [question, moves] : cases) {
    StyleDriver child(question);
    std::map<std::string, Ref<DraggablePiece>> pieces;
    for (const Ref<DraggablePiece>& piece : child.style->object->GetAllInSubtree<DraggablePiece>())
      pieces[piece->object->GetInSubtree<Text>()->GetText()] = piece;

    for (const Move& move : moves) {
      child.Press(pieces.at(move.piece));
      child.MoveTo(pieces.contains(move.goal) ? Hand::Target(pieces[move.goal]) : Hand::Target(move.goal));
      const bool isLast = &move == &moves.back();
      if (isLast) Input::ReportPointerCancelled(0);
      else child.Release();
      child.Settle();
    }
    EXPECT_FALSE(child.HasAnswered()) << question.question_type;
  }
}
