#include <gmock/gmock.h>

#include "ExerciseFixture.h"
#include "core/content/AssetManager.h"
#include "engine/scenes/Platform.h"
#include "localisation/ILocalizationManager.h"
#include "network/NetworkManager.h"
#include "support/Finish.h"
#include "support/backend/HttpServer.h"

using testing::ElementsAre;

class ReadAloudTest : public ExerciseFixture {
 protected:
  static std::string SilentWave(double seconds) {
    constexpr uint32_t samplesPerSecond = 8000, bytesPerSample = 2, channels = 1, pcm = 1;
    const uint32_t dataSize = uint32_t(seconds * samplesPerSecond) * bytesPerSample;
    const std::string format = LittleEndian(pcm, 2) + LittleEndian(channels, 2) + LittleEndian(samplesPerSecond, 4) +
                               LittleEndian(samplesPerSecond * bytesPerSample, 4) + LittleEndian(bytesPerSample, 2) +
                               LittleEndian(8 * bytesPerSample, 2);
    const std::string chunks = "WAVEfmt " + LittleEndian(format.size(), 4) + format + "data" +
                               LittleEndian(dataSize, 4) + std::string(dataSize, '\0');
    return "RIFF" + LittleEndian(chunks.size(), 4) + chunks;
  }
  static std::string LittleEndian(uint32_t value, int bytes) {
    std::string text;
    for (int i = 0; i < bytes; i++) text += char(value >> 8 * i);
    return text;
  }
  static Clip Silence(const std::string& name, double seconds) { return Clip::FromBytes(name, SilentWave(seconds)); }
  // Plays two questions that are read aloud automatically.
  void PlayOffline(const std::string& product = "maths") {
    SignIn(product, R"({"assessmentDone":true,"kelvraAge":"6.5","autoRead":true})");
    SceneObject::Create("network", &Stage::Lasting())->Add<NetworkManager>()->internetIsAvailable = false;
    Play("xADay", Sevens(2));
    AssetManager::SetQuestionAudio({Silence("a", 1), Silence("b", 1), Silence("2_question", 1)});
  }
  // Returns the names of the clips that are read when the question opens. `ownText` replaces the style's usual text.
  static std::vector<std::string> ClipsOf(const std::string& type, const std::string& question, const std::string& a,
                                          const std::string& ownText = "") {
    return ExerciseManager::GetInitialAudioToReadForQuestion(
        {.id = 7, .question = question, .question_type = type, .a = a, .b = ownText});
  }
  std::string Playing() {
    return screen->questionAudioSource->IsPlaying() ? screen->questionAudioSource->clip.name : "";
  }
};

// While this object exists, the app loads speech from it instead of the real bucket.
class SpeechBucket : public HttpServer {
 public:
  SpeechBucket() { Deployment::Get().speechBucket = Address(); }
  ~SpeechBucket() { Deployment::Get().speechBucket = realBucket; }

 private:
  const std::string realBucket = Deployment::Get().speechBucket;
};

TEST_F(ReadAloudTest, SpellingQuestionsAreSpokenAsSentences) {
  SignIn("spell");
  const std::string addLetters = "add", orderLetters = "Anat 2", chooseSpelling = "mc";
  struct Case {
    const char* spoken;
    std::string type, word, answers, ownText;
    std::vector<std::string> clips;  // a comma is a pause
  };
  const Case cases[] = {
      {"Jump. Change the word jump by adding E D.",
       addLetters,
       "Jump",
       "ed|jumped",
       "",
       {"jump", ",", "add_change_the_word", "jump", "add_ed"}},
      {"Ice cream. Put the letters in order to spell ice cream.",
       orderLetters,
       "ice cream",
       "",
       "",
       {"icecream", ",", "ana_rearrange", ",", "icecream"}},
      {"Don't. Which one is spelt correctly?", chooseSpelling, "don't", "mis|dont", "", {"dont", ",", "mc_mis"}},
      {"Cat.", chooseSpelling, "cat", "cat|kat", "", {"cat", ","}},  // unlike "mis", "cat" isn't a task
      {"We're.", chooseSpelling, "We’re", "", "", {"word_were", ","}},
      {"Were.", chooseSpelling, "were", "", "", {"were", ","}},
      {"The question's own text: Which one?", chooseSpelling, "cat", "", "Which one?", {"7_question"}},
      {"Nothing", "unknown", "cat", "", "", {}}};
  for (const auto& [spoken, type, word, answers, ownText, clips] : cases) {
    EXPECT_EQ(ClipsOf(type, word, answers, ownText), clips) << spoken;
  }
}

