// A tour of each product, by finger alone and against the local services. The screen is checked at each stop, in all
// three shapes of window.
#include "SignedUpChild.h"

namespace {

struct Sights {
  std::string firstExercise, world, worldsExit;
  std::vector<std::string> welcome;  // the buttons that a first visit to the world asks for
};

const std::map<std::string, Sights> sights = {
    {"maths", {"newThisWeek", "Pet", "exitButton", {"saveButton", "okButton"}}},
    {"english", {"newThisWeek", "MyTravels", "MyTravels/backButton", {"okButton", "closeButton"}}},
    {"tables", {"learn", "Panda", "exitButton", {"okButton"}}},
    {"spell", {"words", "Wizard", "exitButton", {"primaryButton"}}}};

class Tour : public SignedUpChild {
 protected:
  bool wantsHelp = false;

  void Stop(const std::string& name) {
    app->PictureInAllShapes(fmt::format("tour-{}-{:02}-{}", product, ++stops, name));
  }
  void Picture(const std::string& name) override {
    if (!name.starts_with("question-") || !wantsHelp) return;
    if (++questionsSeen == 3) UseHelpAndTools();  // the first ones have their tips
  }
  void OpenPage(const std::string& button) {
    if (!app->Find("drawer")->IsActive()) TapShown("mainMenuButton");
    Tap(button);
    app->Wait(2);
    Stop(button);
    for (int i = 0; i < 20 && app->Find("BadgesRedesignView/badgeModal")->IsActive(); ++i) {  // those that are new
      TapShown("closeButton");
      app->Wait(1);
    }
  }
  // Of several with this name.
  void TapShown(const std::string& name) {
    for (const Ref<Button>& button : Stage::Scene().GetAllBelow<Button>())
      if (button->object->name == name && button->object->IsActive()) return app->Tap(button), app->Wait(1);
    FAIL() << "no " << name << " is shown";
  }
  void LeaveBy(const std::string& button) {
    TapAndWait(button);
    ASSERT_EQ(Scenes::Active(), "MainMenu");
  }

 private:
  int stops = 0, questionsSeen = 0;

  void UseHelpAndTools() {
    Tap("helpButton");
    Stop("help");
    Tap("Sidebar/ExitButton");
    Tap("tab");
    Tap("toolsButton");
    app->Stroke({Vec2(700, 500), Vec2(900, 600), Vec2(1000, 450)});
    Stop("tools");
    Tap("exitToolsButton");
  }
};

}  // namespace

FOR_EVERY_PRODUCT(Tour)

TEST_P(Tour, LeadsFromTheSignUpThroughAnExerciseToTheWorldAndEveryPage) {
  const Sights& sight = sights.at(GetParam());
  ASSERT_NO_FATAL_FAILURE(SignUpAndBegin());
  Stop("zone");
  wantsHelp = true;
  ASSERT_NO_FATAL_FAILURE(DoExercise(sight.firstExercise));
  PutNewsAway();

  OpenPage("starsMenuButton");
  TapAndWait("petButton");
  ASSERT_EQ(Scenes::Active(), sight.world);
  for (const std::string& button : sight.welcome) TapShown(button);
  Stop("world");
  ASSERT_NO_FATAL_FAILURE(LeaveBy(sight.worldsExit));

  for (const char* page : {"rewardsMenuButton", "badgesMenuButton", "friendsMenuButton"}) OpenPage(page);
  OpenPage("settingsMenuButton");
}
