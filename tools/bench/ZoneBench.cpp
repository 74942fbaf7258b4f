// The learning zone of a child with a year of work: how long until its path stands, and what a picture costs while it
// scrolls.
#include <benchmark/benchmark.h>

#include <ctime>
#include <filesystem>

#include "badges/BadgeManager.h"
#include "badges/pages/BadgesView.h"
#include "core/BuildSettings.h"
#include "engine/assets/Catalogue.h"
#include "engine/objects/Stage.h"
#include "engine/scenes/Application.h"
#include "engine/scenes/Scenes.h"
#include "engine/storage/DataFolder.h"
#include "learningzone/LearningZone.h"
#include "localisation/ILocalizationManager.h"
#include "network/NetworkManager.h"
#include "social/MyFriends.h"
#include "social/MyFriendsInitialData.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"
#include "state/work/Days.h"

namespace {

// The app keeps 28 days: six exercises on each.
void SignInWithAYearOfWork() {
  UserManager::student = Student{.id = 5, .username = "annlee", .first_name = "Ann", .api_token = " "};
  CurrentStateManager::currentState = CurrentStateManager::GenerateNewCurrentState();
  Json days = Json::List();
  for (int day = 0; day < 28; day++) {
    Json exercises = Json::List();
    for (int type : {1, 2, 7, 14, 1, 3}) {
      exercises.Add(
          Json::Object({{"exerciseTypeId", type}, {"topic", 1001 + day}, {"points", 9}, {"questionCount", 10}}));
    }
    days.Add(Json::Object({{"unixTimestamp", Days::TodayStart() - day * Days::length}, {"exercises", exercises}}));
  }
  for (auto& [name, value] :
       {std::pair("workDuringWeek", days), {"kelvraAge", Json("8.1")}, {"assessmentDone", Json(true)}}) {
    CurrentStateManager::SetJsonProperty(name, value, "versioned");
  }
  CurrentStateManager::SetJsonProperty(StateKeys::walkthroughsCompleted, Json::Object({{"learningZone", true}}));
}

struct ZoneOnScreen {
  std::filesystem::path folder = "build/bench-zone";
  std::unique_ptr<Application> app;
  Ref<LearningZone> zone;

