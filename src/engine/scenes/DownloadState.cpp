#include "engine/scenes/DownloadState.h"

float SceneDownloadProgress(const std::string&) { return 1; }
DownloadState RequestSoundDownload(const std::string&) { return DownloadState::Available; }
DownloadState RequestTextsDownload(const std::string&) { return DownloadState::Available; }
bool IsCoveredByPage() { return false; }
