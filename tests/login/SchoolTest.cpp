#include "engine/drawing/graphics/Group.h"
#include "engine/values/Pattern.h"
#include "localisation/Terms.h"
#include "login/LoginTest.h"
#include "login/getstarted/GetStarted.h"
#include "login/parts/AvatarMessageManager.h"
#include "login/signin/StudentTiles.h"
#include "login/signup/SignUpManager.h"

class SchoolTest : public LoginTest {
 protected:
  static constexpr int class3 = 41, hillSchool = 301;  // pupils join them with the class code HILL3
  static constexpr char nameIsTaken[] = R"({"error":false,"data":{"available":false}})";

  void NextOf(const std::string& view) {
    Tap(view + "/form/goButton");
    app->Wait(5);
  }
  void EnterCode(const std::string& code) {
    TypeInto("classCode", code);
    NextOf("classCodeView");
  }
  // Signs in a pupil with an account, who then has to enter the class code. Pupils are signed out if they don't touch
  // the page for 15 minutes, or for a minute after a message that the app is offline.
  void LogInBeforeEnteringCode() {
    GoOnline();
    Open("english", "app://classcode");
    Tap("hasAccountButton");
    FillInPupilLogin("sam7", "apples");
    NextOf("studentLoginView");
    ASSERT_TRUE(Code()->enterClassCode->IsShown());
  }
  void LeaveUntouchedFor(std::chrono::seconds time) {
    Clock::Skip(time);
    app->Wait(1);
  }
  // Fills in the form for a new pupil, who was born in March 2018. The next page shows their login details.
  void FillInNewPupil(const std::string& name) {
    GoOnline();
    Open("english");
    Tap("classCodeButton");
    Tap("newPupilButton");
    EnterCode("hill3");
    app->PictureInAllShapes("class-found");
    NextOf("classCodeView");
    TypeInto("firstNameField", name);
    EXPECT_FALSE(Form()->nextButton->Interactable());

    Tap("dateOfBirthButton");
    app->PictureInAllShapes("pupil-year");
    EXPECT_EQ(AvatarMessageManager::Instance->content->Get<Group>()->Opacity(), 0) << "the bubble would cover it";
    app->Tap(Form()->dateOfBirthPicker->yearItems[6]);   // 2018
    app->Tap(Form()->dateOfBirthPicker->monthItems[2]);  // March
    app->PictureInAllShapes("pupil-details");
  }
  // Registers Mary Jo, and returns her password. Saving her first work fails, but her account is created anyway.
  std::string RegisterMaryJo() {
    FillInNewPupil("Mary Jo");
    NextOf("registerStudentView");
    const std::string password = Form()->passwordText->GetText();
    backend->server.AnswerNext("POST", "/api/updatestudent", {.status = 500});
    NextOf("registerStudentView");
    WaitForLoad();
    return password;
  }
  // Opens the sign-up again, after an earlier one has stored the name and date of birth.
  Ref<GetStarted> ResumeSignUp() {
    Open("english");
    StoredSettings::SetText("ChildFirstName", "Ida");
    StoredSettings::SetText("ChildDateOfBirth", "2018-03-15");
    const auto start = app->Get<GetStarted>("getStartedView");
    start->getStartedView->Show(false);
    app->PictureInAllShapes("get-started");
    start->ResumeSignup();
    app->Wait(1);
    app->Tap(start->choiceModal->primaryButton);
    return start;
  }
  Ref<RegisterStudent> Form() { return app->Get<RegisterStudent>("registerStudentView"); }
  Ref<ClassCode> Code() { return app->Get<ClassCode>("classCodeView"); }
};

