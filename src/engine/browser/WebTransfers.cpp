// Sends web requests through the browser. Keeps the replies until the next Update.
#include <emscripten.h>

#include <cstdlib>
#include <exception>
#include <unordered_map>

#include "engine/browser/Page.h"
#include "engine/values/Log.h"
#include "engine/web/WebRequest.h"

static std::unordered_map<int, std::function<void(WebReply)>> runningTransfers;
static std::vector<std::pair<int, WebReply>> endedTransfers;

// Returns true for the placeholder address of hosts that an installation doesn't have (see core/Deployment.h). Requests
// to it aren't sent, because browsers refuse its port and log an error each time.
static bool LeadsNowhere(const std::string& address) { return address.starts_with("https://127.0.0.1:9/"); }

// Writes the names and values on alternating lines.
static std::string JoinWebHeaders(const WebFields& headers) {
  std::string lines;
  for (const auto& [name, value] : headers) {
    if (Web::CanSendHeader(name, value)) lines += name + "\n" + value + "\n";
  }
  return lines;
}

void Web::Send(WebRequest request, std::function<void(WebReply)> done) {
  static int lastId = 0;
  const int id = ++lastId;
  runningTransfers[id] = std::move(done);
  if (LeadsNowhere(request.address)) {
    endedTransfers.emplace_back(id, WebReply{.error = "This installation has no such server"});
    return;
  }

  const std::string headers = JoinWebHeaders(request.headers);
  const char* body = request.body ? request.body->data() : nullptr;
  const int bodySize = request.body ? int(request.body->size()) : -1;
  StartTransfer(id, request.address.c_str(), headers.c_str(), body, bodySize, request.connectLimit, request.stallLimit,
                request.timeLimit, double(request.sizeLimit));
}

EMSCRIPTEN_KEEPALIVE void OnTransferEnded(int id, int status, char* body, int length, const char* error) {
  std::string received(body, length);
  std::free(body);
  const bool hasReply = status != 0;
  WebReply reply = hasReply ? WebReply::WithStatus(status, std::move(received)) : WebReply{.error = error};
  endedTransfers.emplace_back(id, std::move(reply));
}

void Web::Update() {
  for (auto& [id, reply] : std::exchange(endedTransfers, {})) {
    const auto done = std::move(runningTransfers.extract(id).mapped());
    try {
      done(std::move(reply));
    } catch (const std::exception& error) {
      Log::Error("Error while handling a web reply: {}", error.what());
    }
  }
}

int Web::PendingRequestCount() { return int(runningTransfers.size()); }

void Web::Wait(double) {}  // waiting doesn't help, because the browser only delivers replies while we aren't running
