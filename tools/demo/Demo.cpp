#include "demo/Demo.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/wait.h>
#include <unistd.h>

#include "engine/storage/Files.h"
#include "network/operations/BackendRecords.h"
#include "services/Call.h"
#include "state/Family.h"
#include "state/UserManager.h"

namespace fs = std::filesystem;
using Services::People;

namespace {

class FileLock {
 public:
  FileLock(const fs::path& path, int how) : file(open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600)) {
    isHeldByOthers = flock(file, how) != 0 && errno == EWOULDBLOCK;
  }
  FileLock(const FileLock&) = delete;
  ~FileLock() { close(file); }

  bool isHeldByOthers = false;

 private:
  int file;
};

[[noreturn]] void PlayAndExit(const fs::path& folder, const People& people, int productId, const fs::path& device) {
  try {
    Services::Service service({.folder = Demo::ServicesFolder(folder)});
    Demo::PlayDays(service, people, productId, device);
    _exit(0);
  } catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    _exit(1);
  }
}

// Each product needs its own process, because the app can't change its product while it runs.
void PlayInOwnProcess(const fs::path& folder, const People& people, int productId) {
  const fs::path device = folder / "device";
  std::fflush(nullptr);
  const pid_t player = fork();
  const bool isNewProcess = player == 0;
  if (isNewProcess) PlayAndExit(folder, people, productId, device);

  int status = 1;
  const bool hasEnded = player > 0 && waitpid(player, &status, 0) == player;
  if (!hasEnded || status != 0) throw std::runtime_error("The demo children's work could not be prepared.");
  fs::remove_all(device);
}

// Returns the token with which an app signs this person in, or "" if there's nobody with this username.
std::string TokenOf(Services::Service& service, const std::string& username) {
  std::string token;
  service.Change([&](Database& store) {  // only reads
    const auto account = Services::FindByName(store, username);
    if (account) token = account->token;
  });
  return token;
}

// Returns a value that changes with the file, and every day.
std::string StampOf(const fs::path& file) {
  const std::string source = Services::TimeText(StartOfDay(Clock::Local())) + "\n" + Files::Read(file).value();
  return std::to_string(std::hash<std::string>()(source));
}

}  // namespace

void Demo::Fill(const fs::path& folder, const fs::path& file) {
  fs::create_directories(folder);
  const FileLock oneAtATime(folder.string() + ".lock", LOCK_EX);
  People people = People::Read(file);
  const fs::path stampFile = folder / "filled";
  const std::string stamp = StampOf(file);
  const bool isUpToDate = Files::Read(stampFile) == stamp;
  if (isUpToDate) return;
  const bool isInUse = FileLock(ServicesFolder(folder) / "in-use", LOCK_EX | LOCK_NB).isHeldByOthers;
  if (isInUse) return;

  std::fputs("Preparing the demo children's work. This takes a few seconds, once a day.\n", stderr);
  fs::remove_all(folder);
  {
    Services::Service service({.folder = ServicesFolder(folder)});
    people.AddTo(service);
  }
  for (const Services::Product& product : Services::products) PlayInOwnProcess(folder, people, product.id);
  const auto written = Files::Write(stampFile, stamp);
  if (!written) throw std::runtime_error(written.error());
}

std::string Demo::Invitation(const People& people) {
  std::string text = "This is the demo. Tap \"Log in\" and choose who to be:\n";
  const auto addPerson = [&](const Services::Account& account, const std::string& description) {
    text +=
        fmt::format("  {:<6} {:<16} {:<11} {}\n", account.first_name, account.username, account.password, description);
  };
  for (const People::Child& child : people.children) {
    const char* const badgePage = child.account.older_badge_page ? ", the older badge page" : "";
    addPerson(child.account, fmt::format("{} days of work{}", child.daysOfWork, badgePage));
  }
  for (const Services::Account& parent : people.parents) {
    const std::string pin = parent.pin.empty() ? "" : ", PIN " + parent.pin;
    addPerson(parent, fmt::format("parent of the {} family{}", parent.last_name, pin));
  }
  for (const People::Class& each : people.classes) {
    const std::string pin = each.row.pin.empty() ? "" : " The teacher's PIN is " + each.row.pin + ".";
    text += fmt::format("New pupils join {} with the code {}.{}\n", each.row.name, each.code, pin);
  }
  return text;
}

void Demo::SignIn(Services::Service& service, const std::string& username) {
  const Json request =
      Json::Object({{"username", username}, {"password", nullptr}, {"api_token", TokenOf(service, username)}});
  const Services::Answer answer = service.Respond({.path = "/api/authenticatestudent", .body = request.Write()});
  auto found = FromJson<BackendData::StudentAuthentication>(Json::Parse(answer.body)["data"]);
  if (!found.student) throw std::runtime_error("The demo has no child " + username);
  Family::StoreChild(found.parent, *found.student);
  UserManager::InitialiseParentAndStudent(found.parent, found.student);
}
