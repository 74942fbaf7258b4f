// A connection of the web server. The library waits five seconds for each piece of a request, so a request that never
// ends would block a worker forever. Here, the whole request must arrive within five seconds.
#pragma once

#include <httplib.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <chrono>

namespace Services {

class Connection : public httplib::Stream {
 public:
  explicit Connection(socket_t file) : file(file) {}
  Connection(const Connection&) = delete;
  ~Connection() override {
    shutdown(file, SHUT_RDWR);
    close(file);
  }

  bool is_readable() const override { return next < end || IsReady(POLLIN, deadline - Now()); }
  bool is_writable() const override { return IsReady(POLLOUT, longest); }

  ssize_t read(char* bytes, size_t size) override {
    if (next == end) {
      const ssize_t count = is_readable() ? recv(file, buffer.data(), buffer.size(), 0) : -1;
      if (count <= 0) return count;
      next = 0;
      end = size_t(count);
    }
    const size_t count = std::min(size, end - next);
    std::copy_n(buffer.begin() + long(next), count, bytes);
    next += count;
    return ssize_t(count);
  }
  ssize_t write(const char* bytes, size_t size) override {
    return is_writable() ? send(file, bytes, size, MSG_NOSIGNAL) : -1;
  }

  void get_remote_ip_and_port(std::string&, int&) const override {}  // only this machine can call
  void get_local_ip_and_port(std::string&, int&) const override {}
  socket_t socket() const override { return file; }

 private:
  using Time = std::chrono::milliseconds;
  static constexpr Time longest = std::chrono::seconds(5);

  static Time Now() { return std::chrono::duration_cast<Time>(std::chrono::steady_clock::now().time_since_epoch()); }
  bool IsReady(short what, Time wait) const {
    pollfd waiting{file, what, 0};
    return wait > Time(0) && poll(&waiting, 1, int(wait.count())) > 0;
  }

  const socket_t file;
  const Time deadline = Now() + longest;
  std::array<char, 16384> buffer;
  size_t next = 0, end = 0;
};

}  // namespace Services
