// Base class for the players of styles that end with four answer buttons.
#pragma once

#include "engine/text/Text.h"
#include "questionstyles/StylePlayer.h"
#include "questionstyles/parts/AnswerPanel.h"

class AnswerPanelPlayer : public StylePlayer {
 protected:
  bool AreAnswersShown() const { return !AllShown<AnswerPanel>().empty(); }

  void Choose(const std::string& answer) {
    hand->Settle();
    const Ref<SceneObject> button = AllShown<AnswerPanel>().at(0)->FindButton(answer);
    if (!button) throw std::runtime_error("the player sees no answer " + answer);
    Press(*button);
  }

  // Returns false if there's no other answer.
  bool ChooseOtherThan(const std::string& answer) {
    hand->Settle();
    const Ref<AnswerPanel> panel = AllShown<AnswerPanel>().at(0);
    const Ref<SceneObject> avoided = panel->FindButton(answer);
    for (const Ref<SceneObject>& button : panel->object->Children()) {
      if (!button->ActiveSelf() || button == avoided) continue;
      Press(*button);
      return true;
    }
    return false;
  }
};
