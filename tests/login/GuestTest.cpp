// Tests a child on a new device, without a backend or an account.
#include "engine/objects/Stage.h"
#include "flow/AppDelegate.h"
#include "flow/overlays/OfflineFlag.h"
#include "localisation/ILocalizationManager.h"
#include "login/LoginTest.h"
#include "login/signin/LoginStudent.h"
#include "support/EnglishTexts.h"

class GuestTest : public LoginTest, public testing::WithParamInterface<std::string> {};
INSTANTIATE_TEST_SUITE_P(Products, GuestTest, testing::Values("maths", "english", "tables", "spell"));

TEST_P(GuestTest, StartsWithoutAnAccountAndKeepsEverythingAfterARestart) {
  Open(GetParam());
  Tap("getStartedButton");
  if (GetParam() == "maths") {  // maths asks for the region first
    Next();
    EXPECT_EQ(StoredSettings::GetText("region"), "uk");
  }
  Tap("curriculumSelectionView/form/content/dropdown/Dropdown List/rows/content/row1");  // Scotland
  Next();
  WaitForLoad();
  ASSERT_EQ(Scenes::Active(), "MainMenu");
  State::AddStars(5);

  CloseFor(std::chrono::days(1));
  Open(GetParam());
  EXPECT_EQ(Scenes::Active(), "MainMenu");
  ASSERT_TRUE(UserManager::student);
  EXPECT_EQ(UserManager::student->username, "Guest");
  EXPECT_EQ(UserManager::student->first_name, std::nullopt);
  EXPECT_EQ(State::GetJsonProperty("points", productSection, 0), 5);
  EXPECT_EQ(State::GetJsonProperty("countryCode", "universal", ""), "sco");
}

// Some web sites offer the app without accounts.
TEST_F(LoginTest, NothingAsksForAnAccountIfThereAreNone) {
  Deployment::Get().hasAccounts = false;
  Open("english");
  for (const char* button : {"loginButton", "classCodeButton"}) EXPECT_FALSE(app->Find(button)->IsActive()) << button;
  Tap("getStartedButton");
  Next();
  WaitForLoad();
  EXPECT_FALSE(OfflineFlag::Instance->offlineFlagButton->object->ActiveSelf())
      << "without accounts, it doesn't matter that the app is offline";
  Tap("LearnView/mainMenuButton");
  for (const char* button : {"friendsMenuButton", "rewardsMenuButton"})
    EXPECT_FALSE(app->Find(button)->IsActive()) << button;
  NetworkManager::Instance->internetIsAvailable = true;  // online, guests usually have to sign up to see the settings
  Tap("settingsMenuButton");
  EXPECT_TRUE(app->Find("accessibilityPanel")->IsActive()) << "the settings must open without a sign-up";

  app->MoveToBackground();
  app->MoveToForeground("app://classcode");
  app->Wait(8);
  EXPECT_EQ(Scenes::Active(), "MainMenu");
}

TEST_F(LoginTest, CurriculumChosenInTheMenuChangesTheLanguageImmediately) {
  // The guest on this device has no curriculum yet, so the main menu asks for it.
  Open("maths");
  Student guest = {.username = "Guest", .first_name = "", .api_token = " "};
  StudentDAO::Instance->InsertOrUpdateStudent(guest, /*updateJsonProperties=*/false);
  StoredSettings::SetText("loginState", "signup");
  CloseFor(std::chrono::minutes(5));
  Open("maths");
  ASSERT_EQ(Scenes::Active(), "MainMenu");

  Tap("curriculumSelectionView/form/content/dropdown/Dropdown List/rows/content/row5");  // Ireland
  Next();
  EXPECT_EQ(State::GetJsonProperty("countryCode", "universal", ""), "roi");
  EXPECT_EQ(ILocalizationManager::CurrentLanguage(), "en-IE");
  // Resets the locale, or it would still apply in the next test.
  AppDelegate::Instance->NullCurrentUserAsync();
}

TEST_F(LoginTest, GuestsTrophyIsInTheRightLanguage) {
  const ScopedLanguage portuguese("pt-BR");
  Open("tables");
  Tap("getStartedButton");
  Next();
  WaitForLoad();
  EXPECT_EQ(UserManager::NameOnTrophy(), "Visitante");
}

TEST_F(LoginTest, SchoolEmailLinkDependsOnTheRegion) {
  // This address must differ from the app's own, or the app would think that it's on the test server, where the link is
  // always visible.
  Deployment::Get().local.api = "test-server.example";
  Open("maths");
  const auto login = Stage::Scene().GetInSubtree<LoginStudent>(true);
  login->RegionChanged();
  EXPECT_TRUE(login->schoolEmailLink->ActiveSelf());
  Tap("getStartedButton");
  Tap("regionSelectionView/form/content/dropdown/Dropdown List/rows/content/row1");  // United States
  Next();
  EXPECT_EQ(StoredSettings::GetText("region"), "us");
  EXPECT_FALSE(login->schoolEmailLink->ActiveSelf());
}

