// Runs the web requests with libcurl.
#include <curl/curl.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <exception>
#include <memory>
#include <unordered_map>

#include "engine/values/Log.h"
#include "engine/web/PortOwner.h"
#include "engine/web/WebRequest.h"

namespace {

template <auto Release>
struct WebReleaser {
  void operator()(auto* handle) const { Release(handle); }
};
using WebHandle = std::unique_ptr<CURL, WebReleaser<curl_easy_cleanup>>;
using WebHeaderList = std::unique_ptr<curl_slist, WebReleaser<curl_slist_free_all>>;
using WebConnections = std::unique_ptr<CURLM, WebReleaser<curl_multi_cleanup>>;

using WebClock = std::chrono::steady_clock;

struct WebTransfer {
  WebRequest request;
  std::function<void(WebReply)> done;
  WebHandle handle;
  WebHeaderList headers;
  std::string received;
  WebClock::time_point began = WebClock::now(), lastMoved = began;
  curl_off_t moved = 0;  // bytes, both ways
};

struct WebTransfers {
  WebTransfers() {
    curl_global_init(CURL_GLOBAL_DEFAULT);
    connections.reset(curl_multi_init());
  }
  ~WebTransfers() {
    for (auto& [handle, transfer] : running) curl_multi_remove_handle(connections.get(), handle);
  }

  WebConnections connections;
  std::unordered_map<CURL*, std::unique_ptr<WebTransfer>> running;
};

WebTransfers& AllWebTransfers() {
  static WebTransfers transfers;
  return transfers;
}

void AddWebHeader(WebHeaderList& list, const std::string& line) {
  curl_slist* longerList = curl_slist_append(list.get(), line.c_str());
  if (!longerList) return;
  (void)list.release();  // now belongs to the longer list
  list.reset(longerList);
}

WebHeaderList MakeWebHeaders(const WebFields& headers) {
  WebHeaderList list;
  for (const auto& [name, value] : headers) {
    if (!Web::CanSendHeader(name, value)) continue;
    AddWebHeader(list, value.empty() ? name + ";" : name + ": " + value);  // libcurl's syntax for an empty header
  }
  AddWebHeader(list, "Expect:");  // don't send this header: some servers never answer it, and the body would wait
  return list;
}

size_t ReceiveWebData(char* data, size_t size, size_t count, void* receiver) {
  WebTransfer& transfer = *static_cast<WebTransfer*>(receiver);
  const size_t byteCount = size * count;
  const bool isTooLarge = transfer.received.size() + byteCount > transfer.request.sizeLimit;
  if (isTooLarge) return 0;  // aborts the transfer
  transfer.received.append(data, byteCount);
  return byteCount;
}

bool WasSent(const WebTransfer& transfer) {
  long bytes = 0;
  curl_easy_getinfo(transfer.handle.get(), CURLINFO_REQUEST_SIZE, &bytes);
  return bytes > 0;
}

// Notes how much has been transferred, and when that last changed. Connecting doesn't count as a stall, because it has
// its own time limit.
void UpdateProgress(WebTransfer& transfer, WebClock::time_point now) {
  curl_off_t uploaded = 0, downloaded = 0;
  curl_easy_getinfo(transfer.handle.get(), CURLINFO_SIZE_UPLOAD_T, &uploaded);
  curl_easy_getinfo(transfer.handle.get(), CURLINFO_SIZE_DOWNLOAD_T, &downloaded);
  const curl_off_t moved = uploaded + downloaded;
  const bool hasMoved = moved != transfer.moved;
  if (hasMoved || !WasSent(transfer)) transfer.lastMoved = now;
  transfer.moved = moved;
}

// Returns true if a time limit has passed. libcurl has a limit of its own, but uses an average over several seconds, so
// it would notice a stalled transfer much later.
bool IsOverdue(const WebTransfer& transfer, WebClock::time_point now) {
  using Seconds = std::chrono::duration<double>;
  constexpr double minBytesPerSecond = 4096;
  const Seconds timeLimit(transfer.request.timeLimit + double(transfer.moved) / minBytesPerSecond);
  const bool hasStalled = now - transfer.lastMoved > Seconds(transfer.request.stallLimit);
  return hasStalled || now - transfer.began > timeLimit;
}

// Called when the connection is established, but before anything is sent.
int CheckWebListener(void*, char*, char*, int port, int) {
  if (!IsPortOfAnotherUser(port)) return CURL_PREREQFUNC_OK;
  Log::Error("Another user's program is listening on port {} of this machine, so nothing was sent to it", port);
  return CURL_PREREQFUNC_ABORT;
}

// For services on this machine. Bypasses the school's proxy, which can't reach them, and mustn't see their passwords.
void ProtectLocalRequest(CURL* handle) {
  curl_easy_setopt(handle, CURLOPT_PROXY, "");
  curl_easy_setopt(handle, CURLOPT_PREREQFUNCTION, CheckWebListener);
}

void PrepareWebHandle(WebTransfer& transfer) {
  const WebRequest& request = transfer.request;
  CURL* handle = transfer.handle.get();
  curl_easy_setopt(handle, CURLOPT_URL, request.address.c_str());
  curl_easy_setopt(handle, CURLOPT_PROTOCOLS_STR, "http,https");
  curl_easy_setopt(handle, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
  curl_easy_setopt(handle, CURLOPT_HTTPHEADER, transfer.headers.get());
  curl_easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
  curl_easy_setopt(handle, CURLOPT_WRITEFUNCTION, ReceiveWebData);
  curl_easy_setopt(handle, CURLOPT_WRITEDATA, &transfer);
  curl_easy_setopt(handle, CURLOPT_CONNECTTIMEOUT_MS, std::lround(request.connectLimit * 1000));
  if (request.address.starts_with("http://127.0.0.1:")) ProtectLocalRequest(handle);

  if (request.body) {
    curl_easy_setopt(handle, CURLOPT_POST, 1L);
    curl_easy_setopt(handle, CURLOPT_POSTFIELDS, request.body->data());
    curl_easy_setopt(handle, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.body->size()));
  } else {
    curl_easy_setopt(handle, CURLOPT_FOLLOWLOCATION, 1L);
    curl_easy_setopt(handle, CURLOPT_MAXREDIRS, 10L);
  }
}

WebReply MakeWebReply(WebTransfer& transfer, CURLcode result) {
  if (result == CURLE_WRITE_ERROR) return {.error = "The answer is too large"};  // ReceiveWebData has refused it
  if (result != CURLE_OK) return {.error = curl_easy_strerror(result)};
  long status = 0;
  curl_easy_getinfo(transfer.handle.get(), CURLINFO_RESPONSE_CODE, &status);
  return WebReply::WithStatus(static_cast<int>(status), std::move(transfer.received));
}

struct EndedWebTransfer {
  CURL* handle;
  CURLcode result;
};

// Returns the transfers that libcurl has completed since the last call.
std::vector<EndedWebTransfer> TakeCompletedWebTransfers(CURLM* connections) {
  std::vector<EndedWebTransfer> completed;
  int messagesLeft = 0;
  while (CURLMsg* message = curl_multi_info_read(connections, &messagesLeft)) {
    if (message->msg == CURLMSG_DONE) completed.push_back({message->easy_handle, message->data.result});
  }
  return completed;
}

void AddOverdueWebTransfers(std::vector<EndedWebTransfer>& ended) {
  for (const auto& [handle, transfer] : AllWebTransfers().running) {
    const bool hasEnded = std::ranges::count(ended, handle, &EndedWebTransfer::handle) > 0;
    if (hasEnded) continue;
    const auto now = WebClock::now();
    UpdateProgress(*transfer, now);
    if (IsOverdue(*transfer, now)) ended.push_back({handle, CURLE_OPERATION_TIMEDOUT});
  }
}

void FinishWebTransfer(CURL* handle, CURLcode result) {
  WebTransfers& transfers = AllWebTransfers();
  curl_multi_remove_handle(transfers.connections.get(), handle);
  auto transfer = std::move(transfers.running.extract(handle).mapped());
  try {
    transfer->done(MakeWebReply(*transfer, result));
  } catch (const std::exception& error) {
    Log::Error("Error while handling a web reply: {}", error.what());
  }
}

}  // namespace

