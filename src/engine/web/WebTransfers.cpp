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
  if (curl_slist* longer = curl_slist_append(list.get(), line.c_str())) {
    (void)list.release();
    list.reset(longer);
  }
}

WebHeaderList MakeWebHeaders(const WebFields& headers) {
  WebHeaderList list;
  for (auto& [name, value] : headers) {
    if ((name + value).find_first_of("\r\n") != std::string::npos) {
      Log::Warning("Leaving out the request header {}, because it contains a line break", Web::Escape(name));
      continue;
    }
    AddWebHeader(list, value.empty() ? name + ";" : name + ": " + value);  // libcurl's syntax for an empty header
  }
  AddWebHeader(list, "Expect:");  // don't send this header: some servers never answer it, and the body would wait
  return list;
}

size_t ReceiveWebData(char* data, size_t size, size_t count, void* receiver) {
  WebTransfer& transfer = *static_cast<WebTransfer*>(receiver);
  if (transfer.received.size() + size * count > transfer.request.sizeLimit) return 0;  // aborts the transfer
  transfer.received.append(data, size * count);
  return size * count;
}

bool WasSent(const WebTransfer& transfer) {
  long bytes = 0;
  curl_easy_getinfo(transfer.handle.get(), CURLINFO_REQUEST_SIZE, &bytes);
  return bytes > 0;
}

// Returns true if a time limit has passed. libcurl has a limit of its own, but uses an average over several seconds, so
// it would notice a stalled transfer much later.
bool IsOverdue(WebTransfer& transfer) {
  curl_off_t up = 0, down = 0;
  curl_easy_getinfo(transfer.handle.get(), CURLINFO_SIZE_UPLOAD_T, &up);
  curl_easy_getinfo(transfer.handle.get(), CURLINFO_SIZE_DOWNLOAD_T, &down);
  const auto now = WebClock::now();
  if (std::exchange(transfer.moved, up + down) != up + down || !WasSent(transfer)) transfer.lastMoved = now;

  using Seconds = std::chrono::duration<double>;
  return now - transfer.lastMoved > Seconds(transfer.request.stallLimit) ||
         now - transfer.began > Seconds(transfer.request.timeLimit + double(transfer.moved) / 4096);
}

// Called when the connection is established, but before anything is sent.
int CheckWebListener(void*, char*, char*, int port, int) {
  if (!IsPortOfAnotherUser(port)) return CURL_PREREQFUNC_OK;
  Log::Error("Another user's program is listening on port {} of this machine, so nothing was sent to it", port);
  return CURL_PREREQFUNC_ABORT;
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
  if (request.address.starts_with("http://127.0.0.1:")) {
    // Bypass the school's proxy: it can't reach services on this machine, and mustn't see their passwords.
    curl_easy_setopt(handle, CURLOPT_PROXY, "");
    curl_easy_setopt(handle, CURLOPT_PREREQFUNCTION, CheckWebListener);
  }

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
  if (result == CURLE_WRITE_ERROR) return {.error = "The answer is too large"};
  if (result != CURLE_OK) return {.error = curl_easy_strerror(result)};
  long status = 0;
  curl_easy_getinfo(transfer.handle.get(), CURLINFO_RESPONSE_CODE, &status);
  WebReply reply{.status = static_cast<int>(status), .body = std::move(transfer.received)};
  bool succeeded = status >= 200 && status < 300;
  reply.outcome = succeeded ? WebReply::Outcome::Success : WebReply::Outcome::ErrorStatus;
  if (!succeeded) reply.error = "HTTP status " + std::to_string(status);
  return reply;
}

void FinishWebTransfer(CURL* handle, CURLcode result) {
  WebTransfers& all = AllWebTransfers();
  curl_multi_remove_handle(all.connections.get(), handle);
  auto transfer = std::move(all.running.extract(handle).mapped());
  try {
    transfer->done(MakeWebReply(*transfer, result));
  } catch (const std::exception& error) {
    Log::Error("Error while handling a web reply: {}", error.what());
  }
}

}  // namespace

namespace Web {

void Send(WebRequest request, std::function<void(WebReply)> onComplete) {
  WebTransfers& all = AllWebTransfers();
  auto transfer = std::make_unique<WebTransfer>(std::move(request), std::move(onComplete), WebHandle(curl_easy_init()));
  transfer->headers = MakeWebHeaders(transfer->request.headers);
  PrepareWebHandle(*transfer);
  CURL* handle = transfer->handle.get();
  all.running.emplace(handle, std::move(transfer));
  curl_multi_add_handle(all.connections.get(), handle);
}

void Update() {
  WebTransfers& all = AllWebTransfers();
  if (all.running.empty()) return;
  int stillRunning = 0, messagesLeft = 0;
  curl_multi_perform(all.connections.get(), &stillRunning);

  std::vector<std::pair<CURL*, CURLcode>> finished;
  while (CURLMsg* message = curl_multi_info_read(all.connections.get(), &messagesLeft)) {
    if (message->msg == CURLMSG_DONE) finished.emplace_back(message->easy_handle, message->data.result);
  }
  for (auto& [handle, transfer] : all.running) {
    bool isFinished = std::ranges::count(finished, handle, &std::pair<CURL*, CURLcode>::first) > 0;
    if (!isFinished && IsOverdue(*transfer)) finished.emplace_back(handle, CURLE_OPERATION_TIMEDOUT);
  }
  for (auto& [handle, result] : finished) FinishWebTransfer(handle, result);
}

int PendingRequestCount() { return static_cast<int>(AllWebTransfers().running.size()); }

void Wait(double seconds) {
  int milliseconds = static_cast<int>(std::ceil(seconds * 1000));
  curl_multi_poll(AllWebTransfers().connections.get(), nullptr, 0, milliseconds, nullptr);
}

}  // namespace Web