TEST_F(SchoolTest, DoubleTapDoesntPressAButtonOnTheNextPage) {
  GoOnline();
  Open("english");
  // On the next page, this point is on a button.
  const Vec2 point = app->Find("classCodeButton")->Corners()[1] + Vec2(320, -16);
  app->Tap(point);
  app->Wait(0.2);
  app->Tap(point);
  app->Wait(1);
  EXPECT_TRUE(app->Find("newPupilButton")->IsActive());

  app->Tap(point);
  app->Wait(1);
  EXPECT_TRUE(app->Find("studentLoginView")->IsActive());
}

// If the name stayed in the form, the next pupil's account might get it.
TEST_F(SchoolTest, NameIsClearedIfThePupilGoesBack) {
  FillInNewPupil("Zoe");
  Tap("registerStudentView/form/backButton");
  EnterCode("hill3");
  NextOf("classCodeView");
  EXPECT_EQ(Form()->firstNameField->inputField->GetText(), "");
}

TEST_F(SchoolTest, NewPupilGetsAFreeUserNameAndAnEasyPassword) {
  FillInNewPupil("Mary Jo");
  backend->server.AnswerNext("POST", "/api/checkusername", {.body = nameIsTaken});
  NextOf("registerStudentView");
  app->PictureInAllShapes("pupil-login");
  EXPECT_EQ(Form()->usernameText->GetText(), "maryjo1");
  const std::string password = Form()->passwordText->GetText();
  EXPECT_TRUE(Pattern("^[a-z]{3,4}[0-8]$").IsFoundIn(password)) << password;
}

// Some children add an emoji to their name, but the next computer may have no keys for it.
TEST_F(SchoolTest, ProposedUsernameHasNoEmoji) {
  FillInNewPupil("Ava\u200B 🦄👩\u200D🚀❤️☺\uFE0E1️⃣");
  NextOf("registerStudentView");
  EXPECT_EQ(Form()->usernameText->GetText(), "ava1");
}

// Otherwise, the name that the pupil types on the next computer would be another one.
TEST_F(SchoolTest, ProposedUsernameKeepsInvisibleLettersOfTheName) {
  FillInNewPupil("ශ්\u200Dරී");
  NextOf("registerStudentView");
  EXPECT_EQ(Form()->usernameText->GetText(), "ශ්\u200Dරී");
}

TEST_F(SchoolTest, PupilCanKeepTheirPasswordAfterANewOneIsRefused) {
  FillInNewPupil("Mary Jo");
  NextOf("registerStudentView");
  const std::string password = Form()->passwordText->GetText();

  app->Tap(Form()->editPasswordButton);
  app->Wait(0.5);
  Form()->passwordField->inputField->SetText("nodigit");
  Tap("confirmDetailsButton");
  app->PictureInAllShapes("pupil-login-edit");
  EXPECT_TRUE(Form()->loginDetailsEdit->IsShown());

  Tap("registerStudentView/form/backButton");  // discards the change
  NextOf("registerStudentView");
  EXPECT_EQ(backend->ReceivedBodies("registerschoolstudent").at(0).Get("password", ""), password);
}

TEST_F(SchoolTest, NewPupilBelongsToTheClassAndNeedsNoParent) {
  RegisterMaryJo();
  ASSERT_EQ(Scenes::Active(), "MainMenu");
  EXPECT_FALSE(UserManager::student->family_id);
  EXPECT_EQ(UserManager::student->classes.size(), 1) << "the parents' tab wouldn't show the class";
  EXPECT_EQ(State::GetJsonProperty("classid", productSection, 0), class3);
  EXPECT_EQ(UserManager::student->date_of_birth, "2018-03-15")
      << "pupils only choose the month, so the day is its middle";

  Next();  // chooses the curriculum
  const std::optional<int> inSummer, inTerm = class3;
  for (const std::optional<int>& classId : {inSummer, inTerm}) {
    UserManager::student->class_id = classId;
    EXPECT_FALSE(SignUpManager::ViewIsRequired())
        << "a required sign-up would keep a pupil without a parent from the placement test";
  }
}