TEST_F(ReadAloudTest, MathsQuestionStartsWithItsFirstPart) {
  SignIn("maths");
  EXPECT_THAT(ClipsOf("eqn", "One|Two|Three", ""), ElementsAre("7_questionA"));
  EXPECT_THAT(ClipsOf("eqn", "#cat One", ""), ElementsAre("7_question")) << "the picture isn't a part";
}

// Children who share a device may speak different languages, and clips stay loaded from one child to the next.
TEST_F(ReadAloudTest, EachVoiceOnlyReadsItsOwnLanguage) {
  const std::pair<const char*, std::string> cases[] = {
      {"en-GB", "1_question"}, {"es-ES", "1_question_es-ES"}, {"pt-BR", "1_question_pt-BR"}, {"zh-CN", ""}};
  for (auto& [locale, expectedClip] : cases) {
    SCOPED_TRACE(locale);
    const ScopedLanguage language(locale);
    SignIn("tables", R"({"autoRead":false})");
    UseEnglishTexts();
    ILocalizationManager::InitializeAsync();
    Play("xADay", Sevens(1));
    AssetManager::SetQuestionAudio(
        {Silence("1_question", 1), Silence("1_question_es-ES", 1), Silence("1_question_pt-BR", 1)});
    screen->PlayQuestionAudio(true);
    app.Wait(0.2);
    EXPECT_EQ(Playing(), expectedClip);
    const bool hasSpeaker = !expectedClip.empty();
    EXPECT_EQ(screen->questionSpeaker->object->IsActive(), hasSpeaker);
    const float leftOfQuestion = hasSpeaker ? 212 : 64;
    EXPECT_NEAR(screen->questionLabel->object->CanvasBounds().Left(), leftOfQuestion, 1);
  }
}

TEST_F(ReadAloudTest, ClipsPlayInOrderAndOneAtATime) {
  PlayOffline();
  screen->SetAudioToRead({"a", ",", "b"});
  app.Wait(0.05);
  EXPECT_EQ(Playing(), "");
  app.Wait(0.1);
  EXPECT_EQ(Playing(), "a");
  app.Tap("questionSpeaker");  // does nothing while the question is being read
  app.Wait(0.95);
  EXPECT_EQ(Playing(), "");

  // If the speaker is tapped between two clips, it starts again from the first one, but never plays both at once.
  app.Tap("questionSpeaker");
  app.Wait(0.2);
  EXPECT_EQ(Playing(), "a");
  app.Wait(1.1);
  EXPECT_EQ(Playing(), "b");
  app.Wait(1.1);
  EXPECT_EQ(Playing(), "");
}

TEST_F(ReadAloudTest, NewPromptStopsTheOldOne) {
  PlayOffline();
  screen->SetAudioToRead({"a", ",", "b"});
  app.Wait(0.5);
  screen->SetAudioToRead("b");
  app.Wait(0.2);
  EXPECT_EQ(Playing(), "b");
  AnswerAndGoOn("7");
  EXPECT_EQ(Playing(), "2_question");
}

TEST_F(ReadAloudTest, AvailableClipsAreReadOfflineAndMissingOnesAreReported) {
  PlayOffline();
  screen->SetAudioToRead("a");
  app.Wait(1.5);
  screen->PlayQuestionAudio(true);
  app.Wait(0.2);
  EXPECT_EQ(Playing(), "a");
  EXPECT_FALSE(screen->choiceModal->object->ActiveSelf());

  screen->SetAudioToRead("missing");
  app.Wait(0.2);
  EXPECT_FALSE(screen->choiceModal->object->ActiveSelf());  // no message, because the child hasn't pressed the speaker

  app.Tap("questionSpeaker");
  app.Wait(0.5);
  EXPECT_THAT(screen->choiceModal->title->GetText(), testing::HasSubstr("internet"));
  EXPECT_TRUE(screen->questionSpeaker->IsPressable());
}

// On other platforms, the words are packaged with the app, so none can be missing.
TEST_F(ReadAloudTest, MissingSpellingWordIsReportedInABrowser) {
  const Platform::Device device = Platform::ThisDevice();
  for (const Platform::Kind kind : {Platform::Kind::Desktop, Platform::Kind::Browser}) {
    Platform::ThisDevice().kind = kind;
    PlayOffline("spell");
    screen->SetAudioToRead("missing");
    app.Wait(0.2);
    app.Tap("questionSpeaker");
    app.Wait(0.5);
    EXPECT_EQ(screen->choiceModal->object->ActiveSelf(), kind == Platform::Kind::Browser);
  }
  Platform::ThisDevice() = device;
}

