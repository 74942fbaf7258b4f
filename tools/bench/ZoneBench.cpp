// Measures the learning zone of a child with a year of work: how long its path takes to appear, and a frame while it
// scrolls.
#include "Measure.h"
#include "badges/BadgeManager.h"
#include "badges/pages/BadgesView.h"
#include "engine/objects/Stage.h"
#include "learningzone/LearningZone.h"
#include "social/MyFriends.h"
#include "social/MyFriendsInitialData.h"
#include "state/document/CurrentStateManager.h"

namespace {

Ref<LearningZone> OpenZone(BenchedApp& app) {
  app.Open("MainMenu");
  return Stage::Scene().GetInSubtree<LearningZone>(true);
}

void LoadZone(benchmark::State& state) {
  BenchedApp app;
  const Ref<LearningZone> zone = OpenZone(app);
  MeasureLongest(state, [&] {
    Task<void> load = zone->OnLoad();
    app.Frame();
    if (!load.IsDone()) throw std::runtime_error("the task didn't finish straight away");
  });
}

void ScrollZone(benchmark::State& state) {
  BenchedApp app;
  const Ref<LearningZone> zone = OpenZone(app);
  MeasureFrames(state, app,
                [&](int frame) { zone->learningPath->scrollView->SetHorizontalPosition(1 - float(frame) * 0.002f); });
}

// Measures the processor time of all threads, including the graphics driver's, for a frame in which nobody touches
// anything. Only the character, today's nodes, the path to them and the signs in the background move. 16.7 ms would
// keep a whole core busy.
void ZoneAtRestProcessorTime(benchmark::State& state) {
  BenchedApp app;
  OpenZone(app);
  app.Wait(10);  // by then, all signs are moving
  MeasureFrames(state, app, [](int) {});
  state.counters["ms"] = state.counters["processor"];
}

void OpenAndSearchAssignments(benchmark::State& state) {
  BenchedApp app;
  const Ref<LearningZone> zone = OpenZone(app);
  MeasureLongest(state, [&] {
    zone->addAssignmentPopup->Show();
    app.Frame();
    zone->addAssignmentPopup->UpdateSearch("a");
    app.Frame();
  });
  app.Wait(1);  // until the popup is fully visible, because the app saves a picture at the end
}

// --- The other pages of the menu, as full as they get: how long each takes to appear, and a picture while it scrolls

void OpenEveryBadge() {
  BadgeManager::CheckBadgesAreLoaded();
  Json entries = Json::List();
  for (const Badge& badge : BadgeManager::badges)
    entries.Add(Json::Object({{"id", badge.id}, {"progress", 100}, {"achieved", "2026-01-05 10:00:00"}}));
  CurrentStateManager::SetJsonProperty(StateKeys::badges, entries);
  const auto page = Stage::Scene().GetInSubtree<BadgesView>(true);
  page->object->SetActive(true);
  BadgeManager::badgeCategoryToShow = "games";
  page->OnShow();
}

Ref<MyFriends> FriendsOfAFullClass() {
  const auto friends = Stage::Scene().GetInSubtree<MyFriends>(true);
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
  BenchedApp app;
  OpenZone(app)->object->SetActive(false);
  MeasureLongest(state, [&] {
    open();
    app.Frame();
  });
}

void OpenPage(BenchedApp& app, void (*open)()) {
  OpenZone(app)->object->SetActive(false);
  open();
  app.Wait(2);
}

void ScrollMenuPage(benchmark::State& state, void (*open)()) {
  BenchedApp app;
  OpenPage(app, open);
  const auto list = Stage::Scene().GetInSubtree<ScrollView>();
  MeasureFrames(state, app, [&](int frame) { list->SetVerticalPosition(1 - float(frame) * 0.004f); });
}

void PicturesAtRest(benchmark::State& state, void (*open)()) {
  BenchedApp app;
  OpenPage(app, open);
  for (auto _ : state) state.counters["pictures"] = app.PicturesAtRest();
}

#define MENU_PAGE(name, open)                                     \
  BENCHMARK_CAPTURE(ShowMenuPage, name, open)->Iterations(1);     \
  BENCHMARK_CAPTURE(ScrollMenuPage, name, open)->Iterations(200); \
  BENCHMARK_CAPTURE(PicturesAtRest, name, open)->Iterations(1)
MENU_PAGE(badges, OpenEveryBadge);
MENU_PAGE(feed, OpenFeed);
MENU_PAGE(folders, OpenFolders);

BENCHMARK(OpenAndSearchAssignments)->Iterations(1);
BENCHMARK(LoadZone)->Iterations(5);
BENCHMARK(ScrollZone)->Iterations(200);
BENCHMARK(ZoneAtRestProcessorTime)->Iterations(300);

}  // namespace
