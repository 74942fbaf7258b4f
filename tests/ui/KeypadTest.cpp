#include <gtest/gtest.h>

#include "engine/input/Keys.h"
#include "engine/input/Pointer.h"
#include "engine/objects/Layouts.h"
#include "localisation/ILocalizationManager.h"
#include "support/AppDriver.h"
#include "support/EnglishTexts.h"
#include "ui/keys/Keypad.h"

namespace {
struct KeypadTest : testing::Test {
  AppDriver app{"ui/Keypad"};
  Ref<Keypad> keypad = app.Root()->Get<Keypad>();
  Ref<Text> typed = SceneObject::Create("typed", &Stage::Scene())->Add<Text>();
  int typedKeys = 0;

  KeypadTest() {
    keypad->target = typed;
    keypad->numberExtension = {keypad.Get(), [this] { ++typedKeys; }};
  }
  void TapAll(const std::string& keys) {
    for (char key : keys) app.Tap(key == '.' ? "Point" : std::string(1, key));
  }
};
constexpr char keypadPlaceholder[] = "\u200B";  // the keypad leaves this in an empty text
}  // namespace

TEST_F(KeypadTest, TypesAndDeletesByTouch) {
  TapAll("3.5");
  TapAll(".");  // only one decimal point is allowed
  EXPECT_EQ(typed->GetText(), "3.5");
  EXPECT_EQ(typedKeys, 3);

  for (int i = 0; i < 3; ++i) app.Tap("Delete");
  EXPECT_EQ(typed->GetText(), keypadPlaceholder);
  TapAll("7");
  EXPECT_EQ(typed->GetText(), "7");
}

TEST_F(KeypadTest, TypingWithTwoThumbsLosesNoDigit) {
  constexpr int leftThumb = 0, rightThumb = 1;
  const Vec2 two = app.Find("2")->CanvasCentre();
  const Vec2 zero = app.Find("0")->CanvasCentre();
  Input::ReportPointerPressed(leftThumb, two);
  Input::ReportPointerPressed(rightThumb, zero);  // the other thumb is still down
  Input::ReportPointerReleased(leftThumb, two);
  Input::ReportPointerReleased(rightThumb, zero);
  EXPECT_EQ(typed->GetText(), "20");
}

TEST_F(KeypadTest, StopsAtTheMaximumLength) {
  TapAll("1234567890123456");
  EXPECT_EQ(typed->GetText(), "123456789012345");
  EXPECT_EQ(typedKeys, 16) << "also for the last digit, which wasn't added";
}

TEST_F(KeypadTest, OverrideGetsTheKeysInsteadOfTheText) {
  std::string keys;
  keypad->numberOverride = {keypad.Get(), [&](const std::string& key) { keys += key; }};
  TapAll("4.2");
  app.Type("9x");
  EXPECT_EQ(keys, "4.29");
  EXPECT_EQ(typed->GetText(), "");
  EXPECT_EQ(typedKeys, 0);
}

TEST_F(KeypadTest, FollowsARealKeyboard) {
  app.Type("12.5");
  app.PressKey(Key::Backspace);
  EXPECT_EQ(typed->GetText(), "12.");
  keypad->keypadEnabled = false;
  app.Type("7");
  EXPECT_EQ(typed->GetText(), "12.");
}

TEST_F(KeypadTest, DecimalKeyOfTheNumberPadAlwaysMeansThePoint) {
  app.Type("3");
  Input::ReportKeyPressed(Key::KeypadPoint);
  app.Type(",");
  Input::ReportKeyReleased(Key::KeypadPoint);
  app.Type("5,0");  // this comma would separate thousands, and isn't accepted
  EXPECT_EQ(typed->GetText(), "3.50");
}

TEST(KeypadStartTest, ReturnPressesTheScreensDoneButtonWhileItIsEnabled) {
  AppDriver app;
  auto keypad = Instantiate<Keypad>({"ui/Keypad"}, &Stage::Scene());
  auto done = SceneObject::Create("done", &Stage::Scene())->Add<Button>();
  keypad->doneButton = done;
  int clicks = 0;
  done->onClick.Add(done.Get(), [&] { ++clicks; });
  app.Frame();
  app.PressKey(Key::Return);
  EXPECT_EQ(clicks, 1);

  done->SetPressable(false);
  app.PressKey(Key::KeypadEnter);
  EXPECT_EQ(clicks, 1);
}

// A child's language may not be translated yet. Its texts are then in another language, and so are its numbers.
TEST(KeypadStartTest, DecimalSeparatorMatchesTheLanguageOfTheTexts) {
  for (const auto& [languageOfTexts, expectedText] : {std::pair("es-ES", "3,5"), {"en-GB", "3.5"}}) {
    AppDriver app;
    ILocalizationManager::OverrideTextSource([languageOfTexts](const std::string& asset) {
      if (asset == "locales") return std::string("es-ES");
      return ReadTextsFolder(asset).value() + "\ncultureOfTexts = " + languageOfTexts;
    });
    ILocalizationManager::OverrideDeviceLocale("es-ES");
    ILocalizationManager::InitializeAsync();
    ASSERT_EQ(ILocalizationManager::CurrentLanguage(), "es-ES");

    auto keypad = Instantiate<Keypad>({"ui/Keypad"}, &Stage::Scene());
    auto typed = SceneObject::Create("typed", &Stage::Scene())->Add<Text>();
    keypad->tmpTarget = typed;
    app.Frame();
    app.Tap("3");
    app.Tap("Point");
    app.Type("5,.");  // neither the comma nor the point adds a second separator
    EXPECT_EQ(typed->GetText(), expectedText);
  }
  UseEnglishTexts();
}
