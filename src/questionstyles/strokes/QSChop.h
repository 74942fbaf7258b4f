// The child cuts a picture with a stroke along each guide line in turn.
//
// Texts: `a` is the picture. `b` is the angles, "90|0", counter-clockwise from the vertical.
#pragma once

#include <vector>

#include "engine/audio/AudioSource.h"
#include "engine/drawing/graphics/Line.h"
#include "engine/tweens/Tween.h"
#include "questionstyles/QuestionStyle.h"

class QSChop : public QuestionStyle {
 public:
  Ref<AudioSource> swoosh;
  Ref<SceneObject> drawingCanvas;  // its middle is the picture's
  Ref<SceneObject> initialLine;
  Ref<Line> stroke;
  Ref<SceneObject> leftSide, rightSide;  // each shows the whole picture, and its parent masks one half

  void LoadQuestion(const Question& questionData) override;

  FIELDS(swoosh, drawingCanvas, initialLine, stroke, leftSide, rightSide)

 private:
  std::vector<float> angles;
  int angleIndex = -1;
  bool isDrawing = false;
  Vec2 lineStart, lineEnd;  // seen from the picture's middle
  Tween strokeFade;

  void LoadImageStage();
  void BeginStroke(const PointerEvent& event);
  void FollowFinger(const PointerEvent& event);
  void EndStroke(const PointerEvent& event);
  bool RunsAlongCut() const;
  void FadeStroke(const Color& color);
  void Split();
};
