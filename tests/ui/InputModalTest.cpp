#include <gtest/gtest.h>

#include "support/AppDriver.h"
#include "ui/dialogs/InputModal.h"

namespace {
struct InputModalTest : testing::Test {
  AppDriver app{"ui/InputModal"};
  Ref<InputModal> modal = app.Root()->Get<InputModal>();

  InputModalTest() {
    modal->dictionaries = modal->object->Add<Dictionaries>();
    modal->onEditCallback = {modal.Get(), [this] { modal->DefaultButtonValidation(); }};
    modal->Input()->SetText("left from the last time");
    modal->ShowPopup({.title = "What is wrong?", .secondaryMessage = "Please leave out rude words."});
    app.Wait(0.5);
  }
};
}  // namespace

TEST_F(InputModalTest, IsEmptyWhenItOpens) { EXPECT_EQ(modal->Input()->GetText(), ""); }

TEST_F(InputModalTest, BorderShowsIfTheTextIsBeingEdited) {
  const Color colourWhileEditing = modal->inputBorder->GetColor();  // real keys work as soon as the dialog is open
  modal->Input()->EndEditing();
  EXPECT_NE(modal->inputBorder->GetColor(), colourWhileEditing);
  app.Tap("customInputField/inputField");
  EXPECT_EQ(modal->inputBorder->GetColor(), colourWhileEditing);
}

TEST_F(InputModalTest, EmptyAndRudeTextsCannotBeSent) {
  struct {
    const char* typed;
    bool canBeSent, isWarned;
  } cases[] = {{"", false, false}, {"a ", true, false}, {"bum", false, true}, {"ble", true, false}};  // "a bumble"
  for (auto& [typed, canBeSent, isWarned] : cases) {
    app.Type(typed);
    EXPECT_EQ(modal->primaryButton->Interactable(), canBeSent) << modal->Input()->GetText();
    EXPECT_EQ(modal->secondaryMessageText->object->IsActive(), isWarned) << modal->Input()->GetText();
  }
}
