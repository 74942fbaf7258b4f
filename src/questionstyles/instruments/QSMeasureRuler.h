// The child measures a line by dragging a ruler onto it.
//
// Question fields: `question` has both prompts, separated by a bar. `a` is the length of the line, and `b` its
// direction; 90 is horizontal. `c` has the answers, the right one first. `d` is 0 if the child has to line up the
// ruler, which then has handles to rotate it. With 1, the ruler snaps to the line and can slide along it. With 2, it
// snaps into place with its zero at the start of the line.
#pragma once

#include "engine/tweens/Tween.h"
#include "questionstyles/instruments/MeasuringStyle.h"

class QSMeasureRuler : public MeasuringStyle {
 public:
  Ref<SceneObject> bottomMenu, sideMenu;  // sideMenu is for steep lines
  Ref<AnswerPanel> bottomMCOptions, sideMCOptions;
  Ref<SceneObject> line, startOfLine, endOfLine;
  Ref<SceneObject> steepLinePlace;
  Ref<SceneObject> ruler;  // its pivot is in the middle of its scale
  Ref<SceneObject> zeroMark;
  Ref<SceneObject> division, rotateRulerLeft, rotateRulerRight;

  void LoadQuestion(const Question& questionData) override;

  FIELDS(bottomMenu, sideMenu, bottomMCOptions, sideMCOptions, line, startOfLine, endOfLine, steepLinePlace, ruler,
         zeroMark, division, rotateRulerLeft, rotateRulerRight)

 private:
  enum class Phase { Free, Snapping, Attached };
  Phase phase = Phase::Free;
  Ref<SceneObject> menu;
  Vec2 menuPosition;
  bool menuVertical = false;  // the line is steep, so the menu is next to it instead of below it
  bool menuHidden = false;    // the ruler has been taken out of the menu
  bool questionRead = false;  // the ruler has touched the line, so the second prompt has been shown
  bool snapToLine = false, slideAlongLine = false;
  Vec2 dragOffset;  // from the finger to the ruler
  float rotationOffset = 0;
  Tween menuMove;

  void SetUpLine(float lengthInDivisions, float slope);
  void ShowMenu();
  void SetUpRotationHandle(SceneObject& handle);
  void BeginDrag(Vec2 pressedAt);
  void DragTo(Vec2 target);
  void SlideTo(Vec2 target);
  void OnRulerTouchedLine();
  Task<void> Snap();
  Vec2 PositionOf(const SceneObject& part) const { return part.ConvertPointTo(*object, {}); }
};
