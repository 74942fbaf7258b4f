#include "engine/scenes/DownloadState.h"

#include "engine/assets/Catalogue.h"
#include "engine/browser/Page.h"

static std::string NormalisedFilePath(Assets::Kind kind, const std::string& key) {
  return Assets::FilePath(kind, key).lexically_normal().string();
}

float SceneDownloadProgress(const std::string& layout) {
  return DownloadProgressUpToFile(NormalisedFilePath(Assets::Kind::Scene, layout).c_str());
}

static DownloadState RequestDownload(Assets::Kind kind, const std::string& key) {
  return DownloadState(StartOrCheckFileDownload(NormalisedFilePath(kind, key).c_str()));
}
DownloadState RequestSoundDownload(const std::string& key) { return RequestDownload(Assets::Kind::Sound, key); }
DownloadState RequestTextsDownload(const std::string& key) { return RequestDownload(Assets::Kind::Text, key); }

bool IsCoveredByPage() { return PageCoversApp(); }
