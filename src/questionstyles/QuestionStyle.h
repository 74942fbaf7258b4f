// A question style turns one question into something to play, and reports whether the child's answer is right. A style
// is its own .cpp with its layout, some with parts beside them, and nothing else needs a change: choice/QSTrueFalse is
// a short one to copy.
//
//   class QSTrueFalse : public QuestionStyle {
//    public:
//     void LoadQuestion(const Question& question) override;   // builds everything from the question's texts
//     void Press(bool answer) { submitStatus = answer == isTrue ? 1 : -1; }
//     …
//   };
//   QUESTION_STYLE(QSTrueFalse, {"tf", ProductTheme})          // in its .cpp; StyleTable.h explains the rest
//
// After a first and a second wrong answer the screen sets the status back to 0: the style must then take another one.
// After that, or after a right answer, the style is destroyed. A style loads no scenes, records and awards nothing, and
// sees of the screen only what QuestionScreen has. Its root must not catch touches: the speaker lies below it.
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
  Ref<Button> questionSpeaker;  // a style may hide it or take it over
  Ref<Graphic> background;      // a style may tint it
  Question questionData;        // the running one

  virtual void SetQuestionText(const std::string& text) = 0;
  // What is read aloud: names of clips, and "," for a pause. Begins at once when the question reads itself.
  virtual void SetAudioToRead(std::vector<std::string> keys) = 0;
  void SetAudioToRead(const std::string& key) { SetAudioToRead(std::vector<std::string>{key}); }
  // With a speaker of the style's own, that one shows that clips are being loaded.
  virtual void PlayQuestionAudio(bool showOfflinePopupIfRequired, Ref<ExerciseSpeaker> speaker = {}) = 0;
  virtual bool ShouldQuestionTextAutoRead() const = 0;
  virtual bool InAssessment() const = 0;  // the placement assessment
  virtual bool IsHelpMenuOpen() const = 0;
  virtual bool IsReading() const = 0;  // question, hint or example is being read aloud
  // What the hint button does in place of showing the hint, until the next question.
  virtual void SetHintOverride(Callback<> showHint) = 0;

  FIELDS(questionSpeaker, background)
};

class QuestionStyle : public Component {
 public:
  // Once, when the style stands on the screen: question text, colours and speech are set already.
  // It throws when the row cannot be played: the screen logs that and goes on.
  virtual void LoadQuestion(const Question& questionData) {}

  int SubmitStatus() const { return submitStatus; }
  void SetSubmitStatus(int status) { submitStatus = status; }
  const std::optional<std::string>& AnswerChosen() const { return answerChosen; }

  // The child may touch, and may type. The screen switches typing off while it marks; each keypad and keyboard below
  // the style follows by itself.
  bool IsInteractionEnabled() const { return interactionEnabled; }
  bool IsKeyboardInteractionEnabled() const;  // not behind a dialog or the drawer
  void SetInteractionEnabled(bool enabled) { interactionEnabled = enabled; }
  void SetKeyboardInteractionEnabled(bool enabled) { keyboardInteractionEnabled = enabled; }

  Ref<QuestionScreen> ExerciseManager();
  bool InAssessment() { return ExerciseManager()->InAssessment(); }

 protected:
  int submitStatus = 0;                     // 1: the answer is right, -1: it is wrong
  std::optional<std::string> answerChosen;  // in words, for the record of a wrong answer

 private:
  Ref<QuestionScreen> exerciseManager;
  bool interactionEnabled = true, keyboardInteractionEnabled = true;
};
