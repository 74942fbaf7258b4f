// Simulates a child who uses a computer and a tablet at random. Either may stay open while the child uses the other.
// One test adds a third device, at school.
#include <random>

#include "StateFixture.h"
#include "engine/values/JsonRecords.h"
#include "rewards/SpendStars.h"
#include "services/Service.h"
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
  static constexpr int starsAtFirst = 1000, price = 50;
  static constexpr int childId = 101;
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
        Json::Object({{"totalStarsEarned", starsAtFirst}, {"points", starsAtFirst}, {"workDuringWeek", Json::List()}});
    const Json document = Json::Object({{"universal", Json::Object()}, {"maths", maths}});
    service->Change([&](Database& store) { store.InsertOrReplace(Services::Document{childId, document.Write()}); });
  }

  void UseDataFolder() {
    StoredSettings::WriteIfChanged();
    DataFolder::Use(folder.path / std::to_string(inHand - devices));
  }
  Json Ask(const std::string& operation, Json members) {
    const std::pair<const char*, Json> login[] = {{"user_id", childId},
                                                  {"username", "sam7"},
                                                  {"password", nullptr},
                                                  {"api_token", "token-101"},
                                                  {"product_id", int(Constants::MATHS)}};
    for (const auto& [name, value] : login) members.Set(name, value);
    const auto answer = service->Respond({.path = "/api/" + operation, .body = members.Write()});
    return Json::Parse(answer.body)["data"];
  }
  Student AskForChild() { return FromJson<Student>(Ask("authenticatestudent", Json::Object())["student"]); }
  void Save() {
    UserManager::SaveStudentOnDevice();
    if (inHand->isOnline) Ask("updatestudent", Json::Object({{"current_state", State::currentState.Write()}}));
  }

  // Switches to a device, and does what the app does when it's opened or when somebody returns to it.
  void Take(Device& device) {
    PutAwayDeviceInHand();
    inHand = &device;
    UseDataFolder();
    StudentDAO::Instance->database = device.database;
    UserManager::student = device.child;
    State::currentState = device.document;

    const bool isAppOpen = device.child.has_value();
    if (!isAppOpen) OpenApp();
    else if (device.isOnline) Merge(State::currentState, State::DocumentOf(AskForChild()));
    StreakManager::GetCurrentStreak();
    Save();
  }
  void PutAwayDeviceInHand() {
    inHand->child = UserManager::student;
    inHand->document = State::currentState;
  }
  void OpenApp() {
    if (inHand->isOnline) {
      Student child = AskForChild();
      StudentDAO::Instance->InsertOrUpdateStudent(child, /*updateJsonProperties=*/true);
      SignIn(child);
    } else {
      SignIn(StudentDAO::Instance->GetStudentFromId(childId).value());
    }
  }
  void Close() {
    Save();
    UserManager::NullParentAndStudent(true);
    State::NullCurrentState();
  }
  static void Buy(const std::string& thing) {
    Json owned = State::GetJsonProperty(StateKeys::accessoriesPurchased, Json::Object());
    owned.Set(thing, true);
    if (SpendStars(price)) State::SetJsonProperty(StateKeys::accessoriesPurchased, owned);
  }
};

}  // namespace

// While the tablet has no network, the child buys things on it, and works on both devices.
TEST_F(TwoDevices, LoseNoneOfTheChildsData) {
  enum Action : unsigned { DoExercise, BuyThing, ChooseColour, CloseApp };
  for (Device& device : atHome) Take(device);
  std::mt19937 chance(7);
  int stars = starsAtFirst, exercises = 0, streak = 0;
  Json purchases = Json::Object();
  std::string colour;

  for (int day = 0; day < 10; ++day, PassDays(1)) {
    const bool isTravelling = day % 5 == 4;
    for (int step = 0; step < 6; ++step) {
      Clock::Skip(std::chrono::minutes(2));
      Device& device = devices[chance() % 2];
      const bool isTablet = &device != &devices[0];
      device.isOnline = !isTravelling || !isTablet;
      Take(device);

      // Each day begins with an exercise, which keeps the streak. On a journey, only the tablet is used to buy things,
      // because a merge can't tell which purchases are in both copies. And nobody chooses a colour, because the merge
      // takes that from the copy with more stars, not from the later one.
      const bool mustWork = step == 0 || (isTravelling && !isTablet);
      const Action lastAction = isTravelling ? BuyThing : CloseApp;
      const Action action = mustWork ? DoExercise : Action(chance() % (lastAction + 1));
      const std::string name = fmt::format("{}-{}", day, step);
      if (action == DoExercise) {
        const int earned = 3 + step;
        RecordNew("revise", Answers({0, 0, 0}), earned);
        stars += earned;
        ++exercises;
      } else if (action == BuyThing) {
        Buy(name);
        purchases.Set(name, true);
      } else if (action == ChooseColour) {
        colour = name;
        State::SetJsonProperty("colour", colour, "maths");
      }
      Save();
      if (action == CloseApp) Close();
    }
    ++streak;

    // The first device only gets the second one's work when it's opened again.
    for (int round = 0; round < 2; ++round) {
      for (Device& device : atHome) {
        device.isOnline = true;
        Take(device);
        Close();
      }
    }
    for (Device& device : atHome) {
      SCOPED_TRACE(fmt::format("day {}, device {}", day, &device - devices));
      Take(device);
      size_t recordedExercises = 0;
      for (const Json& workday : Work()) recordedExercises += workday["exercises"].Size();
      EXPECT_EQ(recordedExercises, exercises);
      EXPECT_EQ(Number("totalStarsEarned"), stars);
      EXPECT_EQ(Number("points"), stars - price * int(purchases.Size()));
      EXPECT_EQ(State::GetJsonProperty(StateKeys::accessoriesPurchased, Json::Object()), purchases);
      EXPECT_EQ(State::GetJsonProperty("colour", "maths", ""), colour);
      EXPECT_EQ(StreakManager::GetCurrentStreak(), streak);
    }
  }
}

