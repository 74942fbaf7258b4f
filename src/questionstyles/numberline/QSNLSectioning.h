// A number line that has been cut into pieces. The child puts them back in order, by dragging them into two rows.
//
// Question fields: if `b` is 20, the line is 0–20, otherwise 0–10.
#pragma once

#include "questionstyles/QuestionStyle.h"
#include "questionstyles/parts/AnswerBox.h"
#include "ui/DraggablePiece.h"
#include "ui/buttons/CTAButton.h"

class QSNLSectioning : public QuestionStyle {
 public:
  struct Segment {
    Ref<DraggablePiece> piece;
    int index = -1;       // the first number on the piece
    Vec2 place;           // the piece's position, or where it will land
    bool sorted = false;  // has been placed in a row, and hasn't been dropped outside the board since
  };

  Ref<SceneObject> lineTemplate;
  std::vector<Ref<SceneObject>> numberlineTemplates;  // templates for pieces with 3 to 7 numbers
  std::vector<Ref<SceneObject>> rows;
  Ref<AnswerBox> answerBox;
  Ref<CTAButton> doneButton;  // disabled until a piece has been placed in a row

  void LoadQuestion(const Question& questionData) override;
  // Splits a line of `targetRange` numbers, at least six, into pieces. Returns the size of each piece.
  static std::vector<int> CreateRange(int targetRange);
  void CheckAnswer();
  const std::vector<Segment>& Segments() const { return segments; }
  const std::vector<Ref<SceneObject>>& Lines() const { return lines; }

  FIELDS(lineTemplate, numberlineTemplates, rows, answerBox, doneButton)
  ACTIONS(CheckAnswer)

 private:
  std::vector<Segment> segments;
  std::vector<int> sortedIndices;       // indices of the segments in the rows, in reading order
  std::vector<Ref<SceneObject>> lines;  // connect neighbouring pieces
  float rowWidth = 0;

  Ref<SceneObject> MakePiece(int firstNumber, int count) const;
  void AddSegment(int firstNumber, int count, Vec2 position);
  void DropSegment(Segment& segment);
  void LayOutRows();
  void FillRows();
  void DrawLines();
  void RemoveLinesAt(const SceneObject& piece);
};
