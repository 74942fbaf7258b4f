// Simulates a child who uses a computer and a tablet at random. Either may stay open while the child uses the other.
// One test adds a third device, at school.
#include <random>

#include "StateFixture.h"
#include "engine/values/JsonRecords.h"
#include "rewards/SpendStars.h"
#include "services/Service.h"
#include "state/document/CurrentStateChecker.h"
#include "state/progress/StreakManager.h"
#include "state/progress/StreakSaverManager.h"
#include "support/backend/TestPeople.h"

namespace {

class TwoDevices : public StateFixture {
 protected:
  struct Device {
    std::shared_ptr<Database> database = std::make_shared<Database>(":memory:");
    std::optional<Student> child = {};  // only set while the app is open
    Json document = {};
    bool isOnline = true;
  };
  static constexpr int atFirst = 1000, price = 50;
  std::unique_ptr<Services::Service> service = ServiceWithTestPeople([](const std::string&) {});
  Device devices[3];
  const std::span<Device> atHome{devices, 2};
  Device* inHand = &devices[0];

  TwoDevices() {
    OpenDatabases();
    for (Device& device : devices) device.database->CreateTable<Student>();
    UseDataFolder();
    UserManager::NullParentAndStudent(true);
    const Json maths =
        Json::Object({{"totalStarsEarned", atFirst}, {"points", atFirst}, {"workDuringWeek", Json::List()}});
    service->Change([&](Database& store) {
      store.InsertOrReplace(
          Services::Document{101, Json::Object({{"universal", Json::Object()}, {"maths", maths}}).Write()});
    });
  }

  void UseDataFolder() {
    StoredSettings::WriteIfChanged();
    DataFolder::Use(folder.path / std::to_string(inHand - devices));
  }
  Json Ask(const std::string& operation, Json members) {
    for (const auto& [name, value] : {std::pair<const char*, Json>("user_id", 101),
                                      {"username", "sam7"},
                                      {"password", nullptr},
                                      {"api_token", "token-101"},
                                      {"product_id", 1}}) {
      members.Set(name, value);
    }
    return Json::Parse(service->Respond({.path = "/api/" + operation, .body = members.Write()}).body)["data"];
  }
  Student AskForChild() { return FromJson<Student>(Ask("authenticatestudent", Json::Object())["student"]); }
  void Save() {
    UserManager::SaveStudentOnDevice();
    if (inHand->isOnline) Ask("updatestudent", Json::Object({{"current_state", State::currentState.Write()}}));
  }

  // Switches to a device, and does what the app does when it's opened or when somebody returns to it.
  void Take(Device& device) {
    inHand->child = UserManager::student;
    inHand->document = State::currentState;
    inHand = &device;
    UseDataFolder();
    StudentDAO::Instance->database = device.database;
    UserManager::student = device.child;
    State::currentState = device.document;
    if (device.child && device.isOnline) {
      const Json known = State::DocumentOf(AskForChild());
      CurrentStateChecker::UpdateDeviceCurrentStateWithDatabaseCopyIfRequired(State::currentState, known);
    } else if (!device.child) {
      Student child = device.isOnline ? AskForChild() : StudentDAO::Instance->GetStudentFromId(101).value();
      if (device.isOnline) StudentDAO::Instance->InsertOrUpdateStudent(child, true);
      SignIn(child);
    }
    StreakManager::GetCurrentStreak();
    Save();
  }
  void Close() {
    Save();
    UserManager::NullParentAndStudent(true);
    State::NullCurrentState();
  }
  static void Buy(const std::string& thing) {
    Json owned = State::GetJsonProperty(StateKeys::accessoriesPurchased, Json::Object());
    owned.Set(thing, true);
    if (SpendStars("maths", price)) State::SetJsonProperty(StateKeys::accessoriesPurchased, owned);
  }
};

}  // namespace

// While the tablet has no network, the child buys things on it, and works on both devices.
TEST_F(TwoDevices, LoseNoneOfTheChildsData) {
  for (Device& device : atHome) Take(device);
  std::mt19937 chance(7);
  int stars = atFirst, exercises = 0, streak = 0;
  Json bought = Json::Object();
  std::string colour;
  for (int day = 0; day < 10; ++day, PassDays(1)) {
    const bool isTravelling = day % 5 == 4;
    for (int step = 0; step < 6; ++step) {
      Clock::Skip(std::chrono::minutes(2));
      Device& device = devices[chance() % 2];
      device.isOnline = !isTravelling || &device == &devices[0];
      Take(device);
      const int what = step == 0 || (isTravelling && device.isOnline) ? 0 : int(chance() % (isTravelling ? 2 : 4));
      const std::string name = fmt::format("{}-{}", day, step);
      if (what == 0) {
        RecordNew("revise", Answers({0, 0, 0}), 3 + step);
        stars += 3 + step, ++exercises;
      } else if (what == 1) {
        Buy(name);
        bought.Set(name, true);
      } else if (what == 2) {
        State::SetJsonProperty("colour", colour = name, "maths");
      }
      Save();
      if (what == 3) Close();
    }
    ++streak;
    for (int times = 0; times < 2; ++times) {
      for (Device& device : atHome) {
        device.isOnline = true;
        Take(device);
        Close();
      }
    }
    for (Device& device : atHome) {
      SCOPED_TRACE(fmt::format("day {}, device {}", day, &device - devices));
      Take(device);
      size_t recorded = 0;
      for (const Json& each : Work()) recorded += each["exercises"].Size();
      EXPECT_EQ(recorded, exercises);
      EXPECT_EQ(Number("totalStarsEarned"), stars);
      EXPECT_EQ(Number("points"), stars - price * int(bought.Size()));
      EXPECT_EQ(State::GetJsonProperty(StateKeys::accessoriesPurchased, Json::Object()), bought);
      EXPECT_EQ(State::GetJsonProperty("colour", "maths", ""), colour);
      EXPECT_EQ(StreakManager::GetCurrentStreak(), streak);
    }
  }
}

