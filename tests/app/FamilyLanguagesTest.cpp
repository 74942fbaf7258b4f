// Siblings who share a tablet, but go to school in different countries.
#include "engine/values/Pattern.h"
#include "flow/menu/MainMenuNavigation.h"
#include "localisation/ILocalizationManager.h"
#include "login/signin/StudentTiles.h"
#include "settings/programme/WorkProgramme.h"
#include "support/EnglishTexts.h"
#include "support/GuestChild.h"

namespace {

class FamilyLanguages : public GuestChild {
 protected:
  FamilyLanguages() {
    product = "tables";
    family = {"íñigo", "begoña", "núñez"};
    GoOnline();
    GetStarted();
  }
  bool KnowsAnswer(const Question&) override { return true; }
  void Picture(const std::string& name) override {
    if (name == "results") EXPECT_EQ(TextOf("trophyName"), "Visitante");  // "guest" in Spanish
  }

  void SignUp() {
    OpenSettings();
    FillInSignUp();
  }
  void ChangeCurriculum(const std::string& country) {
    const auto programme = app->Get<WorkProgramme>("workProgrammePanel");
    programme->countrySelection->currentCountryCode = country;
    programme->SaveCurriculum();
    app->Wait(2);
  }
  void AddChild(const std::string& name, const std::string& country) {
    app->Get<StudentTiles>("studentTilesView")->CreateNewStudent();  // skips the parental gate
    app->Wait(3);
    TypeInto("createChildView/form/content/firstNameInput", name);
    Next();
    WaitForLoad();
    ChangeCurriculum(country);
  }
  void OpenPage(const std::string& entry) {
    Stage::Scene().GetInSubtree<MainMenuNavigation>()->drawer->Show();
    app->Wait(1);
    TapAndWait(entry);
  }
  void OpenPageWithoutNewBadges(const std::string& entry) {
    OpenPage(entry);
    const std::string newBadge = "BadgesRedesignView/badgeModal";
    while (app->Find(newBadge)->IsActive()) Tap(newBadge + "/card/closeButton");
  }
  void LogOut() {
    OpenPage("signOutButton");
    TapAndWait("MainMenu/choiceModal/modal/buttons/secondaryButton");
    EXPECT_EQ(ILocalizationManager::CurrentLanguage(), "es-ES");  // the device's language
  }
  void LogIn(size_t child) {
    app->Tap(app->Get<StudentTiles>("studentTilesView")->studentTiles.at(child));
    app->Wait(5);
    if (!backend) Tap("Login/choiceModal/modal/buttons/primaryButton");
    WaitForLoad();
    ASSERT_EQ(Scenes::Active(), "MainMenu");
  }

 private:
  const ScopedLanguage deviceLanguage{"es-ES"};
};

}  // namespace

TEST_F(FamilyLanguages, EachChildSeesTheirOwnLanguageEvenOffline) {
  SignUp();
  LogOut();
  AddChild("mei", "chn");
  LogOut();
  AddChild("amy", "eng");
  for (const bool isOnline : {true, false}) {
    CloseFor(std::chrono::hours(20));
    if (!isOnline) backend.reset();
    Open(product);
    const std::string languages[] = {"es-ES", "zh-CN", "en-GB"};
    for (size_t child = 0; child < std::size(languages); ++child) {
      ASSERT_NO_FATAL_FAILURE(LogIn(child));
      EXPECT_EQ(ILocalizationManager::CurrentLanguage(), languages[child]) << (isOnline ? "online" : "offline");
      LogOut();
    }
  }
}

TEST_F(FamilyLanguages, AlreadyOpenedPagesSwitchToTheNewCurriculumsLanguage) {
  ASSERT_NO_FATAL_FAILURE(DoFirstTable());
  FollowTour();
  SignUp();
  const char* pages[] = {"learnMenuButton",  "starsMenuButton",   "rewardsMenuButton",
                         "badgesMenuButton", "friendsMenuButton", "settingsMenuButton"};
  for (const char* page : pages) OpenPageWithoutNewBadges(page);

  ChangeCurriculum("chn");
  const Pattern latinWord("[a-z]{3}");
  for (const char* page : pages) {
    OpenPageWithoutNewBadges(page);
    for (const Ref<Text>& text : app->Find("MainMenu/views")->GetAllInSubtree<Text>()) {
      const bool isChildsName = text->GetText().starts_with("Íñigo");
      if (isChildsName) continue;
      EXPECT_FALSE(latinWord.Find(text->GetText())) << page << ": " << text->object->Path() << ": " << text->GetText();
    }
  }
}
