#include "StateFixture.h"
#include "state/AudioManager.h"

TEST_F(StateFixture, TheChildsSwitchesMuteMusicAndSoundsApart) {
  auto manager = SceneObject::Create("audio", &Stage::Scene())->Add<AudioManager>();
  auto music = manager->object->Add<AudioSource>(), sound = manager->object->Add<AudioSource>();
  manager->musicAudioSources = {music};
  manager->soundAudioSources = {sound};
  State::SetJsonProperty("muteMusic", true, "versioned");
  Stage::StartNew();
  EXPECT_EQ(music->Volume(), 0);
  EXPECT_EQ(sound->Volume(), 1);
}
