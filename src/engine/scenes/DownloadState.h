// In a browser, the app starts before all its content is downloaded. Each scene starts once its own content is there.
#pragma once

#include <string>

// Returns how much of a scene's content has been downloaded, from 0 to 1. Code that needs the content before the scene
// is loaded has to wait for 1.
float SceneDownloadProgress(const std::string& layout);

// Songs and translations are only downloaded on request. The first call starts the download, and further calls, such as
// one per frame, report whether it's complete. After a failure, the next call tries again.
enum class DownloadState { Downloading, Available, Failed };
DownloadState RequestSoundDownload(const std::string& key);
DownloadState RequestTextsDownload(const std::string& key);

// Returns true while the web page covers the app with its own picture, because there is nothing to press yet.
bool IsCoveredByPage();
