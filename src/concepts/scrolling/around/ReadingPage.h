// Base class of a lesson's page that reads its text aloud as it comes into view, from the top down. All speech on the
// page uses the same audio source.
#pragma once

#include <vector>

#include "concepts/scrolling/around/TextSpeaker.h"
#include "engine/audio/AudioSource.h"
#include "engine/widgets/Toggle.h"

class ReadingPage : public Component {
 public:
  Ref<AudioSource> ttsAudioSource;
  Ref<Toggle> readAloudSwitch;
  Ref<SceneObject> page;  // contains all of the text

  bool autoPlaying = false;         // the page reads aloud by itself
  bool beginTTS = false;            // the dialog with the lesson's title has been closed
  bool loadingTTS = false;          // the page is waiting for the clip of the next text
  Ref<TextSpeaker> currentSpeaker;  // the last one to use the audio source
  std::vector<Ref<TextSpeaker>> textSpeakers;
  std::vector<Ref<TextSpeaker>> spokenElements;  // the speakers whose text has been in view
  int speechStops = 0;                           // counts calls of StopReading, which also cancel clips being fetched

  void ToggleAutoplay();
  void ScheduleTTS();
  // Once the lesson has begun, also skips the texts that have been in view. Later ones will still be read.
  void StopReading();

  void Start() override;
  void Update() override;

  FIELDS(ttsAudioSource, readAloudSwitch, page)
  ACTIONS(ToggleAutoplay)

 protected:
  void ResetSpeech();                        // called before another lesson is loaded
  virtual float LowestVisibleY() const = 0;  // returns a height on the canvas; text above it is visible
};
