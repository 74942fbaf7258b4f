// Runs the local services behind a web server that can also give broken answers. It checks every request against what
// the real backend accepts. Tests use it through TestBackend.h.
//
// It has the accounts from people.txt: the child "sam7" (101) with the password "apples", their mother
// "pat@example.org" (201) with "Kites-42" and the PIN "1234", and the pupil "kim8" (104) with "plums", in the class
// with the code "HILL3". Their tokens are "token-ID". New accounts get a random ID and token.
#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/values/Json.h"
#include "support/backend/HttpServer.h"

namespace Services {
class Service;
}

class FakeBackend {
  std::unique_ptr<Services::Service> service;  // declared first, so that it outlives the server's thread
  std::function<void(const std::string&)> onWrongRequest;

 public:
  // Calls `onWrongRequest` for requests that the real backend wouldn't understand, and answers them with 400.
  // Set the clock first, because the days in people.txt are relative to the current time.
  explicit FakeBackend(std::function<void(const std::string& fault)> onWrongRequest);
  ~FakeBackend();

  Services::Service& Service() { return *service; }  // for adding more people
  std::string Address() const { return server.Address(); }
  std::atomic<int64_t> unixTime = 0;  // the backend's clock, or 0 to use the test's clock
  HttpServer server;                  // can replace an answer, or be switched off

  // Returns the bodies sent to this operation, in order: ReceivedBodies("updatestudent")
  std::vector<Json> ReceivedBodies(const std::string& operation) const;
  // Returns the latest state document that the student has saved.
  std::string StateOf(int studentId);
  void SetState(int studentId, std::string state);

 private:
  HttpAnswer Answer(const HttpRequest& request);
};
