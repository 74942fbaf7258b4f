#include "data/EncryptionManager.h"
#include "flow/menu/MainMenuNavigation.h"
#include "games/menu/GamesMenuButton.h"
#include "localisation/ILocalizationManager.h"
#include "localisation/Terms.h"
#include "login/LoginTest.h"
#include "login/signin/LoginStudent.h"
#include "settings/GrownUpPassword.h"
#include "settings/Settings.h"
#include "settings/accessibility/Accessibility.h"
#include "settings/parent/ParentDetails.h"
#include "settings/programme/WorkProgramme.h"
#include "state/document/CurrentStateChecker.h"
#include "ui/ColouredOverlay.h"

class SettingsTest : public LoginTest {
 protected:
  static constexpr int samsId = 101, allTables = 12;
  Ref<MainMenuNavigation> menu;
  Ref<ChildDetails> child;

  // Signs the child in, and opens the settings.
  void Visit(const std::string& product, const std::string& user = "sam7", const std::string& password = "apples") {
    GoOnline();
    Open(product);
    const auto login = app->Get<LoginStudent>("studentLoginView");
    login->studentLoginView->Show(false);
    login->username->inputField->SetText(user);
    login->password->inputField->SetText(password);
    login->StudentLoginOnClick();
    app->Wait(0.1);
    State::SetJsonProperty(StateKeys::countryCode, "eng");
    WaitForLoad();
    menu = app->Find("views")->GetInParents<MainMenuNavigation>();
    child = app->Get<ChildDetails>("childPanel");
    app->Find("signUp")->SetActive(false);  // it would ask a pupil for a parent's account
    menu->OpenSettings();
    app->Wait(1);
  }
  // Opens a tab that asks for the parent's PIN.
  void OpenLocked(const std::string& tab) {
    Tap(tab);
    app->Wait(3);
    PassCheck(*child->pinModalManager->pinModal, "1234");
  }
  void PassCheck(auto& dialog, const std::string& digits) {
    dialog.boxes->BeginTyping();
    app->Type(digits);
    app->Tap(dialog.primaryButton);
    app->Wait(3);
  }
  void OpenParentTabOfPupil() {
    Visit("english", "kim8", "plums");
    Tap("parentDetailsButton");
    app->Wait(1);
    ParentalGate& gate = *child->pinModalManager->parentalGate;
    PassCheck(gate, gate.correctCode);
  }
  // Opens the parent's form to link their account with the pupil's.
  void OpenLinkForm() {
    app->Tap(child->linkParentAccountModal->secondaryButton);
    app->Wait(1);
  }
  // Creates an account from the offer on the parent's tab.
  void MakeAccount() {
    app->Find("signUp")->SetActive(true);
    app->Tap(child->linkParentAccountModal->primaryButton);
    app->Wait(1);
    TypeInto("createParentView/form/content/names/firstNameInput", "jo");
    TypeInto("createParentView/form/content/names/lastNameInput", "reed");
    Next();
    TypeInto("createParentOptionsView/form/content/account/emailInput", "jo@example.org");
    TypeInto("createParentOptionsView/form/content/account/passwordInput", "Otters-42");
    Tap("termsAgreementToggle/box");
    Next();
    app->Wait(5);
  }
  void Replace(const Ref<TextField>& field, const std::string& text) {
    field->Select(0, 100);
    field->Type(text);
  }
  void Save() {
    Tap("saveButton");
    app->Wait(5);
  }
  // Closes the settings and opens them again.
  void ComeBack() {
    menu->OpenLearningZone();
    app->Wait(1);
    menu->OpenSettings();
    app->Wait(1);
  }
  void OpenTints() { Tap("accessibilityPanel/list/scrollView/content/right/overlayRow/overlayButton"); }
  void TapTwice(const std::string& name) {
    const Vec2 centre = app->Find(name)->CanvasCentre();
    app->Tap(centre);
    app->Tap(centre);
    app->Wait(0.5);
  }
  // Sets which times tables the child has rated and mastered, counting from 1, and shows that in the work programme.
  void RateTables(int ratedTables, int masteredTables) {
    Json tables = Json::Object();
    for (int table = 1; table <= ratedTables; ++table)
      tables.Set(std::to_string(table), Json::Object({{"mastered", table <= masteredTables}}));
    State::SetJsonProperty(StateKeys::timesTablesData, tables);
    app->Get<WorkProgramme>("workProgrammePanel")->OnShow();
  }
  void RateAllTables() {
    RateTables(allTables, allTables);
    app->Wait(0.1);  // until the rows below have moved down
  }
  bool IsShown(const std::string& name) { return app->Find(name)->IsActive(); }
  bool IsLocked(const std::string& tab) { return IsShown(tab + "/words/lockedIcon"); }
};