TEST_F(SchoolTest, NewPupilCanLogInOfflineTheNextDay) {
  const std::string password = RegisterMaryJo();
  CloseFor(std::chrono::days(1));
  backend->server.SwitchOff();
  Open("english");
  TypeInto(pupilsPassword, password);
  NextOf("studentLoginView");
  app->Tap(Code()->choiceModal->primaryButton);
  WaitForLoad();
  EXPECT_EQ(Scenes::Active(), "MainMenu");
  EXPECT_EQ(UserManager::student->class_id, class3);
}

TEST_F(SchoolTest, FailedRegistrationCanBeRetried) {
  FillInNewPupil("D'Arcy");
  NextOf("registerStudentView");
  EXPECT_EQ(Form()->usernameText->GetText(), "darcy");
  backend->server.AnswerNext("POST", "/api/registerschoolstudent", {.body = networkLoginPage});
  NextOf("registerStudentView");
  EXPECT_FALSE(UserManager::student);

  app->Tap(Form()->choiceModal->primaryButton);
  NextOf("registerStudentView");
  WaitForLoad();
  EXPECT_EQ(Scenes::Active(), "MainMenu");
}

TEST_F(SchoolTest, PupilCanChooseAnotherNameIfAClassmateHasJustTakenIt) {
  FillInNewPupil("Chloë");
  NextOf("registerStudentView");
  EXPECT_EQ(Form()->usernameText->GetText(), "chloe");
  backend->server.AnswerNext("POST", "/api/registerschoolstudent", {.body = R"({"error":true,"message":"taken"})"});
  backend->server.AnswerNext("POST", "/api/checkusername", {.body = nameIsTaken});
  NextOf("registerStudentView");
  ASSERT_TRUE(Form()->loginDetailsEdit->IsShown());
  EXPECT_TRUE(Form()->usernameField->messageText->object->IsActive());

  Form()->usernameField->inputField->SetText("chloe.b ");  // tablet keyboards add a space after each word
  Form()->passwordField->inputField->SetText("lion7 ");
  Tap("confirmDetailsButton");
  app->Wait(2);
  NextOf("registerStudentView");
  WaitForLoad();
  ASSERT_EQ(Scenes::Active(), "MainMenu");
  EXPECT_EQ(UserManager::student->username, "chloe.b");
  EXPECT_EQ(backend->ReceivedBodies("registerschoolstudent").back().Get("password", ""), "lion7");
}

TEST_F(SchoolTest, MessageForGrownUpsReturnsAfterLeavingTheLogin) {
  GoOnline();
  Open("english", "app://classcode");
  app->PictureInAllShapes("class-code-choice");
  Tap("hasAccountButton");
  Tap("studentLoginView/form/backButton");
  EXPECT_TRUE(AvatarMessageManager::Instance->content->IsActive());
}

TEST_F(SchoolTest, UnknownClassCodeCanBeCorrected) {
  LogInBeforeEnteringCode();
  EnterCode("nope");
  app->PictureInAllShapes("class-code-unknown");
  EXPECT_EQ(Code()->classCode->inputField->GetText(), "NOPE");
  EXPECT_TRUE(Code()->classCode->messageText->object->IsActive());

  Code()->classCode->inputField->SetText("");
  EnterCode("hill3");
  EXPECT_TRUE(Code()->confirmClassCode->IsShown());
}

TEST_F(SchoolTest, PupilWithAnAccountCanJoinTheClass) {
  LogInBeforeEnteringCode();
  EnterCode("hill3");
  NextOf("classCodeView");
  WaitForLoad();
  ASSERT_EQ(Scenes::Active(), "MainMenu");
  const Json sent = backend->ReceivedBodies("updatemysettings").at(0)["settings"];
  EXPECT_EQ(sent.Get("class_id_english", 0), class3);
  EXPECT_EQ(sent.Get("school_id", 0), hillSchool);
  EXPECT_TRUE(sent["class_id_maths"].IsNull());
  EXPECT_EQ(State::GetJsonProperty("school", "universal").Get("LOCATIONID", 0), hillSchool);
}

