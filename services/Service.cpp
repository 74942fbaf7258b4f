#include "services/Service.h"

#include "services/FixedAnswers.h"
#include "services/Operations.h"
#include "services/Site.h"
#include "services/pages/Pages.h"

namespace Services {

static Answer Plain(int status, std::string text) { return {status, std::move(text), "text/plain"}; }

// Returns false for any other host name, because a web site can give its own name the address of this machine, and
// would then reach this port.
static bool IsLoopbackHost(std::string_view host) {
  constexpr std::string_view machine = "127.0.0.1:";
  return host == "127.0.0.1" || (host.starts_with(machine) && IsDigits(host.substr(machine.size())));
}

// Except on the parents' pages, POST requests must be JSON. Before a browser sends JSON from another site's page, it
// asks us, and we don't allow it. It would send a form without asking.
static bool IsJsonType(std::string_view type) { return type.substr(0, type.find(';')) == "application/json"; }

static Answer Envelope(bool error, const std::string& message, const Json& data) {
  return {.body = Json::Object({{"error", error}, {"message", message}, {"data", data}}).Write()};
}

constexpr std::string_view apiFolder = "/api/";

static const Operation* OperationAt(const std::string& path) {
  if (!path.starts_with(apiFolder)) return nullptr;
  return FindOperation(path.substr(apiFolder.size()));
}

std::string NameInLog(const std::string& path) {
  return OperationAt(path) ? path.substr(apiFolder.size()) : "a request";
}

Service::Service(Options given) : options(std::move(given)), database(OpenStore(options.folder)) {}

Answer Service::Respond(const Request& request) {
  auto reject = [&](int status, const std::string& why) {
    options.log(NameInLog(request.path) + ": " + why);
    return Plain(status, why);
  };
  if (!IsLoopbackHost(request.host)) return reject(403, "the Host is not 127.0.0.1");
  if (request.body.size() > maxRequestSize)
    return reject(413, "more than " + std::to_string(maxRequestSize >> 20) + " MB");

  try {
    return Dispatch(request);
  } catch (const BadInput& fault) {
    return reject(400, fault.what());
  } catch (const DatabaseError& error) {
    return reject(503, error.what());  // such as a full disk: the app keeps the child's answers and sends them again
  } catch (const std::exception& error) {
    return reject(500, error.what());
  }
}

Answer Service::Dispatch(const Request& request) {
  if (IsPage(request.path)) return AnswerPage(*this, request);
  const bool isPost = request.method == "POST";
  if (isPost && !IsJsonType(request.contentType)) throw BadInput("the Content-Type is not JSON");
  const Operation* operation = isPost ? OperationAt(request.path) : nullptr;
  if (operation) return AnswerOperation(*operation, request);
  const std::optional<Answer> fixedAnswer = FixedAnswer(request, options);
  if (fixedAnswer) return *fixedAnswer;
  return AnswerFile(request, options).value_or(PageNotFound());
}

Answer Service::AnswerOperation(const Operation& operation, const Request& request) {
  std::string message, refusal;
  Json data;
  try {
    RunCall(request, Members::Parse(request.body), [&](Call& call) {
      data = Perform(operation, call);
      message = call.message;
      refusal = call.refusal;
    });
  } catch (const Refusal& thrown) {
    refusal = thrown.what();
  }

  const bool isRefused = !refusal.empty();
  if (isRefused) return Envelope(/*error=*/true, refusal, nullptr);
  return Envelope(/*error=*/false, message, data);
}

void Service::RunCall(const Request& request, const Members& members, const std::function<void(Call&)>& work) {
  Secrets secrets(options.hashCost);
  while (true) {
    try {
      return Change([&](Database& store) {
        Call call{members, store, secrets, options, request.unixSeconds, request.localTime};
        work(call);
      });
    } catch (const Secrets::NotReady& slowPart) {
      slowPart.work();  // other calls can use the database in the meantime; then `work` runs again with this hash
    }
  }
}

void Service::Change(const std::function<void(Database&)>& work) {
  std::lock_guard lock(mutex);
  Transaction transaction(*database);
  work(*database);
  transaction.Commit();
}

std::expected<void, std::string> Service::SetPin(const std::string& email, const std::string& pin) {
  if (!IsPin(pin)) return std::unexpected("A PIN has four digits.");
  return StoreSecret("pin", email, pin);
}

std::expected<void, std::string> Service::SetPassword(const std::string& email, const std::string& password) {
  if (!IsGoodPassword(password)) {
    return std::unexpected("Use 8 or more characters, with a capital letter and a number.");
  }
  return StoreSecret("password", email, password);
}

// Lists the addresses of all families, because this one may have misspelt theirs when they signed up. No emails are
// sent, so nobody notices that until they have to sign in again.
static std::string UnknownAddress(Database& store) {
  std::string message = "No family has signed up with this address.";
  const auto parents = store.Rows<Account>("WHERE type = ? ORDER BY id", UserType::Parent);
  if (!parents.empty()) message += " These addresses have an account:";
  for (const Account& parent : parents) message += "\n  " + parent.username;
  return message;
}

std::expected<void, std::string> Service::StoreSecret(const std::string& column, const std::string& email,
                                                      const std::string& secret) {
  const std::string hash = HashSecret(secret, options.hashCost);
  const std::string nameKey = NameKey(email);
  std::string error;
  Change([&](Database& store) {
    const int changedAccounts = store.Execute("UPDATE Account SET " + column + " = ? WHERE name_key = ? AND type = ?",
                                              hash, nameKey, UserType::Parent);
    if (changedAccounts == 0) error = UnknownAddress(store);
    // Ends the parent's wait after wrong passwords, and signs them out of the pages on all browsers.
    store.Execute("DELETE FROM WrongPasswords WHERE account_id IN (SELECT id FROM Account WHERE name_key = ?)",
                  nameKey);
    store.Execute("DELETE FROM PageSession WHERE parent_id IN (SELECT id FROM Account WHERE name_key = ?)", nameKey);
  });
  if (!error.empty()) return std::unexpected(error);
  return {};
}

}  // namespace Services
