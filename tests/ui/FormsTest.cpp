#include <gtest/gtest.h>

#include "engine/objects/Stage.h"
#include "support/AppDriver.h"
#include "support/SlowFrame.h"
#include "ui/fields/CustomInputField.h"
#include "ui/fields/PasswordField.h"
#include "ui/fields/PasswordTextInputField.h"
#include "ui/forms/FormToggles.h"
#include "ui/forms/SlideInputField.h"

namespace {
struct FormsTest : testing::Test {
  // The form has two chains of fields: first, second and third; and plain, plain2 and password.
  AppDriver app{"ui/Form"};
  int sent = 0;

  FormsTest() {
    auto send = app.Get<Button>("send");
    send->onClick.Add(send.Get(), [this] { ++sent; });
  }
  Ref<CustomTextInputField> Field(const std::string& name) { return app.Get<CustomTextInputField>(name); }
  // Returns the name of the field that's being edited, or "".
  std::string Focus() {
    if (!Input::Focus()) return "";
    const SceneObject& field = *dynamic_cast<Component&>(*Input::Focus()).object;
    return field.name == "inputField" ? field.Parent()->name : field.name;
  }
  void PressShiftTab() {
    Input::ReportKeyPressed(Key::LeftShift);
    app.PressKey(Key::Tab);
    Input::ReportKeyReleased(Key::LeftShift);
  }
};
}  // namespace

TEST_F(FormsTest, TabAndReturnMoveToTheNextField) {
  app.Tap("first");
  for (const char* next : {"second", "third", ""}) {
    app.PressKey(Key::Tab);
    EXPECT_EQ(Focus(), next);
  }

  app.Tap("first");
  app.PressKey(Key::Return);
  EXPECT_EQ(Focus(), "second");
  app.PressKey(Key::Tab);
  PressShiftTab();
  EXPECT_EQ(Focus(), "first");
}

TEST_F(FormsTest, ReturnAndShiftTabMoveThroughPlainFields) {
  app.Tap("plain");
  for (const char* next : {"plain2", "password"}) {
    app.PressKey(Key::Return);
    EXPECT_EQ(Focus(), next);
  }
  PressShiftTab();
  EXPECT_EQ(Focus(), "plain2");
  PressShiftTab();
  EXPECT_EQ(Focus(), "plain");
}

TEST_F(FormsTest, KeysTypedWithinOneFrameReachTheRightFields) {
  app.Tap("first");
  TypeWithinOneFrame(app.App(), "san\bm\tkim\rsecret\r");
  EXPECT_EQ(Field("first")->inputField->GetText(), "sam");
  EXPECT_EQ(Field("second")->inputField->GetText(), "kim");
  EXPECT_EQ(Field("third")->inputField->GetText(), "secret");
  EXPECT_EQ(sent, 1);
}

TEST_F(FormsTest, HoldingReturnMovesOnlyOneField) {
  // The system repeats a held key after about half a second. If one frame takes that long, the next has the repeat.
  for (int frames : {30, 1}) {
    app.Tap("second");
    Input::ReportKeyPressed(Key::Return);
    for (int i = 0; i < frames; ++i) app.Frame();
    Input::ReportKeyPressed(Key::Return);
    app.Frame();
    Input::ReportKeyReleased(Key::Return);
    EXPECT_EQ(Focus(), "third") << frames;
  }
}

TEST_F(FormsTest, TappedFieldKeepsTheFocusWhenTheLastFieldLosesIt) {
  app.Tap("third/inputField");
  app.Tap("first");
  EXPECT_EQ(Focus(), "first");
}

TEST_F(FormsTest, ReturnPressesTheButton) {
  app.Tap("third/inputField");
  app.Type("secret");
  app.PressKey(Key::Return);
  EXPECT_EQ(sent, 1);

  app.Get<Button>("send")->SetPressable(false);
  app.Tap("third/inputField");
  app.PressKey(Key::Return);
  EXPECT_EQ(sent, 1);
}

TEST_F(FormsTest, FieldShowsAnErrorUntilItsTextIsValid) {
  auto field = Field("first");
  app.Tap("first");
  app.Type("sam@");
  field->UpdateField(/*validated=*/false, "Please check this email address.");
  EXPECT_EQ(field->inputField->GetText(), "sam@");
  EXPECT_TRUE(field->messageText->object->IsActive());
  EXPECT_TRUE(field->errorIcon->IsActive());
  EXPECT_EQ(field->inputField->object->Get<Graphic>()->GetColor(), field->errorColor);

  field->UpdateField(/*validated=*/true);
  EXPECT_FALSE(field->messageText->object->IsActive());
  EXPECT_TRUE(field->completeIcon->IsActive());
  EXPECT_FALSE(field->errorIcon->IsActive());
  EXPECT_EQ(field->errorFill->GetColor(), field->validatedColor) << "despite its name, it's also there for valid text";
}

