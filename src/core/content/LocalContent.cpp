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
  const std::filesystem::path folderPath = DataFolder::Path() / folder;
  // The app never writes to this folder, but creates it for those who do. If that fails, there are no files to read.
  std::error_code ignoredError;
  std::filesystem::create_directories(folderPath, ignoredError);

  const auto file = Files::ResolveInFolder(folderPath, name);
  if (!file || !Files::Exists(*file)) return std::nullopt;
  const auto content = Files::Read(*file);
  if (!content) Log::Warning("{}", content.error());
  return content.value_or("");
}

Task<Picture> LoadPictureOrDownload(std::string fileName, std::string bucketKey, ConnectionTracker connection) {
  const std::optional<std::string> bytes = Read("CEI", fileName);
  if (bytes) co_return Picture::FromBytes(fileName, *bytes);
  co_return co_await CommunicateWithS3::DownloadTexture(Constants::ConceptBucket(), bucketKey, connection);
}

static std::string SpeechBucketForProduct(const std::string& bucketName) {
  const bool isForSpelling = BuildSettings::IsCurrentProduct(Constants::SPELL) && bucketName == Constants::TTSBucket();
  return isForSpelling ? Constants::TTSBucketSpell() : bucketName;
}

static Clip LoadPackagedSpellingClip(const std::string& key) {
  const std::string packagedKey = "TTS/KelvraSpell/" + key;
  const bool isPackaged =
      BuildSettings::IsCurrentProduct(Constants::SPELL) && Assets::Has(Assets::Kind::Sound, packagedKey);
  return isPackaged ? Assets::LoadSound(packagedKey) : Clip();
}

Task<Clip> LoadSpeech(std::string clipName, std::string bucketName, ConnectionTracker connection) {
  const std::string key = Chars::ReplaceAll(clipName, ".mp3", "");
  const std::string fileName = key + ".mp3";
  Clip clip;
  std::optional<std::string> bytes = Read("CEA", fileName);
  if (bytes) clip = Clip::FromBytes(clipName, std::move(*bytes));
  if (!clip) clip = co_await CommunicateWithS3::DownloadAudio(SpeechBucketForProduct(bucketName), fileName, connection);
  if (!clip) clip = LoadPackagedSpellingClip(key);
  clip.name = clipName;
  co_return clip;
}

Task<void> LoadSpeechInto(std::weak_ptr<ClipList> clips, std::vector<std::string> clipNames, std::string bucketName,
                          ConnectionTracker connection) {
  auto isLoaded = [&](const std::string& clipName) {
    const auto list = clips.lock();
    return list && std::ranges::count(*list, clipName, &Clip::name) > 0;
  };
  for (const std::string& clipName : DistinctBy(clipNames, std::identity())) {
    if (isLoaded(clipName)) continue;  // because a question needed it before its turn
    const Clip clip = co_await LoadSpeech(clipName, bucketName, connection);
    const auto list = clips.lock();
    if (!list) co_return;
    if (clip) list->push_back(clip);
  }
}

}  // namespace LocalContent
