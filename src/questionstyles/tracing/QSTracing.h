// The child drags an arrow along the strokes of up to six characters. There are no wrong answers.
//
// Question fields: the word is `question` in spelling, and `a` elsewhere. The pictures of a character c are "cForm",
// "cGuide" and "cComplete1" to "cComplete4". All positions are in the local space of the word layer.
#pragma once

#include "engine/input/Pointer.h"
#include "questionstyles/QuestionStyle.h"
#include "questionstyles/tracing/TracedStroke.h"

class QSTracing : public QuestionStyle {
 public:
  Ref<SceneObject> wordLayer, letterTemplate;
  Ref<SceneObject> arrow;  // points down; its first child is the touch area

  void LoadQuestion(const Question& questionData) override;

  FIELDS(wordLayer, letterTemplate, arrow)

 private:
  std::vector<Ref<TracedStroke>> letters;  // every stroke of the word, in writing order
  size_t letterIndex = 0;
  float scale = 1;
  bool draggable = false;
  float maxMatchRadius = 0, maxShowRadius = 0, touchAreaRadius = 0;

  Ref<SceneObject> AddCharacter(const std::string& character);
  void AddStrokes(SceneObject& character);
  void SetUpArrow(int wordLength);

  void GrabArrow(Vec2 touch);
  void ReleaseArrow();
  void UpdateLetter();
  void UpdateArrow(Vec2 touch);
  void PointArrowAlongStroke();
  int FindClosestPoint(Vec2 touch);
  void FinishStroke();
};
