// Requests to web servers. They go on while the frame loop calls Web::Update, and every one ends:
// with an answer, or when the server cannot be reached or falls silent.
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
  WebFields headers;                // sent in this order
  std::optional<std::string> body;  // with a body it is a POST, which follows no redirect
  double connectLimit = 10;         // seconds until the connection stands
  double stallLimit = 30;           // seconds in which nothing at all arrives or leaves
  double timeLimit = 60;        // seconds for all of it, and one more for each 4 KB: a trickle ends, a download doesn't
  size_t sizeLimit = 64 << 20;  // bytes of the answer

  static WebRequest Get(std::string address, WebFields headers = {});
  // Adds the content type unless the headers have one.
  static WebRequest PostJson(std::string address, std::string json, WebFields headers = {});
  static WebRequest PostForm(std::string address, const WebFields& fields, WebFields headers = {});
};

struct WebReply {
  enum class Outcome { ConnectionError, ErrorStatus, Success };

  Outcome outcome = Outcome::ConnectionError;
  int status = 0;     // 0 without an answer
  std::string body;   // text or bytes, as they came
  std::string error;  // what went wrong, in a few words

  bool Succeeded() const { return outcome == Outcome::Success; }
};

namespace Web {

//   WebReply reply = co_await Web::Get(address);
// The request runs to its end even when the task that waits for it ends before.
Task<WebReply> Get(std::string address, WebFields headers = {});
Task<WebReply> Post(std::string address, std::string json, WebFields headers = {});
Task<WebReply> Send(WebRequest request);

// `done` is called from a later Update, whatever has become of the caller in the meantime.
void Send(WebRequest request, std::function<void(WebReply)> done);

// Once a frame.
void Update();

// Requests under way.
int Pending();

// Returns as soon as there is something for Update to do, or when the time is over.
void Wait(double seconds);

// Text as it may stand in a query or a form: "a b" becomes "a%20b".
std::string Escape(std::string_view text);
// And back. What is no escaped character stays as it is.
std::string Unescape(std::string_view text);

}  // namespace Web