  ZoneOnScreen() {
    std::filesystem::remove_all(folder);
    DataFolder::Use(folder);
    Assets::Open("build/content");
    Layouts::SetFolder("src");
    BuildSettings::Instance->productId = 1;
    ILocalizationManager::InitializeAsync();
    app = std::make_unique<Application>(Application::Options{"bench", 1280, 727, Window::Kind::Offscreen});
    for (const char* manager : {"data/DatabaseManager", "state/UserManager", "network/NetworkManager"}) {
      InstantiateLasting({manager});
    }
    NetworkManager::Instance->internetIsAvailable = false;
    SignInWithAYearOfWork();
    Scenes::SetList({{"MainMenu", "app/MainMenu"}});
    Scenes::Load("MainMenu");
    for (int i = 0; i < 240; i++) app->RunFrame(1 / 60.0);
    zone = Stage::Scene().GetBelow<LearningZone>(true);
  }
  ~ZoneOnScreen() {
    app.reset();
    UserManager::student.reset();
    CurrentStateManager::currentState = {};
    *BuildSettings::Instance = {};
    std::filesystem::remove_all(folder);
  }
};

void LoadZone(benchmark::State& state) {
  ZoneOnScreen screen;
  for (auto _ : state) {
    Task<void> load = screen.zone->OnLoad();
    screen.app->RunFrame(1 / 60.0);
    if (!load.IsDone()) state.SkipWithError("it waits for something");
  }
  state.counters["nodes"] = double(screen.zone->completedExercises.size());
}

void ScrollZone(benchmark::State& state) {
  ZoneOnScreen screen;
  float x = 0;
  for (auto _ : state) {
    x = x > 1 ? 0 : x + 0.002f;
    screen.zone->scrollView->SetHorizontalPosition(x);
    screen.app->RunFrame(1 / 60.0);
  }
}

// With the whole main menu, as after an exercise.
void OpenMainMenu(benchmark::State& state) {
  ZoneOnScreen screen;
  for (auto _ : state) {
    Scenes::Load("MainMenu");
    for (bool isThere = false; !isThere;) {
      screen.app->RunFrame(1 / 60.0);
      auto zone = Stage::Scene().GetBelow<LearningZone>(true);
      isThere = zone && zone->sceneLoaded;
    }
  }
}

void OpenAndSearchAssignments(benchmark::State& state) {
  ZoneOnScreen screen;
  screen.zone->addAssignmentPopup->Show();
  for (auto _ : state) {
    screen.zone->addAssignmentPopup->GetConcepts();
    screen.zone->addAssignmentPopup->UpdateSearch("a");
    screen.app->RunFrame(1 / 60.0);
  }
}

// --- The other pages of the menu, as full as they get: how long until each stands, and a picture while it scrolls

void OpenEveryBadge() {
  BadgeManager::CheckBadgesAreLoaded();
  Json entries = Json::List();
  for (const Badge& badge : BadgeManager::badges)
    entries.Add(Json::Object({{"id", badge.id}, {"progress", 100}, {"achieved", "2026-01-05 10:00:00"}}));
  CurrentStateManager::SetJsonProperty(StateKeys::badges, entries);
  const auto page = Stage::Scene().GetBelow<BadgesView>(true);
  page->object->SetActive(true);
  BadgeManager::badgeCategoryToShow = "games";
  page->OnShow();
}

Ref<MyFriends> FriendsOfAFullClass() {
  const auto friends = Stage::Scene().GetBelow<MyFriends>(true);
  const auto data = friends->object->Get<MyFriendsInitialData>();
  data->leaderboardData.assign(35, {.id = 1, .first_name = "Noah", .last_name = "Okafor"});
  data->eventData.assign(100, {.user_id = 1, .created_at = "2026-01-05", .message = "Noah has earned a new badge"});
  friends->object->SetActive(true);
  friends->DestroyContents();
  return friends;
}
void OpenFeed() { FriendsOfAFullClass()->newsfeedCallback->Invoke(); }
void OpenFolders() { FriendsOfAFullClass()->secretFilesCallback->Invoke(); }

void ShowMenuPage(benchmark::State& state, void (*open)()) {
  ZoneOnScreen screen;
  screen.zone->object->SetActive(false);
  for (auto _ : state) {
    open();
    screen.app->RunFrame(1 / 60.0);
  }
}

void ScrollMenuPage(benchmark::State& state, void (*open)()) {
  ZoneOnScreen screen;
  screen.zone->object->SetActive(false);
  open();
  const auto list = Stage::Scene().GetBelow<ScrollView>();
  float y = 0;
  for (auto _ : state) {
    y = y > 1 ? 0 : y + 0.002f;
    list->SetVerticalPosition(y);
    screen.app->RunFrame(1 / 60.0);
  }
}

BENCHMARK_CAPTURE(ShowMenuPage, badges, OpenEveryBadge)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(ShowMenuPage, feed, OpenFeed)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(ShowMenuPage, folders, OpenFolders)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(ScrollMenuPage, badges, OpenEveryBadge)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(ScrollMenuPage, feed, OpenFeed)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(ScrollMenuPage, folders, OpenFolders)->Unit(benchmark::kMillisecond);

// Of all the driver's threads, for one frame in which only today's nodes pulse: 16.7 ms would be a whole core.
void ZoneAtRestProcessorTime(benchmark::State& state) {
  ZoneOnScreen screen;
  const std::clock_t start = std::clock();
  for (auto _ : state) {
    screen.app->RunFrame(1 / 60.0);
    screen.app->GetWindow().WaitForDriver();
  }
  state.counters["best_ms"] = 1000.0 * double(std::clock() - start) / CLOCKS_PER_SEC / double(state.iterations());
}

BENCHMARK(ZoneAtRestProcessorTime);
BENCHMARK(OpenAndSearchAssignments)->Unit(benchmark::kMillisecond);
BENCHMARK(OpenMainMenu)->Unit(benchmark::kMillisecond);
BENCHMARK(LoadZone)->Unit(benchmark::kMillisecond);
BENCHMARK(ScrollZone)->Unit(benchmark::kMillisecond);

}  // namespace
