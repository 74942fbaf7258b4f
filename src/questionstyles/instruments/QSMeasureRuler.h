// The child drags a ruler onto a line.
//
// Texts: `question` has both prompts, parted by a bar. `a` is the line's length and `b` its direction, 90 for level.
// `c` has the answers, the right one first. `d` says what the ruler does on the line: 0 nothing, and it has handles to
// turn it; 1 it snaps on and slides along; 2 it snaps on with its zero at the start.
#pragma once

#include "engine/tweens/Tween.h"
#include "questionstyles/instruments/MeasuringStyle.h"

class QSMeasureRuler : public MeasuringStyle {
 public:
  Ref<SceneObject> bottomMenu, sideMenu;  // the second for steep lines
  Ref<AnswerPanel> bottomMCOptions, sideMCOptions;
  Ref<SceneObject> line, startOfLine, endOfLine;
  Ref<SceneObject> steepLinePlace;
  Ref<SceneObject> ruler;  // its pivot is the middle of its scale
  Ref<SceneObject> division, rotateRulerLeft, rotateRulerRight;

  void LoadQuestion(const Question& questionData) override;

  FIELDS(bottomMenu, sideMenu, bottomMCOptions, sideMCOptions, line, startOfLine, endOfLine, steepLinePlace, ruler,
         division, rotateRulerLeft, rotateRulerRight)

 private:
  enum class Phase { Free, Snapping, Attached };
  Phase phase = Phase::Free;
  Ref<SceneObject> menu;
  Vec2 menuPosition;
  bool menuVertical = false, menuHidden = false, questionRead = false;
  bool snapToLine = false, slideAlongLine = false;
  Vec2 dragOffset;  // from the finger to the ruler
  float rotationOffset = 0;
  Tween menuMove;

  void SetUpHandle(SceneObject& handle);
  void BeginDrag(Vec2 pressedAt);
  void DragTo(Vec2 target);
  void TouchLine();
  Task<void> Snap();
  Vec2 PlaceOf(const SceneObject& part) const { return part.PointTo(*object, {}); }
};