TEST_F(FormsTest, ResetFieldIsEmptyAndCanStillBeEdited) {
  auto field = Field("first");
  app.Tap("first");
  app.Type("sam@");
  field->UpdateField(/*validated=*/false, "Please check this email address.");
  field->NormalState(/*resetField=*/true);
  EXPECT_EQ(field->inputField->GetText(), "");
  EXPECT_EQ(field->inputField->object->Get<Graphic>()->GetColor(), field->activeColor) << "it's still being edited";
}

TEST_F(FormsTest, PlainFieldStartsWithItsPlaceholderWhichIsTheLastValue) {
  auto field = app.Get<TextField>("plain");
  EXPECT_EQ(field->Placeholder()->GetText(), "Sam");
  app.Tap("plain");
  EXPECT_EQ(field->GetText(), "Sam");
  app.Type("my");
  app.Tap("first");
  field->SetText("");  // the placeholder still has the value
  app.Tap("plain");
  EXPECT_EQ(field->GetText(), "Sammy");

  for (int i = 0; i < 5; ++i) app.PressKey(Key::Backspace);
  app.Type(" ");
  app.Tap("first");
  EXPECT_EQ(field->Placeholder()->GetText(), "Sammy") << "a space isn't a value";
}

TEST_F(FormsTest, PlainPasswordIsOnlyReadableOnRequest) {
  auto field = app.Get<PasswordField>("password");
  app.Tap("password");
  app.Type("secret");
  app.Tap("first");
  EXPECT_EQ(field->Placeholder()->GetText(), "") << "other fields show their last value there";
  EXPECT_EQ(field->Label()->GetText(), "••••••");
  app.Tap("password/right/showHideButton");
  EXPECT_EQ(field->Label()->GetText(), "secret");
  field->ResetVisibility();
  EXPECT_EQ(field->Label()->GetText(), "••••••");
  field->ResetVisibility();
  EXPECT_EQ(field->Label()->GetText(), "••••••") << "a second reset doesn't show it again";
}

TEST_F(FormsTest, EyeButtonShowsThePasswordUntilTheFieldIsReset) {
  auto field = app.Get<PasswordTextInputField>("third");
  app.Tap("third/inputField");
  app.Type("Kites");
  app.Tap("visibilityButton");
  EXPECT_EQ(field->inputField->Label()->GetText(), "Kites");
  EXPECT_EQ(field->inputField->Kind(), FieldKind::Password) << "even if the password is visible";
  EXPECT_EQ(Focus(), "third");

  field->NormalState(/*resetField=*/false);
  EXPECT_TRUE(field->IsShowing());
  field->NormalState(/*resetField=*/true);
  EXPECT_FALSE(field->IsShowing());
}

TEST_F(FormsTest, UnchangedPasswordIsNeverAnError) {
  auto field = app.Get<PasswordField>("password");
  field->formValidation = field->object->Add<FormValidation>();
  struct {
    const char* text;
    bool isError, isComplete;
  } cases[] = {{"", false, false}, {"********", false, false}, {"short", true, false}, {"Kites-42", false, true}};
  for (const auto& [text, isError, isComplete] : cases) {
    field->NormalState();
    field->SetText(text);
    field->Evaluate();
    EXPECT_EQ(field->errorText->object->ActiveSelf(), isError) << text;
    EXPECT_EQ(field->completeIcon->ActiveSelf(), isComplete) << text;
  }
}

TEST(SlideInputFieldTest, MovesTheFormAboveTheKeyboardAndBack) {
  AppDriver app;
  auto form = SceneObject::Create("form", &Stage::Scene());
  auto field = SceneObject::Create("field", form.Get());
  field->SetSize({400, 100});
  form->SetPosition({900, 500});
  field->SetPosition({900, 200});
  auto slide = form->Add<SlideInputField>();
  slide->canvas = SceneObject::Create("canvas", &Stage::Scene());
  slide->canvas->SetSize(Stage::Size());
  slide->canvas->SetPosition(Stage::Size() / 2);
  slide->container = form;
  app.Frame();

  slide->activeInputField = field;
  slide->inputFieldActive = true;
  app.Wait(1);
  EXPECT_NEAR(form->Position().y, 500, 0.1) << "there is no on-screen keyboard";

  constexpr float keyboardHeight = 400;
  constexpr float tolerance = 6;  // the form ignores distances of up to 5, so that it doesn't jitter
  slide->createTestKeyboard = true;
  slide->relativeKeyboardHeight = keyboardHeight;
  app.Wait(1.5);
  const float halfHeight = field->Height() / 2;
  const float bottomOfField = field->Position().y - halfHeight;
  const float gapBelowField = halfHeight;
  EXPECT_NEAR(bottomOfField, keyboardHeight + gapBelowField, tolerance);

  slide->inputFieldActive = false;
  app.Wait(1);
  EXPECT_NEAR(form->Position().y, 500, tolerance);
}
