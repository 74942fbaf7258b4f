#include "SettingsTabsFixture.h"
#include "data/EncryptionManager.h"
#include "settings/Navbar.h"

class ChildDetailsTest : public SettingsTabsFixture {
 protected:
  void Save() {
    Tap("saveButton");
    app->Wait(5);
  }
};

TEST_F(ChildDetailsTest, DetailsOnlyNeedSavingAfterAChange) {
  Visit("english");
  OpenLocked("ChildDetailsButton");
  Replace(child->childFirstNameInputField, "Samuel");
  EXPECT_TRUE(child->UnsavedChanges());
  Save();
  EXPECT_FALSE(child->UnsavedChanges());
  Replace(child->childLastNameInputField, "Dale");
  EXPECT_TRUE(child->UnsavedChanges());
}

TEST_F(ChildDetailsTest, UnsavedDetailsAreOnlyLostIfTheParentAgrees) {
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

TEST_F(ChildDetailsTest, OnlyChangedDetailsAreSentAndOnlyAcceptedOnesAreKept) {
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

TEST_F(ChildDetailsTest, NothingIsSentUntilThePasswordIsGoodEnough) {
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

TEST_F(ChildDetailsTest, SchoolCanBeChosenFromTheSearchResults) {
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
  ComeBack();
  OpenLocked("ChildDetailsButton");
  EXPECT_EQ(child->childSchoolInputField->Placeholder()->GetText(), "Hill School");
}

// --- Names

TEST_F(ChildDetailsTest, NewUserNameIsSuggestedAtTheNextLogin) {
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

TEST_F(ChildDetailsTest, NewUserNameCanBeSavedAgainIfTheReplyWasLost) {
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

TEST_F(ChildDetailsTest, PupilWithOneNameStillHasOneAfterCorrectingIt) {
  Visit("english");
  UserManager::student->last_name = "Sam";  // pupils who sign up with a class code have one name, stored twice
  OpenLocked("ChildDetailsButton");
  Replace(child->childFirstNameInputField, "Samuel");
  Save();
  EXPECT_EQ(backend->ReceivedBodies("updatemysettings").at(0)["settings"].Get("last_name", ""), "Samuel");
  EXPECT_EQ(child->childLastNameInputField->Placeholder()->GetText(), "Samuel");
}
