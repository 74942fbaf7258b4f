// Downloads objects from the public content buckets, such as Constants::ConceptBucket(). The result is empty if the
// object is missing, can't be reached or can't be decoded.
#pragma once

#include <memory>
#include <optional>
#include <string>

#include "core/KelvraCore.h"
#include "engine/audio/Clip.h"
#include "engine/drawing/pictures/Picture.h"
#include "engine/tasks/Task.h"

// Pass the same ConnectionTracker to all downloads that belong together. After two connection errors in a row, the
// others are skipped. So a dead network costs two timeouts instead of one per file, and a single dropped connection
// costs only one file.
class ConnectionTracker {
 public:
  bool IsOffline() const { return *failuresInARow >= 2; }
  void Note(bool wasConnected) { *failuresInARow = wasConnected ? 0 : *failuresInARow + 1; }

 private:
  std::shared_ptr<int> failuresInARow = std::make_shared<int>(0);
};

namespace CommunicateWithS3 {

inline double stallLimit = 5;  // seconds without progress until a download gives up, because a child may be waiting

// Keys are relative paths, as in the documents: "2.8/images/Big cat.png".
Task<std::optional<std::string>> Download(std::string bucketName, std::string bucketObjectPath,
                                          ConnectionTracker connection = {});
Task<bool> Exists(std::string bucketName, std::string bucketObjectPath);
Task<Picture> DownloadTexture(std::string bucketName, std::string bucketObjectPath, ConnectionTracker connection = {});
Task<Clip> DownloadAudio(std::string location, std::string key, ConnectionTracker connection = {});

// Joins bucket and key, and escapes characters that a URL can't contain. Existing escapes such as %20 are kept.
std::string ObjectUrl(const std::string& bucketName, const std::string& bucketObjectPath);

}  // namespace CommunicateWithS3
