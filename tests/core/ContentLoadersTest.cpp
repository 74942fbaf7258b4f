#include <thread>

#include "CoreFixture.h"
#include "engine/objects/Stage.h"

using Paths = std::vector<std::string>;

struct ContentLoaders : CoreFixture {
  Clip Speech(const std::string& key) { return Finish(Util::LoadTTS(key, Constants::TTSBucket())); }
  static constexpr bool scrolling = true, paged = false;  // the two kinds of lessons
  Picture ConceptImage(const std::string& name, bool isScrolling) {
    return Finish(Util::LoadConceptImage(name, isScrolling));
  }
};

TEST_F(ContentLoaders, SpeechIsLookedUpInEachSourceInOrder) {
  ScopedProductSettings spelling("spell");
  Deployment::Get().spellingSpeechBucket = bucket.Address();
  Deployment::Get().speechBucket = "127.0.0.1:9";  // nobody answers there, but the spelling app has its own bucket
  const std::filesystem::path clipOnDevice = data.path / "CEA/cat.mp3";  // the app only reads this folder
  Store(clipOnDevice, SilentMp3());
  PutInBucket("/cat.mp3", SilentMp3());
  Package({"sound TTS/KelvraSpell/cat"});

  // First on the device
  EXPECT_TRUE(Speech("cat"));
  EXPECT_EQ(AskedFor(), Paths());

  // Then in the bucket, if the file on the device is damaged
  Store(clipOnDevice, "no sound");
  EXPECT_TRUE(Speech("cat"));
  EXPECT_EQ(AskedFor(), Paths{"/cat.mp3"});

  // Then in the package, if the bucket's file is damaged, too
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
  EXPECT_FALSE(ConceptImage("../secret", scrolling));
  EXPECT_FALSE(ConceptImage("%2e%2e/secret", scrolling));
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
  // Each source spells the name of this picture in its own way.
  const std::string name = "Big#Cat";
  Package({"picture Scrolling/big#cat", "picture CE/big#cat"});         // in lower case
  const std::filesystem::path onDevice = data.path / "CEI/BigCat.png";  // without the "#"
  Store(onDevice, svg);
  PutInBucket("/2.8/images/Big%23Cat.png", svg);  // for scrolling lessons
  PutInBucket("/1.5/images/big%23cat.png", svg);  // for paged lessons, in lower case

  // First in the package, even if a space follows the name
  EXPECT_TRUE(ConceptImage(name + " ", scrolling));

  // Then on the device
  Package({});
  EXPECT_TRUE(ConceptImage(name, scrolling));
  EXPECT_EQ(AskedFor(), Paths());

  // A damaged file on the device isn't replaced.
  Store(onDevice, "no picture");
  EXPECT_FALSE(ConceptImage(name, scrolling));
  EXPECT_EQ(AskedFor(), Paths());

  // Then in the bucket
  ASSERT_TRUE(Files::Delete(onDevice));
  EXPECT_TRUE(ConceptImage(name, scrolling));
  EXPECT_TRUE(ConceptImage(name, paged));
}

TEST_F(ContentLoaders, PicturesOfAnExerciseAreFoundByTheirExactName) {
  Package({"picture apple"});
  AssetManager::SetQuestionSprites({"apple", "apple", "plum"});
  EXPECT_TRUE(AssetManager::IsQuestionSpriteLoaded("apple"));
  EXPECT_FALSE(AssetManager::IsQuestionSpriteLoaded("Apple"));
}

TEST_F(ContentLoaders, PictureThatTheExerciseDidntLoadComesFromThePackage) {
  Package({"picture pear Pear"});
  EXPECT_EQ(Util::LoadQuestionImage("pear").name, "pear") << "the name that was asked for, not the asset's";
  EXPECT_TRUE(AssetManager::IsQuestionSpriteLoaded("pear"));
}

TEST_F(ContentLoaders, PictureStaysOnTheScreenAfterItsExercise) {
  Package({"picture pear"});
  const Picture shown = Util::LoadQuestionImage("pear");
  AssetManager::ReleaseQuestionSprites();
  EXPECT_FALSE(AssetManager::IsQuestionSpriteLoaded("pear"));
  EXPECT_EQ(shown.Width(), 20) << "it still has its pixels";
}