TEST_F(TwoDevices, GiveTheSameStreaksAndSaversAsOneDevice) {
  using namespace StreakSaverManager;
  FeatureFlags::SetStreakSaverEnabled(true);
  // Returns the number of savers, and true if one is active.
  auto saverState = [] { return std::pair(StreakSavers() + StreakSaverEarned(), StreakSaverActive()); };
  auto openLearningZone = [] {
    StreakManager::GetCurrentStreak();
    if (StreakSaverEarned()) AddStreakSaver();
    SetStreakSaverEarned(false);
    if (StreakReset() && StreakSaverActive()) UseStreakSaver();
    SetStreakReset(false);
  };
  auto doExercise = [] {
    SceneParameters::isYesterdaysWork = StreakManager::IsYesterdaysWork();
    RecordExercise(/*onePerDay=*/true);
    RecordNew("revise", Answers({0, 0, 0}));
  };
  enum Action : unsigned { ActivateSaver, OnlyLook, DoExercise };
  auto useApp = [&](Action action) {
    openLearningZone();
    if (action == ActivateSaver) ActivateStreakSaver();
    if (action == DoExercise) doExercise();
  };

  for (Device& device : atHome) Take(device);
  const Json onlyDevice = State::currentState.Copy();
  std::mt19937 chance(8 + unsigned(GTEST_FLAG_GET(random_seed)));
  for (int visit = 0; visit < 40; ++visit) {
    PassDays(int(chance() % 4));
    Clock::Skip(std::chrono::minutes(2));
    const Action action = std::min(Action(chance() % 6), DoExercise);  // mostly exercises
    Device& device = devices[chance() % 2];
    Take(device);
    useApp(action);
    const auto savers = saverState();
    const int streak = StreakManager::GetCurrentStreak();
    Save();

    const Json document = State::currentState;
    State::currentState = onlyDevice;
    useApp(action);
    EXPECT_EQ(savers, saverState()) << visit;
    EXPECT_EQ(streak, StreakManager::GetCurrentStreak()) << visit;

    State::currentState = document;
    const bool closesApp = chance() % 3 == 0;
    if (closesApp) Close();
    if (HasFailure()) break;
  }
}

// Each device has no network for weeks, while the child works on all three. Old days of work are deleted long before
// the devices are online together again.
TEST_F(TwoDevices, LoseNothingAfterWeeksOffline) {
  enum Action : unsigned { BuyThing, PlayGame, DoLesson, DoExercise };
  std::mt19937 chance(9 + unsigned(GTEST_FLAG_GET(random_seed)));
  constexpr std::pair<int, int> daysOffline[] = {{60, 95}, {45, 75}, {10, 52}};
  int stars = starsAtFirst, spentStars = 0;
  Decimal level = 6;
  Json purchases = Json::Object();
  for (Device& device : devices) Take(device);

  for (int day = 0; day < 100; ++day, PassDays(1)) {
    const size_t deviceIndex = chance() % 3;
    const Action action = std::min(Action(chance() % 6), DoExercise);  // mostly exercises
    const int earned = 2 + int(chance() % 8);

    Device& device = devices[deviceIndex];
    const auto [firstOffline, firstOnline] = daysOffline[deviceIndex];
    device.isOnline = day < firstOffline || day >= firstOnline;
    Take(device);
    if (action == BuyThing) {
      Buy(std::to_string(day));
      purchases.Set(std::to_string(day), true);
      spentStars += price;
    } else if (action == PlayGame) {
      State::AddStars(earned);
      State::UpdateTodaysWorkRecordForGames(earned, 60);
      stars += earned;
    } else {
      RecordNew("revise", Answers({0, 0, 0}), earned);
      stars += earned;
    }
    if (action == DoLesson) {
      const Decimal nextLevel = State::GetJsonProperty(StateKeys::kelvraAge, Decimal(6)) + Decimal(0.1);
      State::SetJsonProperty(StateKeys::kelvraAge, nextLevel);
      level = std::max(level, nextLevel);
    }
    Save();
    const bool closesApp = chance() % 3 == 0;
    if (closesApp) Close();
  }

  // The first device only gets the others' work when it's opened again.
  for (int round = 0; round < 2; ++round) {
    for (Device& device : devices) {
      device.isOnline = true;
      Take(device);
    }
  }
  for (Device& device : devices) {
    SCOPED_TRACE(&device - devices);
    Take(device);
    EXPECT_EQ(Number("totalStarsEarned"), stars);
    // If two devices have bought things offline, the merge can't tell which purchases are in both copies. So the child
    // only pays as much as the device that has spent more.
    EXPECT_GE(Number("points"), stars - spentStars);
    EXPECT_EQ(State::GetJsonProperty(StateKeys::kelvraAge), level);
    EXPECT_EQ(State::GetJsonProperty(StateKeys::accessoriesPurchased, Json::Object()), purchases);
  }
}
