// What a maths game opens with: its picture, one sentence, and the way in or back.
#pragma once

#include <string>

#include "engine/tasks/Task.h"
#include "engine/widgets/Button.h"
#include "ui/dialogs/ChoiceModal.h"

class NumberGameIntro : public Component {
 public:
  Ref<Button> startButton, backButton;
  bool sceneLoaded = false;

  Task<void> LoadUser();
  virtual void UpdateLayout();

  void Start() override { LoadUser(); }

  FIELDS(startButton, backButton)
};

// With the choice of the kind of sums.
class SumsIntro : public NumberGameIntro {
 public:
  Ref<Button> plusSign, minusSign, multiplySign, divideSign;

  void UpdateLayout() override;
  void SetOperation(const std::string& sign);

  FIELDS(plusSign, minusSign, multiplySign, divideSign)
  ACTIONS(SetOperation)

 protected:
  virtual void OperationChosen(const std::string& sign) {}
};

namespace NumberGames {

// Asks whether to stop or to keep playing. With `collects`, stopping is called collecting the stars.
void AskToStop(ChoiceModal& modal, const std::string& title, const std::string& message, bool collects, Callback<> stop,
               Callback<> keepPlaying);

}  // namespace NumberGames
