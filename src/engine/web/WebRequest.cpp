#include "engine/web/WebRequest.h"

#include <strings.h>

#include <algorithm>
#include <charconv>

WebRequest WebRequest::Get(std::string address, WebFields headers) {
  return {.address = std::move(address), .headers = std::move(headers)};
}

WebRequest WebRequest::PostJson(std::string address, std::string json, WebFields headers) {
  auto isContentType = [](auto& header) { return strcasecmp(header.first.c_str(), "Content-Type") == 0; };
  if (std::ranges::none_of(headers, isContentType)) headers.emplace_back("Content-Type", "application/json");
  return {.address = std::move(address), .headers = std::move(headers), .body = std::move(json)};
}

WebRequest WebRequest::PostForm(std::string address, const WebFields& fields, WebFields headers) {
  std::string body;
  for (auto& [name, value] : fields) body += (body.empty() ? "" : "&") + Web::Escape(name) + "=" + Web::Escape(value);
  headers.emplace_back("Content-Type", "application/x-www-form-urlencoded");
  return {.address = std::move(address), .headers = std::move(headers), .body = std::move(body)};
}

namespace Web {

Task<WebReply> Get(std::string address, WebFields headers) {
  return Send(WebRequest::Get(std::move(address), std::move(headers)));
}

Task<WebReply> Post(std::string address, std::string json, WebFields headers) {
  return Send(WebRequest::PostJson(std::move(address), std::move(json), std::move(headers)));
}

Task<WebReply> Send(WebRequest request) {
  Answer<WebReply> answer;
  Send(std::move(request), [answer](WebReply reply) mutable { answer.Give(std::move(reply)); });
  co_return co_await answer;
}

std::string Escape(std::string_view text) {
  std::string escaped;
  for (unsigned char byte : text) {
    bool plain = (byte < 128 && std::isalnum(byte)) || std::string_view("-._~").contains(static_cast<char>(byte));
    if (plain) {
      escaped += static_cast<char>(byte);
    } else {
      escaped += {'%', "0123456789ABCDEF"[byte >> 4], "0123456789ABCDEF"[byte & 15]};
    }
  }
  return escaped;
}

std::string Unescape(std::string_view text) {
  std::string plain;
  for (size_t i = 0; i < text.size(); ++i) {
    unsigned byte = 0;
    const char* digits = text.data() + i + 1;
    const bool isEscaped =
        text[i] == '%' && i + 2 < text.size() && std::from_chars(digits, digits + 2, byte, 16).ptr == digits + 2;
    plain += isEscaped ? static_cast<char>(byte) : text[i];
    if (isEscaped) i += 2;
  }
  return plain;
}

}  // namespace Web
