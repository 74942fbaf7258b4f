#include <gmock/gmock.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <vector>

#include "engine/assets/Catalogue.h"
#include "engine/audio/SoundLength.h"
#include "engine/storage/Files.h"
#include "support/TemporaryFolder.h"
#include "tools/content/SpokenText.h"
#include "tools/content/sound/Speaker.h"
#include "tools/content/sound/Speech.h"
#include "tools/content/sound/Tunes.h"

namespace {
struct TunesTest : testing::Test {
  // A short beat, followed by eight rests, and four notes of a second each
  const std::string tick = "X:1\nT:tick\nL:1/4\nQ:1/4=120\nK:C\n%%MIDI program 115\nc z8\n\n";
  const std::string scale = "X:2\nT:scale\nL:1/4\nQ:1/4=60\nK:C\n%%MIDI program 73\nCDEF|\n";
  TemporaryFolder sources, made;

  void Build(const std::string& abc) {
    std::filesystem::create_directories(sources.path / "Music");
    ASSERT_TRUE(Files::Write(sources.path / "Music/some.abc", abc));
    Package package(made.path);
    package.Make("tunes", FilesBelow(sources.path), [&](PackagePart& part) { PackTunesOf(part, sources.path); });
    package.WriteIndex();
    ASSERT_TRUE(Assets::Open(made.path));
  }
};
}  // namespace

TEST_F(TunesTest, EndWithTheirLastNote) {
  Build(tick + scale);
  EXPECT_THAT(Assets::LoadSound("Music/tick").Length(), testing::AllOf(testing::Gt(0.05), testing::Lt(1)));
  constexpr double notes = 4, fading = 0.4;
  EXPECT_NEAR(Assets::LoadSound("Music/scale").Length(), notes + fading, 0.5);
}

TEST_F(TunesTest, UnchangedTuneIsNotRenderedAgain) {
  Build(tick + scale);
  const auto file = Assets::FilePath(Assets::Kind::Sound, "Music/scale");
  const auto timeRendered = std::filesystem::last_write_time(file);
  Build("% Only one is left.\n" + scale);
  EXPECT_EQ(std::filesystem::last_write_time(file), timeRendered);
  EXPECT_EQ(FilesBelow(made.path, ".mp3").size(), 1u);
}

TEST_F(TunesTest, FileLeftEmptyByAPowerCutIsRenderedAgain) {
  Build(scale);
  std::filesystem::resize_file(Assets::FilePath(Assets::Kind::Sound, "Music/scale"), 0);
  Build("% Once more.\n" + scale);
  EXPECT_GT(Assets::LoadSound("Music/scale").Length(), 3);
}

TEST_F(TunesTest, ErrorsNameTheWrongLine) {
  const std::pair<const char*, const char*> cases[] = {{"CDE", "some.abc:1: .*X:"},
                                                       {"\nX:1\nK:C\nCDE", "some.abc:2: .*name"},
                                                       {"X:1\nT:a\n% why\nK:C\nCD ]] E", "some.abc:5: "},
                                                       {"X:1\nT:a\nK:C\nCDE\nC q", "some.abc:5: "}};
  for (auto [abc, problem] : cases)
    EXPECT_THAT([&] { Build(abc); }, testing::ThrowsMessage<ContentError>(testing::ContainsRegex(problem))) << abc;
}

TEST(Speaker, UsesOurPronunciations) {
  Speaker ours(LinesOf({"content/speech/pronunciation.list"}));
  const std::pair<const char*, const char*> cases[] = {{"Z", "z eh d"},
                                                       {"Tomato!", "m aa t ow"},
                                                       {"Is shape A round?", "p ey r"},
                                                       {"A cat", "pau ax k"},
                                                       {"It isn’t", "ih z ax n t"}};
  for (auto [text, sounds] : cases) EXPECT_THAT(ours.SoundsOf(text), testing::HasSubstr(sounds)) << text;
}

// A clip is spoken again if its text's fingerprint changes.
TEST(Speaker, OurPronunciationsOnlyChangeFingerprintsOfTextsWithTheirWords) {
  Speaker ours(LinesOf({"content/speech/pronunciation.list"}));
  Speaker american({});
  EXPECT_NE(ours.FingerprintOf("One Tomato."), american.FingerprintOf("One Tomato."));
  EXPECT_EQ(ours.FingerprintOf("One potato."), american.FingerprintOf("One potato."));  // not in our list
}

