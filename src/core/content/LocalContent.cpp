#include "core/content/LocalContent.h"

#include "core/Constants.h"
#include "engine/storage/DataFolder.h"
#include "engine/storage/Files.h"
#include "engine/values/Log.h"

namespace LocalContent {

std::optional<std::string> Read(const std::string& folder, const std::string& name) {
  if (DataFolder::Path().empty()) return std::nullopt;
  std::filesystem::path place = DataFolder::Path() / folder;
  std::error_code ignored;  // then there is nothing in it either
  std::filesystem::create_directories(place, ignored);

  auto file = Files::InsideFolder(place, name);
  if (!file || !Files::Exists(*file)) return std::nullopt;
  auto content = Files::Read(*file);
  if (!content) Log::Warning("{}", content.error());
  return content.value_or("");
}

Task<Picture> LoadPictureOrDownload(std::string fileName, std::string bucketKey, DownloadList list) {
  if (auto bytes = Read("CEI", fileName)) co_return Picture::FromBytes(fileName, *bytes);
  co_return co_await CommunicateWithS3::DownloadTexture(Constants::ConceptBucket(), bucketKey, list);
}

}  // namespace LocalContent
