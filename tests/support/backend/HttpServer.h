// A small web server on the loopback address. It runs on its own thread.
//
//   HttpServer server;
//   server.On("POST", "/api/updatestudent", [](const HttpRequest& request) { return HttpAnswer{.body = "{}"}; });
//   server.AnswerNext("POST", "/api/updatestudent", HttpAnswer{.status = 500});
//   … server.Address() + "/api/updatestudent" …
//   server.Requests().back().body
//
// Handlers run on the server's thread, one at a time. If a test uses the same data, it must do so inside With(…).
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

struct HttpRequest {
  std::string method, path, query;                           // as they were sent, not decoded
  std::vector<std::pair<std::string, std::string>> headers;  // in the order they arrived
  std::string body;

  // Returns the first header with this name (case-insensitive), or "" if there's none.
  std::string Header(std::string_view name) const;
};

struct HttpAnswer {
  enum class Kind { Whole, Garbage, CutOff, Hang };

  int status = 200;
  std::string body;
  std::vector<std::pair<std::string, std::string>> headers = {{"Content-Type", "application/json"}};
  double delay = 0;         // seconds before it is sent
  Kind kind = Kind::Whole;  // Garbage isn't HTTP at all, CutOff ends after half the body, and Hang never answers
};

class HttpServer {
 public:
  using Handler = std::function<HttpAnswer(const HttpRequest&)>;

  explicit HttpServer(int port = 0);  // 0 picks a free port
  ~HttpServer();

  std::string Address() const;  // "http://127.0.0.1:PORT"

  // The handler with the longest matching prefix answers, and if several match equally, the latest. If none matches,
  // the answer is 404. If the handler throws, it's 500.
  void On(const std::string& method, const std::string& pathPrefix, Handler handler);
  // Answers one request in place of the handler. If you call it several times, the answers are used in that order.
  void AnswerNext(const std::string& method, const std::string& pathPrefix, HttpAnswer answer);

  std::vector<HttpRequest> Requests() const;
  void ClearRequests();

  // Refuses connections and ends open ones. After SwitchOn(), the server has the same address as before.
  void SwitchOff();
  void SwitchOn();

  // Runs `work` while no handler is running.
  void With(const std::function<void()>& work);

 private:
  struct Inside;
  std::unique_ptr<Inside> inside;
};