TEST_F(SettingsTest, AccessibilityStartsWithWhatSuitsTheChildAndTheGame) {
  Visit("maths");
  app->PictureInAllShapes("settings-accessibility");
  EXPECT_TRUE(app->Get<Toggle>("TextToSpeechToggle")->IsOn()) << "because Sam is seven";
  EXPECT_EQ(app->Get<DropDown>("timerDropdown")->ChosenText(), "10 seconds");
}

TEST_F(SettingsTest, ChallengeInTimesTablesStartsWithNineSeconds) {
  Visit("tables");
  app->PictureInAllShapes("settings-accessibility-tables");
  EXPECT_EQ(app->Get<DropDown>("timerDropdown")->ChosenText(), "9 seconds");
}

TEST_F(SettingsTest, SecondTapOnAChoiceDoesntReachTheSwitchUnderneath) {
  Visit("maths");
  OpenTints();
  TapTwice("Rose");
  EXPECT_EQ(ColouredOverlay::Instance->image->GetColor(), Color(1, 0.5f, 0.5f, 0.25f));
  EXPECT_TRUE(app->Get<Toggle>("TextToSpeechToggle")->IsOn());

  app->Tap("timerDropdown");
  TapTwice("row1");
  EXPECT_EQ(app->Get<DropDown>("timerDropdown")->ChosenText(), "8 seconds");
  EXPECT_TRUE(app->Get<Toggle>("seasonalChallengeToggle")->IsOn());
}

TEST_F(SettingsTest, AccessibilitySettingsAreSavedImmediatelyAndSentOnLeaving) {
  Visit("maths");
  Tap("MusicToggle");
  OpenTints();
  app->PictureInAllShapes("settings-tints");
  Tap("Rose");
  EXPECT_EQ(ColouredOverlay::Instance->image->GetColor(), Color(1, 0.5f, 0.5f, 0.25f));

  const auto timer = app->Get<DropDown>("timerDropdown");
  constexpr int eightSeconds = 1, noTimeLimit = 6;
  timer->Choose(eightSeconds);
  timer->Choose(noTimeLimit);
  app->Wait(0.1);
  EXPECT_EQ(Saved()["maths"], State::currentState["maths"])
      << "it must be saved now, because the child may leave at any moment";

  menu->OpenLearningZone();
  app->Wait(2);
  const Json sent = Json::Parse(backend->StateOf(samsId))["maths"];
  EXPECT_TRUE(sent.Get("muteMusic", false));
  EXPECT_EQ(sent.Get("monkeyManiaTime", 0), 8);
  EXPECT_FALSE(sent.Get("monkeyManiaTimerEnabled", true));

  menu->OpenSettings();
  EXPECT_EQ(timer->ChosenText(), Terms::labelNoTimeLimit());
  EXPECT_EQ(TextOf("selectionButtonLabel"), "Rose");
}

TEST_F(SettingsTest, PinOpensAllTabsForOneVisit) {
  Visit("maths");
  Tap("aboutButton");
  app->PictureInAllShapes("settings-about");
  Tap("ChildDetailsButton");
  EXPECT_FALSE(IsShown("childPanel")) << "it needs the PIN";
  app->Wait(3);
  app->Tap(child->pinModalManager->pinModal->closeButton);
  app->Wait(1);

  OpenLocked("parentDetailsButton");
  app->PictureInAllShapes("settings-parent");
  EXPECT_EQ(TextOf("parentEmailText"), "pat@example.org");
  Tap("ChildDetailsButton");
  app->PictureInAllShapes("settings-child");
  EXPECT_TRUE(IsShown("childPanel"));

  ComeBack();
  EXPECT_FALSE(IsShown("childPanel"));
  EXPECT_TRUE(IsLocked("ChildDetailsButton"));
}

