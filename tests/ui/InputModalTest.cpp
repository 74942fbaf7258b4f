#include <gtest/gtest.h>

#include "support/AppDriver.h"
#include "ui/dialogs/InputModal.h"

TEST(InputModalTest, EmptyAndRudeTextsCannotBeSent) {
  AppDriver app("ui/InputModal");
  auto modal = app.Root()->Get<InputModal>();
  modal->dictionaries = modal->object->Add<Dictionaries>();
  modal->onEditCallback = {modal.Get(), [&] { modal->DefaultButtonValidation(); }};
  modal->Input()->SetText("left from the last time");
  modal->ShowPopup({.title = "What is wrong?", .secondaryMessage = "Please leave out rude words."});
  app.Wait(0.5);
  EXPECT_EQ(modal->Input()->GetText(), "");

  // The field is already being edited, so that real keys work straight away.
  const Color colourWhileTyping = modal->inputBorder->GetColor();
  modal->Input()->EndEditing();
  EXPECT_NE(modal->inputBorder->GetColor(), colourWhileTyping);
  app.Tap("customInputField/inputField");
  EXPECT_EQ(modal->inputBorder->GetColor(), colourWhileTyping);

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