TEST(Speaker, RejectsUnknownSounds) {
  EXPECT_THROW(Speaker(LinesOfText("cat = k a t", "list")), ContentError) << "the vowel of \"cat\" is written ae";
}

namespace {
// Expects that the voice makes these sounds, one after the other, somewhere in the text.
void ExpectSounds(const std::vector<std::pair<const char*, const char*>>& cases) {
  Speaker ours(LinesOf({"content/speech/pronunciation.list"}));
  for (auto [text, sounds] : cases)
    EXPECT_THAT(ours.SoundsOf(SpokenText(text, SpokenSubject::Words)), testing::HasSubstr(sounds)) << text;
}
}  // namespace

TEST(Speaker, PronouncesAmbiguousWordsCorrectly) {
  ExpectSounds({
      {"Read the clock.", "r iy d"},
      {"Who has read it?", "r eh d"},
      {"\"Go,\" read the note. You have to read it.", "g ow pau r eh d dh ax n ow t pau y uw hh ae v t ax r iy d"},
      {"Keep dogs on a lead.", "l iy d"},
      {"This lives in water.", "l ih v z"},
      {"Close your eyes.", "k l ow z"},
      {"A close relative", "k l ow s"},
      {"Estimate 3 + 4.", "m ey t"},
  });
}

TEST(Speaker, PronouncesWordsThatTheVoiceWouldGetWrong) {
  ExpectSounds({
      // The voice would spell these out.
      {"Twelfths are twelfths.", "t w eh l f th s aa r t w eh l f th s"},
      {"A mnemonic helps.", "m aa n ih k"},
      {"Dear Ms Hall", "m ih z"},
      {"The nth term", "eh n th"},

      {"Label: Wash at 30 degrees.", "w aa sh ae t"},  // not "Washington"
      {"We're late.", "w ih r"},                       // not "were"
      {"Thirty-one", "th er t iy"},                    // not "thirdy"
      {"He caught it.", "k ao t"},                     // not "cot"
      {R"(Pop the word "to".)", "t uw"},               // not "tuh"
      {R"(Add "re" to "build".)", "r iy"},             // not "ray"
      {R"(Add "est" to "fast".)", "d eh s t"},         // not "estate"
  });
}

TEST(Speaker, MakesSoundsInsteadOfNamingTheirLetters) {
  ExpectSounds({
      {"Robot says: sss, uuu, nnn.", "s eh z pau s pau ah pau n n pau"},
      {"Push them together: /sh/, /o/, /ck/!", "er pau sh pau aa pau k ax pau"},
      {"/a/ is for apple.", "pau ae pau ih z f"},
      {"We hear /sh/ in shoe.", "r pau sh pau ih n"},
      {"It is a ccc, aaa, ttt.", "z ax k ax pau ae pau t ax pau"},
      {"Shh! Be quiet.", "pau sh pau"},
      {"Grrr! Roar!", "g er pau"},
  });
}

namespace {
struct SpeechTest : testing::Test {
  TemporaryFolder made;
  const std::filesystem::path speech = made.path / "speech";

  void ListClips(const SpeechClips& clips) {
    Package package(made.path);
    // Changes one of the part's sources, or the part wouldn't be rebuilt.
    ++timesListed;
    ASSERT_TRUE(Files::Write(made.path / "wishes", std::to_string(timesListed)));
    package.Make("speech", {made.path / "wishes"}, [&](PackagePart& part) { PackSpeech(part, clips); });
  }
  static double LengthOf(const std::filesystem::path& file) { return SoundLength(Files::Read(file).value_or("")); }
  double Length(const char* key) const { return LengthOf(speech / "CEA" / key); }
  std::vector<std::string> SpokenClips() const {
    std::vector<std::string> names;
    for (const auto& file : FilesBelow(speech / "CEA")) names.push_back(std::filesystem::path(file).stem());
    return names;
  }

 private:
  int timesListed = 0;
};
}  // namespace

// A question's key has the ID of its concept, and then the question's number in three digits. The placement test asks
// question 10, and practice begins at 16. Clips that belong to no question are short, so they come first, too.
TEST_F(SpeechTest, ClipsThatAChildHearsFirstAreMadeFirst) {
  ListClips({{"CEA/1001010_question", "One"},
             {"CEA/1001016_hint", "Two"},
             {"CEA/1001001_question", "Three"},
             {"CEA/1001040_questionB", "Four"},
             {"CEA/KelvraCreator/eng_1abc1_1", "Five"},
             {"CEA/2001010_question", "Six"},
             {"CEA/prompt", "Look"}});
  SpeakFirstDays(speech, "maths");
  EXPECT_THAT(SpokenClips(), testing::ElementsAre("1001010_question", "1001016_hint", "prompt"));
  SpeakAll(speech, "maths");
  EXPECT_EQ(SpokenClips().size(), 7u);
}

