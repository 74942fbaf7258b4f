#include <algorithm>

#include "core/BuildSettings.h"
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
  if (Picture cached = AssetManager::GetQuestionSprite(name)) return cached;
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
  if (image && (picture || !image->GetPicture())) image->SetPicture(picture);
}
void LoadSpriteToImage(const std::string& spriteName, const Ref<Image>& image) {
  SetPictureIfLoaded(LoadImage(spriteName), image);
}
void LoadQuestionSpriteToImage(const std::string& spriteName, const Ref<Image>& image) {
  SetPictureIfLoaded(LoadQuestionImage(spriteName), image);
}

Clip LoadAudioClip(const std::string& name) {
  if (Clip cached = AssetManager::GetQuestionAudio(name)) return cached;
  if (Assets::Has(Assets::Kind::Sound, name)) return Assets::LoadSound(name);
  Log::Warning("{} not found", name);
  return {};
}

// --- Speech

Task<Clip> LoadTTS(std::string content, std::string bucketName) {
  return LocalContent::LoadSpeech(content, bucketName);
}

Task<std::vector<Clip>> LoadAudioFromS3ToList(std::vector<std::string> contentList, std::string bucketName) {
  const auto clips = std::make_shared<std::vector<Clip>>();
  co_await LocalContent::LoadSpeechInto(clips, contentList, bucketName);
  co_return *clips;
}

// --- Concept pages

Task<Picture> LoadConceptImage(std::string name, bool scrollingConcept) {
  std::string lower = Culture::Invariant().Lower(name);
  std::string packaged = (scrollingConcept ? "Scrolling/" : "CE/") + Chars::Trim(lower);
  if (Assets::Has(Assets::Kind::Picture, packaged)) {
    if (Picture picture = Assets::LoadPicture(packaged)) co_return picture;
  }
  std::string key = scrollingConcept ? std::string(Constants::conceptVersion) + "/images/" + name + ".png"
                                     : std::string(Constants::conceptVersionFallback) + "/images/" + lower + ".png";
  co_return co_await LocalContent::LoadPictureOrDownload(Chars::ReplaceAll(name, "#", "") + ".png", key);
}

std::string GetCurriculumForConceptId(const std::string& conceptId) {
  static const std::map<std::string, std::string> curricula = {
      {"40", "br"},  {"41", "br"},  {"77", "aus"}, {"86", "esp"}, {"88", "usa"}, {"89", "usa"},
      {"95", "col"}, {"96", "dom"}, {"97", "leb"}, {"98", "saf"}, {"99", "nig"}};
  auto found = curricula.find(conceptId.substr(0, 2));
  return found == curricula.end() ? "eng" : found->second;
}

static std::string PackagedConceptKey(const std::string& conceptType, int conceptId) {
  return conceptType + "_" + std::to_string(conceptId);
}
bool ConceptExists(const std::string& conceptType, int conceptId) {
  return Assets::Has(Assets::Kind::Text, PackagedConceptKey(conceptType, conceptId));
}
TextAsset LoadConcept(const std::string& conceptType, int conceptId) {
  return ConceptExists(conceptType, conceptId) ? Assets::LoadText(PackagedConceptKey(conceptType, conceptId))
                                               : TextAsset();
}

}  // namespace Util
