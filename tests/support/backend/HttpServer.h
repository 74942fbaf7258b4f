// A small web server on the loopback address, with a thread of its own.
//
//   HttpServer server;
//   server.On("POST", "/api/updatestudent", [](const HttpRequest& request) { return HttpAnswer{.body = "{}"}; });
//   server.AnswerNext("POST", "/api/updatestudent", HttpAnswer{.status = 500});
//   … server.Address() + "/api/updatestudent" …
//   server.Requests().back().body
//
// Handlers run on the server's thread, one at a time. Call With(…) to touch what they use from a test.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

struct HttpRequest {
  std::string method, path, query;                           // as they were sent, not decoded
  std::vector<std::pair<std::string, std::string>> headers;  // in the order in which they came
  std::string body;

  // The first header of this name, whatever its letter case; "" when there is none.
  std::string Header(std::string_view name) const;
};

struct HttpAnswer {
  enum class Kind { Whole, Garbage, CutOff, Hang };

  int status = 200;
  std::string body;
  std::vector<std::pair<std::string, std::string>> headers = {{"Content-Type", "application/json"}};
  double delay = 0;         // seconds before it is sent
  Kind kind = Kind::Whole;  // Garbage: no HTTP at all. CutOff: half the body, then the end. Hang: nothing, for ever
};

class HttpServer {
 public:
  using Handler = std::function<HttpAnswer(const HttpRequest&)>;

  explicit HttpServer(int port = 0);  // 0: a free one
  ~HttpServer();

  std::string Address() const;  // "http://127.0.0.1:PORT"

  // The longest prefix that fits answers; of equal ones the latest. Nothing fits: 404. It throws: 500.
  void On(const std::string& method, const std::string& pathPrefix, Handler handler);
  // Takes the handler's place for one request. Several wait in line.
  void AnswerNext(const std::string& method, const std::string& pathPrefix, HttpAnswer answer);

  std::vector<HttpRequest> Requests() const;
  void ForgetRequests();

  // Off: connections are refused, and open ones end. On again it has the same address.
  void SwitchOff();
  void SwitchOn();

  // Runs while no handler does.
  void With(const std::function<void()>& work);

 private:
  struct Inside;
  std::unique_ptr<Inside> inside;
};
