#include <gtest/gtest.h>

#include "core/Deployment.h"
#include "engine/scenes/HostPage.h"
#include "localisation/ILocalizationManager.h"
#include "login/LoginTest.h"
#include "support/EnglishTexts.h"

// The app is embedded in a web page, which signs Sam in.
class EmbeddedTest : public LoginTest {
 protected:
  ~EmbeddedTest() {
    HostPage::Use(nullptr);
    Deployment::Get().embeddingPages.clear();
  }
  void OpenWithState(const std::string& product, const std::string& state) {
    GoOnline();
    backend->SetState(101, state);
    Deployment::Get().embeddingPages = {page.origin};
    HostPage::Use(&page);
    page.sent.push_back(
        {page.origin, R"({"call":"WebLogin","data":{"username":"sam7","apiToken":"token-101","userType":4}})"});
    Open(product);
  }
  int64_t ZoneNotificationCount() {
    return std::ranges::count(page.received, R"({"call":"NotifyLearningZoneHasLoaded","data":{}})");
  }

  HostPage::FakePage page = {.origin = "https://school.example"};
};

TEST_F(EmbeddedTest, PageIsNotifiedOnceANewChildHasChosenACurriculum) {
  OpenWithState("english", "{}");
  ASSERT_TRUE(app->Find("curriculumSelectionView")->IsActive());
  EXPECT_EQ(ZoneNotificationCount(), 0);
  Next();
  WaitForLoad();
  EXPECT_EQ(ZoneNotificationCount(), 1);
}

TEST_F(EmbeddedTest, NewChildDoesntGetAGuestsCurriculum) {
  Open("english");
  Tap("getStartedButton");
  Next();
  WaitForLoad();
  CloseFor(std::chrono::hours(1));
  OpenWithState("english", "{}");
  EXPECT_EQ(UserManager::student->username, "sam7");
  EXPECT_TRUE(app->Find("curriculumSelectionView")->IsActive());
}

TEST_F(EmbeddedTest, PageIsNotifiedStraightAwayIfTheChildHasACurriculum) {
  OpenWithState("maths", R"({"universal":{"countryCode":"usa"}})");
  EXPECT_EQ(ZoneNotificationCount(), 1);
}

TEST_F(EmbeddedTest, LanguageFollowsTheChildNotTheBrowser) {
  const ScopedLanguage languageOfBrowser("es-ES");
  OpenWithState("maths", R"({"universal":{"countryCode":"usa"}})");
  EXPECT_EQ(ILocalizationManager::CurrentLanguage(), "en-US");
}
