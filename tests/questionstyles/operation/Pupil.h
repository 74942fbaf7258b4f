// Works out a written sum, with the keys or with a finger.
#pragma once

#include "questionstyles/StyleDriver.h"
#include "questionstyles/operation/QSOperation.h"

class Pupil : public StyleDriver {
 public:
  // Asks for a sum: Pupil("operation", "38", "+", "24", "62"). The answer can also have a remainder, such as "7|2", or
  // all the rows of a long multiplication or division.
  Pupil(const std::string& code, const std::string& firstNumber, const std::string& sign,
        const std::string& secondNumber, const std::string& answer)
      : StyleDriver({.question_type = code, .a = answer, .b = firstNumber, .c = sign, .d = secondNumber}) {}

  // Returns a row's cells from left to right. Rows are counted from the top, without the lines between them.
  std::vector<QSOperation::Tile> Row(int index) {
    std::vector<std::vector<QSOperation::Tile>> rows;
    for (const Ref<SceneObject>& child : Sum().equation->Children()) {
      const auto cells = child->GetAllInSubtree<QSOperationInputTile>();
      if (!cells.empty()) rows.push_back(cells);
    }
    return index < std::ssize(rows) ? rows[index] : std::vector<QSOperation::Tile>();
  }
  // Returns a row's text, with "_" for each empty cell.
  std::string Written(int row) {
    std::string text;
    for (const auto& cell : Row(row)) text += cell->MainText().empty() ? "_" : cell->MainText();
    return text;
  }
  // Types each character on its own.
  void Keys(const std::string& keys) {
    for (char key : keys) Type(std::string(1, key));
  }
  // Draws a line through these points, which are relative to the cell's middle.
  void Write(const SceneObject& cell, const std::vector<Vec2>& points) {
    std::vector<Target> stroke;
    for (Vec2 point : points) stroke.push_back({cell, point});
    Stroke(stroke);
  }
  void WriteSeven(const SceneObject& cell) { Write(cell, {{-30, 40}, {30, 40}, {-10, -45}}); }
  // Draws something that isn't a digit.
  void Scribble(const SceneObject& cell) { Write(cell, {{-40, 40}, {40, -40}, {40, 40}, {-40, -40}, {-40, 40}}); }
  // Waits until a drawing has been read, which takes a second.
  void WaitUntilRead() { Wait(1.2); }
  void StartAgain() {
    Tap("resetButton");
    Tap("clearButton");
  }
  QSOperation& Sum() { return Style<QSOperation>(); }

  // True if the child can start again, because there's something to clear.
  bool HasSomethingToClear() { return Sum().resetButton->toggledOn; }

  // A digit of the answer is red while it's wrong. Once it's filled in, it's white on purple.
  static bool IsShownAsWrong(const QSOperation::Tile& cell) { return cell->Script->GetColor() == BrandColor::ErrorRed; }
  static bool IsShownAsFilled(const QSOperation::Tile& cell) { return cell->Fill()->GetColor() == BrandColor::Purple; }
  // Doesn't work for filled cells, which always have a purple outline.
  static bool IsSelected(const QSOperation::Tile& emptyCell) {
    return emptyCell->Outline()->Style().color == BrandColor::Purple;
  }
};
