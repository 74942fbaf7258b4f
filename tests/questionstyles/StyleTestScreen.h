// Replaces the question screen in tests: shows the question's text and colours, and records what the style asks for.
#pragma once

#include "engine/text/Text.h"
#include "questionstyles/QuestionStyle.h"

class StyleTestScreen : public QuestionScreen {
 public:
  Ref<Text> questionLabel;
  Ref<SceneObject> questionBackground, answersBackground, answers;

  bool inAssessment = false, readsItself = true, helpMenuIsOpen = false, isReading = false;
  Callback<> hintOverride;               // call it to press the hint button
  std::vector<std::string> audioToRead;  // what the style has set most recently
  int readings = 0;                      // how many times the style has asked to read the question aloud
  bool saysWhenOffline = false;          // true if the latest of these requests wants a message when offline

  void Show(const Question& question);  // in the colours of its style
  void SetQuestionText(const std::string& text) override;
  void SetAudioToRead(std::vector<std::string> keys) override { audioToRead = std::move(keys); }
  void PlayQuestionAudio(bool showOfflinePopupIfRequired, Ref<ExerciseSpeaker>) override {
    ++readings;
    saysWhenOffline = showOfflinePopupIfRequired;
  }
  bool ShouldQuestionTextAutoRead() const override { return readsItself; }
  bool InAssessment() const override { return inAssessment; }
  bool IsHelpMenuOpen() const override { return helpMenuIsOpen; }
  bool IsReadingAloud() const override { return isReading; }
  void SetHintOverride(Callback<> showHint) override { hintOverride = showHint; }

  FIELDS(questionLabel, questionBackground, answersBackground, answers)
};
