#include <thread>

#include "CoreFixture.h"
#include "engine/objects/Stage.h"

using Paths = std::vector<std::string>;

struct ContentLoaders : CoreFixture {
  Clip Speech(const std::string& key) { return Finish(Util::LoadTTS(key, Constants::TTSBucket())); }
};

TEST_F(ContentLoaders, SpeechIsLookedUpInEachSourceInOrder) {
  ScopedProductSettings spelling("spell");
  Deployment::Get().spellingSpeechBucket = bucket.Address();
  Deployment::Get().speechBucket = "127.0.0.1:9";
  Package({"sound TTS/KelvraSpell/cat"});
  PutInBucket("/cat.mp3", SilentMp3());
  Store(data.path / "CEA/cat.mp3", SilentMp3());

  // First on the device
  EXPECT_TRUE(Speech("cat"));
  EXPECT_EQ(AskedFor(), Paths());

  // Then in the bucket
  ASSERT_TRUE(Files::Write(data.path / "CEA/cat.mp3", "no sound"));
  EXPECT_TRUE(Speech("cat"));
  EXPECT_EQ(AskedFor(), Paths{"/cat.mp3"});

  // Then in the package
  PutInBucket("/cat.mp3", "no sound either");
  const Clip packagedClip = Speech("cat.mp3");
  EXPECT_TRUE(packagedClip);
  EXPECT_EQ(packagedClip.name, "cat.mp3");  // the name that was asked for, not the asset's
  Package({});
  EXPECT_FALSE(Speech("cat"));
}

TEST_F(ContentLoaders, ListSkipsMissingClipsAndKeepsItsOrder) {
  PutInBucket("/first.mp3", SilentMp3());
  PutInBucket("/third.mp3", SilentMp3());
  auto clips = Finish(Util::LoadAudioFromS3ToList({"first", "second", "third"}, Constants::TTSBucket()));
  ASSERT_EQ(clips.size(), 2u);
  EXPECT_EQ(clips[0].name + clips[1].name, "firstthird");
  EXPECT_EQ(bucket.Requests().size(), 3u);
}

TEST_F(ContentLoaders, ListIsGivenUpAfterTwoConnectionErrors) {
  auto breakConnections = [this](int count) {
    bucket.ClearRequests();
    for (int i = 0; i < count; ++i) bucket.AnswerNext("GET", "/", HttpAnswer{.kind = HttpAnswer::Kind::Garbage});
  };
  auto load = [] {
    return Finish(Util::LoadAudioFromS3ToList({"first", "second", "third", "fourth"}, Constants::TTSBucket())).size();
  };
  Store(data.path / "CEA/third.mp3", SilentMp3());
  breakConnections(2);
  EXPECT_EQ(load(), 1u);  // "third" is on the device
  EXPECT_EQ(AskedFor(), (Paths{"/first.mp3", "/second.mp3"}));

  PutInBucket("/fourth.mp3", SilentMp3());
  breakConnections(1);
  EXPECT_EQ(load(), 2u);  // "third" and "fourth", because only one connection was dropped

  breakConnections(2);
  Finish(AssetManager::SetConceptSprites({"a", "b", "c"}));
  EXPECT_EQ(AskedFor(), (Paths{"/2.8/images/a.png", "/2.8/images/b.png"}));
}

TEST_F(ContentLoaders, EachClipCanBeUsedAsSoonAsItHasLoaded) {
  PutInBucket("/word.mp3", SilentMp3());
  bucket.On("GET", "/hint.mp3", [](const HttpRequest&) { return HttpAnswer{.body = SilentMp3(), .delay = 1}; });
  const Task<void> load = AssetManager::LoadOnDemandQuestionAudio({"word", "hint", "word"});
  auto isWordLoaded = [] { return AssetManager::IsQuestionAudioLoaded("word"); };
  Finish(Util::AwaitWithTimeOut(&Stage::Lasting(), isWordLoaded, 5));
  EXPECT_TRUE(load.IsRunning());
  Finish(load);
  EXPECT_TRUE(AssetManager::IsQuestionAudioLoaded("hint"));
  EXPECT_EQ(AskedFor(), (Paths{"/word.mp3", "/hint.mp3"}));
}

TEST_F(ContentLoaders, UnresponsiveBucketIsGivenUpQuickly) {
  const double limitBefore = CommunicateWithS3::stallLimit;
  CommunicateWithS3::stallLimit = 0.2;
  bucket.AnswerNext("GET", "/", HttpAnswer{.kind = HttpAnswer::Kind::Hang});
  const auto start = std::chrono::steady_clock::now();
  EXPECT_FALSE(Speech("cat"));
  EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(5));
  CommunicateWithS3::stallLimit = limitBefore;
}

