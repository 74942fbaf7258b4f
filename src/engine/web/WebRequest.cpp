#include "engine/web/WebRequest.h"

#include <strings.h>

#include <algorithm>
#include <charconv>

#include "engine/values/Log.h"

WebRequest WebRequest::Get(std::string address, WebFields headers) {
  return {.address = std::move(address), .headers = std::move(headers)};
}

WebRequest WebRequest::PostJson(std::string address, std::string json, WebFields headers) {
  auto isContentType = [](const auto& header) { return strcasecmp(header.first.c_str(), "Content-Type") == 0; };
  const bool hasContentType = std::ranges::any_of(headers, isContentType);
  if (!hasContentType) headers.emplace_back("Content-Type", "application/json");
  return {.address = std::move(address), .headers = std::move(headers), .body = std::move(json)};
}

WebRequest WebRequest::PostForm(std::string address, const WebFields& fields, WebFields headers) {
  std::string body;
  for (const auto& [name, value] : fields) {
    if (!body.empty()) body += "&";
    body += Web::Escape(name) + "=" + Web::Escape(value);
  }
  headers.emplace_back("Content-Type", "application/x-www-form-urlencoded");
  return {.address = std::move(address), .headers = std::move(headers), .body = std::move(body)};
}

WebReply WebReply::WithStatus(int status, std::string body) {
  WebReply reply{.outcome = Outcome::Success, .status = status, .body = std::move(body)};
  const bool succeeded = status >= 200 && status < 300;
  if (!succeeded) {
    reply.outcome = Outcome::ErrorStatus;
    reply.error = "HTTP status " + std::to_string(status);
  }
  return reply;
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

bool CanSendHeader(const std::string& name, const std::string& value) {
  const bool hasLineBreak = (name + value).find_first_of("\r\n") != std::string::npos;
  if (hasLineBreak) Log::Warning("Leaving out the request header {}, because it contains a line break", Escape(name));
  return !hasLineBreak;
}

std::string Escape(std::string_view text) {
  std::string escaped;
  constexpr std::string_view hexDigits = "0123456789ABCDEF";
  for (unsigned char byte : text) {
    const bool isLetterOrDigit = byte < 128 && std::isalnum(byte);
    const bool isAllowed = isLetterOrDigit || std::string_view("-._~").contains(static_cast<char>(byte));
    if (isAllowed) escaped += static_cast<char>(byte);
    else escaped += {'%', hexDigits[byte >> 4], hexDigits[byte & 15]};
  }
  return escaped;
}

// Reads an escape sequence such as "%20" at the start of the text.
static std::optional<char> ParseEscapeSequence(std::string_view text) {
  if (text.size() < 3 || text[0] != '%') return {};
  unsigned byte = 0;
  const char* digits = text.data() + 1;
  const auto result = std::from_chars(digits, digits + 2, byte, 16);
  const bool isValid = result.ptr == digits + 2;
  return isValid ? std::optional(static_cast<char>(byte)) : std::nullopt;
}

std::string Unescape(std::string_view text) {
  std::string unescaped;
  while (!text.empty()) {
    const std::optional<char> byte = ParseEscapeSequence(text);
    unescaped += byte.value_or(text[0]);
    text.remove_prefix(byte ? 3 : 1);
  }
  return unescaped;
}

}  // namespace Web
