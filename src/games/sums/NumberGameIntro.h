// The intro of a maths game: its picture, one sentence, and buttons to start or go back.
#pragma once

#include <string>

#include "engine/tasks/Task.h"
#include "engine/widgets/Button.h"

class NumberGameIntro : public Component {
 public:
  Ref<Button> startButton, backButton;
  bool sceneLoaded = false;

  Task<void> LoadUser();
  virtual void UpdateLayout();  // sets up the buttons and uncovers the screen, once the user is known

  void Start() override { LoadUser(); }

  FIELDS(startButton, backButton)
};

// An intro that also lets the child choose the operation.
class SumsIntro : public NumberGameIntro {
 public:
  Ref<Button> plusSign, minusSign, multiplySign, divideSign;

  void UpdateLayout() override;
  void SetOperation(const std::string& sign);

  FIELDS(plusSign, minusSign, multiplySign, divideSign)
  ACTIONS(SetOperation)

 protected:
  virtual void OnOperationChosen(const std::string& sign) {}
};