// There was no network to look up the class code, so the pupil has moved to another tablet.
TEST_F(SchoolTest, NextPupilDoesntJoinTheClassAsTheLastOne) {
  GoOnline();
  Open("english", "app://classcode");
  app->UseLongFrames();
  Tap("hasAccountButton");
  TypeInto(pupilsUsername, "sam7");
  app->Wait(50);
  TypeInto(pupilsPassword, "apples");
  app->Wait(50);
  NextOf("studentLoginView");
  ASSERT_TRUE(UserManager::student) << "the pupil was signed out because they typed slowly";

  EnterCode("hill3");
  backend->server.SwitchOff();
  NextOf("classCodeView");
  ASSERT_TRUE(Code()->choiceModal->object->IsActive());

  backend->server.SwitchOn();
  app->Wait(61);
  EXPECT_FALSE(UserManager::student);
  app->Tap(Code()->choiceModal->primaryButton);
  app->Wait(1);
  EXPECT_TRUE(Code()->accountSelection->IsShown());
}

// The teacher helps the whole class to log in, and only then tells everyone the code.
TEST_F(SchoolTest, PupilStaysSignedInWhileWaitingForTheCode) {
  LogInBeforeEnteringCode();
  LeaveUntouchedFor(std::chrono::minutes(10));
  EXPECT_TRUE(UserManager::student);
}

// The pupils half close their laptops to listen. When a device wakes up, its network isn't available yet. This mustn't
// shorten their time to a minute, because they haven't been told that the app is offline.
TEST_F(SchoolTest, PupilStaysSignedInWhenTheirLaptopWakesUp) {
  LogInBeforeEnteringCode();
  backend->server.SwitchOff();
  app->MoveToBackground();
  app->MoveToForeground();
  app->Wait(2);
  ASSERT_FALSE(NetworkManager::Instance->internetIsAvailable);
  ASSERT_TRUE(UserManager::student);

  backend->server.SwitchOn();
  app->Wait(70);
  EXPECT_TRUE(UserManager::student);
}

TEST_F(SchoolTest, PupilStaysSignedInWhileTheMenuLoadsSlowly) {
  LogInBeforeEnteringCode();
  EnterCode("hill3");
  SceneParameters::loader = [](const std::string&) {};  // the menu never opens
  NextOf("classCodeView");
  LeaveUntouchedFor(std::chrono::minutes(20));
  EXPECT_TRUE(UserManager::student);
}

TEST_F(SchoolTest, PupilStaysSignedInWhileRetryingWithATouchpad) {
  LogInBeforeEnteringCode();
  TypeInto("classCode", "hill3");
  backend->server.SwitchOff();
  // Offline, pupils only have a minute, but each attempt must restart it.
  for (int attempt = 0; attempt < 3; ++attempt) {
    Code()->nextButton->button->Press();  // a touchpad's click can start and end between two frames
    app->Wait(1);
    ASSERT_TRUE(Code()->choiceModal->object->IsActive());
    Code()->choiceModal->primaryButton->button->Press();
    LeaveUntouchedFor(std::chrono::seconds(40));
    ASSERT_TRUE(UserManager::student);
  }
}

TEST_F(SchoolTest, ClassCodeIsLookedUpAsSoonAsTheNetworkIsBack) {
  LogInBeforeEnteringCode();
  backend->server.SwitchOff();
  EnterCode("hill3");
  app->Wait(1);
  backend->server.SwitchOn();
  app->Tap(Code()->choiceModal->primaryButton);
  NextOf("classCodeView");
  EXPECT_TRUE(Code()->confirmClassCode->IsShown());
}

