// Replaces the online services with one function, which answers requests. It doesn't use sockets: the program puts a
// web server in front of it, and so do the tests.
//
//   Services::Service service({.folder = folder});
//   Services::Answer answer = service.Respond({.method = "POST", .path = "/api/checkusername", .body = "{…}"});
#pragma once

#include <expected>
#include <filesystem>
#include <functional>
#include <mutex>
#include <string>
#include <utility>
#include <vector>

#include "engine/storage/Files.h"
#include "engine/values/Clock.h"
#include "engine/values/Log.h"
#include "services/Store.h"
#include "services/pages/RefusedForms.h"

namespace Services {

inline constexpr char serviceName[] = "kelvra-services";
inline constexpr size_t maxRequestSize = 16 << 20;

struct Request {
  std::string method = "POST", path;
  std::string query;  // not decoded
  std::string host = "127.0.0.1", contentType = "application/json";
  std::string origin, cookie;  // for the parents' pages
  std::string body;
  // When the request arrived. The app's days follow the local time of this machine.
  int64_t unixSeconds = Clock::UnixSeconds();
  DateTime localTime = Clock::Local();
};

struct Answer {
  int status = 200;
  std::string body;
  std::string contentType = "application/json";
  std::vector<std::pair<std::string, std::string>> headers = {};
};

struct Options {
  std::filesystem::path folder;  // if empty, nothing is stored on disk
  std::filesystem::path content = Files::ContentFolder();
  std::filesystem::path site = Files::ContentFolder().parent_path() / "site";  // the app as a web page, if there is one
  // Speaks a clip that is missing because the app was opened before all clips were made. Takes its name, such as
  // "1001001_question".
  std::function<void(const std::string&)> speak = [](const std::string&) {};
  int hashCost = 15;  // log2 of the hashing rounds for new passwords and PINs
  // Called when a request fails, with the name of the operation and the reason, but never with a value that was sent.
  std::function<void(const std::string&)> log = [](const std::string& line) { Log::Warning("{}", line); };
};

// Returns the name of the path's operation, or "a request" for any other path, because that could contain anything.
std::string NameInLog(const std::string& path);

struct Call;
class Members;
struct Operation;

class Service {
 public:
  // Throws a DatabaseError if the database is damaged, and doesn't change the file.
  explicit Service(Options options);

  // Can be called from any thread.
  Answer Respond(const Request& request);

  // Sets the PIN of the family with this email address, or returns why it couldn't.
  std::expected<void, std::string> SetPin(const std::string& email, const std::string& pin);
  // Sets a new password for a parent who has forgotten theirs, because these services can't send mail.
  std::expected<void, std::string> SetPassword(const std::string& email, const std::string& password);

  // Runs `work` in one transaction. If it needs a new hash, works that out first, and then runs `work` again.
  void RunCall(const Request& request, const Members& members, const std::function<void(Call&)>& work);
  // Runs `work` in one transaction. For data that no operation can add, such as classes.
  void Change(const std::function<void(Database&)>& work);

  const Options options;
  RefusedForms refusedForms;  // from the parents' pages

 private:
  Answer Dispatch(const Request& request);
  Answer AnswerOperation(const Operation& operation, const Request& request);
  std::expected<void, std::string> StoreSecret(const std::string& column, const std::string& email,
                                               const std::string& secret);

  std::mutex mutex;
  std::unique_ptr<Database> database;
};

}  // namespace Services
