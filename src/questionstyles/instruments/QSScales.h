// The child drags weights onto two pans until the beam is level, and then answers a question about them.
//
// Question fields: `question` has both prompts, separated by a bar. `a` is the left side and `b` the right one. `c` has
// the answers, the right one first. `d` is the scene: "kitchen", or "garden", which is also the default.
#pragma once

#include "engine/text/Text.h"
#include "questionstyles/QTemplate.h"
#include "questionstyles/QuestionStyle.h"
#include "questionstyles/instruments/QSScalesItem.h"
#include "questionstyles/parts/AnswerPanel.h"

// A pair of scales with its scenery.
class ScalesScene : public Component {
 public:
  Ref<SceneObject> scalesArm;
  Ref<ScalesPan> leftPan, rightPan;
  OptionalRef<SceneObject> leftSupport, rightSupport;  // hangers, which are kept upright
  float scalesRotation = 0;                            // tilt in degrees when one side is heavier

  void MoveScales(float degrees);

  FIELDS(scalesArm, leftPan, rightPan, leftSupport, rightSupport, scalesRotation)
};

class QSScalesTemplate : public QuestionStyle {
 public:
  Ref<ScalesScene> gardenScene, kitchenScene;
  Ref<SceneObject> leftItems, rightItems;  // the menus; their children are the slots
  Ref<QSScalesItem> itemTemplate;
  Ref<SceneObject> looseItems;  // holds the weights that aren't on a pan
  Ref<Button> doneButton;
  Ref<Graphic> doneButtonBorder, doneButtonIcon, doneButtonLabel;
  Ref<SceneObject> confirmationOverlay, confirmationWhenEmptyOverlay;
  Ref<SceneObject> questionLabelBackground, prompt;  // for the second question
  Ref<ExerciseSpeaker> followUpSpeaker;
  Ref<AnswerPanel> mcOptions;

  void LoadQuestion(const Question& questionData) override;
  bool CheckScalesBalanced();  // tilts the beam towards the heavier side, and returns true if there's none
  void DoneButtonPressed();
  void ConfirmAnswerPressed();

  FIELDS(gardenScene, kitchenScene, leftItems, rightItems, itemTemplate, looseItems, doneButton, doneButtonBorder,
         doneButtonIcon, doneButtonLabel, confirmationOverlay, confirmationWhenEmptyOverlay, questionLabelBackground,
         prompt, followUpSpeaker, mcOptions)
  ACTIONS(DoneButtonPressed, ConfirmAnswerPressed)

 protected:
  struct MenuItem {
    std::string picture;
    Decimal weight;
    bool startsOnPan = false;
  };
  // Reads the weights from the parts of `a` or `b`. There are always at least two parts.
  virtual std::vector<MenuItem> ReadWeights(const std::vector<std::string>& parts, size_t slots) { return {}; }

 private:
  Ref<ScalesScene> scene;
  QTemplate::SecondPart followUp;

  void PopulateItems(SceneObject& menu, const Ref<ScalesPan>& pan, const std::string& field);
  void FillSlot(SceneObject& slot, const Ref<ScalesPan>& pan, const MenuItem& menuItem);
  void ListenToSlot(SceneObject& slot, const Ref<ScalesPan>& pan, Decimal weight);
  Ref<QSScalesItem> CreateItem(const Ref<Image>& slot, ScalesPan& pan, Decimal weight);
  bool CheckScalesEmpty() const;
  void SetDoneButtonInteractable(bool on);
  void ShowMCOptions();
  void AskFollowUp();
};

// All weights of a side are the same. "2|1|#apple" means that each weighs 2, and that one is on the pan at the start.
class QSScales : public QSScalesTemplate {
  std::vector<MenuItem> ReadWeights(const std::vector<std::string>& parts, size_t slots) override;
};

// Each weight has its own picture and value, which is a whole number: "#cat,#dog|2,3".
class QSScalesMultiple : public QSScalesTemplate {
  std::vector<MenuItem> ReadWeights(const std::vector<std::string>& parts, size_t slots) override;
};