TEST_F(SpeechTest, ClipThatAChildWaitsForIsMadeAlone) {
  ListClips({{"CEA/1001010_question", "One"}, {"CEA/KelvraCreator/eng_1abc1_1", "Five"}});
  SpeakClip(speech, "eng_1abc1_1");
  EXPECT_THAT(SpokenClips(), testing::ElementsAre("eng_1abc1_1"));
}

TEST_F(SpeechTest, EachLanguageHasItsOwnVoice) {
  ListClips(
      {{"CEA/7013_question", "son 3"}, {"CEA/7013_question_es-ES", "son 3"}, {"CEA/7013_question_pt-BR", "son 3"}});
  SpeakFirstDays(speech, "tables");
  EXPECT_THAT(SpokenClips(), testing::ElementsAre("7013_question", "7013_question_es-ES", "7013_question_pt-BR"));
  std::set<std::string> sounds;
  for (const std::filesystem::path& clip : FilesBelow(speech / "clips")) sounds.insert(ReadSource(clip));
  EXPECT_EQ(sounds.size(), 3u);
}

TEST_F(SpeechTest, ShortTextsInOtherLanguagesAreReadInFullAndWithoutLongPauses) {
  ListClips({{"CEA/7010_question_es-ES", "son 3"},
             {"CEA/7010_question_pt-BR", "son 3"},
             {"CEA/7001_question_es-ES", "-7"}});  // the program that speaks must not take this for an option
  SpeakAll(speech);
  for (const char* clip : {"7010_question_es-ES.mp3", "7010_question_pt-BR.mp3", "7001_question_es-ES.mp3"})
    EXPECT_THAT(Length(clip), testing::AllOf(testing::Gt(0.4), testing::Lt(2))) << clip;
}

TEST_F(SpeechTest, ContinuesWithMissingAndUnfinishedClips) {
  ListClips({{"CEA/a", "Look"}, {"CEA/b", "One"}, {"CEA/gone", "Two"}});
  SpeakAll(speech);
  const auto timeSpoken = std::filesystem::last_write_time(speech / "CEA/a.mp3");
  std::filesystem::resize_file(speech / "CEA/b.mp3", 0);  // as after a power cut
  ListClips({{"CEA/a", "Look"}, {"CEA/b", "One"}, {"CEA/c", "Look at all of these shapes"}});
  SpeakAll(speech);
  EXPECT_EQ(std::filesystem::last_write_time(speech / "CEA/a.mp3"), timeSpoken);
  EXPECT_GT(Length("b.mp3"), 0.3);
  EXPECT_GT(Length("c.mp3"), 1.2);
  EXPECT_THAT(SpokenClips(), testing::ElementsAre("a", "b", "c"));
}

TEST_F(SpeechTest, InstalledAppHasItsOwnCopy) {
  ListClips({{"CEA/c", "Look at all of these shapes"}});
  SpeakAll(speech);
  TemporaryFolder installed;
  using Options = std::filesystem::copy_options;
  std::filesystem::copy(speech, installed.path, Options::recursive | Options::copy_symlinks);
  std::filesystem::remove_all(speech);
  EXPECT_GT(LengthOf(installed.path / "CEA/c.mp3"), 1.2);
}

TEST_F(SpeechTest, FullDiskLeavesNoUnfinishedClip) {
  ListClips({{"CEA/a", "Look at all of these shapes"}});
  constexpr int hasSpoken = 0, hasFailed = 1;
  const pid_t process = fork();  // because the limit applies to a whole process
  const bool isNewProcess = process == 0;
  if (isNewProcess) {
    std::signal(SIGXFSZ, SIG_IGN);
    const rlimit maxFileSize = {100, 100};
    setrlimit(RLIMIT_FSIZE, &maxFileSize);
    try {
      SpeakAll(speech);
      _exit(hasSpoken);
    } catch (const std::exception&) {
      _exit(hasFailed);
    }
  }
  int status = 0;
  waitpid(process, &status, 0);
  EXPECT_EQ(WEXITSTATUS(status), hasFailed);
  EXPECT_TRUE(FilesBelow(speech / "clips").empty());
}
