// The child adds counters to ten frames, or takes some away, until they show a number. A counting question follows.
//
// Question fields: `a` is that number, and `b` the number of counters at the start. If `c` is "down", the frames fill
// up column by column. If `d` is "skipmc", Done marks the frames and no question follows. `question` may have a second
// prompt after a bar.
#pragma once

#include "engine/drawing/graphics/Group.h"
#include "questionstyles/QTemplate.h"
#include "questionstyles/QuestionStyle.h"
#include "questionstyles/counting/CounterFrames.h"
#include "questionstyles/parts/AnswerPanel.h"
#include "ui/buttons/CTAButton.h"

class QSTenFrame : public QuestionStyle {
 public:
  Ref<CTAButton> doneButton;
  Color redBorder, yellowBorder;
  Ref<Group> pile;
  Ref<SceneObject> counterSource;  // the top of the pile
  Ref<AnswerPanel> mcStage;
  Ref<Group> counterStage;
  Ref<CounterFrames> tenframes;

  void LoadQuestion(const Question& questionData) override;
  void DoneButtonPressed();

  FIELDS(doneButton, redBorder, yellowBorder, pile, counterSource, mcStage, counterStage, tenframes)
  ACTIONS(DoneButtonPressed)

 private:
  Question questionData;
  int startingCounters = 0, targetCounters = 0;

  void ChangeColor(SceneObject& counter, int slot);
  void OnCountChanged();
  void StartCountingQuestion();
  void ShowAnswers();
  QTemplate::SecondPart CountingPrompt() const;
};
