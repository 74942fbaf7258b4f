#include "FlowTest.h"
#include "flow/FlowConnections.h"
#include "flow/session/Logout.h"
#include "localisation/Terms.h"
#include "localisation/terms/login.h"
#include "state/progress/WorkRecordManager.h"
#include "ui/adultcheck/ParentalGate.h"

class LogoutTest : public FlowTest {
 protected:
  ~LogoutTest() {
    AppHooks::SignUpViewIsRequired = [] { return false; };
    AppHooks::ShowNextSignUpViewIfRequired = [] {};
  }
  void AskToLogOut() {
    Stage::Scene().GetInSubtree<Logout>()->ShowLogOutPopup();
    app->Wait(0.5);
  }
  std::string TextOf(const std::string& name) { return app->Find(name)->GetInSubtree<Text>()->GetText(); }
};

TEST_F(LogoutTest, WarnsAboutWorkThatWouldBeLost) {
  GoTo("MainMenu");
  struct Case {
    std::string name;
    bool needsSignUp, isOnline;
    std::string title, message, stayButton;
  };
  const std::string unnamed = " ";
  const Case cases[] = {
      {"Sam", false, true, "Log out", Terms::messageAreYouSureYouWantToSignOut(), "Stay"},
      {"Sam", false, false, "You are offline", Terms::messageOfflineLogout(), "Stay logged in"},
      {"Sam", true, true, Terms::messageAreYouSureYouWantToSignOut(),
       "To log in again, Sam needs a username and password. Without them, the work will be lost. "
       "Tap “Stay”, then make an account.",
       "Stay"},
      {unnamed, false, true, Terms::messageAreYouSureYouWantToSignOut(), Terms::messageLogOutNoAccount(), "Stay"}};
  for (const Case& expected : cases) {
    SCOPED_TRACE(expected.name + expected.title);
    Student student = Sam();
    student.first_name = expected.name;
    SignIn(student);
    NetworkManager::Instance->internetIsAvailable = expected.isOnline;
    AppHooks::SignUpViewIsRequired = [&] { return expected.needsSignUp; };
    bool hasContinuedSignUp = false;
    AppHooks::ShowNextSignUpViewIfRequired = [&] { hasContinuedSignUp = true; };

    AskToLogOut();
    EXPECT_EQ(TextOf("MainMenu/choiceModal/modal/heading/title"), expected.title);
    EXPECT_EQ(TextOf("MainMenu/choiceModal/modal/messages/messageText"), expected.message);
    EXPECT_EQ(TextOf("MainMenu/choiceModal/modal/buttons/primaryButton"), expected.stayButton);

    app->Tap("MainMenu/choiceModal/modal/buttons/primaryButton");
    app->Wait(0.5);
    EXPECT_TRUE(UserManager::student);
    EXPECT_EQ(hasContinuedSignUp, expected.needsSignUp || expected.name == unnamed);
  }
}

TEST_F(LogoutTest, APupilIsNotSentToTheParentsSignUp) {
  GoTo("MainMenu");
  Student pupil = Sam();
  pupil.family_id.reset();
  pupil.class_id = 41;
  SignIn(pupil);
  AppHooks::SignUpViewIsRequired = [] { return true; };
  for (const bool isOnline : {false, true}) {
    NetworkManager::Instance->internetIsAvailable = isOnline;
    AskToLogOut();
    const std::string usualQuestion =
        isOnline ? Terms::messageAreYouSureYouWantToSignOut() : Terms::messageOfflineLogout();
    EXPECT_EQ(TextOf("MainMenu/choiceModal/modal/messages/messageText"), usualQuestion)
        << "the dialog must not ask for an account";
    app->Tap("MainMenu/choiceModal/modal/buttons/primaryButton");
    app->Wait(0.5);
  }
}

