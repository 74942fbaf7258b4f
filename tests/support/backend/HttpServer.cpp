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
#include <stdexcept>
#include <thread>

namespace {

using HttpServerClock = std::chrono::steady_clock;

constexpr size_t maxHttpRequestSize = 64 << 20;
constexpr int maxHttpConnections = 200;

struct HttpServerConnection {
  int socket;
  std::string received, toSend;
  bool answered = false, hanging = false;
  HttpServerClock::time_point sendAt{};
};

struct HttpServerRoute {
  std::string method, prefix;
  HttpServer::Handler handler;
};

struct HttpServerReplacement {
  std::string method, prefix;
  HttpAnswer answer;
};

// Parses one request from the received data. Returns false while part of it is missing.
bool ParseHttpRequest(const std::string& received, HttpRequest& request) {
  size_t headEnd = received.find("\r\n\r\n");
  if (headEnd == std::string::npos) return false;

  size_t lineEnd = received.find("\r\n");
  std::string line = received.substr(0, lineEnd);
  size_t firstBlank = line.find(' '), lastBlank = line.rfind(' ');
  request.method = line.substr(0, firstBlank);
  std::string target = lastBlank > firstBlank ? line.substr(firstBlank + 1, lastBlank - firstBlank - 1) : "";
  size_t question = std::min(target.find('?'), target.size());
  request.path = target.substr(0, question);
  request.query = question < target.size() ? target.substr(question + 1) : "";

  for (size_t start = lineEnd + 2; start < headEnd; start = lineEnd + 2) {
    lineEnd = received.find("\r\n", start);
    std::string header = received.substr(start, lineEnd - start);
    size_t colon = std::min(header.find(':'), header.size());
    size_t value = std::min(header.find_first_not_of(": ", colon), header.size());
    request.headers.emplace_back(header.substr(0, colon), header.substr(value));
  }

  size_t length = std::strtoul(request.Header("Content-Length").c_str(), nullptr, 10);
  request.body = received.substr(headEnd + 4, length);
  return request.body.size() == length;
}

std::string WriteHttpAnswer(const HttpAnswer& answer) {
  if (answer.kind == HttpAnswer::Kind::Garbage) return "\x01\x02 this is no answer \xff\n\n";
  std::string text = "HTTP/1.1 " + std::to_string(answer.status) + " Status\r\n";
  for (auto& [name, value] : answer.headers) text += name + ": " + value + "\r\n";
  text += "Content-Length: " + std::to_string(answer.body.size()) + "\r\nConnection: close\r\n\r\n" + answer.body;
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

  void Wake() { (void)!write(wake[1], "w", 1); }

  void Listen() {
    listener = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0);
    int yes = 1;
    setsockopt(listener, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    sockaddr_in address{.sin_family = AF_INET, .sin_port = htons(port), .sin_addr = {htonl(INADDR_LOOPBACK)}};
    socklen_t size = sizeof address;
    auto* plain = reinterpret_cast<sockaddr*>(&address);
    if (bind(listener, plain, size) != 0 || listen(listener, 50) != 0 || getsockname(listener, plain, &size) != 0) {
      throw std::runtime_error("The test server cannot listen");
    }
    port = ntohs(address.sin_port);
  }

  void CloseAll() {
    for (auto& connection : connections) close(connection.socket);
    connections.clear();
    if (listener >= 0) close(std::exchange(listener, -1));
  }

  void Run() {
    while (true) {
      std::vector<pollfd> waits{{wake[0], POLLIN, 0}};
      {
        std::lock_guard lock(mutex);
        if (ending) return;
        if (listener >= 0) waits.push_back({listener, POLLIN, 0});
        for (auto& connection : connections) {
          bool due = !connection.toSend.empty() && connection.sendAt <= HttpServerClock::now();
          waits.push_back({connection.socket, static_cast<short>(due ? POLLIN | POLLOUT : POLLIN), 0});
        }
      }
      poll(waits.data(), waits.size(), MillisecondsToNextAnswer());

      std::lock_guard lock(mutex);
      char ignored[64];
      while (read(wake[0], ignored, sizeof ignored) > 0) {
      }
      Accept();
      for (auto connection = connections.begin(); connection != connections.end();) {
        bool open = Receive(*connection) && Send(*connection);
        if (!open) close(connection->socket);
        connection = open ? std::next(connection) : connections.erase(connection);
      }
    }
  }

  int MillisecondsToNextAnswer() {
    std::lock_guard lock(mutex);
    auto next = HttpServerClock::now() + std::chrono::seconds(10);
    for (auto& connection : connections) {
      if (!connection.toSend.empty()) next = std::min(next, connection.sendAt);
    }
    auto left = std::chrono::ceil<std::chrono::milliseconds>(next - HttpServerClock::now());
    return std::max(0, static_cast<int>(left.count()));
  }

  void Accept() {
    while (listener >= 0 && connections.size() < maxHttpConnections) {
      int socket = accept4(listener, nullptr, nullptr, SOCK_CLOEXEC | SOCK_NONBLOCK);
      if (socket < 0) return;
      connections.push_back({socket});
    }
  }

  // Returns false when the connection has ended.
  bool Receive(HttpServerConnection& connection) {
    char part[65536];
    ssize_t count;
    while ((count = recv(connection.socket, part, sizeof part, 0)) > 0) connection.received.append(part, count);
    if (count == 0 || (errno != EAGAIN && errno != EINTR)) return false;
    if (connection.received.size() > maxHttpRequestSize) return false;

    HttpRequest request;
    if (!connection.answered && ParseHttpRequest(connection.received, request)) Answer(connection, request);
    return true;
  }

  void Answer(HttpServerConnection& connection, const HttpRequest& request) {
    connection.answered = true;
    requests.push_back(request);
    HttpAnswer answer = FindAnswer(request);
    if (answer.kind == HttpAnswer::Kind::Hang) return;
    connection.toSend = WriteHttpAnswer(answer);
    connection.sendAt = HttpServerClock::now() + std::chrono::microseconds(static_cast<int64_t>(answer.delay * 1e6));
  }

  HttpAnswer FindAnswer(const HttpRequest& request) {
    auto fits = [&](auto& route) { return route.method == request.method && request.path.starts_with(route.prefix); };
    if (auto once = std::ranges::find_if(replacements, fits); once != replacements.end()) {
      HttpAnswer answer = once->answer;
      replacements.erase(once);
      return answer;
    }
    const HttpServerRoute* best = nullptr;
    for (auto& route : routes) {
      if (fits(route) && (!best || route.prefix.size() >= best->prefix.size())) best = &route;
    }
    if (!best) return {.status = 404};
    try {
      return best->handler(request);
    } catch (const std::exception& error) {
      return {.status = 500, .body = error.what()};
    }
  }

  bool Send(HttpServerConnection& connection) {
    if (connection.toSend.empty() || connection.sendAt > HttpServerClock::now()) return true;
    ssize_t count = send(connection.socket, connection.toSend.data(), connection.toSend.size(), MSG_NOSIGNAL);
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
