#include <SDL_mixer.h>
#include <gtest/gtest.h>

#include "engine/audio/Audio.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundData.h"
#include "engine/objects/Stage.h"
#include "engine/scenes/Platform.h"
#include "engine/values/Clock.h"

namespace {

// Writes the number's lowest byte first.
std::string AudioNumber(uint32_t value, int bytes) {
  std::string text;
  for (int i = 0; i < bytes; i++) text += char(value >> 8 * i);
  return text;
}

std::string SilentWav(double seconds) {
  constexpr uint32_t samplesPerSecond = 8000, bytesPerSample = 2;
  constexpr uint32_t plainSamples = 1, channels = 1;
  const uint32_t size = uint32_t(seconds * samplesPerSecond) * bytesPerSample;
  const std::string format = AudioNumber(plainSamples, 2) + AudioNumber(channels, 2) +
                             AudioNumber(samplesPerSecond, 4) + AudioNumber(samplesPerSecond * bytesPerSample, 4) +
                             AudioNumber(bytesPerSample, 2) + AudioNumber(8 * bytesPerSample, 2);
  return "RIFF" + AudioNumber(36 + size, 4) + "WAVEfmt " + AudioNumber(uint32_t(format.size()), 4) + format + "data" +
         AudioNumber(size, 4) + std::string(size, '\0');
}

// At 128 kbit/s and 44,100 samples per second, each frame has 417 bytes.
std::string SilentMp3(int frames) {
  std::string text;
  for (int i = 0; i < frames; i++) text += "\xFF\xFB\x90\xC4" + std::string(413, '\0');
  return text;
}

struct AudioFixture : testing::Test {
  Ref<AudioSource> source = SceneObject::Create("sound", &Stage::Scene())->Add<AudioSource>();
  void SetUp() override { source->clip = Clip::FromBytes("two seconds", SilentWav(2)); }
  void TearDown() override {
    Stage::Clear();
    Clock::Reset();
  }
  void Wait(double seconds) { Clock::SetNow(Clock::Now() + seconds); }
};

// Also plays the sounds through a device, which takes them like a real one, but nobody hears them.
struct AudioDevice : AudioFixture {
  void SetUp() override {
    AudioFixture::SetUp();
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    Audio::SetOn(true);
    ASSERT_TRUE(Audio::IsOn());
  }
  void TearDown() override {
    Audio::SetOn(false);
    AudioFixture::TearDown();
  }
  void PlayLongSong() {
    source->clip = Clip::FromBytes("song", SilentMp3(2000));
    source->Play();
  }
};

}  // namespace

TEST(Clip, ReadsTheLengthOfWavAndMp3) {
  EXPECT_DOUBLE_EQ(Clip::FromBytes("a", SilentWav(1.5)).Length(), 1.5);
  const double secondsPerFrame = 1152 / 44100.0;  // samples per frame and per second
  EXPECT_NEAR(Clip::FromBytes("a", SilentMp3(100)).Length(), 100 * secondsPerFrame, 0.001);
  const std::string title("ID3\4\0\0\0\0\0\5title", 15);  // the \5 is the length of the text
  EXPECT_NEAR(Clip::FromBytes("a", title + SilentMp3(100)).Length(), 100 * secondsPerFrame, 0.001);
}

TEST(Clip, IsEmptyIfTheFileIsDamaged) {
  const std::pair<const char*, std::string> cases[] = {
      {"empty file", ""},
      {"a text", "no sound"},
      {"WAV that ends before its format", std::string("RIFF\0\0\0\0WAVEfmt ", 16)},
      {"WAV that ends before its sound", SilentWav(1).substr(0, 40)},
      {"MP3 title that is longer than the file", std::string("ID3\4\0\0\x7f\x7f\x7f\x7f", 10)},
  };
  for (const auto& [what, bytes] : cases) EXPECT_FALSE(Clip::FromBytes("a", bytes)) << what;
}

TEST(Clip, RenamingACopyDoesntRenameTheOriginal) {
  Clip original = Clip::FromBytes("cat", SilentWav(1));
  Clip copy = original;
  copy.name = "dog";
  EXPECT_EQ(original.name, "cat");
  EXPECT_EQ(original, copy);
}

TEST_F(AudioFixture, ClipPlaysForItsLengthInGameTime) {
  source->Play();
  Wait(1);
  source->PlayOneShot(Clip::FromBytes("one more", SilentWav(1.5)));
  Wait(1.2);
  EXPECT_TRUE(source->IsPlaying());  // the one-shot clip is still playing
  Wait(0.3);
  EXPECT_FALSE(source->IsPlaying());
}