// A grown-up's link interrupts the guest, who returns by tapping "Get started".
class InterruptedGuest : public LoginTest {
 protected:
  void EarnStarsUntilLinkOpens(const std::string& link, const std::string& ssoRequest = "") {
    Open("english");
    Tap("getStartedButton");
    Next();
    WaitForLoad();
    State::AddStars(5);
    UserManager::student->first_name = "Ben";
    State::SetJsonProperty(StateKeys::dateOfBirth, ToUnixSeconds(MakeDateTime(2018, 5, 4)));
    app->MoveToBackground();
    AppDelegate::Instance->ssoRequestType = ssoRequest;
    app->MoveToForeground(link);
    WaitForLoad();
  }
  // A teacher's link opens the page for the class code, and the back button there leads to the first screen.
  void ReturnToFirstScreen() { Tap("classCodeView/form/backButton"); }
  void ExpectToContinueFrom(const std::string& getStartedButton) {
    // In the meantime, another family signs up.
    StoredSettings::SetText("ChildFirstName", "Mia");
    StoredSettings::SetText("ChildDateOfBirth", "2015-01-31");
    StoredSettings::SetText("ParentFirstName", "Pat");

    Tap(getStartedButton);
    WaitForLoad();
    EXPECT_EQ(Scenes::Active(), "MainMenu");
    EXPECT_EQ(State::GetJsonProperty("points", productSection, 0), 5);
    // The guest's account will be created from these settings.
    EXPECT_EQ(StoredSettings::GetText("ChildFirstName"), "Ben");
    EXPECT_EQ(StoredSettings::GetText("ChildDateOfBirth"), "2018-05-04");
    EXPECT_FALSE(StoredSettings::Has("ParentFirstName"));
  }
};

TEST_F(InterruptedGuest, ContinuesAfterATeachersClassCode) {
  EarnStarsUntilLinkOpens("app://classcode");
  ReturnToFirstScreen();
  ExpectToContinueFrom("getStartedButton");
}

// The parent has tried to log in on the web page. Its link says that they have to sign up first, so a dialog offers to
// get started instead.
TEST_F(InterruptedGuest, ContinuesIfTheParentHasNoAccount) {
  EarnStarsUntilLinkOpens("app://parentssologin?error=0&auth=signup", /*ssoRequest=*/"login");
  ExpectToContinueFrom("Login/choiceModal/modal/buttons/primaryButton");
}

// The guest and a pupil share a school tablet, and the school doesn't know the pupil's date of birth.
TEST_F(InterruptedGuest, DoesntPassTheirBirthDateOnToAPupil) {
  const std::string linkOfPupil = "kelvraenglish://switchapp?user_type=student&username=sam7&api_token=token-101";
  GoOnline();
  backend->SetState(101, R"({"universal":{"countryCode":"eng"}})");
  EarnStarsUntilLinkOpens(linkOfPupil);
  ASSERT_EQ(UserManager::student->username, "sam7");

  // The guest has another turn, which stores their date of birth for the sign-up.
  FollowLink("app://classcode");
  ReturnToFirstScreen();
  ExpectToContinueFrom("getStartedButton");

  FollowLink(linkOfPupil);
  ASSERT_EQ(UserManager::student->username, "sam7");
  EXPECT_EQ(StoredSettings::GetText("ChildDateOfBirth"), "");
}

// Tapping "Get started" mustn't delete what others have done on this device.
TEST_F(LoginTest, GetStartedDeletesTheGuestAndTheirSettingsButNoPupil) {
  Open("english");
  Student pupil = {.id = 7, .username = "mia", .first_name = "Mia", .api_token = "token"};
  Student guest = {.username = "Guest", .api_token = " "};
  StudentDAO::Instance->InsertOrUpdateStudent(pupil, false);
  StudentDAO::Instance->InsertOrUpdateStudent(guest, false);
  StoredSettings::SetText("ParentFirstName", "Pat");

  Tap("getStartedButton");
  EXPECT_TRUE(StudentDAO::Instance->GetStudentFromUsername("mia"));
  EXPECT_FALSE(StudentDAO::Instance->GetStudentFromUsername("Guest"));
  EXPECT_FALSE(StoredSettings::Has("ParentFirstName"));
}

// Without these settings, the next launch would count as the very first one, and install the questions again.
TEST_F(LoginTest, GetStartedKeepsTheSettingsThatBelongToTheDevice) {
  Open("english");
  const int64_t launches = StoredSettings::GetNumber("AppOpened");
  const std::string version = StoredSettings::GetText("databaseVersion");
  ASSERT_EQ(launches, 1);
  ASSERT_NE(version, "");
  Tap("getStartedButton");
  EXPECT_EQ(StoredSettings::GetNumber("AppOpened"), launches);
  EXPECT_EQ(StoredSettings::GetText("databaseVersion"), version);
}

TEST_F(LoginTest, PupilWithTheUserNameGuestIsNotTreatedAsAGuest) {
  Open("english");
  Student mia = {.id = 7, .username = "guest", .first_name = "Mia", .api_token = "token", .json = R"({"english":{}})"};
  Student sam = {.id = 8, .username = "Guest", .first_name = "Sam", .api_token = "token", .json = R"({"english":{}})"};
  for (Student* pupil : {&mia, &sam}) StudentDAO::Instance->InsertOrUpdateStudent(*pupil, false);
  Tap("getStartedButton");
  EXPECT_FALSE(UserManager::student) << "anyone could use the account";
  for (int id : {7, 8}) EXPECT_TRUE(StudentDAO::Instance->GetStudentFromId(id)) << "the work is lost";
}
