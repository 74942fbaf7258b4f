#include "StateFixture.h"
#include "state/AudioManager.h"

TEST_F(StateFixture, MusicAndSoundsCanBeMutedSeparately) {
  auto manager = SceneObject::Create("audio", &Stage::Scene())->Add<AudioManager>();
  const Ref<AudioSource> music = manager->object->Add<AudioSource>();
  const Ref<AudioSource> sound = manager->object->Add<AudioSource>();
  manager->musicAudioSources = {music};
  manager->soundAudioSources = {sound};
  manager->Awake();
  AudioManager::FollowSoundSettings();

  State::SetJsonProperty("muteMusic", true, productSection);
  music->SetVolume(0.5f);  // muted music stays silent, whatever its volume
  EXPECT_EQ(music->EffectiveVolume(), 0);
  EXPECT_EQ(sound->EffectiveVolume(), 1);
}