TEST_F(ContentLoaders, NamesFromDocumentsCannotLeaveTheirFolder) {
  Store(data.path / "secret.mp3", SilentMp3());
  Store(data.path / "secret.png", svg);
  EXPECT_FALSE(Speech("../secret"));
  EXPECT_FALSE(Speech("%2e%2e/secret"));
  EXPECT_FALSE(Finish(Util::LoadConceptImage("../secret", true)));
  EXPECT_FALSE(Finish(Util::LoadConceptImage("%2e%2e/secret", true)));
}

TEST_F(ContentLoaders, KeysAreEncodedInAddresses) {
  struct {
    const char *key, *path;
  } cases[] = {{"2.8/images/Big cat.png", "/2.8/images/Big%20cat.png"},
               {"café#1?.png", "/caf%C3%A9%231%3F.png"},
               {"ready%20made 100%.png", "/ready%20made%20100%25.png"}};
  for (auto& [key, path] : cases) {
    bucket.ClearRequests();
    EXPECT_FALSE(Finish(CommunicateWithS3::Exists(bucket.Address(), key)));
    EXPECT_EQ(AskedFor(), Paths{path});
  }
}

TEST_F(ContentLoaders, ConceptPicturesAreLookedUpInEachSourceInOrder) {
  Package({"picture Scrolling/big#cat", "picture CE/big#cat"});
  PutInBucket("/2.8/images/Big%23Cat.png", svg);
  PutInBucket("/1.5/images/big%23cat.png", svg);
  Store(data.path / "CEI/BigCat.png", svg);

  // First in the package, then on the device
  EXPECT_TRUE(Finish(Util::LoadConceptImage("Big#Cat ", true)));
  Package({});
  EXPECT_TRUE(Finish(Util::LoadConceptImage("Big#Cat", true)));
  EXPECT_EQ(AskedFor(), Paths());

  // A damaged file on the device isn't replaced.
  ASSERT_TRUE(Files::Write(data.path / "CEI/BigCat.png", "no picture"));
  EXPECT_FALSE(Finish(Util::LoadConceptImage("Big#Cat", true)));
  EXPECT_EQ(AskedFor(), Paths());

  // Then in the bucket
  ASSERT_TRUE(Files::Delete(data.path / "CEI/BigCat.png"));
  EXPECT_TRUE(Finish(Util::LoadConceptImage("Big#Cat", true)));
  EXPECT_TRUE(Finish(Util::LoadConceptImage("Big#Cat", false)));
}

TEST_F(ContentLoaders, PicturesComeFromTheExerciseOrThePackage) {
  Package({"picture apple", "picture pear Pear"});
  AssetManager::SetQuestionSprites({"apple", "apple", "plum"});
  EXPECT_TRUE(AssetManager::IsQuestionSpriteLoaded("apple"));
  EXPECT_FALSE(AssetManager::IsQuestionSpriteLoaded("Apple"));
  EXPECT_EQ(Util::LoadQuestionImage("pear").name, "pear");  // the name that was asked for, not the asset's
  EXPECT_TRUE(AssetManager::IsQuestionSpriteLoaded("pear"));
  Picture shown = AssetManager::GetQuestionSprite("pear");
  AssetManager::ReleaseQuestionSprites();
  EXPECT_FALSE(AssetManager::IsQuestionSpriteLoaded("pear"));
  EXPECT_EQ(shown.Width(), 20);

  CollectedLog log;
  EXPECT_FALSE(Util::LoadImage("plum"));
  EXPECT_FALSE(Util::LoadImage(" "));
  EXPECT_EQ(log.warnings, Paths{"plum not loaded."});
}

TEST_F(ContentLoaders, ClipThatArrivesAfterItsExerciseIsDiscarded) {
  PutInBucket("/late.mp3", SilentMp3());
  Task<void> load = AssetManager::LoadOnDemandQuestionAudio("late");
  AssetManager::SetQuestionAudio({});
  Finish(load);
  EXPECT_FALSE(AssetManager::IsQuestionAudioLoaded("late"));
  Finish(AssetManager::LoadOnDemandQuestionAudio("late"));
  EXPECT_TRUE(AssetManager::IsQuestionAudioLoaded("late"));
}

