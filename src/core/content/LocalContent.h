// Two folders of the data folder in which speech ("CEA") and concept pictures ("CEI") can stand. The app only reads
// them.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/content/CommunicateWithS3.h"

namespace LocalContent {

// The content of a file, by a name that a document gave. None when there is no such file in the folder itself.
std::optional<std::string> Read(const std::string& folder, const std::string& name);

// A concept picture. One that stands in the folder but can't be read is not downloaded instead.
Task<Picture> LoadPictureOrDownload(std::string fileName, std::string bucketKey, DownloadList list = {});

// A clip of speech, named as it was asked for: from the folder, else from the bucket, else a packaged word of spelling.
Task<Clip> LoadSpeech(std::string content, std::string bucketName, DownloadList list = {});

// One after another, in this order: each can be used as soon as it is there. Ends early when the list is given up.
using ClipList = std::vector<Clip>;
Task<void> LoadSpeechInto(std::weak_ptr<ClipList> clips, std::vector<std::string> contents, std::string bucketName,
                          DownloadList downloads = {});

}  // namespace LocalContent
