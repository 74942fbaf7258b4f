// The child plots points by tapping and draws segments by dragging, on a grid with or without axes.
//
// Question fields: `a` is what the child must draw, "(2,3)|(1,1),(4,5)", and `b` what is already there; each item may
// have a colour in braces. `c` is the name of the layout. `d` has the number of mistakes that make a wrong answer, and
// what can be drawn: "3|points,lines".
#pragma once

#include <vector>

#include "engine/drawing/graphics/Line.h"
#include "engine/tweens/Tween.h"
#include "questionstyles/QuestionStyle.h"
#include "questionstyles/strokes/GridItems.h"

class QSGrid : public QuestionStyle {
 public:
  Ref<SceneObject> canvas;                   // catches touches
  Ref<SceneObject> sheet;                    // its pivot is its bottom left corner
  Ref<SceneObject> cells, labels, drawings;  // positioned at the sheet's pivot
  Ref<SceneObject> quadAxis, simpleAxis;
  Ref<Line> lineRenderer;  // follows the finger
  Ref<SceneObject> gridCellTemplate, labelTemplate, lineTemplate, pointTemplate;

  void LoadQuestion(const Question& questionData) override;
  Vec2 PointPosition(coordinates::Point point) const;  // position on the sheet

  FIELDS(canvas, sheet, cells, labels, drawings, quadAxis, simpleAxis, lineRenderer, gridCellTemplate, labelTemplate,
         lineTemplate, pointTemplate)

 private:
  coordinates::Lattice lattice;
  std::vector<coordinates::Item> givenLines, correctLines, userLines;
  std::vector<Ref<SceneObject>> hollowPoints;
  bool canDrawPoints = false, canDrawLines = false;
  int allowedMistakes = 0;  // the child's answer is wrong after this many more mistakes
  Color color;              // for what the child draws, and for given items whose colour isn't named
  std::optional<coordinates::Point> pressedPoint;  // nullopt if the finger went down outside the lattice
  Tween lineFade;

  void CreateGrid();
  void NumberAxes(coordinates::Point origin);
  void AddAxisLabel(int number, coordinates::Point point, Vec2 pivot);
  void DrawGivenPointsAndLines(const Question& question);
  void ReadExpectedItems(const Question& question);
  bool CanBeDrawn(const coordinates::Item& item) const { return item.IsPoint() ? canDrawPoints : canDrawLines; }
  coordinates::Point PointAt(Vec2 finger) const;  // may be outside the lattice
  coordinates::Point ClosestGridPoint(Vec2 finger) const;
  Ref<SceneObject> Show(const coordinates::Item& item, const Color& itemColor);

  void OnPointerDown(const PointerEvent& event);
  void OnPointerUp(const PointerEvent& event);
  void Draw(const coordinates::Item& item);
  void MarkIncorrect(const Ref<SceneObject>& drawing, bool isPoint);
  void MarkCorrect();
};