TEST_F(ContentLoaders, ConceptPicturesKeepTheNamesFromTheDocument) {
  Package({"picture Scrolling/bigcat BigCat"});
  Store(data.path / "CEI/Apple.png", svg);
  PutInBucket("/2.8/images/Red%20Pear.png", svg);
  Finish(AssetManager::SetConceptSprites({"", "BigCat", "Apple", "apple", "Apple", "Red Pear"}));
  for (const char* name : {"BigCat", "Apple", "Red Pear"}) EXPECT_TRUE(AssetManager::GetConceptSprite(name)) << name;
  EXPECT_FALSE(AssetManager::GetConceptSprite("apple"));
  EXPECT_EQ(AskedFor(), Paths{"/2.8/images/Red%20Pear.png"});
}

TEST_F(ContentLoaders, SlowConceptPageDoesntMixWithTheNext) {
  bucket.On("GET", "/2.8/images/old1.png", [](const HttpRequest&) { return HttpAnswer{.body = svg, .delay = 1}; });
  PutInBucket("/2.8/images/old2.png", svg);
  PutInBucket("/2.8/images/new.png", svg);
  Task<void> first = AssetManager::SetConceptSprites({"old1", "old2"});
  Task<void> second = AssetManager::SetConceptSprites({"new"});
  // Four seconds of game time, but almost none for the network.
  for (int frame = 0; frame < 240; ++frame) FrameLoop::Run(1 / 60.0);
  Finish(first);
  Finish(second);
  EXPECT_TRUE(AssetManager::GetConceptSprite("new"));
  EXPECT_FALSE(AssetManager::GetConceptSprite("old1"));
  EXPECT_FALSE(AssetManager::GetConceptSprite("old2"));
}

TEST_F(ContentLoaders, AbandonedPageDoesntRemoveTheNextPagesPictures) {
  Package({"picture Scrolling/left left", "picture Scrolling/shown shown"});
  bucket.On("GET", "/2.8/images/slow.png", [](const HttpRequest&) { return HttpAnswer{.delay = 0.3}; });
  auto runFrames = [](int count) {
    for (int i = 0; i < count; ++i) FrameLoop::Run(1 / 60.0);
  };

  Task<void> first = AssetManager::SetConceptSprites({"slow"});
  Task<void> left = AssetManager::SetConceptSprites({"left"});
  runFrames(3);
  Task<void> shown = AssetManager::SetConceptSprites({"shown"});
  runFrames(4);  // by now, the second call has just checked whether it may start, and the third checks next

  std::this_thread::sleep_for(std::chrono::seconds(1));
  Finish(first);
  Finish(shown);
  Finish(left);
  EXPECT_TRUE(AssetManager::GetConceptSprite("shown"));
}

TEST_F(ContentLoaders, ConceptIdDeterminesTheCurriculum) {
  for (auto [id, curriculum] : std::vector<std::pair<std::string, std::string>>{
           {"4100", "br"}, {"89", "usa"}, {"12", "eng"}, {"9", "eng"}, {"", "eng"}, {"99123", "nig"}}) {
    EXPECT_EQ(Util::GetCurriculumForConceptId(id), curriculum) << id;
  }
}

TEST_F(ContentLoaders, ConceptOnlyExistsInItsPackagedForm) {
  Package({"text paged_12"});
  EXPECT_TRUE(Util::ConceptExists("paged", 12));
  EXPECT_FALSE(Util::ConceptExists("scrolling", 12));
}

struct CoreTuning {
  int level = 3;
  Decimal threshold;
  RECORD(level, threshold)
};

TEST_F(ContentLoaders, EachProductLoadsItsOwnTuningDocuments) {
  Package({"text LevelsTables", "text Broken"});
  Store(packaged.path / "text", R"({"threshold": 0.5})");
  EXPECT_EQ(Util::LoadJson<CoreTuning>("Levels", Constants::TABLES).threshold, Decimal(0.5));
  EXPECT_EQ(Util::LoadJson<CoreTuning>("Levels", Constants::TABLES).level, 3);
  EXPECT_EQ(Util::LoadJson<CoreTuning>("Levels", Constants::SPELL).threshold, 0);  // there's no such document
  EXPECT_EQ(Util::TuningDocumentName("Levels", 7), "LevelsSpell") << "unknown products use the last one's";

  constexpr int sharedByAll = 0;
  EXPECT_THROW(Util::LoadJsonAsObjectTree("Levels", sharedByAll), JsonError) << "there's no such document";
  Store(packaged.path / "text", R"({"threshold": )");
  EXPECT_THROW(Util::LoadJson<CoreTuning>("Broken", sharedByAll), JsonError);
}
