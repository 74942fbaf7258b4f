// Tests that every button and page leads somewhere, never to an empty screen.
#include "DemoChild.h"
#include "driver/ShownElements.h"
#include "learningzone/panels/LZMessageManager.h"
#include "login/signup/SignUpManager.h"

namespace {

class EveryWay : public DemoChild {
 protected:
  void TapAllThatIsOffered(const std::string& child) {
    GoHome();
    const std::set<std::string> zone = ShownTexts();
    auto expectNews = [&](const std::string& way) {
      app->Wait(1);
      WaitForLoad();
      app->Picture(fmt::format("way-{}-{}-{}", product, child, way));
      const auto news = std::ranges::count_if(ShownTexts(), [&](const auto& text) { return !zone.contains(text); });
      EXPECT_GE(news, 2) << way << " shows the " << child << " nothing but a title";
      const bool isPage = Scenes::Active() == "MainMenu" && !Menu()->learnView->IsShown();
      if (!isPage) return GoHome();
      Menu()->OpenLearningZone();
      app->Wait(2);
    };
    auto tip = [] { return Stage::Scene().GetInSubtree<LZMessageManager>(true)->messageAreaButton; };
    EXPECT_EQ(tip()->object->IsActive(), child != "guest");  // a tip is about rewards or badges, which guests don't get
    if (tip()->object->IsActive()) {
      app->Tap(tip());
      expectNews("tip");
    }
    for (const std::string& entry : MenuEntries()) {
      if (entry == "learnMenuButton") continue;
      app->Tap(Zone()->mainMenuButton);
      app->Wait(0.5);
      Tap(entry);
      expectNews(entry);
    }
    for (const std::string& exercise : OfferedExercises()) {
      TapNode(exercise);
      expectNews(exercise);
    }
  }

 private:
  void GoHome() {
    Enter("MainMenu");
    for (const Ref<ChoiceModal>& prompt : Stage::Scene().GetAllInSubtree<ChoiceModal>()) prompt->ClosePopup(false);
    SignUpManager::Instance->HideAllViews();
    FollowTour();
  }
  static std::set<std::string> ShownTexts() {
    std::set<std::string> texts;
    for (const ScreenCheck::ShownGraphic& shown : ScreenCheck::ListShownElements().graphics)
      if (const auto text = shown.graphic->object->Get<Text>(); text && shown.isSeen && !text->GetText().empty())
        texts.insert(text->GetText());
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