TEST_F(SettingsTest, UnsavedDetailsAreOnlyLostIfTheParentAgrees) {
  Visit("maths");
  OpenLocked("ChildDetailsButton");
  Replace(child->childFirstNameInputField, "Samuel");
  const auto unsavedChangesPrompt = app->Get<Navbar>("navbar")->yesOrNoPopup;
  for (const char* wayOut : {"aboutButton", "SettingsView/mainMenuButton"}) {
    Tap(wayOut);
    app->Tap(unsavedChangesPrompt->noButton);
    EXPECT_TRUE(IsShown("childPanel")) << wayOut;
    EXPECT_FALSE(menu->drawer->IsShown());
  }
  Tap("SettingsView/mainMenuButton");
  app->Tap(unsavedChangesPrompt->yesButton);
  EXPECT_TRUE(menu->drawer->IsShown());

  ComeBack();
  EXPECT_FALSE(IsShown("SettingsView/yesOrNoPopup"));
}

TEST_F(SettingsTest, NothingIsSentUntilThePasswordIsGoodEnough) {
  Visit("english");
  OpenLocked("ChildDetailsButton");
  Replace(child->childFirstNameInputField, "Samuel");
  Replace(child->childPasswordInputField, "short");
  Save();
  app->PictureInAllShapes("settings-child-refused");
  EXPECT_TRUE(backend->ReceivedBodies("updatemysettings").empty());

  Replace(child->childPasswordInputField, "Longer-one-7");
  Save();
  EXPECT_EQ(UserManager::student->first_name, "Samuel");
  const std::optional<Student> saved = StudentDAO::Instance->GetStudentFromId(UserManager::student->id);
  EXPECT_TRUE(EncryptionManager::VerifyHash("Longer-one-7", saved->password))
      << "the new password must also work offline";
}

TEST_F(SettingsTest, OnlyChangedDetailsAreSentAndOnlyAcceptedOnesAreKept) {
  Visit("english");
  OpenLocked("ChildDetailsButton");
  Replace(child->childFirstNameInputField, "Samuel");
  Tap("childPanel/list/scrollView/content/left/birth/childDateOfBirthInputField/dateOfBirthButton");
  const auto march = child->dateOfBirthPicker->monthItems[2];
  app->Tap(march);

  // The first attempt to save fails, and the second succeeds.
  backend->server.AnswerNext("POST", "/api/updatemysettings", {.body = "<html>Welcome to our hotel</html>"});
  Save();
  EXPECT_EQ(UserManager::student->first_name, "Sam");
  app->Tap(child->okPopup->okButton);

  Save();
  app->Picture("settings-child-saved");
  const std::string middleOfMarch = "2018-03-15";  // parents only choose the month
  const Json sent = backend->ReceivedBodies("updatemysettings").back()["settings"];
  EXPECT_EQ(sent.Get("date_of_birth", ""), middleOfMarch);
  EXPECT_TRUE(sent["last_name"].IsNull()) << "it hasn't changed";
  EXPECT_EQ(menu->studentNameText->GetText(), "Samuel");
  EXPECT_EQ(State::GetDateOfBirthString(), middleOfMarch);
}

TEST_F(SettingsTest, DetailsOnlyNeedSavingAfterAChange) {
  Visit("english");
  OpenLocked("ChildDetailsButton");
  Replace(child->childFirstNameInputField, "Samuel");
  EXPECT_TRUE(child->UnsavedChanges());
  Save();
  EXPECT_FALSE(child->UnsavedChanges());
  Replace(child->childLastNameInputField, "Dale");
  EXPECT_TRUE(child->UnsavedChanges());
}

TEST_F(SettingsTest, PupilWithOneNameStillHasOneAfterCorrectingIt) {
  Visit("english");
  UserManager::student->last_name = "Sam";  // pupils who sign up with a class code have one name, stored twice
  OpenLocked("ChildDetailsButton");
  Replace(child->childFirstNameInputField, "Samuel");
  Save();
  EXPECT_EQ(backend->ReceivedBodies("updatemysettings").at(0)["settings"].Get("last_name", ""), "Samuel");
  EXPECT_EQ(child->childLastNameInputField->Placeholder()->GetText(), "Samuel");
}

TEST_F(SettingsTest, NewUserNameIsSuggestedAtTheNextLogin) {
  Visit("spell");
  app->PictureInAllShapes("settings-accessibility-spell");
  OpenLocked("ChildDetailsButton");
  Replace(child->childUsernameInputField, "samuel7 ");  // phone keyboards add a space after each word
  Save();
  menu->OpenLearningZone();
  app->Wait(2);

  CloseFor(std::chrono::days(1));
  Open("spell");
  EXPECT_EQ(app->Get<LoginStudent>("studentLoginView")->username->inputField->GetText(), "samuel7");
}

