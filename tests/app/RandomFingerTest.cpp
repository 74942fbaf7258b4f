// A finger that taps, drags and types at random, in every scene. Nothing may crash or log an error, and there is no
// screen on which nothing takes a tap.
#include <random>

#include "SignedUpChild.h"
#include "app/SceneList.h"
#include "core/BuildSettings.h"
#include "driver/ShownThings.h"
#include "engine/scenes/Siblings.h"

namespace {

class RandomFinger : public SignedUpChild {
 protected:
  std::mt19937 chance{11};

  RandomFinger() { Siblings::SetFolder(nowhere.path); }
  ~RandomFinger() { Siblings::SetFolder({}); }

  void Act(int actions) {
    for (int idle = 0; actions > 0 && !HasFailure(); --actions) {
      const std::vector<Vec2> targets = Targets();
      idle = targets.empty() ? idle + 1 : 0;
      ASSERT_LT(idle, 30) << "nothing takes a tap in " << Scenes::Active();
      if (targets.empty()) app->Wait(1);
      else ActOnce(targets);
    }
  }

 private:
  TemporaryFolder nowhere;

  int Below(size_t count) { return int(chance() % count); }
  Vec2 Anywhere() { return {float(Below(size_t(Stage::Size().x))), float(Below(size_t(Stage::Size().y)))}; }

  static std::vector<Vec2> Targets() {
    const ScreenCheck::ShownThings things = ScreenCheck::ListShownThings();
    std::vector<Vec2> targets;
    for (const ScreenCheck::ShownControl& control : things.controls) {
      if (control.object->name == "signOutButton") continue;  // the finger could not sign in again
      for (size_t graphic : control.graphics) {
        const Rect box = ScreenCheck::Common(things.graphics[graphic].box, {0, 0, Stage::Size().x, Stage::Size().y});
        if (!things.graphics[graphic].catchesTouches || box.width <= 0 || box.height <= 0) continue;
        targets.push_back(box.Centre());
        break;
      }
    }
    return targets;
  }

  void ActOnce(const std::vector<Vec2>& targets) {
    auto target = [&] { return Below(8) == 0 ? Anywhere() : targets[Below(targets.size())]; };
    const Vec2 place = target();
    switch (Below(10)) {
      case 0:
      case 1: app->Drag(place, target()); break;
      case 2: app->Type(std::string(1, "ae5 7t."[Below(7)])); break;
      case 3: app->Tap(place); [[fallthrough]];  // twice
      default: app->Tap(place);
    }
    app->Wait(Below(4) == 0 ? 0.5 : 0.05);
  }
};

}  // namespace

FOR_EVERY_PRODUCT(RandomFinger)

TEST_P(RandomFinger, BreaksNothing) {
  ASSERT_NO_FATAL_FAILURE(SignUpAndBegin());
  State::AddStars(3000);
  BuildSettings::Instance->enableGamesAccess = true;
  for (const SceneEntry& scene : ScenesOfThisBuild()) {
    // The others need what the scene before hands them.
    const std::set<std::string> fromTheMenu = {"Splash",
                                               "Login",
                                               "NetworkDiagnostics",
                                               "ConceptExplanation",
                                               "ScrollingConceptExplanation",
                                               "ExerciseIntro",
                                               "Questions",
                                               "Results",
                                               "ResultsBaseline"};
    if (fromTheMenu.contains(scene.name)) continue;
    SCOPED_TRACE("from " + scene.name);
    for (int visit = 0; visit < (scene.name == "MainMenu" ? 4 : 1); ++visit) {
      WaitForLoad();
      SceneParameters::LoadScene(scene.name);
      WaitForLoad();
      ASSERT_NO_FATAL_FAILURE(Act(150));
    }
  }
  for (const char* exercise : product == "tables"  ? std::vector{"learn"}
                              : product == "spell" ? std::vector{"words", "revise"}
                                                   : std::vector{"newThisWeek", "xADay"}) {
    SCOPED_TRACE(exercise);
    WaitForLoad();
    SceneParameters::LoadScene("ExerciseIntro", {.exercise = exercise});
    WaitForLoad();
    ASSERT_NO_FATAL_FAILURE(StartFromIntro());
    ASSERT_NO_FATAL_FAILURE(Act(250));
  }
}