namespace Web {

void Send(WebRequest request, std::function<void(WebReply)> onComplete) {
  WebTransfers& transfers = AllWebTransfers();
  auto transfer = std::make_unique<WebTransfer>(std::move(request), std::move(onComplete), WebHandle(curl_easy_init()));
  transfer->headers = MakeWebHeaders(transfer->request.headers);
  PrepareWebHandle(*transfer);
  CURL* handle = transfer->handle.get();
  transfers.running.emplace(handle, std::move(transfer));
  curl_multi_add_handle(transfers.connections.get(), handle);
}

void Update() {
  WebTransfers& transfers = AllWebTransfers();
  if (transfers.running.empty()) return;

  int stillRunning = 0;
  curl_multi_perform(transfers.connections.get(), &stillRunning);
  std::vector<EndedWebTransfer> ended = TakeCompletedWebTransfers(transfers.connections.get());
  AddOverdueWebTransfers(ended);
  for (const auto& [handle, result] : ended) FinishWebTransfer(handle, result);
}

int PendingRequestCount() { return static_cast<int>(AllWebTransfers().running.size()); }

void Wait(double seconds) {
  int milliseconds = static_cast<int>(std::ceil(seconds * 1000));
  curl_multi_poll(AllWebTransfers().connections.get(), nullptr, 0, milliseconds, nullptr);
}

}  // namespace Web
