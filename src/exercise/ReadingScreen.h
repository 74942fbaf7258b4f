// The part of the question screen that reads the question and its worked example aloud. Only one voice speaks at a
// time: a tap on a speaker is ignored while a clip is playing. SetAudioToRead stops the question and its example.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/audio/AudioSource.h"
#include "questionstyles/QuestionStyle.h"

class ReadingScreen : public QuestionScreen {
 public:
  Ref<AudioSource> questionAudioSource, exampleContentAudioSource;
  Ref<AudioSource> hintAudioSource;  // the help menu's
  Ref<ExerciseSpeaker> exampleSpeaker;

  using QuestionScreen::SetAudioToRead;
  void SetAudioToRead(std::vector<std::string> keys) override;
  const std::vector<std::string>& AudioToRead() const { return audioToRead; }
  void PlayQuestionAudio(bool showOfflinePopupIfRequired, Ref<ExerciseSpeaker> speaker = {}) override;
  void PlayExampleContentAudio();
  bool ShouldQuestionTextAutoRead() const override;
  bool IsReadingAloud() const override;
  void StopTTSCoRoutineIfRunning();  // stops reading the question and its example

  // Returns the names of a question's clips, with "," for a pause.
  static std::vector<std::string> GetInitialAudioToReadForQuestion(const Question& question);
  static std::vector<std::string> GetAudioKeysToReadFromSpellQuestion(const Question& question);
  static std::string RemoveImageNamesFromString(const std::string& text);

  FIELDS(questionAudioSource, exampleContentAudioSource, hintAudioSource, exampleSpeaker)

 protected:
  std::optional<float> firstSampleQuestionAge;  // the learning age of the first question, in the sample-questions build

  Task<void> LoadQuestionClips(std::vector<Question> questions);
  void ClearAudioToRead() { audioToRead.clear(); }
  virtual void ShowMissingClipsPopup() = 0;

 private:
  std::vector<std::string> audioToRead;
  Routine ttsCoroutine, exampleReading;

  Routine PlayAudioToRead(std::vector<std::string> keys, Ref<ExerciseSpeaker> speaker, bool showOfflinePopup);
  Routine ReadExample();
};
