#include "core/Util.h"
#include "core/content/AssetManager.h"
#include "core/content/LocalContent.h"
#include "engine/drawing/graphics/Image.h"
#include "engine/values/Chars.h"
#include "engine/values/Log.h"
#include "engine/values/culture/Culture.h"

namespace Util {

// --- Pictures and sounds by name

Picture LoadImage(const std::string& name) {
  if (Chars::IsBlank(name)) return {};
  const Picture cached = AssetManager::GetQuestionSprite(name);
  if (cached) return cached;
  if (Assets::Has(Assets::Kind::Picture, name)) return Assets::LoadPicture(name);
  Log::Warning("{} not loaded.", name);
  return Picture(name, nullptr);
}

Picture LoadQuestionImage(const std::string& name) {
  if (Chars::IsBlank(name)) return {};
  if (!AssetManager::IsQuestionSpriteLoaded(name)) AssetManager::LoadOnDemandQuestionSprite(name);
  Picture picture = AssetManager::GetQuestionSprite(name);
  return picture ? picture : Picture(name, nullptr);
}

// A missing picture doesn't replace one that is already shown.
static void SetPictureIfLoaded(const Picture& picture, const Ref<Image>& image) {
  if (!image) return;
  const bool wouldHidePicture = !picture && image->GetPicture();
  if (!wouldHidePicture) image->SetPicture(picture);
}
void LoadSpriteToImage(const std::string& spriteName, const Ref<Image>& image) {
  SetPictureIfLoaded(LoadImage(spriteName), image);
}
void LoadQuestionSpriteToImage(const std::string& spriteName, const Ref<Image>& image) {
  SetPictureIfLoaded(LoadQuestionImage(spriteName), image);
}

Clip LoadAudioClip(const std::string& name) {
  const Clip cached = AssetManager::GetQuestionAudio(name);
  if (cached) return cached;
  if (Assets::Has(Assets::Kind::Sound, name)) return Assets::LoadSound(name);
  Log::Warning("{} not found", name);
  return {};
}

// --- Speech

Task<Clip> LoadTTS(std::string content, std::string bucketName) {
  return LocalContent::LoadSpeech(content, bucketName);
}

// Despite the name, first looks for the clips in the data folder.
Task<std::vector<Clip>> LoadAudioFromS3ToList(std::vector<std::string> contentList, std::string bucketName) {
  const auto clips = std::make_shared<std::vector<Clip>>();  // LoadSpeechInto stops if nobody owns the list any more
  co_await LocalContent::LoadSpeechInto(clips, contentList, bucketName);
  co_return *clips;
}

// --- Concept pages

Task<Picture> LoadConceptImage(std::string name, bool scrollingConcept) {
  // The packaged pictures have names in lower case.
  const std::string lowerCaseName = Culture::Invariant().Lower(name);
  const std::string packagedKey = (scrollingConcept ? "Scrolling/" : "CE/") + Chars::Trim(lowerCaseName);
  if (Assets::Has(Assets::Kind::Picture, packagedKey)) {
    const Picture picture = Assets::LoadPicture(packagedKey);
    if (picture) co_return picture;
  }

  // In the bucket, only the pictures of paged concepts have names in lower case.
  const std::string version = scrollingConcept ? Constants::conceptVersion : Constants::conceptVersionFallback;
  const std::string nameInBucket = scrollingConcept ? name : lowerCaseName;
  const std::string bucketKey = version + "/images/" + nameInBucket + ".png";
  const std::string fileName = Chars::ReplaceAll(name, "#", "") + ".png";
  co_return co_await LocalContent::LoadPictureOrDownload(fileName, bucketKey);
}

// The first digits of a concept's ID name its curriculum: "The 4 times table" is 4, but "Tabuada do 4" is 404.
std::string GetCurriculumForConceptId(const std::string& conceptId) {
  static const std::map<std::string, std::string> curriculaByFirstDigits = {
      {"40", "br"},  {"41", "br"},  {"77", "aus"}, {"86", "esp"}, {"88", "usa"}, {"89", "usa"},
      {"95", "col"}, {"96", "dom"}, {"97", "leb"}, {"98", "saf"}, {"99", "nig"}};
  const auto found = curriculaByFirstDigits.find(conceptId.substr(0, 2));
  return found == curriculaByFirstDigits.end() ? "eng" : found->second;
}

static std::string PackagedConceptKey(const std::string& conceptType, int conceptId) {
  return conceptType + "_" + std::to_string(conceptId);
}
bool ConceptExists(const std::string& conceptType, int conceptId) {
  return Assets::Has(Assets::Kind::Text, PackagedConceptKey(conceptType, conceptId));
}
TextAsset LoadConcept(const std::string& conceptType, int conceptId) {
  if (!ConceptExists(conceptType, conceptId)) return {};
  return Assets::LoadText(PackagedConceptKey(conceptType, conceptId));
}

}  // namespace Util
