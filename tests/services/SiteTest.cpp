// Tests which files of the app's web page a browser can get.
#include <fmt/format.h>
#include <gtest/gtest.h>

#include <atomic>
#include <thread>

#include "engine/storage/Files.h"
#include "services/Site.h"
#include "support/TemporaryFolder.h"

TEST(Site, OnlyServesThePagesFilesAndClips) {
  TemporaryFolder folder;
  for (auto file : {"site/maths/index.html", "site/app.wasm", "content/speech/CEA/cat.mp3",
                    "content/speech/CEA/KelvraCreator/eng_1.mp3", "content/speech/clips/7.mp3", "secret.js"})
    ASSERT_TRUE(Files::Write(folder.path / file, file));
  ASSERT_TRUE(Files::Write(folder.path / "content/speech/listing",
                           "fingerprint\nsound\tTTS/KelvraSpell/because\tspeech/clips/7.mp3\tbecause\n"));
  ASSERT_TRUE(
      Files::Write(folder.path / "content/speech/texts", "CEA/cat\tclips/1.mp3\tcat\nCEA/late\tclips/2.mp3\tlate\n"));
  auto speak = [&](const std::string& name) {
    const std::filesystem::path clip = folder.path / "content/speech/CEA/late.mp3";
    EXPECT_EQ(name, "late") << "no program may be started for a clip that doesn't exist";
    EXPECT_TRUE(Files::Write(clip, "spoken when it was asked for"));
  };
  const Services::Options options = {.content = folder.path / "content", .site = folder.path / "site", .speak = speak};

  struct {
    const char *path, *file, *type;  // no file if browsers mustn't get it
  } cases[] = {{"/maths/", "site/maths/index.html", "text/html; charset=utf-8"},
               {"/app.wasm", "site/app.wasm", "application/wasm"},
               {"/gb/voice/cat.mp3", "content/speech/CEA/cat.mp3", "audio/mpeg"},
               {"/spell/because.mp3", "content/speech/clips/7.mp3", "audio/mpeg"},
               {"/KelvraCreator/eng_1.mp3", "content/speech/CEA/KelvraCreator/eng_1.mp3", "audio/mpeg"},
               {"/late.mp3", "spoken when it was asked for", "audio/mpeg"},
               {"/spell/cause.mp3", nullptr, nullptr},
               {"/2.mp3.mp3", nullptr, nullptr},
               {"/maths", nullptr, nullptr},
               {"/../secret.js", nullptr, nullptr},
               {"//etc/hostname", nullptr, nullptr},
               {"/", nullptr, nullptr}};
  for (const auto& [path, file, type] : cases) {
    const auto answer = Services::AnswerFile({.method = "GET", .path = path}, options);
    ASSERT_EQ(answer.has_value(), file != nullptr) << path;
    if (!file) continue;
    EXPECT_EQ(answer->body, file);
    EXPECT_EQ(answer->contentType, type);
  }
  EXPECT_FALSE(Services::AnswerFile({.method = "POST", .path = "/app.wasm"}, options));
}

// Any web site can request clips, for example by embedding them as pictures.
TEST(Site, LimitsHowManyClipsAreSpokenAtOnce) {
  TemporaryFolder folder;
  std::string texts;
  for (int clip = 0; clip < 12; ++clip) texts += fmt::format("CEA/{0}\tclips/{0}.mp3\tcat\n", clip);
  ASSERT_TRUE(Files::Write(folder.path / "speech/texts", texts));
  std::atomic<int> speakerCount = 0, maxSpeakerCount = 0;
  auto speak = [&](const std::string& name) {
    const int countNow = ++speakerCount;
    maxSpeakerCount = std::max<int>(maxSpeakerCount, countNow);
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
    EXPECT_TRUE(Files::Write(folder.path / "speech/CEA" / (name + ".mp3"), name));
    --speakerCount;
  };
  const Services::Options options = {.content = folder.path, .speak = speak};
  std::vector<std::jthread> browsers;
  for (int clip = 0; clip < 12; ++clip) {
    browsers.emplace_back([&, path = fmt::format("/{}.mp3", clip)] {
      EXPECT_TRUE(Services::AnswerFile({.method = "GET", .path = path}, options));
    });
  }
  browsers.clear();  // waits for all of them
  EXPECT_LE(maxSpeakerCount, 3);
}