TEST_F(SchoolTest, AbsentPupilIsSignedOutWhileWaitingForTheCode) {
  LogInBeforeEnteringCode();
  LeaveUntouchedFor(std::chrono::minutes(16));
  EXPECT_FALSE(UserManager::student);
  EXPECT_TRUE(Code()->accountSelection->IsShown());
}

TEST_F(SchoolTest, PupilCanHaveTheNameOfAChildWhoseFamilyHasSignedOut) {
  Open("english");
  const Parent pat = {.id = 201, .email = "pat@example.org", .family_id = 11};
  Student sam = {.id = 101, .username = "sam7", .first_name = "Sam", .api_token = "token", .family_id = 11};
  StudentDAO::Instance->InsertParentWithStudents(pat, {&sam, 1}, false);
  const auto tiles = app->Get<StudentTiles>("studentTilesView");
  tiles->PopulateStudentTiles(pat, {sam});
  for (const char* takenName : {"Sam ", "Sam"}) {  // tablets often add a space
    Form()->firstNameField->inputField->SetText(takenName);
    EXPECT_FALSE(Form()->ValidateStudentDetails());
  }

  tiles->studentTilesView->Show();
  tiles->BackButtonOnClick();
  app->Wait(1);
  app->Tap(tiles->choiceModal->primaryButton);
  EXPECT_TRUE(Form()->ValidateStudentDetails());
}

TEST_F(SchoolTest, EmptyUserNameIsNotShownOffline) {
  FillInNewPupil("Ida");
  backend->server.SwitchOff();
  NextOf("registerStudentView");
  EXPECT_TRUE(Form()->studentDetails->IsShown());
  EXPECT_EQ(Form()->choiceModal->messageText->GetText(), Terms::messageNotConnectedToInternet());
  app->PictureInAllShapes("pupil-offline");

  backend->server.SwitchOn();
  app->Tap(Form()->choiceModal->primaryButton);
  NextOf("registerStudentView");
  EXPECT_EQ(Form()->usernameText->GetText(), "ida");
  EXPECT_TRUE(Form()->nextButton->Interactable());
}

TEST_F(SchoolTest, PupilIsToldWhyTheyGetNoUserName) {
  FillInNewPupil("Oliver");
  // The app tries "oliver" and "oliver1", and gives up. Then it checks the last one again, to choose the message.
  constexpr int failedChecks = 3;
  for (int check = 0; check < failedChecks; ++check) {
    backend->server.AnswerNext("POST", "/api/checkusername", {.status = 500});
  }
  NextOf("registerStudentView");
  EXPECT_TRUE(Form()->studentDetails->IsShown());
  EXPECT_EQ(Form()->choiceModal->messageText->GetText(), Terms::messageSomethingWentWrongPleaseTryAgain());
  app->Tap(Form()->choiceModal->primaryButton);

  // Now it tries "oliver" and "oliver1" to "oliver9". Then it checks the last one again.
  constexpr int checksOfTakenNames = 11;
  for (int check = 0; check < checksOfTakenNames; ++check) {
    backend->server.AnswerNext("POST", "/api/checkusername", {.body = nameIsTaken});
  }
  NextOf("registerStudentView");
  app->PictureInAllShapes("pupil-taken");
  ASSERT_TRUE(Form()->loginDetailsEdit->IsShown());
  EXPECT_EQ(Form()->usernameField->messageText->GetText(), Terms::errorLabelUsernameInUse());

  Form()->usernameField->inputField->SetText("oliver.b");
  Tap("confirmDetailsButton");
  app->Wait(2);
  EXPECT_EQ(Form()->usernameText->GetText(), "oliver.b");
  EXPECT_TRUE(Form()->nextButton->Interactable());
}

