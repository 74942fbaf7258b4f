#include "HttpServer.h"

#include <arpa/inet.h>
#include <fcntl.h>
#include <netinet/in.h>
#include <poll.h>
#include <strings.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <list>
#include <mutex>
#include <optional>
#include <stdexcept>
#include <thread>

namespace {

using HttpServerClock = std::chrono::steady_clock;

constexpr size_t maxHttpRequestSize = 64 << 20;
constexpr int maxHttpConnections = 200;

struct HttpServerConnection {
  int socket;
  std::string received, toSend;
  bool answered = false;
  HttpServerClock::time_point sendAt{};

  bool HasDueAnswer() const { return !toSend.empty() && sendAt <= HttpServerClock::now(); }
};

struct HttpServerRoute {
  std::string method, prefix;
  HttpServer::Handler handler;
};

struct HttpServerReplacement {
  std::string method, prefix;
  HttpAnswer answer;
};

// Reads "GET /path?query HTTP/1.1" into the request.
void ParseRequestLine(const std::string& line, HttpRequest& request) {
  const size_t firstSpace = line.find(' ');
  const size_t lastSpace = line.rfind(' ');
  request.method = line.substr(0, firstSpace);
  if (lastSpace <= firstSpace) return;

  const std::string target = line.substr(firstSpace + 1, lastSpace - firstSpace - 1);
  const size_t questionMark = target.find('?');
  request.path = target.substr(0, questionMark);
  if (questionMark != target.npos) request.query = target.substr(questionMark + 1);
}

std::pair<std::string, std::string> ParseHeader(const std::string& line) {
  const size_t colon = std::min(line.find(':'), line.size());
  const size_t value = std::min(line.find_first_not_of(": ", colon), line.size());
  return {line.substr(0, colon), line.substr(value)};
}

// Returns nothing while part of the request is missing.
std::optional<HttpRequest> ParseHttpRequest(const std::string& received) {
  const std::string lineBreak = "\r\n";
  const size_t headEnd = received.find(lineBreak + lineBreak);
  if (headEnd == std::string::npos) return {};

  HttpRequest request;
  size_t lineEnd = received.find(lineBreak);
  ParseRequestLine(received.substr(0, lineEnd), request);
  while (lineEnd < headEnd) {
    const size_t start = lineEnd + lineBreak.size();
    lineEnd = received.find(lineBreak, start);
    request.headers.push_back(ParseHeader(received.substr(start, lineEnd - start)));
  }

  const size_t length = std::strtoul(request.Header("Content-Length").c_str(), nullptr, 10);
  request.body = received.substr(headEnd + 2 * lineBreak.size(), length);
  const bool isComplete = request.body.size() == length;
  return isComplete ? std::optional(request) : std::nullopt;
}

std::string WriteHttpAnswer(const HttpAnswer& answer) {
  if (answer.kind == HttpAnswer::Kind::Garbage) return "\x01\x02 this is no answer \xff\n\n";
  std::string text = "HTTP/1.1 " + std::to_string(answer.status) + " Status\r\n";
  for (auto& [name, value] : answer.headers) text += name + ": " + value + "\r\n";
  text += "Content-Length: " + std::to_string(answer.body.size()) + "\r\n";
  text += "Connection: close\r\n\r\n";
  text += answer.body;
  if (answer.kind == HttpAnswer::Kind::CutOff) text.resize(text.size() - answer.body.size() / 2 - 1);
  return text;
}

}  // namespace

std::string HttpRequest::Header(std::string_view name) const {
  for (auto& [key, value] : headers) {
    if (key.size() == name.size() && strncasecmp(key.data(), name.data(), name.size()) == 0) return value;
  }
  return "";
}

struct HttpServer::Inside {
  explicit Inside(int wantedPort) : port(uint16_t(wantedPort)) {
    if (pipe2(wake, O_CLOEXEC | O_NONBLOCK) != 0) throw std::runtime_error("No pipe for the test server");
    Listen();
    thread = std::thread([this] { Run(); });
  }

  ~Inside() {
    {
      std::lock_guard lock(mutex);
      ending = true;
    }
    Wake();
    thread.join();
    CloseAll();
    close(wake[0]);
    close(wake[1]);
  }

  // Ends the poll in Run().
  void Wake() { (void)!write(wake[1], "w", 1); }

  void Listen() {
    listener = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0);
    int yes = 1;
    setsockopt(listener, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    sockaddr_in address{.sin_family = AF_INET, .sin_port = htons(port), .sin_addr = {htonl(INADDR_LOOPBACK)}};
    auto* generalAddress = reinterpret_cast<sockaddr*>(&address);
    socklen_t size = sizeof address;
    constexpr int maxWaiting = 50;
    const bool isListening = bind(listener, generalAddress, size) == 0 && listen(listener, maxWaiting) == 0 &&
                             getsockname(listener, generalAddress, &size) == 0;
    if (!isListening) throw std::runtime_error("The test server cannot listen");
    port = ntohs(address.sin_port);  // the system chooses one if it was 0
  }

  void CloseAll() {
    for (auto& connection : connections) close(connection.socket);
    connections.clear();
    if (listener >= 0) close(std::exchange(listener, -1));
  }

  // The server's thread. It only holds the lock while it isn't waiting.
  void Run() {
    while (true) {
      std::vector<pollfd> awaited;
      {
        std::lock_guard lock(mutex);
        if (ending) return;
        awaited = AwaitedEvents();
      }
      poll(awaited.data(), awaited.size(), MillisecondsToNextAnswer());

      std::lock_guard lock(mutex);
      ClearWakeSignals();
      Accept();
      for (auto connection = connections.begin(); connection != connections.end();) {
        const bool isOpen = Receive(*connection) && Send(*connection);
        if (!isOpen) close(connection->socket);
        connection = isOpen ? std::next(connection) : connections.erase(connection);
      }
    }
  }