TEST_F(ReadAloudTest, MissingClipMessageDoesntReplaceTheMistakeDialog) {
  PlayOffline();
  screen->SetAudioToRead("missing");
  for (int tries = 0; tries < 2; ++tries) {
    Answer("8");
    app.Wait(0.5);
  }
  ASSERT_TRUE(screen->choiceModal->object->ActiveSelf());
  screen->PlayQuestionAudio(true);  // the child pressed the speaker just before the dialog opened
  app.Wait(0.5);
  EXPECT_THAT(screen->choiceModal->title->GetText(), testing::Not(testing::HasSubstr("internet")));
  app.Tap("choiceModal/modal/buttons/primaryButton");
  EXPECT_TRUE(screen->questionStyle->IsKeyboardInteractionEnabled());
}

// Without a network, each request can take seconds to fail, and the placement test starts before its clips are loaded.
// So after two failures, the app doesn't ask for the other clips.
TEST_F(ReadAloudTest, PromptIsGivenUpAfterTwoConnectionErrors) {
  PlayOffline();
  SpeechBucket bucket;
  for (int i = 0; i < 2; ++i) bucket.AnswerNext("GET", "/", HttpAnswer{.kind = HttpAnswer::Kind::Garbage});
  screen->SetAudioToRead({"word", ",", "cover", "type"});
  while (Web::PendingRequestCount() > 0) {
    Web::Wait(0.05);
    app.Wait(0.05);
  }
  EXPECT_EQ(bucket.Requests().size(), 2u);
}

TEST_F(ReadAloudTest, ExampleAudioStopsWithItsQuestion) {
  PlayOffline();
  AssetManager::SetQuestionAudio({Silence("1_example", 30), Silence("2_question", 10)});
  screen->PlayExampleContentAudio();
  app.Wait(0.2);
  ASSERT_TRUE(screen->exampleContentAudioSource->IsPlaying());
  AnswerAndGoOn("7");
  EXPECT_FALSE(screen->exampleContentAudioSource->IsPlaying());
  EXPECT_EQ(Playing(), "2_question");
}

TEST_F(ReadAloudTest, ExerciseStartsBeforeAllClipsHaveLoaded) {
  SignIn("maths", R"({"assessmentDone":true,"kelvraAge":"6.5","autoRead":true})");
  SpeechBucket bucket;
  bucket.On("GET", "/", [](const HttpRequest&) { return HttpAnswer{.kind = HttpAnswer::Kind::Hang}; });
  SceneParameters::LoadScene("Questions", {.questions = Sevens(2), .exercise = "xADay"});
  for (int frame = 0; frame < 80; ++frame) FrameLoop::Run(0.1);  // unlike app.Wait, doesn't wait for open requests
  screen = Stage::Scene().GetInSubtree<ExerciseManager>();
  EXPECT_FALSE(bucket.Requests().empty());
  EXPECT_EQ(screen->questionIndex, 0);
}

TEST_F(ReadAloudTest, ClipsAreFetchedInTheOrderOfTheQuestions) {
  PlayOffline();
  SpeechBucket bucket;
  screen->questions = {{.id = 9, .question = "Nine"}, {.id = 10, .question = "Ten"}};
  Finish(screen->PreloadQuestionAudio());
  std::vector<std::string> paths;
  for (const HttpRequest& request : bucket.Requests()) paths.push_back(request.path);
  EXPECT_THAT(paths, ElementsAre("/9_question.mp3", "/10_question.mp3"));
}

TEST_F(ReadAloudTest, LoadingFurtherClipsKeepsTheLoadedOnes) {
  PlayOffline();
  SpeechBucket bucket;
  bucket.On("GET", "/", [](const HttpRequest&) { return HttpAnswer{.body = SilentWave(1)}; });
  AssetManager::ReleaseQuestionAudio();
  Task<void> preloading = screen->PreloadQuestionAudio();
  Finish(AssetManager::LoadOnDemandQuestionAudio("asked for"));
  Finish(preloading);
  EXPECT_TRUE(AssetManager::IsQuestionAudioLoaded("asked for"));
  EXPECT_TRUE(AssetManager::IsQuestionAudioLoaded("2_question"));
}
