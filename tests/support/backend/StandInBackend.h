// The local services behind a web server that can also give broken answers. It checks every request against what the
// real backend takes. Tests use it through TestBackend.h.
//
// It knows those of people.txt: the child "sam7" (101) with the password "apples", his mother "pat@example.org" (201)
// with "Kites-42" and the PIN "1234", and the pupil "kim8" (104) with "plums" in the class with the code "HILL3". Their
// tokens are "token-ID". Who signs up gets a random id and token.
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

class StandInBackend {
  std::unique_ptr<Services::Service> service;  // outlives the server's thread
  std::function<void(const std::string&)> complain;

 public:
  // `complain` hears of requests that the real backend would not understand; they are answered with 400.
  // Set the clock first: the days of people.txt are counted from now.
  explicit StandInBackend(std::function<void(const std::string& fault)> complain);
  ~StandInBackend();

  Services::Service& Service() { return *service; }  // to put in more people
  std::string Address() const { return server.Address(); }
  std::atomic<int64_t> unixTime = 0;  // the backend's clock; 0: the test's
  HttpServer server;                  // to replace an answer, or to switch it off

  // The bodies that this operation got, in order: Received("updatestudent")
  std::vector<Json> Received(const std::string& operation) const;
  // The state document that a student saved last.
  std::string StateOf(int studentId);
  void SetState(int studentId, std::string state);

 private:
  HttpAnswer Answer(const HttpRequest& request);
};
