// What stands in for the outside services, as one function from request to answer. It knows nothing of sockets: the
// program puts a web server in front of it, and so do the tests.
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
inline constexpr size_t largestRequest = 16 << 20;

struct Request {
  std::string method = "POST", path;
  std::string query;  // not decoded
  std::string host = "127.0.0.1", contentType = "application/json";
  std::string origin, cookie;  // for the pages
  std::string body;
  // When it came. The app's days are those of the clock on the wall, which is this machine's.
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
  std::filesystem::path folder;  // empty: nothing outlives the service
  std::filesystem::path content = Files::ContentFolder();
  std::filesystem::path site = Files::ContentFolder().parent_path() / "site";  // the app as a web page, if there is one
  // Speaks a clip that is not there yet: the app was opened before all were made. By its name, "1001001_question".
  std::function<void(const std::string&)> speak = [](const std::string&) {};
  int hashCost = 15;  // new passwords and PINs take 2 to this power rounds
  // Hears of bad input, by operation and member. Never of a value.
  std::function<void(const std::string&)> log = [](const std::string& line) { Log::Warning("{}", line); };
};

// The operation of this path, if it is one. Any other path may hold anything, and stays out of the log.
std::string NameInLog(const std::string& path);

struct Call;
class Members;
struct Operation;

class Service {
 public:
  // Throws a DatabaseError when the database is damaged, and leaves it as it is.
  explicit Service(Options options);

  // From any thread.
  Answer Respond(const Request& request);

  // Gives the family of this address its PIN, or says why not.
  std::expected<void, std::string> SetPin(const std::string& email, const std::string& pin);
  // The same for a parent who has forgotten the password: nothing here sends mail.
  std::expected<void, std::string> SetPassword(const std::string& email, const std::string& password);

  // Runs in one transaction, and again from its beginning when a hash had to be worked out meanwhile.
  void Serve(const Request& request, const Members& members, const std::function<void(Call&)>& work);
  // For those who put in what no operation can, such as classes. One transaction.
  void Change(const std::function<void(Database&)>& work);

  const Options options;
  RefusedForms refusedForms;  // of the pages

 private:
  Answer AnswerOperation(const Operation& operation, const Request& request);
  std::expected<void, std::string> StoreSecret(const std::string& column, const std::string& email,
                                               const std::string& secret);

  std::mutex mutex;
  std::unique_ptr<Database> database;
};

}  // namespace Services
