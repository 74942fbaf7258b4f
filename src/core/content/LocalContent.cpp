#include "core/content/LocalContent.h"

#include "core/BuildSettings.h"
#include "core/Constants.h"
#include "core/helpers/CollectionExtensions.h"
#include "engine/assets/Catalogue.h"
#include "engine/storage/DataFolder.h"
#include "engine/storage/Files.h"
#include "engine/values/Chars.h"
#include "engine/values/Log.h"

namespace LocalContent {

std::optional<std::string> Read(const std::string& folder, const std::string& name) {
  if (DataFolder::Path().empty()) return std::nullopt;
  std::filesystem::path place = DataFolder::Path() / folder;
  std::error_code ignored;  // if this fails, there are no files to read
  std::filesystem::create_directories(place, ignored);

  auto file = Files::ResolveInFolder(place, name);
  if (!file || !Files::Exists(*file)) return std::nullopt;
  auto content = Files::Read(*file);
  if (!content) Log::Warning("{}", content.error());
  return content.value_or("");
}

Task<Picture> LoadPictureOrDownload(std::string fileName, std::string bucketKey, ConnectionTracker connection) {
  if (auto bytes = Read("CEI", fileName)) co_return Picture::FromBytes(fileName, *bytes);
  co_return co_await CommunicateWithS3::DownloadTexture(Constants::ConceptBucket(), bucketKey, connection);
}

static std::string SpeechBucketForProduct(const std::string& bucketName) {
  bool isSpelling = BuildSettings::IsCurrentProduct(Constants::SPELL);
  return isSpelling && bucketName == Constants::TTSBucket() ? Constants::TTSBucketSpell() : bucketName;
}

static Clip LoadPackagedSpellingClip(const std::string& key) {
  std::string packaged = "TTS/KelvraSpell/" + key;
  bool isThere = BuildSettings::IsCurrentProduct(Constants::SPELL) && Assets::Has(Assets::Kind::Sound, packaged);
  return isThere ? Assets::LoadSound(packaged) : Clip();
}

Task<Clip> LoadSpeech(std::string clipName, std::string bucketName, ConnectionTracker connection) {
  std::string key = Chars::ReplaceAll(clipName, ".mp3", "");
  Clip clip;
  if (auto bytes = Read("CEA", key + ".mp3")) clip = Clip::FromBytes(clipName, std::move(*bytes));
  if (!clip)
    clip = co_await CommunicateWithS3::DownloadAudio(SpeechBucketForProduct(bucketName), key + ".mp3", connection);
  if (!clip) clip = LoadPackagedSpellingClip(key);
  clip.name = clipName;
  co_return clip;
}

Task<void> LoadSpeechInto(std::weak_ptr<ClipList> clips, std::vector<std::string> clipNames, std::string bucketName,
                          ConnectionTracker connection) {
  for (const std::string& content : DistinctBy(clipNames, std::identity())) {
    // The clip may already be in the list, because a question needed it before its turn.
    if (const auto list = clips.lock(); list && std::ranges::count(*list, content, &Clip::name)) continue;
    const Clip clip = co_await LoadSpeech(content, bucketName, connection);
    const auto list = clips.lock();
    if (!list) co_return;
    if (clip) list->push_back(clip);
  }
}

}  // namespace LocalContent
