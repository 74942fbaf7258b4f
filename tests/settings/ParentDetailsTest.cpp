// Tests the parent's tab for pupils, who have no parent in the app yet.
#include "SettingsTabsFixture.h"
#include "settings/Settings.h"

class ParentDetailsTest : public SettingsTabsFixture {
 protected:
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
};

TEST_F(ParentDetailsTest, PupilCanBeLinkedToAParentAfterTheSimplerGate) {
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

TEST_F(ParentDetailsTest, ParentIsShownEvenIfTheFormWasClosedBeforeTheReply) {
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

// The child could make the password visible with the eye button.
TEST_F(ParentDetailsTest, AParentsPasswordIsNotLeftInTheForm) {
  OpenParentTabOfPupil();
  OpenLinkForm();
  const Ref<TextField> password = child->linkParentAccountModal->linkPasswordInputField->inputField;
  Replace(password, "Kites-42");
  app->UseLongFrames();
  app->Wait(62);  // an abandoned password is cleared after a minute
  EXPECT_EQ(password->GetText(), "");
}

// The class has a PIN, but only the teacher knows it.
TEST_F(ParentDetailsTest, ParentWhoSignsUpForAPupilIsNotAskedForAPin) {
  OpenParentTabOfPupil();
  MakeAccount();
  EXPECT_EQ(TextOf("parentFirstNameText"), "Jo");
  EXPECT_FALSE(IsLocked("workProgrammeButton"));
}

// The invitation to a challenge opens the parent's tab without checking for a grown-up. So a child could create an
// account there, with invented names.
TEST_F(ParentDetailsTest, ChildWhoCreatesAnAccountCannotOpenOtherTabs) {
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
