// A child who knows every answer, and plays with the finger alone or with the keyboard alone.
#pragma once

#include "exercise/ExerciseManager.h"
#include "support/AppDriver.h"

class PlayingChild {
 public:
  enum class Hands { Finger, Keyboard };
  PlayingChild(AppDriver& app, Hands hands) : app(app), hands(hands) {}

  static bool Knows(const Question& question);  // its style
  void AnswerRight(const ExerciseManager& screen);
  void Press(const std::string& name);

 private:
  AppDriver& app;
  Hands hands;

  void PressOne(const SceneObject& object);
  void PressOption(const SceneObject& style, const std::string& value);
  void Type(const SceneObject& style, const std::string& text);
};
