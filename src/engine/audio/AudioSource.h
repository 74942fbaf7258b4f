// Plays sounds for its object. It falls silent when the object is hidden or destroyed.
//
//   <object name="fanfare" component="AudioSource" clip="fanfare"/>     click="fanfare.Play"
#pragma once

#include "engine/audio/Clip.h"
#include "engine/objects/Component.h"
#include "engine/objects/Event.h"
#include "engine/tasks/Waits.h"

class Voice;

class AudioSource : public Component, public Playable {
 public:
  Clip clip;

  void Play() override;              // the clip, from its beginning
  void PlayOnce(const Clip& other);  // over what plays
  void Stop();
  // By game time: two seconds after its start, a clip of two seconds is over, heard or not.
  bool IsPlaying() const;
  UntilWait Finished();  // co_await source->Finished();

  float Volume() const { return volume; }
  void SetVolume(float value);  // 0 to 1
  bool Loops() const { return loop; }
  void SetLoop(bool on) { loop = on; }  // from the next Play on

  void OnDisable() override { Stop(); }
  FIELDS(clip, volume, loop)
  ACTIONS(Play, Stop)

 private:
  float volume = 1;
  bool loop = false;
  LeftBehind<std::shared_ptr<Voice>> main;                 // the clip's
  LeftBehind<std::vector<std::shared_ptr<Voice>>> others;  // played over it
};
