// Reads speech from "CEA" and concept pictures from "CEI", two subfolders of the data folder. The app never stores
// its downloads there.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/content/CommunicateWithS3.h"

namespace LocalContent {

// Returns the content of a file that a document names, or nullopt if the folder has no such file. Names that lead out
// of the folder count as missing.
std::optional<std::string> Read(const std::string& folder, const std::string& name);

// Loads a concept picture from the folder, or else from the bucket. If the file exists but can't be read, nothing is
// downloaded.
Task<Picture> LoadPictureOrDownload(std::string fileName, std::string bucketKey, ConnectionTracker connection = {});

// Loads a speech clip from the folder, or else from the bucket. In the spelling app, the last resort is the packaged
// words.
Task<Clip> LoadSpeech(std::string clipName, std::string bucketName, ConnectionTracker connection = {});

// Loads the clips one by one in this order, so each can be used as soon as it has loaded. Stops if `clips` is
// destroyed.
using ClipList = std::vector<Clip>;
Task<void> LoadSpeechInto(std::weak_ptr<ClipList> clips, std::vector<std::string> clipNames, std::string bucketName,
                          ConnectionTracker connection = {});

}  // namespace LocalContent
