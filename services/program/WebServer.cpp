#include "services/program/WebServer.h"

#include <fmt/format.h>
#include <httplib.h>

#include <cstdio>
#include <optional>

#include "engine/storage/Files.h"
#include "engine/values/Chars.h"
#include "engine/values/Json.h"
#include "services/program/Connection.h"

namespace Services {

constexpr char loopback[] = "127.0.0.1";

class Server : public httplib::Server {
 public:
  // Lets this many calls wait until the server accepts them. With the library's 5, seven calls at once can stall for a
  // second. Call this when the server has a port.
  void SetMaxWaitingCalls(int count) { ::listen(svr_sock_, count); }

 private:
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

static Request ToRequest(const httplib::Request& request) {
  const size_t questionMark = request.target.find('?');
  const bool hasQuery = questionMark != request.target.npos;
  return {.method = request.method,
          .path = request.path,
          .query = hasQuery ? request.target.substr(questionMark + 1) : "",
          .host = request.get_header_value("Host"),
          .contentType = request.get_header_value("Content-Type"),
          .origin = request.get_header_value("Origin"),
          .cookie = request.get_header_value("Cookie"),
          .body = request.body};
}

static void Route(httplib::Server& server, Service& service) {
  auto respond = [&service](const httplib::Request& request, httplib::Response& response) {
    const Answer answer = service.Respond(ToRequest(request));
    response.status = answer.status;
    for (const auto& [name, value] : answer.headers) response.set_header(name, value);
    response.set_content(answer.body, answer.contentType.c_str());
  };
  server.Get(".*", respond);
  server.Post(".*", respond);
  server.set_payload_max_length(maxRequestSize);
  // The library refuses these requests without calling the service, so log them here.
  server.set_logger([&service](const httplib::Request& request, const httplib::Response& response) {
    const bool isTooLarge = response.status == 413;
    if (isTooLarge)
      service.options.log(fmt::format("{}: more than {} MB", NameInLog(request.path), maxRequestSize >> 20));
  });
}

// Binds the server to the port, or to any free one if `wanted` is 0. Returns the port, or nullopt if it's taken.
static std::optional<int> BindToPort(httplib::Server& server, int wanted) {
  if (wanted != 0) return server.bind_to_port(loopback, wanted) ? std::optional(wanted) : std::nullopt;
  const int freePort = server.bind_to_any_port(loopback);
  return freePort < 0 ? std::nullopt : std::optional(freePort);
}

WebServer::WebServer(Service& service, int wanted) : server(std::make_unique<Server>()), port(wanted) {
  constexpr int threads = 64;  // many, so that requests that never end don't block the others
  Route(*server, service);
  server->set_tcp_nodelay(true);  // or each call takes 45 ms
  server->new_task_queue = [] { return new httplib::ThreadPool(threads); };
  // With the library's own options, a second service could use the same port.
  server->set_socket_options([](int socket) {
    const int yes = 1;
    setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
  });

  const std::optional<int> boundPort = BindToPort(*server, wanted);
  if (!boundPort) throw std::runtime_error("Something else is using port " + std::to_string(wanted) + ".");
  port = *boundPort;
  server->SetMaxWaitingCalls(64);

  thread = std::thread([this] { server->listen_after_bind(); });
  while (!server->is_running()) std::this_thread::yield();  // a stop before that would be lost
}

WebServer::~WebServer() {
  server->stop();
  thread.join();
}

// Returns true if the program on this port belongs to this user. Somebody else on this machine could listen there,
// claim to serve this folder, and be sent the passwords. The system's list has lines such as
//   0: 0100007F:1F90 00000000:0000 0A 00000000:00000000 00:00000000 00000000  1000 …
// with the address, the other end, the state, three more values and the user.
static bool IsPortOfThisUser(int port) {
  constexpr std::string_view listening = "0A";  // a state in the system's list
  const std::string wantedAddress = fmt::format("{:08X}:{:04X}", htonl(INADDR_LOOPBACK), port);
  for (const std::string& line : Chars::Split(Files::Read("/proc/net/tcp").value_or(""), "\n")) {
    char address[14] = "", state[3] = "";
    unsigned user = 0;
    const int readValues = std::sscanf(line.c_str(), "%*s %13s %*s %2s %*s %*s %*s %u", address, state, &user);
    const bool isListener = readValues == 3 && address == wantedAddress && state == listening;
    if (isListener) return user == geteuid();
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
    const Json answer = Json::Parse(reply ? reply->body : "");
    return answer.Get("service", "") == serviceName && answer.Get("folder", "") == folder.string();
  } catch (const JsonError&) {
    return false;
  }
}

}  // namespace Services