TEST_F(SettingsTest, NewUserNameCanBeSavedAgainIfTheReplyWasLost) {
  Visit("english");
  OpenLocked("ChildDetailsButton");
  const Student sam = *UserManager::student;
  // The backend gets the new name, but the app doesn't hear of it.
  NetworkManager::Instance->UpdateMySettings(sam.id, sam.api_token, {.username = "samuel7"});
  app->Wait(1);

  Replace(child->childUsernameInputField, "kim8");
  Save();
  EXPECT_NE(UserManager::student->username, "kim8") << "the name belongs to another child";
  Replace(child->childUsernameInputField, "samuel7");
  Save();
  EXPECT_EQ(UserManager::student->username, "samuel7");
}

TEST_F(SettingsTest, SchoolCanBeChosenFromTheSearchResults) {
  Visit("english");
  OpenLocked("ChildDetailsButton");
  const auto search = child->schoolSearch;
  Tap("schoolSearchButton");
  app->Type("zz");
  app->Wait(0.5);
  EXPECT_TRUE(backend->ReceivedBodies("getschools").empty()) << "two letters are too few for a search";

  app->Type("z");
  app->Wait(0.5);
  ASSERT_EQ(search->scrollViewContent->ChildCount(), 1u);
  EXPECT_FALSE(search->scrollViewContent->Child(0)->Get<Button>()->IsPressable()) << "it says that there's no school";

  app->Tap(search->clearIcon);
  Replace(search->searchBox, "Hill");
  app->Wait(0.5);
  app->PictureInAllShapes("settings-school-search");
  app->Tap(search->scrollViewContent->Child(0));
  Save();
  EXPECT_EQ(backend->ReceivedBodies("updatemysettings").at(0)["settings"].Get("school_id", 0), 301);
}

TEST_F(SettingsTest, PupilCanBeLinkedToAParentAfterTheSimplerGate) {
  OpenParentTabOfPupil();
  EXPECT_TRUE(IsLocked("workProgrammeButton"));
  EXPECT_FALSE(IsShown("deleteAccountContainerParent"));

  const auto dialog = child->linkParentAccountModal;
  app->Picture("settings-no-parent");
  OpenLinkForm();
  Replace(dialog->linkEmailInputField->inputField, "pat@example.org");
  for (const char* password : {"wrong", "Kites-42"}) {
    EXPECT_FALSE(UserManager::parent);
    Replace(dialog->linkPasswordInputField->inputField, password);
    app->Tap(dialog->linkExistingParentView->primaryButton);
    app->Wait(1);
    app->Picture(std::string("settings-link-") + password);
  }

  app->Tap(dialog->successfullyLinkedAccountView->primaryButton);
  app->Wait(1);
  EXPECT_FALSE(dialog->object->IsActive());
  EXPECT_EQ(StudentDAO::Instance->GetStudentFromUsername("kim8")->family_id, 11);
  EXPECT_EQ(TextOf("parentFirstNameText"), "Pat");
  EXPECT_FALSE(IsLocked("workProgrammeButton"));
}

// The child could make the password visible with the eye button.
TEST_F(SettingsTest, AParentsPasswordIsNotLeftInTheForm) {
  OpenParentTabOfPupil();
  OpenLinkForm();
  const Ref<TextField> password = child->linkParentAccountModal->linkPasswordInputField->inputField;
  Replace(password, "Kites-42");
  app->UseLongFrames();
  app->Wait(62);  // an abandoned password is cleared after a minute
  EXPECT_EQ(password->GetText(), "");
}

// The class has a PIN, but only the teacher knows it.
TEST_F(SettingsTest, ParentWhoSignsUpForAPupilIsNotAskedForAPin) {
  OpenParentTabOfPupil();
  MakeAccount();
  EXPECT_EQ(TextOf("parentFirstNameText"), "Jo");
  EXPECT_FALSE(IsLocked("workProgrammeButton"));
}

// The invitation to a challenge opens the parent's tab without checking for a grown-up. So a child could create an
// account there, with invented names.
TEST_F(SettingsTest, ChildWhoCreatesAnAccountCannotOpenOtherTabs) {
  Visit("english", "kim8", "plums");
  menu->OpenLearningZone();
  app->Wait(1);

  const auto settings = app->Get<Settings>("SettingsView");
  settings->startingTabOverride = settings->parentDetailsButton;
  menu->OpenSettings();
  app->Wait(1);
  MakeAccount();
  EXPECT_EQ(TextOf("parentFirstNameText"), "Jo");
  EXPECT_TRUE(IsLocked("workProgrammeButton"));
}

