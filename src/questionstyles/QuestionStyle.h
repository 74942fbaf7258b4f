// A question style turns a question into something to play, and reports whether the child's answer is right.
// CONTRIBUTING.md lists the steps for adding a style, which needs no change to other classes. choice/QSTrueFalse is a
// short one to copy.
//
//   class QSYesNo : public QuestionStyle {
//    public:
//     void LoadQuestion(const Question& question) override;   // builds everything from the question's fields
//     void Press(bool answer) { MarkAnswer(answer == isYes); }
//     …
//   };
//   QUESTION_STYLE(QSYesNo, {"yesno", ProductTheme})           // in its .cpp; StyleTable.h explains the rest
//
// After a wrong answer, the screen resets the status to 0 if the child may try again, and the style must then accept
// another answer. Normally, there are three tries, but only one in the placement test. When the screen moves on, it
// destroys the style. A style doesn't load scenes, record results or give awards, and only knows the screen through
// QuestionScreen. The root of its layout must be a plain <object>, because the worked example is kept clear of
// everything that catches touches.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "data/records/Question.h"
#include "engine/drawing/graphics/Image.h"
#include "engine/objects/Component.h"
#include "engine/widgets/Button.h"
#include "questionstyles/StyleTable.h"
#include "questionstyles/parts/ExerciseSpeaker.h"
#include "ui/Callback.h"

// The question screen as a style sees it.
class QuestionScreen : public Component {
 public:
  Ref<Button> questionSpeaker;  // a style may hide it or change what it does
  Ref<Graphic> background;      // a style may tint it
  Question questionData;        // the current question

  virtual void SetQuestionText(const std::string& text) = 0;
  // Sets the clips to read aloud; "," means a pause. Starts reading straight away if questions are read automatically.
  virtual void SetAudioToRead(std::vector<std::string> keys) = 0;
  void SetAudioToRead(const std::string& key) { SetAudioToRead(std::vector<std::string>{key}); }
  // If the style has its own speaker button, pass it. It shows when the clips are loading. Nothing is read aloud if the
  // speaker is hidden.
  virtual void PlayQuestionAudio(bool showOfflinePopupIfRequired, Ref<ExerciseSpeaker> speaker = {}) = 0;
  virtual bool ShouldQuestionTextAutoRead() const = 0;
  virtual bool InAssessment() const = 0;  // true in the placement test
  virtual bool IsHelpMenuOpen() const = 0;
  virtual bool IsReadingAloud() const = 0;  // true while a clip of the question, hint or example is playing
  // Makes the hint button call this instead of showing the hint, until the next question.
  virtual void SetHintOverride(Callback<> showHint) = 0;

  FIELDS(questionSpeaker, background)
};

class QuestionStyle : public Component {
 public:
  // Called once, when the style is on the screen, and the question text, colours and speech are already set. Throw an
  // exception if the question can't be played. The screen then logs it and moves on.
  virtual void LoadQuestion(const Question& questionData) {}

  void MarkAnswer(bool isCorrect) { submitStatus = isCorrect ? 1 : -1; }
  int SubmitStatus() const { return submitStatus; }
  void SetSubmitStatus(int status) { submitStatus = status; }
  const std::optional<std::string>& AnswerChosen() const { return answerChosen; }

  // These return true if the child may touch the style, or type. While the screen marks an answer, it disables typing,
  // including the keypads and keyboards inside the style.
  bool IsInteractionEnabled() const { return interactionEnabled; }
  bool IsKeyboardInteractionEnabled() const;  // also false behind a dialog or the drawer
  void SetInteractionEnabled(bool enabled) { interactionEnabled = enabled; }
  void SetKeyboardInteractionEnabled(bool enabled) { keyboardInteractionEnabled = enabled; }

  Ref<QuestionScreen> ExerciseManager();
  bool InAssessment() { return ExerciseManager()->InAssessment(); }

 protected:
  // Returns true after a wrong answer, except in the placement test, which doesn't tell the child what was wrong.
  bool ShouldShowMistake() { return submitStatus == -1 && !InAssessment(); }

  int submitStatus = 0;                     // 1: the answer is right, -1: it's wrong, 0: there's none yet
  std::optional<std::string> answerChosen;  // the wrong answer as text, for the record

 private:
  Ref<QuestionScreen> exerciseManager;
  bool interactionEnabled = true, keyboardInteractionEnabled = true;
};
