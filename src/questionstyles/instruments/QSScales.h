// The child drags weights onto two pans until the beam is level, and then answers a question about them.
//
// Texts: `question` has both prompts, parted by a bar. `a` is the left side and `b` the right one. `c` has the answers,
// the right one first, and `d` the scene: "garden", as when it is empty, or "kitchen".
#pragma once

#include "engine/text/Text.h"
#include "questionstyles/QTemplate.h"
#include "questionstyles/QuestionStyle.h"
#include "questionstyles/instruments/QSScalesItem.h"
#include "questionstyles/parts/AnswerPanel.h"

// One pair of scales with its scenery.
class ScalesScene : public Component {
 public:
  Ref<SceneObject> scalesArm;
  Ref<ScalesPan> leftScales, rightScales;
  Optional<SceneObject> leftSupport, rightSupport;  // hangers, which stay upright
  float scalesRotation = 0;                         // degrees, when one side is heavier

  void MoveScales(float degrees);

  FIELDS(scalesArm, leftScales, rightScales, leftSupport, rightSupport, scalesRotation)
};

class QSScalesTemplate : public QuestionStyle {
 public:
  Ref<ScalesScene> gardenScene, kitchenScene;
  Ref<SceneObject> leftItems, rightItems;  // the menus; their children are the slots
  Ref<QSScalesItem> itemTemplate;
  Ref<SceneObject> looseItems;  // holds the weights that lie on no pan
  Ref<Button> doneButton;
  Ref<Graphic> doneButtonBorder, doneButtonIcon, doneButtonLabel;
  Ref<SceneObject> confirmationOverlay, confirmationWhenEmptyOverlay;
  Ref<SceneObject> questionLabelBackground;
  Ref<ExerciseSpeaker> followUpSpeaker;
  Ref<AnswerPanel> mcOptions;

  void LoadQuestion(const Question& questionData) override;
  bool CheckScalesBalanced();  // and tilts the beam
  void DoneButtonPressed();
  void ConfirmAnswerPressed();

  FIELDS(gardenScene, kitchenScene, leftItems, rightItems, itemTemplate, looseItems, doneButton, doneButtonBorder,
         doneButtonIcon, doneButtonLabel, confirmationOverlay, confirmationWhenEmptyOverlay, questionLabelBackground,
         followUpSpeaker, mcOptions)
  ACTIONS(DoneButtonPressed, ConfirmAnswerPressed)

 protected:
  struct MenuItem {
    std::string picture;
    Decimal weight;
    bool startsOnPan = false;
  };
  // From the parts of `a` or `b`, of which there are at least two.
  virtual std::vector<MenuItem> ReadSide(const std::vector<std::string>& parts, size_t slots) { return {}; }

 private:
  Ref<ScalesScene> scene;
  QTemplate::SecondPart followUp;

  void PopulateItems(SceneObject& menu, const Ref<ScalesPan>& pan, const std::string& field);
  Ref<QSScalesItem> CreateItem(const Ref<Image>& slot, ScalesPan& pan, Decimal weight);
  bool CheckScalesEmpty() const;
  void SetDoneButtonInteractable(bool on);
  void ShowMCOptions();
};

// All weights of a side are alike. "2|1|#apple": each weighs 2, and one lies on the pan at the start.
class QSScales : public QSScalesTemplate {
  std::vector<MenuItem> ReadSide(const std::vector<std::string>& parts, size_t slots) override;
};

// Each has its own picture and weight: "#cat,#dog|2,3".
class QSScalesMultiple : public QSScalesTemplate {
  std::vector<MenuItem> ReadSide(const std::vector<std::string>& parts, size_t slots) override;
};
