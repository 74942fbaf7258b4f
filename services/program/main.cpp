// services serve FOLDER PORT    prints its address, and answers until nobody holds a shared lock on FOLDER/in-use
// services pin FOLDER EMAIL     reads four digits, which become that family's PIN
// services password FOLDER EMAIL    reads that parent's new password
#include <fcntl.h>
#include <malloc.h>
#include <spawn.h>
#include <sys/file.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <iostream>

#include "services/Secrets.h"
#include "services/program/WebServer.h"

using namespace Services;
namespace fs = std::filesystem;

// Prints the address and closes the output, because whoever started the program reads up to its end.
static void PrintAddress(const std::string& address) {
  std::puts(address.c_str());
  std::fflush(stdout);
  dup2(open("/dev/null", O_WRONLY), STDOUT_FILENO);
}

// Each open app holds a shared lock on this file, so this waits until they have all closed. Holds its own lock until
// the process ends, so that an app that starts in the meantime waits, and then finds the port free. On a network share,
// a lock needs a file that is open for writing.
static void WaitUntilUnused(const fs::path& folder) {
  const int file = open((folder / "in-use").c_str(), O_RDWR | O_CREAT, 0600);
  while (flock(file, LOCK_EX) != 0 && errno == EINTR) {
  }
}

// In a checkout, the program that speaks is next to this one. An installed app already has all its clips.
static void Speak(const std::string& name) {
  const std::string speaker = fs::read_symlink("/proc/self/exe").replace_filename("content-builder");
  if (!fs::exists(speaker)) return;
  const std::string content = Files::ContentFolder();
  const char* words[] = {speaker.c_str(), content.c_str(), "--speak", name.c_str(), nullptr};
  pid_t child = 0;
  const int error = posix_spawn(&child, words[0], nullptr, nullptr, const_cast<char**>(words), environ);
  if (error == 0) waitpid(child, nullptr, 0);
}

static int ParsePort(const std::string& text) {
  constexpr int maxPort = 65535;
  const bool isShortNumber = IsDigits(text) && text.size() < 6;
  if (isShortNumber) {
    const int port = std::stoi(text);
    if (port <= maxPort) return port;
  }
  throw std::runtime_error(text + " is not a port.");
}

static void Serve(const fs::path& folder, int port) {
  if (WebServer::IsRunningAt(port, folder)) return PrintAddress(WebServer::AddressOf(port));

  Service service({.folder = folder, .speak = Speak});
  WebServer server(service, port);
  PrintAddress(server.Address());
  WaitUntilUnused(folder);
}

static void SetSecret(const std::string& kind, const fs::path& folder, const std::string& email) {
  std::string secret;
  std::getline(std::cin, secret);
  Service service({.folder = folder});
  const bool isPin = kind == "pin";
  const auto result = isPin ? service.SetPin(email, secret) : service.SetPassword(email, secret);
  if (!result) throw std::runtime_error(result.error());
  std::puts(isPin ? "The PIN is set." : "The password is set.");
}

int main(int count, char** words) {
  std::signal(SIGPIPE, SIG_IGN);
  mallopt(M_ARENA_MAX, 1);  // or each of the 64 threads keeps memory for the longest list that it has read
  const std::string verb = count == 4 ? words[1] : "";
  try {
    const bool isKnownVerb = verb == "serve" || verb == "pin" || verb == "password";
    if (!isKnownVerb) throw std::runtime_error("services serve FOLDER PORT | pin FOLDER EMAIL | password FOLDER EMAIL");
    const fs::path folder = fs::weakly_canonical(fs::absolute(words[2]));
    if (verb == "serve") Serve(folder, ParsePort(words[3]));
    else SetSecret(verb, folder, words[3]);
    return 0;
  } catch (const DatabaseError& error) {
    std::fprintf(stderr, "The local services' database can't be used, and is left as it is: %s\n", error.what());
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
  }
  return 1;
}