TEST_F(TwoDevices, GiveTheSameStreaksAndSaversAsOneDevice) {
  using namespace StreakSaverManager;
  FeatureFlags::SetStreakSaverEnabled(true);
  auto hasSavers = [] { return std::pair(StreakSavers() + StreakSaverEarned(), StreakSaverActive()); };
  auto useApp = [](int what) {
    StreakManager::GetCurrentStreak();
    if (StreakSaverEarned()) AddStreakSaver();  // the learning zone does this
    SetStreakSaverEarned(false);
    if (StreakReset() && StreakSaverActive()) UseStreakSaver();
    SetStreakReset(false);
    if (what == 0) ActivateStreakSaver();
    if (what < 2) return;
    SceneParameters::isYesterdaysWork = StreakManager::IsYesterdaysWork();
    RecordExercise(true);
    RecordNew("revise", Answers({0, 0, 0}));
  };
  for (Device& device : atHome) Take(device);
  Json single = State::currentState.Copy();
  std::mt19937 chance(8 + unsigned(GTEST_FLAG_GET(random_seed)));
  for (int visit = 0; visit < 40; ++visit) {
    PassDays(int(chance() % 4));
    Clock::Skip(std::chrono::minutes(2));
    const int what = int(chance() % 6);
    Device& device = devices[chance() % 2];
    Take(device);
    useApp(what);
    const auto savers = hasSavers();
    const int streak = StreakManager::GetCurrentStreak();
    Save();

    const Json document = State::currentState;
    State::currentState = single;
    useApp(what);
    EXPECT_EQ(savers, hasSavers()) << visit;
    EXPECT_EQ(streak, StreakManager::GetCurrentStreak()) << visit;
    State::currentState = document;
    if (chance() % 3 == 0) Close();
    if (HasFailure()) break;
  }
}

// Each device has no network for weeks, while the child works on all three. Old days of work are deleted long before
// the devices are online together again.
TEST_F(TwoDevices, LoseNothingAfterWeeksOffline) {
  std::mt19937 chance(9 + unsigned(GTEST_FLAG_GET(random_seed)));
  constexpr std::pair<int, int> daysOffline[] = {{60, 95}, {45, 75}, {10, 52}};
  int stars = atFirst, spent = 0;
  Decimal level = 6;
  Json bought = Json::Object();
  for (Device& device : devices) Take(device);
  for (int day = 0; day < 100; ++day, PassDays(1)) {
    const int number = int(chance() % 3), what = int(chance() % 6), earned = 2 + int(chance() % 8);
    const auto [first, last] = daysOffline[number];
    devices[number].isOnline = day < first || day >= last;
    Take(devices[number]);
    if (what == 0) {
      Buy(std::to_string(day));
      bought.Set(std::to_string(day), true);
      spent += price;
    } else if (what == 1) {
      State::AddStars(earned);
      State::UpdateTodaysWorkRecordForGames(earned, 60);
      stars += earned;
    } else {
      RecordNew("revise", Answers({0, 0, 0}), earned);
      stars += earned;
    }
    if (what == 2) {  // this was a new lesson
      const Decimal next = State::GetJsonProperty(StateKeys::kelvraAge, Decimal(6)) + Decimal(0.1);
      State::SetJsonProperty(StateKeys::kelvraAge, next);
      level = std::max(level, next);
    }
    Save();
    if (chance() % 3 == 0) Close();
  }
  for (int times = 0; times < 2; ++times) {
    for (Device& device : devices) {
      device.isOnline = true;
      Take(device);
    }
  }
  for (Device& device : devices) {
    SCOPED_TRACE(&device - devices);
    Take(device);
    EXPECT_EQ(Number("totalStarsEarned"), stars);
    EXPECT_GE(Number("points"), stars - spent);
    EXPECT_EQ(State::GetJsonProperty(StateKeys::kelvraAge), level);
    EXPECT_EQ(State::GetJsonProperty(StateKeys::accessoriesPurchased, Json::Object()), bought);
  }
}