TEST_F(SettingsTest, OfflineFeaturesExplainThatTheyNeedTheInternet) {
  Visit("maths");
  OpenLocked("workProgrammeButton");
  const auto explanation = app->Find("explanationPopup");
  backend->server.SwitchOff();
  app->Get<ScrollView>("workProgrammePanel/list/scrollView")->SetVerticalPosition(0);
  Tap("UpdateQuestionDatabaseButton");
  app->Tap(app->Get<WorkProgramme>("workProgrammePanel")->yesOrNoPopup->yesButton);
  app->Wait(3);
  EXPECT_TRUE(explanation->IsActive());
  app->Tap(explanation->Find("card/closeButton"));

  ComeBack();
  Tap("ChildDetailsButton");
  app->Wait(3);
  EXPECT_TRUE(explanation->IsActive());
  app->PictureInAllShapes("settings-offline");
}

TEST_F(SettingsTest, ParentIsShownEvenIfTheFormWasClosedBeforeTheReply) {
  OpenParentTabOfPupil();
  OpenLinkForm();
  const auto dialog = child->linkParentAccountModal;
  Replace(dialog->linkEmailInputField->inputField, "pat@example.org");
  Replace(dialog->linkPasswordInputField->inputField, "Kites-42");
  dialog->LinkAccountOnClick();
  dialog->linkExistingParentView->CloseButtonPressed();
  app->Wait(1);
  EXPECT_FALSE(dialog->object->IsActive());
  EXPECT_TRUE(IsShown("deleteAccountContainerParent"));
  EXPECT_EQ(TextOf("parentFirstNameText"), "Pat");
}

TEST_F(SettingsTest, CurriculumChangesOnceConfirmedAndAFailedSaveIsRetried) {
  Visit("maths");
  OpenLocked("workProgrammeButton");
  app->PictureInAllShapes("settings-work-programme");
  const auto programme = app->Get<WorkProgramme>("workProgrammePanel");
  EXPECT_FALSE(programme->syncButton->Interactable());

  Tap("countryButton");
  Tap("countries/wal");
  app->PictureInAllShapes("settings-countries");
  Tap("countrySelectionPopup/room/card/closeButton");
  EXPECT_EQ(programme->countrySelection->countryField->GetText(), "England") << "Wales hasn't been confirmed";

  Tap("countryButton");
  Tap("countries/usa");
  backend->server.AnswerNext("POST", "/api/updatestudent", {.status = 500});
  Tap("countrySelectionPopup/room/card/confirmButton");
  app->Wait(4);
  EXPECT_EQ(ILocalizationManager::CurrentLanguage(), "en-US");
  EXPECT_FALSE(programme->learningZone->loaded) << "it must be loaded again, for the new curriculum";

  EXPECT_TRUE(programme->syncButton->Interactable()) << "the backend doesn't have the change yet";
  app->Get<ScrollView>("workProgrammePanel/list/scrollView")->SetVerticalPosition(0);
  Tap("syncButton");
  app->Tap(programme->connectivityPopup->okButton);
  app->Wait(5);
  EXPECT_FALSE(programme->syncButton->Interactable());
  EXPECT_EQ(Json::Parse(backend->StateOf(samsId))["universal"].Get("countryCode", ""), "usa");
}

TEST_F(SettingsTest, GuestOnlySeesInformationAboutThisDevice) {
  Deployment::Get().hasAccounts = false;  // or the sign-up would come first
  Open("english");
  Tap("getStartedButton");
  Next();
  WaitForLoad();
  app->Find("views")->GetInParents<MainMenuNavigation>()->OpenSettings();
  app->Wait(1);

  Tap("workProgrammeButton");
  app->Wait(1);
  ParentalGate& gate = *app->Get<ChildDetails>("childPanel")->pinModalManager->parentalGate;
  PassCheck(gate, gate.correctCode);
  const auto programme = app->Get<WorkProgramme>("workProgrammePanel");
  EXPECT_TRUE(programme->deviceSyncIcon->object->IsActive());
  EXPECT_FALSE(programme->serverSyncIcon->object->IsActive());
  app->Picture("settings-guest");

  Tap("aboutButton");
  app->Wait(1);
  EXPECT_TRUE(app->Find("aboutPanel")->IsActive());
  EXPECT_FALSE(app->Find("privacyButton")->IsActive());
  app->Picture("settings-about-guest");
}

