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
  // A list of the spelling words' clips, with a name, a file and a text in each line.
  ASSERT_TRUE(Files::Write(folder.path / "content/speech/listing",
                           "fingerprint\nsound\tTTS/KelvraSpell/because\tspeech/clips/7.mp3\tbecause\n"));
  // The same for all clips that can be spoken on request.
  ASSERT_TRUE(
      Files::Write(folder.path / "content/speech/texts", "CEA/cat\tclips/1.mp3\tcat\nCEA/late\tclips/2.mp3\tlate\n"));
  auto speak = [&](const std::string& name) {
    const std::filesystem::path clip = folder.path / "content/speech/CEA/late.mp3";
    EXPECT_EQ(name, "late") << "the only clip that isn't there yet, but in the list";
    EXPECT_TRUE(Files::Write(clip, "spoken when it was asked for"));
  };
  const Services::Options options = {.content = folder.path / "content", .site = folder.path / "site", .speak = speak};

  const char* const html = "text/html; charset=utf-8";
  const char* const mp3 = "audio/mpeg";
  struct {
    const char *what, *path;
    const char *content = nullptr, *type = nullptr;  // null if browsers get nothing
  } cases[] = {{"a product's page", "/maths/", "site/maths/index.html", html},
               {"a file of the page", "/app.wasm", "site/app.wasm", "application/wasm"},
               {"a clip, whose folder doesn't matter", "/gb/voice/cat.mp3", "content/speech/CEA/cat.mp3", mp3},
               {"a clip of a lesson", "/KelvraCreator/eng_1.mp3", "content/speech/CEA/KelvraCreator/eng_1.mp3", mp3},
               {"a spelling word", "/spell/because.mp3", "content/speech/clips/7.mp3", mp3},
               {"a clip that wasn't spoken yet", "/late.mp3", "spoken when it was asked for", mp3},
               {"the end of a spelling word", "/spell/cause.mp3"},
               {"a file in the list, but not a clip's name", "/2.mp3.mp3"},
               {"a folder", "/maths"},
               {"a file outside the site", "/../secret.js"},
               {"a file of the system", "//etc/hostname"},
               {"a site without a home page", "/"}};
  for (const auto& [what, path, content, type] : cases) {
    const auto answer = Services::AnswerFile({.method = "GET", .path = path}, options);
    ASSERT_EQ(answer.has_value(), content != nullptr) << what;
    if (!content) continue;
    EXPECT_EQ(answer->body, content) << what;
    EXPECT_EQ(answer->contentType, type) << what;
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
