// Plays sounds for its object. It falls silent when the object is hidden or destroyed.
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

class AudioSource : public Component, public Playable, public HearsPause {
 public:
  Clip clip;
  SoundKind kind = SoundKind::Effect;  // says which switch mutes it

  void Play() override;              // the clip, from its beginning
  void PlayOnce(const Clip& other);  // over what plays
  void Stop();
  void Pause();  // all that plays now
  void Resume();
  // By game time: two seconds after its start, a clip of two seconds is over, heard or not. Paused is not playing.
  bool IsPlaying() const;
  bool IsPaused() const;
  UntilWait Finished();  // co_await source->Finished(); a pause is not the end

  void SetVolume(float value);  // 0 to 1
  float HeardVolume() const { return Audio::IsMuted(kind) ? 0 : volume; }
  bool Loops() const { return loop; }
  void SetLoop(bool on);  // also for the clip that plays: switched off, that ends with its present round

  void Update() override;
  void OnDisable() override { Stop(); }
  void OnPause(bool paused) override;  // nothing is heard of an app that is put away or closed
  FIELDS(clip, kind, volume, loop)
  ACTIONS(Play, Stop, Pause, Resume)

 private:
  float volume = 1;
  bool loop = false;
  LeftBehind<std::shared_ptr<Voice>> main;                 // the clip's
  LeftBehind<std::vector<std::shared_ptr<Voice>>> others;  // played over it

  std::vector<Voice*> Voices() const;
};
