// A child who knows every answer, and plays with the finger alone or with the keyboard alone.
#pragma once

#include "driver/Hand.h"
#include "exercise/ExerciseManager.h"

class PlayingChild {
 public:
  enum class Hands { Finger, Keyboard };
  PlayingChild(Hand& app, Hands hands) : app(app), hands(hands) {}

  static bool Knows(const Question& question);  // its style
  void AnswerRight(const ExerciseManager& screen);
  bool AnswerWrong(const ExerciseManager& screen);  // only where there is something to choose from
  void Press(const std::string& name);

 private:
  Hand& app;
  Hands hands;

  void PressOne(const SceneObject& object);
  void PressOption(const SceneObject& style, const std::string& value);
  void Type(const SceneObject& style, const std::string& text);
  void TypeWord(const std::string& word);  // on the letter keyboard
  void TypeFraction(const std::string& fraction);
  void ChangeWord(const SceneObject& style, const std::string& word);
  void TurnWheel(const SceneObject& style, const std::string& word);
};
