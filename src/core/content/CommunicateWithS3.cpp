#include "core/content/CommunicateWithS3.h"

#include <fmt/format.h>

#include <cctype>

#include "engine/web/WebRequest.h"

namespace CommunicateWithS3 {

std::string ObjectUrl(const std::string& bucketName, const std::string& bucketObjectPath) {
  auto isHexDigit = [&](size_t index) {
    return index < bucketObjectPath.size() && std::isxdigit(uint8_t(bucketObjectPath[index]));
  };
  std::string url = bucketName + "/";
  for (size_t i = 0; i < bucketObjectPath.size(); ++i) {
    const uint8_t byte = bucketObjectPath[i];
    const bool isAllowed = byte < 128 && (std::isalnum(byte) || std::string_view("/-._~").contains(char(byte)));
    const bool beginsEscape = byte == '%' && isHexDigit(i + 1) && isHexDigit(i + 2);
    if (isAllowed || beginsEscape) url += char(byte);
    else url += fmt::format("%{:02X}", byte);
  }
  return url;
}

Task<std::optional<std::string>> Download(std::string bucketName, std::string bucketObjectPath,
                                          ConnectionTracker connection) {
  if (connection.IsOffline()) co_return std::nullopt;
  WebRequest request = WebRequest::Get(ObjectUrl(bucketName, bucketObjectPath));
  request.connectLimit = stallLimit;
  request.stallLimit = stallLimit;
  WebReply reply = co_await Web::Send(std::move(request));

  const bool wasConnected = reply.outcome != WebReply::Outcome::ConnectionError;
  connection.Note(wasConnected);
  if (!reply.Succeeded()) co_return std::nullopt;
  co_return std::move(reply.body);
}

Task<bool> Exists(std::string bucketName, std::string bucketObjectPath) {
  const std::optional<std::string> content = co_await Download(bucketName, bucketObjectPath);
  co_return content.has_value();
}

Task<Picture> DownloadTexture(std::string bucketName, std::string bucketObjectPath, ConnectionTracker connection) {
  std::optional<std::string> bytes = co_await Download(bucketName, bucketObjectPath, connection);
  co_return bytes ? Picture::FromBytes(bucketObjectPath, *bytes) : Picture();
}

Task<Clip> DownloadAudio(std::string location, std::string key, ConnectionTracker connection) {
  std::optional<std::string> bytes = co_await Download(location, key, connection);
  co_return bytes ? Clip::FromBytes(key, std::move(*bytes)) : Clip();
}

}  // namespace CommunicateWithS3
