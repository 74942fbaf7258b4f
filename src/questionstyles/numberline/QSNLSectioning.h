// A number line that has been cut into pieces. The child drags them into two rows, in their order.
//
// Texts: `b` 20 for the line 0–20, anything else for 0–10.
#pragma once

#include "questionstyles/QuestionStyle.h"
#include "questionstyles/parts/AnswerBox.h"
#include "ui/DraggedPiece.h"
#include "ui/buttons/CTAButton.h"

class QSNLSectioning : public QuestionStyle {
 public:
  struct Segment {
    Ref<DraggedPiece> piece;
    int index = -1;       // its first number
    Vec2 place;           // where it lies, or will land
    bool sorted = false;  // it has been given a place in a row
  };

  Ref<SceneObject> lineTemplate;
  std::vector<Ref<SceneObject>> numberlineTemplates;  // for 3 to 7 numbers
  std::vector<Ref<SceneObject>> rows;
  Ref<AnswerBox> answerBox;
  Ref<CTAButton> doneButton;  // off until a piece lies in a row

  void LoadQuestion(const Question& questionData) override;
  // The sizes of pieces that hold so many numbers, at least six, together.
  static std::vector<int> CreateRange(int targetRange);
  void CheckAnswer();
  const std::vector<Segment>& Segments() const { return segments; }
  const std::vector<Ref<SceneObject>>& Lines() const { return lines; }

  FIELDS(lineTemplate, numberlineTemplates, rows, answerBox, doneButton)
  ACTIONS(CheckAnswer)

 private:
  std::vector<Segment> segments;
  std::vector<int> sortedIndices;       // of the segments in the rows, as one reads them
  std::vector<Ref<SceneObject>> lines;  // between neighbours
  float rowWidth = 0;

  void AddSegment(int firstNumber, int count, Vec2 place);
  void LayOutRows();
  void DrawLines();
  void RemoveLinesAt(const SceneObject& piece);
};
