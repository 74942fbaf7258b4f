// The web server in front of the services. It listens on 127.0.0.1 only.
#pragma once

#include <memory>
#include <string>
#include <thread>

#include "services/Service.h"

namespace httplib {
class Server;
}

namespace Services {

class WebServer {
 public:
  // Answers from now on. Throws when the port is taken; 0 is a free one.
  WebServer(Service& service, int port);
  ~WebServer();  // finishes the calls that have begun

  std::string Address() const { return AddressOf(port); }

  static std::string AddressOf(int port) { return "http://127.0.0.1:" + std::to_string(port); }
  // Whether this user's services of this data folder are answering there.
  static bool Serves(int port, const std::filesystem::path& folder);

 private:
  std::unique_ptr<httplib::Server> server;
  std::thread thread;
  int port;
};

}  // namespace Services
