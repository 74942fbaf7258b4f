// The child drags a protractor onto the corner of an angle. It snaps into place there, and can then be rotated.
//
// Question fields: `question` has both prompts, separated by a bar. The angle is the difference between `a` and `b`, in
// degrees. `c` has the answers in degrees, the right one first.
#pragma once

#include "engine/drawing/graphics/Image.h"
#include "engine/tweens/Tween.h"
#include "questionstyles/instruments/MeasuringStyle.h"

class QSMeasureAngle : public MeasuringStyle {
 public:
  Ref<SceneObject> angle;  // its position is the corner of the angle
  Ref<SceneObject> secondArm;
  Ref<Image> arc;
  Ref<SceneObject> protractor, bottomMenu;
  Ref<AnswerPanel> mcStage;

  void LoadQuestion(const Question& questionData) override;

  FIELDS(angle, secondArm, arc, protractor, bottomMenu, mcStage)

 private:
  enum class Phase { InMenu, Free, Locking, Locked };
  Phase phase = Phase::InMenu;
  float stageHiddenYPosition = 0;
  Vec2 dragOffset;  // from the finger to the protractor
  Vec2 finger;
  float rotationOffset = 0;
  Tween menuMove;

  void ShowAngle(float degrees);
  void HideMenu();
  void BeginDrag(Vec2 pressedAt);
  void Drag();
  void Lock();
  void BeginRotation(Vec2 grip);
};
