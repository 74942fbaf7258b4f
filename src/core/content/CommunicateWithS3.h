// Reads objects from the public content buckets: Constants::ConceptBucket() and its siblings. What is missing, cannot
// be reached or does not decode is an empty result.
#pragma once

#include <memory>
#include <optional>
#include <string>

#include "core/KelvraCore.h"
#include "engine/audio/Clip.h"
#include "engine/drawing/pictures/Picture.h"
#include "engine/tasks/Task.h"

// Hand the same one to all downloads of a list. After two in a row that find no connection the others don't ask any
// more: a dead network costs two time-outs, not one for each file, and a connection that was dropped costs one file.
class DownloadList {
 public:
  bool HasNoConnection() const { return *failuresInARow >= 2; }
  void Note(bool wasConnected) { *failuresInARow = wasConnected ? 0 : *failuresInARow + 1; }

 private:
  std::shared_ptr<int> failuresInARow = std::make_shared<int>(0);
};

namespace CommunicateWithS3 {

inline double patience = 5;  // seconds without progress after which a download gives up: a child may be waiting

// Keys are relative paths as documents give them: "2.8/images/Big cat.png".
Task<std::optional<std::string>> Download(std::string bucketName, std::string bucketObjectPath, DownloadList list = {});
Task<bool> Exists(std::string bucketName, std::string bucketObjectPath);
Task<Picture> DownloadTexture(std::string bucketName, std::string bucketObjectPath, DownloadList list = {});
Task<Clip> DownloadAudio(std::string location, std::string key, DownloadList list = {});

// Base and key, with what an address can't hold written as codes. Ready-made codes such as %20 stay.
std::string AddressOf(const std::string& bucketName, const std::string& bucketObjectPath);

}  // namespace CommunicateWithS3
