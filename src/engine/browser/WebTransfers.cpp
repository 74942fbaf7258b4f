// Requests under way, carried by the browser. Its answers wait for the next Update.
#include <emscripten.h>

#include <cstdlib>
#include <exception>
#include <unordered_map>

#include "engine/browser/Page.h"
#include "engine/values/Log.h"
#include "engine/web/WebRequest.h"

static std::unordered_map<int, std::function<void(WebReply)>> runningTransfers;
static std::vector<std::pair<int, WebReply>> endedTransfers;

// Hosts that an installation doesn't have lead here (core/Deployment.h). Browsers refuse the port, and say so in red.
static constexpr char nowhere[] = "https://127.0.0.1:9/";

void Web::Send(WebRequest request, std::function<void(WebReply)> done) {
  static int lastId = 0;
  const int id = ++lastId;
  runningTransfers[id] = std::move(done);
  if (request.address.starts_with(nowhere)) {
    endedTransfers.emplace_back(id, WebReply{.error = "Nothing answers there"});
    return;
  }
  std::string headers;
  for (const auto& [name, value] : request.headers) {
    if ((name + value).find_first_of("\r\n") == std::string::npos) headers += name + "\n" + value + "\n";
    else Log::Warning("A web request's header {} holds a line break and is left out", Escape(name));
  }
  StartTransfer(id, request.address.c_str(), headers.c_str(), request.body ? request.body->data() : nullptr,
                request.body ? int(request.body->size()) : -1, request.connectLimit, request.stallLimit,
                request.timeLimit, double(request.sizeLimit));
}

EMSCRIPTEN_KEEPALIVE void TransferEnded(int id, int status, char* body, int length, const char* error) {
  WebReply reply{.status = status, .body = std::string(body, length), .error = error};
  std::free(body);
  const bool succeeded = status >= 200 && status < 300;
  if (succeeded) reply.outcome = WebReply::Outcome::Success;
  else if (status) reply.outcome = WebReply::Outcome::ErrorStatus;
  if (status && !succeeded) reply.error = "HTTP status " + std::to_string(status);
  endedTransfers.emplace_back(id, std::move(reply));
}

void Web::Update() {
  for (auto& [id, reply] : std::exchange(endedTransfers, {})) {
    const auto done = std::move(runningTransfers.extract(id).mapped());
    try {
      done(std::move(reply));
    } catch (const std::exception& error) {
      Log::Error("After a web request: {}", error.what());
    }
  }
}

int Web::Pending() { return int(runningTransfers.size()); }

void Web::Wait(double) {}  // the browser's answers only come between turns
