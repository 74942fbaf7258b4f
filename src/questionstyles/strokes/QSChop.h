// The child cuts a picture by drawing a stroke along each guide line in turn.
//
// Question fields: `a` is the picture. `b` has the angles, "90|0", in degrees counter-clockwise from the vertical.
#pragma once

#include <vector>

#include "engine/audio/AudioSource.h"
#include "engine/drawing/graphics/Line.h"
#include "engine/tweens/Tween.h"
#include "questionstyles/QuestionStyle.h"

class QSChop : public QuestionStyle {
 public:
  Ref<AudioSource> swoosh;
  Ref<SceneObject> drawingCanvas;  // has the same centre as the picture
  Ref<SceneObject> initialLine;
  Ref<Line> stroke;
  Ref<SceneObject> leftSide, rightSide;  // each shows the whole picture, but its parent masks one half

  void LoadQuestion(const Question& questionData) override;

  FIELDS(swoosh, drawingCanvas, initialLine, stroke, leftSide, rightSide)

 private:
  std::vector<float> angles;
  int angleIndex = -1;
  bool isDrawing = false;
  Vec2 lineStart, lineEnd;  // relative to the centre of the picture
  Tween strokeFade;

  void LoadImageStage();  // goes on to the next cut; after the last one, marks the answer as right
  void ShowWholePicture(float angle);
  void BeginStroke(const PointerEvent& event);
  void UpdateStroke(const PointerEvent& event);
  void EndStroke(const PointerEvent& event);
  bool IsStrokeAlongCut() const;
  void FadeStroke(const Color& color);
  void Split();
  Tween SlideAway(SceneObject& half, float direction);
};
