// Plays sounds for its object. Stops when the object is hidden or destroyed.
//
//   <object name="fanfare" component="AudioSource" clip="fanfare"/>     click="fanfare.Play"
//   <object name="song" component="AudioSource" kind="Music" loop="yes"/>
//   <object name="reader" component="AudioSource" kind="Speech"/>
#pragma once

#include "engine/audio/Audio.h"
#include "engine/audio/Clip.h"
#include "engine/objects/Component.h"
#include "engine/objects/Event.h"
#include "engine/scenes/Platform.h"
#include "engine/tasks/Waits.h"

class Voice;

class AudioSource : public Component, public Playable, public HandlesPause {
 public:
  Clip clip;
  SoundKind kind = SoundKind::Effect;  // determines which setting mutes it

  void Play() override;                 // plays `clip` from the start
  void PlayOneShot(const Clip& other);  // plays another clip at the same time
  void Stop();
  void Pause();  // pauses everything that is playing
  void Resume();
  // Returns true until every clip has reached its end in game time, even if nothing can be heard. Returns false while
  // paused.
  bool IsPlaying() const;
  bool IsPaused() const;
  UntilWait Finished();  // co_await source->Finished(); goes on waiting while paused

  void SetVolume(float value);  // 0 to 1
  float EffectiveVolume() const { return Audio::IsMuted(kind) ? 0 : volume; }
  bool IsLooping() const { return loop; }
  void SetLoop(bool on);  // also affects the current clip, which ends after this round if `on` is false

  void Update() override;
  void OnDisable() override { Stop(); }
  void OnPauseChanged(bool paused) override;  // silences the clips while the app is in the background or shutting down
  FIELDS(clip, kind, volume, loop)
  ACTIONS(Play, Stop, Pause, Resume)

 private:
  float volume = 1;
  bool loop = false;
  ResetOnCopy<std::shared_ptr<Voice>> main;                 // plays `clip`
  ResetOnCopy<std::vector<std::shared_ptr<Voice>>> others;  // the clips from PlayOneShot

  std::vector<Voice*> Voices() const;
};