TEST_F(AudioFixture, LoopingClipOnlyEndsWhenItsSourceIsHidden) {
  source->SetLoop(true);
  source->Play();
  Wait(100);
  EXPECT_TRUE(source->IsPlaying());
  source->object->SetActive(false);
  EXPECT_FALSE(source->IsPlaying());

  source->Play();
  EXPECT_FALSE(source->IsPlaying()) << "a hidden source plays nothing";
}

TEST_F(AudioFixture, CopyOfAPlayingSourceIsSilent) {
  source->SetLoop(true);
  source->Play();
  EXPECT_FALSE(Duplicate(source)->IsPlaying());
}

TEST_F(AudioDevice, ClipsEndOnTimeEvenIfThereAreTooManyForTheDevice) {
  source->Play();
  const int everyChannel = -1;
  EXPECT_EQ(Mix_Playing(everyChannel), 1);

  const int tooMany = 2 * Audio::maxVoices;
  for (int i = 0; i < tooMany; i++) source->PlayOneShot(Clip::FromBytes("frames", SilentMp3(20)));
  source->SetVolume(0.5);
  Wait(3);
  EXPECT_FALSE(source->IsPlaying());
}

TEST_F(AudioFixture, PausedClipKeepsItsPosition) {
  source->Play();
  Wait(1.5);
  source->Pause();
  Wait(10);
  source->Update();
  EXPECT_TRUE(source->IsPaused() && !source->IsPlaying());

  source->Resume();
  Wait(0.4);
  EXPECT_TRUE(source->IsPlaying());
  Wait(0.1);
  source->Pause();
  EXPECT_FALSE(source->IsPlaying() || source->IsPaused()) << "after two seconds, the clip has ended";
}

TEST_F(AudioFixture, LoopingCanBeSwitchedDuringPlayback) {
  source->Play();
  Wait(1);
  source->SetLoop(true);
  Wait(6);
  source->SetLoop(false);
  Wait(0.9);
  EXPECT_TRUE(source->IsPlaying()) << "the fourth round ends after eight seconds";
  Wait(0.1);
  source->SetLoop(true);  // has no effect, because the clip has already ended
  EXPECT_FALSE(source->IsPlaying());
}

TEST_F(AudioDevice, LongSongIsStreamedAndCanBePaused) {
  PlayLongSong();
  EXPECT_TRUE(Mix_PlayingMusic());
  EXPECT_FALSE(source->clip.Shared()->IsDecoded());

  source->Pause();
  EXPECT_TRUE(Mix_PausedMusic());
  source->Resume();
  EXPECT_FALSE(Mix_PausedMusic());
}

TEST_F(AudioDevice, LongSongCanBeMuted) {
  auto volumeOfDevice = [] { return Mix_VolumeMusic(-1); };  // -1 doesn't change it
  source->kind = SoundKind::Music;
  PlayLongSong();
  Audio::SetMuteRule([](SoundKind kind) { return kind == SoundKind::Music; });
  source->Update();
  source->SetVolume(0.5f);
  EXPECT_EQ(volumeOfDevice(), 0);

  Audio::SetMuteRule({});
  source->Update();
  EXPECT_EQ(volumeOfDevice(), MIX_MAX_VOLUME / 2);
}

TEST_F(AudioDevice, LongSongLoopsUntilLoopingIsSwitchedOff) {
  source->SetLoop(true);
  PlayLongSong();
  Wait(source->clip.Length());
  source->Update();
  EXPECT_TRUE(Mix_PlayingMusic());

  source->SetLoop(false);
  Wait(source->clip.Length());
  source->Update();
  EXPECT_FALSE(Mix_PlayingMusic());
}

TEST_F(AudioDevice, SoundStopsInTheBackgroundAndResumesAfterwards) {
  auto setInBackground = [](bool isInBackground) {
    Platform::QueuePauseEvent(isInBackground);
    Platform::DeliverQueuedEvents();
  };
  PlayLongSong();
  setInBackground(true);
  EXPECT_TRUE(Mix_PausedMusic());
  setInBackground(false);
  EXPECT_FALSE(Mix_PausedMusic());

  source->Pause();  // paused by the child, so it must stay paused
  setInBackground(true);
  setInBackground(false);
  EXPECT_TRUE(Mix_PausedMusic());
}
