// Tests that every button and page leads somewhere, never to an empty screen.
#include "DemoChild.h"
#include "driver/ShownElements.h"
#include "learningzone/panels/LZMessageManager.h"
#include "login/signup/SignUpManager.h"

namespace {

class EveryWay : public DemoChild {
 protected:
  // Taps the learning zone's tip, each entry of the menu and each node on the path.
  void TapAllThatIsOffered(const std::string& child) {
    GoHome();
    textsInZone = ShownTexts();

    const Ref<CTAButton> tip = Stage::Scene().GetInSubtree<LZMessageManager>(true)->messageAreaButton;
    const bool hasTip = tip->object->IsActive();
    EXPECT_EQ(hasTip, child != "guest");  // a tip is about rewards or badges, which guests don't get
    if (hasTip) {
      app->Tap(tip);
      ExpectNewTextsAndGoBack("tip", child);
    }
    for (const std::string& entry : MenuEntries()) {
      if (entry == "learnMenuButton") continue;
      app->Tap(Zone()->mainMenuButton);
      app->Wait(0.5);
      Tap(entry);
      ExpectNewTextsAndGoBack(entry, child);
    }
    for (const std::string& exercise : OfferedExercises()) {
      TapNode(exercise);
      ExpectNewTextsAndGoBack(exercise, child);
    }
  }

 private:
  std::set<std::string> textsInZone;

  // `tapped` and `child` are for pictures and messages.
  void ExpectNewTextsAndGoBack(const std::string& tapped, const std::string& child) {
    app->Wait(1);
    WaitForLoad();
    app->Picture(fmt::format("way-{}-{}-{}", product, child, tapped));
    auto isNew = [&](const std::string& text) { return !textsInZone.contains(text); };
    EXPECT_GE(std::ranges::count_if(ShownTexts(), isNew), 2)
        << tapped << " shows the " << child << " nothing but a title";

    const bool isMenuPage = Scenes::Active() == "MainMenu" && !Menu()->learnView->IsShown();
    if (!isMenuPage) return GoHome();
    Menu()->OpenLearningZone();
    app->Wait(2);
  }
  void GoHome() {
    Enter("MainMenu");
    for (const Ref<ChoiceModal>& prompt : Stage::Scene().GetAllInSubtree<ChoiceModal>()) prompt->ClosePopup(false);
    SignUpManager::Instance->HideAllViews();
    FollowTour();
  }
  static std::set<std::string> ShownTexts() {
    std::set<std::string> texts;
    for (const ScreenCheck::ShownGraphic& shown : ScreenCheck::ListShownElements().graphics) {
      const Ref<Text> text = shown.graphic->object->Get<Text>();
      if (text && shown.isSeen && !text->GetText().empty()) texts.insert(text->GetText());
    }
    return texts;
  }
};

}  // namespace

FOR_EVERY_PRODUCT(EveryWay)

TEST_P(EveryWay, EverySceneOpensForADemoChild) {
  StartDemo();
  ASSERT_EQ(Scenes::Active(), "Login");
  ASSERT_NO_FATAL_FAILURE(LogIn(familyChild));
  for (const SceneEntry& scene : ScenesOfThisBuild()) {
    if (scene.name == "Splash" || scene.name == "Login") continue;  // the test has already seen these
    Enter(scene.name);
    EXPECT_EQ(Scenes::Active(), scene.name);
    app->PictureInAllShapes(fmt::format("scene-{}-{}", product, scene.name));
  }
}

TEST_P(EveryWay, EveryMenuEntryAndNodeOpensForAFamilysChild) {
  StartDemo();
  ASSERT_NO_FATAL_FAILURE(LogIn(familyChild));
  TapAllThatIsOffered("family");
}

TEST_P(EveryWay, EveryMenuEntryAndNodeOpensForAPupil) {
  StartDemo();
  ASSERT_NO_FATAL_FAILURE(LogIn(pupil));
  TapAllThatIsOffered("pupil");
}

TEST_P(EveryWay, EveryMenuEntryAndNodeOpensForAGuest) {
  product = GetParam();
  GetStarted();
  app->UseLongFrames();
  TapAllThatIsOffered("guest");
}
