// A lesson's page that reads itself aloud: the texts that have come into view, from the top down. All speech on the
// page goes through one source.
#pragma once

#include <vector>

#include "concepts/scrolling/around/TextSpeaker.h"
#include "engine/audio/AudioSource.h"
#include "engine/widgets/Toggle.h"

class ReadingPage : public Component {
 public:
  Ref<AudioSource> ttsAudioSource;
  Ref<Toggle> readAloudSwitch;
  Ref<SceneObject> page;  // all texts stand on it

  bool autoPlaying = false;  // the child wants it
  bool beginTTS = false;     // the lesson's title has been read and closed
  bool loadingTTS = false;   // a clip is on its way
  std::vector<Ref<TextSpeaker>> textSpeakers;
  std::vector<Ref<TextSpeaker>> spokenElements;  // those that have been in view

  void ToggleAutoplay();
  void ScheduleTTS();

  void Start() override;
  void Update() override;

  FIELDS(ttsAudioSource, readAloudSwitch, page)
  ACTIONS(ToggleAutoplay)

 protected:
  void ForgetTexts();                     // another lesson comes
  virtual float ReadingLine() const = 0;  // on the canvas: what is above it can be seen
};
