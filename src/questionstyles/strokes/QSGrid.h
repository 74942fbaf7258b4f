// The child plots points by tapping and draws segments by dragging, on a grid with or without axes.
//
// Texts: `a` is what must be drawn, "(2,3)|(1,1),(4,5)", and `b` what is there already, each with a colour in braces if
// wanted. `c` names the layout. `d` is the number of mistakes that make a wrong answer, and what may be drawn:
// "3|points,lines".
#pragma once

#include <vector>

#include "engine/drawing/graphics/Line.h"
#include "engine/tweens/Tween.h"
#include "questionstyles/QuestionStyle.h"
#include "questionstyles/strokes/GridItems.h"

class QSGrid : public QuestionStyle {
 public:
  Ref<SceneObject> canvas;                   // takes the finger
  Ref<SceneObject> sheet;                    // its pivot is its lower left corner
  Ref<SceneObject> cells, labels, drawings;  // at that pivot
  Ref<SceneObject> quadAxis, simpleAxis;
  Ref<Line> lineRenderer;  // follows the finger
  Ref<SceneObject> gridCellTemplate, labelTemplate, lineTemplate, pointTemplate;

  void LoadQuestion(const Question& questionData) override;
  Vec2 PlaceOf(coordinates::Point point) const;  // on the sheet

  FIELDS(canvas, sheet, cells, labels, drawings, quadAxis, simpleAxis, lineRenderer, gridCellTemplate, labelTemplate,
         lineTemplate, pointTemplate)

 private:
  coordinates::Lattice lattice;
  std::vector<coordinates::Item> givenLines, correctLines, userLines;
  std::vector<Ref<SceneObject>> hollowPoints;
  bool canDrawPoints = false, canDrawLines = false;
  int allowedMistakes = 0;
  Color color;
  std::optional<coordinates::Point> pressedPoint;  // none: the finger went down beside the lattice
  Tween bandFade;

  void CreateGrid();
  void NumberAxes(coordinates::Point origin);
  void DrawGivenPointsAndLines(const Question& question);
  void ReadExpectedItems(const Question& question);
  bool MayBeDrawn(const coordinates::Item& item) const { return item.IsPoint() ? canDrawPoints : canDrawLines; }
  coordinates::Point PointAt(Vec2 finger) const;  // also outside the lattice
  coordinates::Point ClosestPoint(Vec2 finger) const;
  Ref<SceneObject> Show(const coordinates::Item& item, const Color& itemColor);

  void OnPointerDown(const PointerEvent& event);
  void OnPointerUp(const PointerEvent& event);
  void Draw(const coordinates::Item& item);
  void MarkIncorrect(const Ref<SceneObject>& drawing, bool isPoint);
  void MarkCorrect();
};