TEST_F(ContentLoaders, MissingPictureIsLogged) {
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

TEST_F(ContentLoaders, ConceptPicturesHaveTheNamesFromTheDocument) {
  Package({"picture Scrolling/bigcat BigCat"});
  Store(data.path / "CEI/Apple.png", svg);
  PutInBucket("/2.8/images/Red%20Pear.png", svg);
  Finish(AssetManager::SetConceptSprites({"", "BigCat", "Apple", "apple", "Apple", "Red Pear"}));
  for (const char* name : {"BigCat", "Apple", "Red Pear"}) EXPECT_TRUE(AssetManager::GetConceptSprite(name)) << name;
  EXPECT_FALSE(AssetManager::GetConceptSprite("apple")) << "it's the same picture as Apple, so it isn't loaded again";
  EXPECT_EQ(AskedFor(), Paths{"/2.8/images/Red%20Pear.png"});
}

// The second page's load waits for the first one's, but for no more than three seconds.
TEST_F(ContentLoaders, SlowConceptPageDoesntMixWithTheNext) {
  bucket.On("GET", "/2.8/images/old1.png", [](const HttpRequest&) { return HttpAnswer{.body = svg, .delay = 1}; });
  PutInBucket("/2.8/images/old2.png", svg);
  PutInBucket("/2.8/images/new.png", svg);
  Task<void> first = AssetManager::SetConceptSprites({"old1", "old2"});
  Task<void> second = AssetManager::SetConceptSprites({"new"});
  // These frames are four seconds to the app, but run so quickly that old1 hasn't arrived when the second load begins.
  for (int frame = 0; frame < 240; ++frame) FrameLoop::Run(1 / 60.0);
  Finish(first);
  Finish(second);
  EXPECT_TRUE(AssetManager::GetConceptSprite("new"));
  EXPECT_FALSE(AssetManager::GetConceptSprite("old1"));
  EXPECT_FALSE(AssetManager::GetConceptSprite("old2"));
}

// The child opens a page with a slow picture, then one that they leave, and then the one that is shown. The last two
// wait for the first, and check every tenth of a second whether they may load. The abandoned page is the last to check.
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
  runFrames(4);  // the abandoned page has checked in the last of these, so it's the shown page's turn

  std::this_thread::sleep_for(std::chrono::seconds(1));  // the slow picture arrives
  Finish(first);
  Finish(shown);
  Finish(left);
  EXPECT_TRUE(AssetManager::GetConceptSprite("shown"));
}

// Concepts with other IDs belong to the English curriculum.
TEST_F(ContentLoaders, FirstTwoDigitsOfAConceptIdCanStandForACurriculum) {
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

namespace {
constexpr int defaultLevel = 3;
struct CoreTuning {
  int level = defaultLevel;
  Decimal threshold;
  RECORD(level, threshold)
};

struct TuningDocuments : ContentLoaders {
  static constexpr int sharedByAll = 0;  // instead of a product

  void PackageDocument(const std::string& name, const std::string& content) {
    Package({"text " + name});
    Store(packaged.path / "text", content);
  }
};
}  // namespace

TEST_F(TuningDocuments, BelongToAProduct) {
  PackageDocument("LevelsTables", R"({"threshold": 0.5})");
  EXPECT_EQ(Util::LoadJson<CoreTuning>("Levels", Constants::TABLES).threshold, Decimal(0.5));
  EXPECT_EQ(Util::LoadJson<CoreTuning>("Levels", Constants::SPELL).threshold, 0) << "spelling has no such document";
  constexpr int unknownProduct = 7;
  EXPECT_EQ(Util::TuningDocumentName("Levels", unknownProduct), "LevelsSpell") << "it uses those of the last product";
}

TEST_F(TuningDocuments, OnlyReplaceTheValuesTheyContain) {
  PackageDocument("LevelsTables", R"({"threshold": 0.5})");
  EXPECT_EQ(Util::LoadJson<CoreTuning>("Levels", Constants::TABLES).level, defaultLevel);
}

TEST_F(TuningDocuments, MissingAndBrokenOnesAreErrors) {
  PackageDocument("Broken", R"({"threshold": )");
  EXPECT_THROW(Util::LoadJson<CoreTuning>("Broken", sharedByAll), JsonError);
  EXPECT_THROW(Util::LoadJsonAsObjectTree("Missing", sharedByAll), JsonError);
}
