// HTTP requests. They make progress whenever the frame loop calls Web::Update. Every request ends: either with a reply,
// or with an error if the server can't be reached or stops responding.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/tasks/Task.h"

using WebFields = std::vector<std::pair<std::string, std::string>>;

struct WebRequest {
  std::string address;              // http or https
  WebFields headers;                // sent in this order, except in a browser
  std::optional<std::string> body;  // if set, this is a POST, which only follows redirects in a browser
  double connectLimit = 10;         // seconds to establish the connection
  double stallLimit = 30;           // seconds without any data in either direction
  double timeLimit = 60;            // seconds in total, plus one per 4 KB: ends a trickle, but not a large download
  size_t sizeLimit = 64 << 20;      // bytes of the reply

  static WebRequest Get(std::string address, WebFields headers = {});
  // Adds the content type unless the headers have one.
  static WebRequest PostJson(std::string address, std::string json, WebFields headers = {});
  static WebRequest PostForm(std::string address, const WebFields& fields, WebFields headers = {});
};

struct WebReply {
  enum class Outcome { ConnectionError, ErrorStatus, Success };

  Outcome outcome = Outcome::ConnectionError;
  int status = 0;     // HTTP status, or 0 without a reply
  std::string body;   // text or binary data, as received
  std::string error;  // a short description of what went wrong

  bool Succeeded() const { return outcome == Outcome::Success; }
  static WebReply WithStatus(int status, std::string body);  // a success if the status is from 200 to 299
};

namespace Web {

//   WebReply reply = co_await Web::Get(address);
// The request continues even if the task that waits for it ends.
Task<WebReply> Get(std::string address, WebFields headers = {});
Task<WebReply> Post(std::string address, std::string json, WebFields headers = {});
Task<WebReply> Send(WebRequest request);

// `onComplete` is called from a later Update, even if the caller no longer exists.
void Send(WebRequest request, std::function<void(WebReply)> onComplete);

// Called once per frame.
void Update();

// Returns the number of requests that haven't finished yet.
int PendingRequestCount();

// Returns as soon as Update has something to do, or when the time is up.
void Wait(double seconds);

// Returns false, and logs a warning, if a line break in the header could add another header to the request.
bool CanSendHeader(const std::string& name, const std::string& value);

// Escapes text for a query or a form: "a b" becomes "a%20b".
std::string Escape(std::string_view text);
// Reverses Escape. Anything that isn't a valid escape sequence stays as it is.
std::string Unescape(std::string_view text);

}  // namespace Web
