#include "services/program/WebServer.h"

#include <fmt/format.h>
#include <httplib.h>

#include <cstdio>

#include "engine/storage/Files.h"
#include "engine/values/Chars.h"
#include "engine/values/Json.h"
#include "services/program/Connection.h"

namespace Services {

constexpr char loopback[] = "127.0.0.1";

class Server : public httplib::Server {
  bool process_and_close_socket(socket_t file) override {
    Connection connection(file);
    return Process(connection);
  }
  bool Process(auto& connection) {
    bool isClosed = false;
    // Don't compress answers. For the app's script, that would take a second, and on the same machine it saves nothing.
    auto prepare = [](httplib::Request& request) { request.headers.erase("Accept-Encoding"); };
    if constexpr (requires { process_request(connection, true, isClosed, prepare); })
      return process_request(connection, true, isClosed, prepare);
    else return process_request(connection, "", 0, "", 0, true, isClosed, prepare);  // since Debian 13, with addresses
  }
};

static void Route(httplib::Server& server, Service& service) {
  auto respond = [&service](const httplib::Request& request, httplib::Response& response) {
    const size_t query = std::min(request.target.find('?'), request.target.size() - 1);
    const Answer answer = service.Respond({.method = request.method,
                                           .path = request.path,
                                           .query = request.target.substr(query + 1),
                                           .host = request.get_header_value("Host"),
                                           .contentType = request.get_header_value("Content-Type"),
                                           .origin = request.get_header_value("Origin"),
                                           .cookie = request.get_header_value("Cookie"),
                                           .body = request.body});
    response.status = answer.status;
    for (const auto& [name, value] : answer.headers) response.set_header(name, value);
    response.set_content(answer.body, answer.contentType.c_str());
  };
  server.Get(".*", respond);
  server.Post(".*", respond);
  server.set_payload_max_length(maxRequestSize);
  // The library refuses these requests without calling the service, so log them here.
  server.set_logger([&service](const httplib::Request& request, const httplib::Response& response) {
    if (response.status == 413) service.options.log(NameInLog(request.path) + ": more than 16 MB");
  });
}

WebServer::WebServer(Service& service, int wanted) : server(std::make_unique<Server>()), port(wanted) {
  Route(*server, service);
  server->set_tcp_nodelay(true);  // or each call takes 45 ms
  // There are many threads, so that requests that never end don't block the others.
  server->new_task_queue = [] { return new httplib::ThreadPool(64); };
  int listener = -1;
  // With the library's own options, a second service could use the same port.
  server->set_socket_options([&listener](int socket) {
    const int yes = 1;
    setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    listener = socket;
  });
  if (wanted == 0) port = server->bind_to_any_port(loopback);
  if (wanted == 0 ? port < 0 : !server->bind_to_port(loopback, port)) {
    throw std::runtime_error("Something else is using port " + std::to_string(wanted) + ".");
  }
  listen(listener, 64);  // with the library's 5, seven calls at once can stall for a second

  thread = std::thread([this] { server->listen_after_bind(); });
  while (!server->is_running()) std::this_thread::yield();  // a stop before that would be lost
}

WebServer::~WebServer() {
  server->stop();
  thread.join();
}

// Returns true if the program on this port belongs to this user. Somebody else on this machine could listen there,
// claim to serve this folder, and be sent the passwords. In the system's list, the state 0A means "listening".
static bool IsPortOfThisUser(int port) {
  const std::string address = fmt::format("{:08X}:{:04X}", htonl(INADDR_LOOPBACK), port);
  for (const std::string& line : Chars::Split(Files::Read("/proc/net/tcp").value_or(""), "\n")) {
    char local[14] = "", state[3] = "";
    unsigned user = 0;
    const int found = std::sscanf(line.c_str(), "%*s %13s %*s %2s %*s %*s %*s %u", local, state, &user);
    if (found == 3 && local == address && std::string_view(state) == "0A") return user == geteuid();
  }
  return false;
}

bool WebServer::IsRunningAt(int port, const std::filesystem::path& folder) {
  if (!IsPortOfThisUser(port)) return false;
  httplib::Client client(loopback, port);
  client.set_connection_timeout(1);
  client.set_read_timeout(1);
  const httplib::Result reply = client.Get("/api/checkconnection");
  try {
    const Json said = Json::Parse(reply ? reply->body : "");
    return said.Get("service", "") == serviceName && said.Get("folder", "") == folder.string();
  } catch (const JsonError&) {
    return false;
  }
}

}  // namespace Services
