// A child who knows every answer, and uses either only touch or only the keyboard. The StylePlayer of each question
// style knows how to play it.
#pragma once

#include "exercise/ExerciseManager.h"
#include "questionstyles/StylePlayer.h"

class PlayingChild {
 public:
  using Hands = StylePlayer::Hands;
  PlayingChild(Hand& app, Hands hands) : app(app), hands(hands) {}

  static bool Knows(const Question& question, Hands hands = Hands::Finger) {
    return StylePlayer::Knows(question.StyleCode(), hands);
  }
  // Closes the walkthrough of the screen's controls, if it's open.
  void TapLessonsAway(const ExerciseManager& screen) {
    const Walkthrough& lessons = *screen.walkthrough;
    for (int step = 0; step < 3 && lessons.object->IsActive(); ++step) {
      app.Wait(0.8);
      StylePlayer::PressWith(app, hands, *lessons.tooltip->nextButton->object);
    }
    if (screen.IsHelpMenuOpen()) Press("Sidebar/ExitButton");
  }
  void AnswerRight(const ExerciseManager& screen) {
    TapLessonsAway(screen);
    StylePlayer::For(app, *screen.questionStyle, hands)->AnswerRight();
  }
  // Returns false if the question style doesn't allow mistakes.
  bool AnswerWrong(const ExerciseManager& screen) {
    TapLessonsAway(screen);
    return StylePlayer::For(app, *screen.questionStyle, hands)->AnswerWrong();
  }
  void Press(const std::string& name) { StylePlayer::PressWith(app, hands, *app.Find(name)); }

 private:
  Hand& app;
  Hands hands;
};
