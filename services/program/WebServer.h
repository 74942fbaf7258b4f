// The web server in front of the services. It only listens on 127.0.0.1.
#pragma once

#include <memory>
#include <string>
#include <thread>

#include "services/Service.h"

namespace Services {

class Server;

class WebServer {
 public:
  // Starts answering requests. Throws if the port is taken. Port 0 means any free port.
  WebServer(Service& service, int port);
  ~WebServer();  // finishes the calls that have begun

  std::string Address() const { return AddressOf(port); }

  static std::string AddressOf(int port) { return "http://127.0.0.1:" + std::to_string(port); }
  // Returns true if this user's services are already running on this port, with this data folder.
  static bool IsRunningAt(int port, const std::filesystem::path& folder);

 private:
  std::unique_ptr<Server> server;
  std::thread thread;
  int port;
};

}  // namespace Services