// The network was so slow that the first attempt got no reply.
TEST_F(SchoolTest, PupilGetsTheirAccountEvenIfTheReplyWasLost) {
  FillInNewPupil("Oliver");
  NextOf("registerStudentView");
  const std::string name = Form()->usernameText->GetText();
  const std::string password = Form()->passwordText->GetText();
  NetworkManager::Instance->RegisterSchoolStudent(name, password, "Oliver", "Oliver", "2018-03-15", Constants::ENGLISH,
                                                  Form()->school.Get("ID", 0), Form()->classId);
  app->Wait(1);
  NextOf("registerStudentView");
  WaitForLoad();
  ASSERT_EQ(Scenes::Active(), "MainMenu");
  EXPECT_EQ(UserManager::student->username, name);
}

TEST_F(SchoolTest, LateReplyOpensNothingAfterGoingBack) {
  GoOnline();
  Open("english", "app://classcode");
  Tap("newPupilButton");
  TypeInto("classCode", "hill3");
  Code()->nextButton->button->Press();
  Code()->backButton->button->Press();
  app->Wait(2);
  EXPECT_TRUE(Code()->accountSelection->IsShown());
  EXPECT_FALSE(Code()->confirmClassCode->IsShown());
}

TEST_F(SchoolTest, TappingAgainDoesntDelayTheReply) {
  GoOnline();
  Open("english", "app://classcode");
  Tap("newPupilButton");
  TypeInto("classCode", "hill3");
  for (int tap = 0; tap < 3; ++tap) Code()->nextButton->button->Press();
  app->Wait(2);
  EXPECT_EQ(backend->ReceivedBodies("getdetailsfromclasscode").size(), 1u);
  EXPECT_TRUE(Code()->confirmClassCode->IsShown());
}

TEST_F(SchoolTest, FormIsStillFilledInAfterSwitchingAppsBriefly) {
  Open("english", "app://classcode");
  Tap("newPupilButton");
  TypeInto("classCode", "hill3");
  for (const char* stateBeforeTheLink : {"signup", "parent", "student", "none"}) {
    SCOPED_TRACE(stateBeforeTheLink);
    StoredSettings::SetText("loginState", stateBeforeTheLink);
    app->MoveToBackground();
    app->MoveToForeground();
    app->Wait(4);
    ASSERT_TRUE(Code()->enterClassCode->IsShown());
  }
  EXPECT_EQ(Code()->classCode->inputField->GetText(), "HILL3");

  app->MoveToBackground();
  Clock::Skip(std::chrono::minutes(5));
  app->MoveToForeground();
  app->Wait(4);
  EXPECT_EQ(Code()->classCode->inputField->GetText(), "") << "the next pupil may be somebody else";
}

TEST_F(SchoolTest, SignUpIsResumedWithTheEarlierEntries) {
  ResumeSignUp();
  EXPECT_EQ(Form()->dateOfBirthField->GetText(), "March 2018");
  EXPECT_TRUE(Form()->nextButton->Interactable());
}

TEST_F(SchoolTest, ResettingTheSignUpDeletesTheEarlierEntries) {
  const Ref<GetStarted> start = ResumeSignUp();
  start->ResetProgress();
  EXPECT_FALSE(StoredSettings::Has("ChildFirstName"));
  EXPECT_FALSE(Form()->dateOfBirthPicker->GetSelectedDate());
}

TEST_F(SchoolTest, TappingASchoolYearSavesItAndContinues) {
  Open("english");
  const auto page = SignUpManager::Instance->questionLevelView;
  bool hasContinued = false;
  SignUpManager::Instance->Show(page, {page.Get(), [&] { hasContinued = true; }});
  app->Wait(1);
  app->PictureInAllShapes("question-level");
  ASSERT_EQ(page->buttons.size(), 10u) << "there must be a button for the early years, and for years 1 to 9";
  EXPECT_EQ(page->gridRows.back()->ChildCount(), 1u) << "the other rows have three buttons each";
  constexpr int year5 = 5;
  app->Tap(page->buttons[year5]);
  EXPECT_EQ(StoredSettings::GetNumber("SampleQuestionsLevel"), year5);
  EXPECT_TRUE(hasContinued);
}
