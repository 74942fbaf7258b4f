#include "core/content/CommunicateWithS3.h"

#include <fmt/format.h>

#include <cctype>

#include "engine/web/WebRequest.h"

namespace CommunicateWithS3 {

std::string ObjectUrl(const std::string& bucketName, const std::string& bucketObjectPath) {
  auto isDigit = [&](size_t place) {
    return place < bucketObjectPath.size() && std::isxdigit(uint8_t(bucketObjectPath[place]));
  };
  std::string address = bucketName + "/";
  for (size_t i = 0; i < bucketObjectPath.size(); ++i) {
    uint8_t byte = bucketObjectPath[i];
    bool isPlain = byte < 128 && (std::isalnum(byte) || std::string_view("/-._~").contains(char(byte)));
    bool isCode = byte == '%' && isDigit(i + 1) && isDigit(i + 2);
    address += isPlain || isCode ? std::string(1, char(byte)) : fmt::format("%{:02X}", byte);
  }
  return address;
}

Task<std::optional<std::string>> Download(std::string bucketName, std::string bucketObjectPath,
                                          ConnectionTracker connection) {
  if (connection.IsOffline()) co_return std::nullopt;
  WebRequest request = WebRequest::Get(ObjectUrl(bucketName, bucketObjectPath));
  request.connectLimit = request.stallLimit = stallLimit;
  WebReply reply = co_await Web::Send(std::move(request));
  connection.Note(reply.outcome != WebReply::Outcome::ConnectionError);
  if (!reply.Succeeded()) co_return std::nullopt;
  co_return std::move(reply.body);
}

Task<bool> Exists(std::string bucketName, std::string bucketObjectPath) {
  co_return (co_await Download(bucketName, bucketObjectPath)).has_value();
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