TEST_F(LogoutTest, ParentStaysSignedInAndGuestIsForgotten) {
  const Student guest{.username = "Guest", .first_name = "Sam", .api_token = " "};
  const struct {
    Student student;
    std::string loginState;
    std::optional<Parent> parent;
    std::string nextView, nextLoginState;
  } cases[] = {{Sam(), "parent", Pat(), "studentTiles", "parent"},
               {Sam(), "student", {}, "", "none"},
               {guest, "signup", {}, "", "none"}};
  for (const auto& [student, loginState, parent, nextView, nextLoginState] : cases) {
    SCOPED_TRACE(loginState);
    GoTo("MainMenu");
    SignIn(student, loginState);
    if (parent) UserManager::parent = parent;
    SceneParameters::mainMenuMessageType = "beltUnlocked";
    AskToLogOut();
    app->Tap("MainMenu/choiceModal/modal/buttons/secondaryButton");
    app->Wait(6);

    EXPECT_EQ(Scenes::Active(), "Login");
    EXPECT_FALSE(LoadingIndicator::Instance->IsShowing());
    EXPECT_FALSE(UserManager::student);
    EXPECT_TRUE(CurrentStateManager::currentState.IsNull());
    EXPECT_EQ(SceneParameters::mainMenuMessageType, "");  // or the next child would get the message
    EXPECT_EQ(bool(UserManager::parent), bool(parent));
    EXPECT_EQ(SceneParameters::viewToShow, nextView);
    EXPECT_EQ(StoredSettings::GetText("loginState"), nextLoginState);
    EXPECT_TRUE(StudentDAO::Instance->GetStudentFromId(101));  // the child's work is kept
    EXPECT_FALSE(StudentDAO::Instance->GetStudentFromUsername("Guest"));
  }
}

TEST_F(LogoutTest, OnlyAGrownUpCanDeleteAGuestsWork) {
  const Student guest{.username = "Guest", .api_token = " "};
  const std::function<void()> playGame = [] { CurrentStateManager::AddStars(3); };
  const std::function<void()> beginPlacement = WorkRecordManager::SaveLastWorkTime;  // its first rounds earn no stars
  for (const auto& work : {playGame, beginPlacement}) {
    for (const Student& student : {Sam(), guest}) {
      GoTo("MainMenu");
      SignIn(student);
      work();
      AskToLogOut();
      app->Tap("MainMenu/choiceModal/modal/buttons/secondaryButton");
      app->Wait(6);

      if (student.IsGuest()) {
        ASSERT_TRUE(UserManager::student);
        const auto gate = app->Get<ParentalGate>("pinModalManager/parentalGate");
        EXPECT_EQ(TextOf("pinModalManager/parentalGate/modal/reason"), Terms::messageLogOutLosesWork());
        app->Type(gate->correctCode);
        app->Tap(gate->primaryButton);
        app->Wait(6);
      }
      EXPECT_FALSE(UserManager::student);
    }
  }
}

TEST_F(LogoutTest, PupilGetsPastAGuestWithoutReading) {
  Student withPassword = Sam();
  withPassword.password = "hash";  // only stored if they have typed their password here
  Student withSchoolAccount = Sam();
  withSchoolAccount.family_id.reset();
  for (Student pupil : {withPassword, withSchoolAccount}) {
    GoTo("MainMenu");
    StudentDAO::Instance->DeleteStudentFromId(pupil.id);  // or the password would stay
    StudentDAO::Instance->InsertOrUpdateStudent(pupil, /*updateJsonProperties=*/false);
    SignIn({.username = "Guest", .api_token = " "});
    CurrentStateManager::AddStars(3);
    AskToLogOut();
    app->Tap("MainMenu/choiceModal/modal/buttons/secondaryButton");
    app->Wait(6);
    EXPECT_FALSE(UserManager::student) << "password: " << pupil.password;
  }
}

TEST_F(LogoutTest, FamilyKeepsItsTilesWhenAFormerChildSignsOut) {
  const Parent kim = {.id = 202, .email = "kim@example.org", .first_name = "Kim", .family_id = 12, .api_token = "t"};
  for (const std::optional<Parent>& newParent : {std::optional<Parent>(), std::optional(kim)}) {
    SCOPED_TRACE(newParent ? "moved" : "taken out");
    GoTo("MainMenu");
    StudentDAO::Instance->InsertParentWithStudents(Pat(), {}, false);
    StoredSettings::SetNumber("lastLoggedInUserID", Pat().id);
    Student child = Sam();
    child.family_id = newParent ? std::optional(newParent->family_id) : std::nullopt;
    SignIn(child, "parent");
    UserManager::parent = newParent;

    AskToLogOut();
    app->Tap("MainMenu/choiceModal/modal/buttons/secondaryButton");
    app->Wait(6);
    EXPECT_EQ(SceneParameters::viewToShow, "studentTiles");
    ASSERT_TRUE(UserManager::parent);
    EXPECT_EQ(UserManager::parent->id, Pat().id);
  }
}
