// A child on a new device, without a backend and without an account.
#include <gtest/gtest.h>

#include "data/StudentDAO.h"
#include "engine/scenes/Scenes.h"
#include "engine/storage/Settings.h"
#include "flow/AppDelegate.h"
#include "state/CurrentStateManager.h"
#include "state/UserManager.h"
#include "support/WholeApp.h"

class GuestTest : public testing::TestWithParam<std::string> {};
INSTANTIATE_TEST_SUITE_P(Products, GuestTest, testing::Values("maths", "english", "tables", "spell"));

TEST_P(GuestTest, BeginsWithoutAnAccountAndFindsEverythingAfterARestart) {
  WholeApp app(GetParam());
  app.Tap("getStartedButton");
  app.Wait(1);
  if (GetParam() == "maths") {  // asks for the region first
    app.Tap("nextButton");
    app.Wait(1);
    EXPECT_EQ(Settings::GetText("region"), "uk");
  }
  app.Tap("curriculumSelectionView/form/content/dropdown/Dropdown List/rows/content/row1");  // Scotland
  app.Tap("nextButton");
  app.WaitForScene("MainMenu");
  CurrentStateManager::AddStars(5);

  app.Restart();
  EXPECT_EQ(Scenes::Active(), "MainMenu");
  ASSERT_TRUE(UserManager::student);
  EXPECT_EQ(UserManager::student->username, "Guest");
  EXPECT_EQ(UserManager::student->first_name, std::nullopt);
  EXPECT_EQ(CurrentStateManager::GetJsonProperty("points", "versioned", 0), 5);
  EXPECT_EQ(CurrentStateManager::GetJsonProperty("countryCode", "universal", ""), "sco");
}

// Whoever taps on "Get started" must not delete what others have done here.
TEST(GetStartedTest, ForgetsTheGuestAndTheSettingsButNoPupil) {
  WholeApp app("english");
  Student pupil = {.id = 7, .username = "mia", .first_name = "Mia", .api_token = "token"};
  Student guest = {.username = "Guest", .api_token = " "};
  StudentDAO::Instance->InsertOrUpdateStudent(pupil, false);
  StudentDAO::Instance->InsertOrUpdateStudent(guest, false);
  Settings::SetText("ParentFirstName", "Pat");
  const std::string version = Settings::GetText("databaseVersion");

  app.Tap("getStartedButton");
  EXPECT_TRUE(StudentDAO::Instance->GetStudentFromUsername("mia"));
  EXPECT_FALSE(StudentDAO::Instance->GetStudentFromUsername("Guest"));
  EXPECT_FALSE(Settings::Has("ParentFirstName"));
  EXPECT_EQ(Settings::GetNumber("AppOpened"), 1);
  EXPECT_NE(version, "");
  EXPECT_EQ(Settings::GetText("databaseVersion"), version);
}
