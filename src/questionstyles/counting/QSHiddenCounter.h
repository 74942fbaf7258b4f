// The child pulls a cover over a box of counters. Some counters slide out, and the child finds out how many are hidden.
//
// Question fields: `question` has two prompts, separated by a bar. `b` is the number of counters, `a` how many stay
// hidden, and `d` how many times the child may open the box again.
#pragma once

#include "engine/drawing/graphics/Group.h"
#include "engine/tweens/Tween.h"
#include "engine/ui/Groups.h"
#include "questionstyles/QuestionStyle.h"
#include "questionstyles/parts/AnswerPanel.h"

class QSHiddenCounter : public QuestionStyle {
 public:
  Ref<AnswerPanel> mcStage;
  Ref<Group> padlock;
  Ref<Grid> counterLayoutGroup;  // six columns
  Ref<Image> cover, sliderArrow;
  Ref<SceneObject> sliderGroup;  // the box and everything that moves with it
  Ref<SceneObject> sliderTab;

  void LoadQuestion(const Question& questionData) override;
  bool SliderEnabled() const { return sliderEnabled; }

  FIELDS(mcStage, padlock, counterLayoutGroup, cover, sliderArrow, sliderGroup, sliderTab)

 private:
  std::vector<std::string> questionParts;
  int64_t questionId = 0;
  int numCounters = 0;
  int numLeft = 0;                  // counters that stay hidden
  int viewsLeft = 0;                // how many more times the child may open the box
  bool sliderEnabled = true;        // false while the box opens or closes, and after the last view
  bool shifted = false;             // the box is closed, and the answers are shown
  std::optional<float> dragOffset;  // only set while the tab is held

  float MaxTabX() const;  // returns how far the tab can move
  void FillAnswers();
  void ListenToTab();
  void TapTab();
  void ReleaseTab();
  void SetTabX(float x);
  Tween SlideTabTo(float x);
  void Ask(const std::string& prompt, const std::string& clipSuffix);
  void ShowMultipleChoice();
  void HideMultipleChoice();
  void PositionCounters(bool outsideBox);
};
