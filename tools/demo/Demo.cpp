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

// Each product needs its own process, because the app can't change its product while it runs.
void PlayInOwnProcess(const fs::path& folder, const People& people, int productId) {
  const fs::path device = folder / "device";
  std::fflush(nullptr);
  const pid_t player = fork();
  if (player == 0) {
    try {
      Services::Service service({.folder = Demo::ServicesFolder(folder)});
      Demo::PlayDays(service, people, productId, device);
      _exit(0);
    } catch (const std::exception& error) {
      std::fprintf(stderr, "%s\n", error.what());
      _exit(1);
    }
  }
  int status = 1;
  if (player < 0 || waitpid(player, &status, 0) != player || status != 0) {
    throw std::runtime_error("The demo children's work could not be prepared.");
  }
  fs::remove_all(device);
}

}  // namespace

void Demo::Fill(const fs::path& folder, const fs::path& file) {
  fs::create_directories(folder);
  const FileLock oneAtATime(folder.string() + ".lock", LOCK_EX);
  People people = People::Read(file);
  const std::string source = Services::TimeText(StartOfDay(Clock::Local())) + "\n" + Files::Read(file).value();
  const std::string stamp = std::to_string(std::hash<std::string>()(source));
  if (Files::Read(folder / "filled") == stamp) return;
  if (FileLock(ServicesFolder(folder) / "in-use", LOCK_EX | LOCK_NB).isHeldByOthers) return;

  std::fputs("Preparing the demo children's work. This takes a few seconds, once a day.\n", stderr);
  fs::remove_all(folder);
  {
    Services::Service service({.folder = ServicesFolder(folder)});
    people.AddTo(service);
  }
  for (const Services::Product& product : Services::products) PlayInOwnProcess(folder, people, product.id);
  if (auto written = Files::Write(folder / "filled", stamp); !written) throw std::runtime_error(written.error());
}

std::string Demo::Invitation(const People& people) {
  std::string text = "This is the demo. Tap \"Log in\" and choose who to be:\n";
  auto add = [&](const Services::Account& account, const std::string& more) {
    text += fmt::format("  {:<6} {:<16} {:<11} {}\n", account.first_name, account.username, account.password, more);
  };
  for (const People::Child& child : people.children) {
    add(child.account, fmt::format("{} days of work{}", child.daysOfWork,
                                   child.account.older_badge_page ? ", the older badge page" : ""));
  }
  for (const Services::Account& parent : people.parents) {
    add(parent,
        fmt::format("parent of the {} family{}", parent.last_name, parent.pin.empty() ? "" : ", PIN " + parent.pin));
  }
  for (const People::Class& each : people.classes) {
    text += fmt::format("New pupils join {} with the code {}.{}\n", each.row.name, each.code,
                        each.row.pin.empty() ? "" : " The teacher's PIN is " + each.row.pin + ".");
  }
  return text;
}

void Demo::SignIn(Services::Service& service, const std::string& username) {
  std::string token;
  service.Change(
      [&](Database& store) { token = Services::FindByName(store, username).value_or(Services::Account()).token; });
  const Json request = Json::Object({{"username", username}, {"password", nullptr}, {"api_token", token}});
  const Services::Answer answer = service.Respond({.path = "/api/authenticatestudent", .body = request.Write()});
  auto found = FromJson<BackendData::StudentAuthentication>(Json::Parse(answer.body)["data"]);
  if (!found.student) throw std::runtime_error("The demo has no child " + username);
  Family::StoreChild(found.parent, *found.student);
  UserManager::InitialiseParentAndStudent(found.parent, found.student);
}