TEST_F(SettingsTest, OfflineWorkInAnotherAppDoesntRestoreTheOldCurriculum) {
  Visit("maths");
  Json english = State::currentState.Copy();
  english["universal"].Set("totalStarsEarned", 500);
  OpenLocked("workProgrammeButton");
  const auto programme = app->Get<WorkProgramme>("workProgrammePanel");
  programme->countrySelection->currentCountryCode = "usa";
  programme->SaveCurriculum();
  app->Wait(2);
  const Json maths = State::currentState.Copy();

  for (const auto& [device, server] : {std::pair(maths, english), {english, maths}}) {
    const Json merged = device.Copy();
    CurrentStateChecker::UpdateDeviceCurrentStateWithDatabaseCopyIfRequired(merged, server);
    EXPECT_EQ(merged["universal"].Get("countryCode", ""), "usa");
    EXPECT_EQ(merged["universal"].Get("totalStarsEarned", 0), 500);
  }
}

// The device remembers the curriculum for a family's next child. But what a pupil chooses may be wrong for the class.
TEST_F(SettingsTest, NewPupilDoesntGetAClassmatesCurriculum) {
  Visit("maths", "kim8", "plums");
  const auto programme = app->Get<WorkProgramme>("workProgrammePanel");
  programme->countrySelection->currentCountryCode = "usa";
  programme->SaveCurriculum();
  app->Wait(2);

  State::RemoveJsonProperty(StateKeys::countryCode);  // from now on, Kim stands for a pupil who has just joined
  app->Find("signUp")->SetActive(true);
  menu->OpenLearningZone();
  app->Wait(5);
  EXPECT_EQ(State::GetJsonProperty(StateKeys::countryCode), "");
  EXPECT_TRUE(IsShown("curriculumSelectionView"));
}

TEST_F(SettingsTest, GamesOpenImmediatelyWithoutTheHealthyLimit) {
  Visit("maths");
  State::SetJsonProperty(StateKeys::assessmentDone, true);
  State::SetJsonProperty(StateKeys::kelvraAge, Decimal(7));
  State::SetJsonProperty(StateKeys::targetStars, 20);
  constexpr int moreThanHealthyStars = 201;
  State::UpdateTodaysWorkRecordForGames(moreThanHealthyStars, 0);
  menu->RefreshLockStatusOfButtons();  // the learning zone does this when it loads

  OpenLocked("workProgrammeButton");
  const auto games = app->Get<GamesMenuButton>("gamesMenuButton");
  EXPECT_EQ(games->messageType, "HEALTHYUSAGE");
  Tap("healthyUsageField");
  EXPECT_EQ(games->message, "");
  EXPECT_FALSE(Saved()["maths"].Get("healthyUsageEnabled", true))
      << "it must be saved now, because the parent may leave at any moment";
}

TEST_F(SettingsTest, ModeDependsOnTheTimesTables) {
  Visit("tables");
  OpenLocked("workProgrammeButton");
  const auto programme = app->Get<WorkProgramme>("workProgrammePanel");
  struct Case {
    int ratedTables, masteredTables;
    std::string mode;
  };
  const Case cases[] = {{allTables - 1, allTables - 1, Terms::titleSelfAssessment()},
                        {allTables, allTables - 1, Terms::labelModeNormal()},
                        {allTables, allTables, Terms::labelModeMastered()}};
  for (const auto& [ratedTables, masteredTables, mode] : cases) {
    RateTables(ratedTables, masteredTables);
    EXPECT_EQ(programme->modeText->GetText(), mode);
    EXPECT_EQ(IsShown("recalibrateButton"), ratedTables == allTables);
  }
  app->PictureInAllShapes("settings-work-programme-tables");
}

TEST_F(SettingsTest, ParentCanLockATimesTable) {
  Visit("tables");
  OpenLocked("workProgrammeButton");
  RateAllTables();
  Tap("restrictedTablesField");
  Tap("tablesSelectionModal/modal/tables/7");
  EXPECT_TRUE(Saved()["tables"]["timesTablesData"]["7"].Get("locked", false));
}

TEST_F(SettingsTest, TimesTablesAreOnlyRatedAgainIfTheParentAgrees) {
  Visit("tables");
  OpenLocked("workProgrammeButton");
  RateAllTables();
  Tap("recalibrateButton");
  EXPECT_FALSE(IsShown("tablesCalibrationPopup"))
      << "the app must ask first, because the mastered tables would be lost";
  app->Wait(0.5);
  app->Tap(app->Get<WorkProgramme>("workProgrammePanel")->yesOrNoPopup->yesButton);
  EXPECT_TRUE(IsShown("tablesCalibrationPopup"));
}