  std::vector<pollfd> AwaitedEvents() const {
    std::vector<pollfd> awaited{{wake[0], POLLIN, 0}};
    if (listener >= 0) awaited.push_back({listener, POLLIN, 0});
    for (auto& connection : connections) {
      const short events = connection.HasDueAnswer() ? POLLIN | POLLOUT : POLLIN;
      awaited.push_back({connection.socket, events, 0});
    }
    return awaited;
  }

  int MillisecondsToNextAnswer() {
    std::lock_guard lock(mutex);
    auto next = HttpServerClock::now() + std::chrono::seconds(10);
    for (auto& connection : connections) {
      if (!connection.toSend.empty()) next = std::min(next, connection.sendAt);
    }
    const auto left = std::chrono::ceil<std::chrono::milliseconds>(next - HttpServerClock::now());
    return std::max(0, static_cast<int>(left.count()));
  }

  void ClearWakeSignals() {
    char ignored[64];
    while (read(wake[0], ignored, sizeof ignored) > 0) continue;
  }

  void Accept() {
    while (listener >= 0 && connections.size() < maxHttpConnections) {
      const int socket = accept4(listener, nullptr, nullptr, SOCK_CLOEXEC | SOCK_NONBLOCK);
      if (socket < 0) return;
      connections.push_back({socket});
    }
  }

  // Reads what has arrived, and answers the request once it's complete. Returns false when the connection has ended.
  bool Receive(HttpServerConnection& connection) {
    char data[65536];
    ssize_t count = recv(connection.socket, data, sizeof data, 0);
    while (count > 0) {
      connection.received.append(data, count);
      count = recv(connection.socket, data, sizeof data, 0);
    }
    const bool isWaitingForMore = count < 0 && (errno == EAGAIN || errno == EINTR);
    if (!isWaitingForMore || connection.received.size() > maxHttpRequestSize) return false;

    if (connection.answered) return true;
    const std::optional<HttpRequest> request = ParseHttpRequest(connection.received);
    if (request) Answer(connection, *request);
    return true;
  }

  void Answer(HttpServerConnection& connection, const HttpRequest& request) {
    connection.answered = true;
    requests.push_back(request);
    const HttpAnswer answer = TakeAnswer(request);
    if (answer.kind == HttpAnswer::Kind::Hang) return;
    connection.toSend = WriteHttpAnswer(answer);
    const auto delay = std::chrono::microseconds(static_cast<int64_t>(answer.delay * 1e6));
    connection.sendAt = HttpServerClock::now() + delay;
  }

  // Returns the first replacement that fits, which is then used up, or else the answer of a handler.
  HttpAnswer TakeAnswer(const HttpRequest& request) {
    auto fits = [&](auto& route) { return route.method == request.method && request.path.starts_with(route.prefix); };
    const auto replacement = std::ranges::find_if(replacements, fits);
    if (replacement != replacements.end()) {
      const HttpAnswer answer = replacement->answer;
      replacements.erase(replacement);
      return answer;
    }

    const HttpServerRoute* best = nullptr;
    for (auto& route : routes) {
      const bool isBetter = !best || route.prefix.size() >= best->prefix.size();
      if (fits(route) && isBetter) best = &route;
    }
    if (!best) return {.status = 404};
    try {
      return best->handler(request);
    } catch (const std::exception& error) {
      return {.status = 500, .body = error.what()};
    }
  }

  // Returns false once the answer has been sent, because each connection only has one.
  bool Send(HttpServerConnection& connection) {
    if (!connection.HasDueAnswer()) return true;
    const ssize_t count = send(connection.socket, connection.toSend.data(), connection.toSend.size(), MSG_NOSIGNAL);
    if (count < 0) return errno == EAGAIN || errno == EINTR;
    connection.toSend.erase(0, count);
    return !connection.toSend.empty();
  }

  std::mutex mutex;
  std::thread thread;
  int wake[2];
  int listener = -1;
  uint16_t port = 0;
  bool ending = false;
  std::list<HttpServerConnection> connections;
  std::vector<HttpServerRoute> routes;
  std::vector<HttpServerReplacement> replacements;
  std::vector<HttpRequest> requests;
};

HttpServer::HttpServer(int port) : inside(std::make_unique<Inside>(port)) {}
HttpServer::~HttpServer() = default;

std::string HttpServer::Address() const { return "http://127.0.0.1:" + std::to_string(inside->port); }

void HttpServer::On(const std::string& method, const std::string& pathPrefix, Handler handler) {
  With([&] { inside->routes.push_back({method, pathPrefix, std::move(handler)}); });
}

void HttpServer::AnswerNext(const std::string& method, const std::string& pathPrefix, HttpAnswer answer) {
  With([&] { inside->replacements.push_back({method, pathPrefix, std::move(answer)}); });
}

std::vector<HttpRequest> HttpServer::Requests() const {
  std::lock_guard lock(inside->mutex);
  return inside->requests;
}

void HttpServer::ClearRequests() {
  With([&] { inside->requests.clear(); });
}

void HttpServer::SwitchOff() {
  With([&] { inside->CloseAll(); });
  inside->Wake();
}

void HttpServer::SwitchOn() {
  With([&] {
    if (inside->listener < 0) inside->Listen();
  });
  inside->Wake();
}

void HttpServer::With(const std::function<void()>& work) {
  std::lock_guard lock(inside->mutex);
  work();
}
