// What a browser gets of the app's web page.
#include <gtest/gtest.h>

#include "engine/storage/Files.h"
#include "services/Site.h"
#include "support/TemporaryFolder.h"

TEST(Site, GivesThePagesFilesAndClipsButNothingElse) {
  TemporaryFolder folder;
  for (auto file : {"site/maths/index.html", "site/app.wasm", "content/speech/CEA/cat.mp3",
                    "content/speech/CEA/KelvraCreator/eng_1.mp3", "content/speech/clips/7.mp3", "secret.js"})
    ASSERT_TRUE(Files::Write(folder.path / file, file));
  ASSERT_TRUE(Files::Write(folder.path / "content/speech/listing",
                           "fingerprint\nsound\tTTS/KelvraSpell/because\tspeech/clips/7.mp3\tbecause\n"));
  const Services::Options options = {
      .content = folder.path / "content", .site = folder.path / "site", .speak = [&](const std::string& name) {
        const std::filesystem::path clip = folder.path / "content/speech/CEA/late.mp3";
        if (name == "late") EXPECT_TRUE(Files::Write(clip, "spoken when it was asked for"));
      }};
  struct {
    const char *path, *file, *type;  // no file: it isn't for a browser
  } cases[] = {{"/maths/", "site/maths/index.html", "text/html; charset=utf-8"},
               {"/app.wasm", "site/app.wasm", "application/wasm"},
               {"/gb/voice/cat.mp3", "content/speech/CEA/cat.mp3", "audio/mpeg"},
               {"/spell/because.mp3", "content/speech/clips/7.mp3", "audio/mpeg"},
               {"/KelvraCreator/eng_1.mp3", "content/speech/CEA/KelvraCreator/eng_1.mp3", "audio/mpeg"},
               {"/late.mp3", "spoken when it was asked for", "audio/mpeg"},
               {"/spell/cause.mp3", nullptr, nullptr},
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
