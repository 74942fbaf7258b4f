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
  size_t letterIndex = 0;                  // the stroke that the child is tracing
  float scale = 1;                         // of the pictures
  bool draggable = false;
  float maxMatchRadius = 0;   // points this close to the arrow can be traced
  float touchAreaRadius = 0;  // if they're also this close to the finger
  float maxShowRadius = 0;    // how far the colour reaches around a traced point

  Ref<SceneObject> AddCharacter(const std::string& character);
  void AddStrokes(SceneObject& character);
  void SetUpArrow(int wordLength);

  void GrabArrow(Vec2 touch);
  void AdvanceIfStrokeComplete();
  void UpdateLetter();  // goes on to the next stroke; after the last one, marks the answer as right
  void UpdateArrow(Vec2 touch);
  void PointArrowAlongStroke();
  std::optional<int> TraceNear(Vec2 touch);
  void FinishStroke();
};
