// Opens the main menu for a signed-in child, on a device with the fixed content of one product. Saves pictures if the
// environment variable PICTURES names a folder.
#pragma once

#include "../scheduling/SchedulingFixture.h"
#include "engine/objects/Stage.h"
#include "engine/values/culture/Culture.h"
#include "learningzone/LearningZone.h"
#include "learningzone/path/LZUpcomingExercise.h"
#include "network/NetworkManager.h"
#include "state/progress/Days.h"
#include "state/progress/StreakSaverManager.h"
#include "support/AppDriver.h"
#include "support/backend/TestBackend.h"

class ZoneFixture : public SchedulingFixture {
 protected:
  // The numbers of these exercises in the child's document
  enum ExerciseType {
    historical = 0,
    xADay = 1,
    newThisWeek = 2,
    addedExtra = 3,
    revise = 5,
    words = 6,
    trickyQuestions = 7,
    learn = 9,
    challenge = 10,
    assessment = 15
  };

  AppDriver app;
  Ref<LearningZone> zone;
  std::string nextScene;
  bool isOnline = false;

  ZoneFixture() {
    SceneParameters::lastScene = "Login";
    SceneParameters::loader = [this](const std::string& scene) { nextScene = scene; };
  }
  ~ZoneFixture() {
    SceneParameters::loader = nullptr;
    SceneParameters::sceneLoading = false;
  }

  static void MarkTourAsSeen() {
    CurrentStateManager::SetJsonProperty("walkthroughsCompleted", Json::Object({{"learningZone", true}}), "universal");
  }
  // Gives the child a streak that ended three days ago, and a streak saver.
  static constexpr int streakBeforeMissedDays = 5;
  void MissDaysWithASaver() {
    StreakSaverManager::SetStreakSavers(1);
    const int64_t lastDay = Days::Today() - 3;
    const int64_t firstDay = lastDay - streakBeforeMissedDays + 1;
    const Json streak =
        Json::Object({{"currentStreak", streakBeforeMissedDays}, {"start", firstDay}, {"workLastDone", lastDay}});
    CurrentStateManager::SetJsonProperty("streakMaths", streak, "universal");
  }
  // Opens the main menu, as at the app's next launch.
  void Open(double seconds = 4) {
    nextScene.clear();
    SceneParameters::sceneLoading = false;
    const std::optional<Student> child = UserManager::student;
    if (!UserManager::Instance) InstantiateLasting({"state/UserManager"});
    UserManager::student = child;
    if (!NetworkManager::Instance) InstantiateLasting({"network/NetworkManager"});
    NetworkManager::Instance->internetIsAvailable = isOnline;
    Scenes::SetList({{"MainMenu", "app/MainMenu"}});
    Scenes::Load("MainMenu");
    app.Frame();
    app.Wait(seconds);
    zone = Stage::Scene().GetInSubtree<LearningZone>(true);
  }
  void Picture(const std::string& name) { app.PictureInAllShapes(name); }

  // Sets the last days of work, newest first: {{xADay, newThisWeek}, {words}} is two exercises today and one yesterday.
  // The child got 7 of 10 points in each of them, and took 61 seconds.
  static void SetWork(const std::vector<std::vector<int>>& days) {
    Json records = Json::List();
    for (size_t i = 0; i < days.size(); ++i) {
      const int64_t start = Days::TodayStart() - int64_t(i) * Days::length;
      Json exercises = Json::List();
      for (int type : days[i]) {
        exercises.Add(
            Json::Object({{"exerciseTypeId", type}, {"points", 7}, {"questionCount", 10}, {"timeSpent", 61}}));
      }
      records.Add(Json::Object({{"unixTimestamp", start},
                                {"date", Culture::Invariant().FormatDate(FromUnixSeconds(start))},
                                {"exercises", exercises}}));
    }
    Set("workDuringWeek", records);
  }
  // Returns the keys of today's nodes from the top down, assignments first.
  std::string OfferedExercises() const {
    std::string keys;
    for (const Ref<SceneObject>& node : zone->availableExercises) {
      const std::string key = node->Get<LZUpcomingExercise>()->exercise.Name();
      if (node->ActiveSelf() && key != "addAnExtra") keys += (keys.empty() ? "" : " ") + key;
    }
    return keys;
  }
  void TapNode(const std::string& exercise) {
    for (const Ref<SceneObject>& node : zone->availableExercises) {
      const bool isWanted = node->Get<LZUpcomingExercise>()->exercise.Name() == exercise;
      if (isWanted) return node->GetInSubtree<Button>()->Press();
    }
    ADD_FAILURE() << "no node " << exercise;
  }
};
