#include "core/content/AssetManager.h"

#include <algorithm>

#include "core/Util.h"
#include "core/content/CommunicateWithS3.h"
#include "core/content/LocalContent.h"
#include "core/helpers/CollectionExtensions.h"
#include "engine/assets/Catalogue.h"
#include "engine/objects/Stage.h"
#include "engine/values/Chars.h"
#include "engine/values/Log.h"
#include "engine/values/culture/Culture.h"

namespace AssetManager {

struct ExerciseMedia {
  std::vector<Picture> preloadedQuestionSprites, onDemandQuestionSprites;
  std::shared_ptr<LocalContent::ClipList> questionAudio = std::make_shared<LocalContent::ClipList>();

  std::vector<Picture> totalConceptSprites;
  // How many calls of SetConceptSprites there have been, and how many of them have begun to load. A call first waits
  // for the previous load.
  int conceptCalls = 0, conceptLoads = 0;
  bool loadingConceptSprites = false;
};
static ExerciseMedia media;

template <class T>
static T FindByName(const std::vector<T>& list, const std::string& name) {
  auto found = std::ranges::find(list, name, &T::name);
  return found == list.end() ? T() : *found;
}

// --- Pictures of questions

void SetQuestionSprites(std::vector<std::string> spritesToLoad) {
  ReleaseQuestionSprites();
  std::vector<std::string> keys = DistinctBy(spritesToLoad, std::identity());
  std::erase_if(keys, [](const std::string& key) { return !Assets::Has(Assets::Kind::Picture, key); });
  media.preloadedQuestionSprites = Assets::LoadExistingPictures(keys);
}

Picture GetQuestionSprite(const std::string& key) {
  Picture preloaded = FindByName(media.preloadedQuestionSprites, key);
  return preloaded ? preloaded : FindByName(media.onDemandQuestionSprites, key);
}

bool IsQuestionSpriteLoaded(const std::string& key) { return bool(GetQuestionSprite(key)); }

void LoadOnDemandQuestionSprite(const std::string& key) {
  if (!Assets::Has(Assets::Kind::Picture, key)) return Log::Warning("{} not loaded.", key);
  Picture picture = Assets::LoadPicture(key);
  if (!picture) return;
  picture.name = key;
  media.onDemandQuestionSprites.push_back(picture);
}

void ReleaseQuestionSprites() {
  media.preloadedQuestionSprites.clear();
  media.onDemandQuestionSprites.clear();
}

// --- Speech of questions

void SetQuestionAudio(std::vector<Clip> audio) {
  media.questionAudio = std::make_shared<LocalContent::ClipList>(std::move(audio));
}

Clip GetQuestionAudio(const std::string& key) { return FindByName(*media.questionAudio, key); }

bool IsQuestionAudioLoaded(const std::string& key) { return bool(GetQuestionAudio(key)); }

Task<void> LoadOnDemandQuestionAudio(std::vector<std::string> keys) {
  return LocalContent::LoadSpeechInto(media.questionAudio, std::move(keys), Constants::TTSBucket());
}

void ReleaseQuestionAudio() { SetQuestionAudio({}); }

// --- Pictures of the concept page

// Marks the concept page's pictures as loading while this object exists. If a load takes too long, the next one starts
// anyway, and the old one stops.
struct ScopedConceptLoad {
  const int number = ++media.conceptLoads;

  ScopedConceptLoad() { media.loadingConceptSprites = true; }
  ScopedConceptLoad(const ScopedConceptLoad&) = delete;
  ~ScopedConceptLoad() {
    if (IsNewest()) media.loadingConceptSprites = false;
  }
  bool IsNewest() const { return number == media.conceptLoads; }
};

static std::string LowerCase(const std::string& text) { return Culture::Invariant().Lower(text); }

static std::vector<Picture> LoadPackagedConceptSprites(const std::vector<std::string>& names) {
  std::vector<std::string> keys;
  for (const std::string& name : names) {
    std::string key = "Scrolling/" + Chars::Trim(LowerCase(name));
    if (Assets::Has(Assets::Kind::Picture, key)) keys.push_back(key);
  }
  return Assets::LoadExistingPictures(DistinctBy(keys, std::identity()));
}

static bool IsConceptSpriteLoaded(const std::string& name) {
  auto hasName = [&](const Picture& picture) { return LowerCase(picture.name) == LowerCase(name); };
  return std::ranges::any_of(media.totalConceptSprites, hasName);
}

// Waits for the previous page's load, but not for long, because the child is waiting for this page.
Task<void> SetConceptSprites(std::vector<std::string> spritesToLoad) {
  constexpr float maxSecondsToWait = 3;
  const int call = ++media.conceptCalls;
  co_await Util::AwaitWithTimeOut(&Stage::Lasting(), [] { return !media.loadingConceptSprites; }, maxSecondsToWait);
  if (call != media.conceptCalls) co_return;  // the child has gone to another page, which may already have its pictures
  ReleaseConceptSprites();
  ScopedConceptLoad load;

  std::vector<std::string> names = DistinctBy(spritesToLoad, std::identity());
  std::erase_if(names, [](const std::string& name) { return Chars::IsBlank(name); });
  media.totalConceptSprites = LoadPackagedConceptSprites(names);

  ConnectionTracker connection;
  for (const std::string& name : names) {
    if (IsConceptSpriteLoaded(name)) continue;
    const std::string fileName = name + ".png";
    const std::string bucketKey = std::string(Constants::conceptVersion) + "/images/" + fileName;
    Picture picture = co_await LocalContent::LoadPictureOrDownload(fileName, bucketKey, connection);
    if (!load.IsNewest()) co_return;  // this took so long that the next page's load has begun
    if (!picture) continue;
    picture.name = name;
    media.totalConceptSprites.push_back(picture);
  }
}

Picture GetConceptSprite(const std::string& key) { return FindByName(media.totalConceptSprites, key); }

void ReleaseConceptSprites() { media.totalConceptSprites.clear(); }

}  // namespace AssetManager
