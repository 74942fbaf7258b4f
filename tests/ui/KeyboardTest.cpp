#include <gtest/gtest.h>

#include "core/colours/BrandColor.h"
#include "engine/drawing/graphics/Group.h"
#include "engine/input/Pointer.h"
#include "engine/objects/Layouts.h"
#include "engine/values/Chars.h"
#include "support/AppDriver.h"
#include "ui/dialogs/ChoiceModal.h"
#include "ui/keys/Keyboard.h"

namespace {
struct KeyboardTest : testing::Test {
  AppDriver app{"ui/Keyboard"};
  Ref<Keyboard> keyboard = app.Root()->Get<Keyboard>();
  Ref<Text> typed = SceneObject::Create("typed", &Stage::Scene())->Add<Text>();

  KeyboardTest() { keyboard->target = typed; }

  void TapAll(const std::string& keys) {
    for (char key : keys) app.Tap(key == ' ' ? "Space" : std::string(1, char(std::toupper(key))));
  }
  std::string CaptionOf(const std::string& key) { return app.Find(key)->GetInSubtree<Text>()->GetText(); }
  Color FaceOf(const std::string& key) { return app.Get<Graphic>(key + "/face")->GetColor(); }
  void HoldKey(Key key, double seconds) {
    Input::ReportKeyPressed(key);
    app.Wait(seconds);
  }
};
constexpr char keyboardPlaceholder[] = "\u200B";
}  // namespace

TEST_F(KeyboardTest, TypesAndDeletesByTouch) {
  TapAll("a cat");
  EXPECT_EQ(typed->GetText(), "a cat");
  app.Tap("Backspace");
  EXPECT_EQ(typed->GetText(), "a ca");
  for (int i = 0; i < 6; ++i) app.Tap("Backspace");
  EXPECT_EQ(typed->GetText(), keyboardPlaceholder);
  TapAll("b");
  EXPECT_EQ(typed->GetText(), "b");
}

TEST_F(KeyboardTest, TapsBetweenTwoKeysTypeTheNearestLetter) {
  const SceneObject& key = *app.Find("G");
  const Rect box = key.LocalRect();
  const Vec2 centre = box.Centre();
  const Vec2 pointsInGaps[] = {
      {box.Left() - 4, centre.y}, {box.Right() + 4, centre.y}, {centre.x, box.Bottom() - 4}, {centre.x, box.Top() + 4}};
  for (const Vec2 point : pointsInGaps) app.TapAt(key.LocalToCanvas().Point(point));
  EXPECT_EQ(typed->GetText(), "gggg");
}

TEST_F(KeyboardTest, CapsLockAppliesToOneLetter) {
  app.Tap("CapsLock");
  EXPECT_EQ(CaptionOf("H"), "H");
  TapAll("hi");
  EXPECT_EQ(typed->GetText(), "Hi");
}

TEST_F(KeyboardTest, StopsAtTheMaximumLength) {
  int callbacks = 0;
  keyboard->letterExtension = {keyboard.Get(), [&] { ++callbacks; }};
  TapAll("abcdefghijklmnop");
  EXPECT_EQ(typed->GetText(), "abcdefghijklmno");
  EXPECT_EQ(callbacks, 16) << "also for the last letter, which wasn't typed";
}

TEST_F(KeyboardTest, SwitchesToSymbolsAndBack) {
  app.Tap("Symbols");
  EXPECT_EQ(CaptionOf("Q"), "1");
  EXPECT_EQ(CaptionOf("C"), "–");
  EXPECT_EQ(CaptionOf("Symbols"), "Abc") << "it now leads back to the letters";
  EXPECT_EQ(CaptionOf("Space"), " ");
  EXPECT_EQ(FaceOf("Q"), keyboard->symbolKeyColour);
  EXPECT_EQ(Color32(FaceOf("CapsLock")), Color32(Color::Hex(0xFFFFFF)));
  app.Tap("CapsLock");  // there are no capital symbols
  TapAll("qc");
  EXPECT_EQ(typed->GetText(), "1–");

  app.Tap("Symbols");
  TapAll("qc");
  EXPECT_EQ(typed->GetText(), "1–qc");
  EXPECT_EQ(FaceOf("Q"), keyboard->letterKeyColour);
  EXPECT_EQ(CaptionOf("Symbols"), "123\n?&”");
}

TEST_F(KeyboardTest, SymbolKeysHaveTheirColourAgainAfterBeingDisabled) {
  app.Tap("Symbols");
  keyboard->Disable();
  keyboard->Enable();
  EXPECT_EQ(FaceOf("Q"), keyboard->symbolKeyColour);
}

TEST_F(KeyboardTest, FollowsARealKeyboard) {
  app.Type("Up to 5-a ?");
  EXPECT_EQ(typed->GetText(), "Up to 5–a ?") << "the hyphen becomes a dash, which is what the key on the screen types";
  EXPECT_EQ(CaptionOf("Q"), "1") << "the keys show symbols, because the question mark is one";

  int timesDone = 0;
  keyboard->doneExtension = {keyboard.Get(), [&] { ++timesDone; }};
  app.PressKey(Key::Return);
  app.PressKey(Key::Backspace);
  EXPECT_EQ(timesDone, 1);
  EXPECT_EQ(typed->GetText(), "Up to 5–a ");

  keyboard->keyboardEnabled = false;
  app.Type("x");
  app.PressKey(Key::Return);
  EXPECT_EQ(timesDone, 1);
  EXPECT_EQ(typed->GetText(), "Up to 5–a ");
}

TEST_F(KeyboardTest, AccentsAndCurlyQuotesOfARealKeyboardAreNotLost) {
  app.Type("“Zoë’s” café");
  EXPECT_EQ(typed->GetText(), "\"Zoe's\" cafe");
}

TEST_F(KeyboardTest, HoldingShiftShowsCapitals) {
  HoldKey(Key::LeftShift, 0.05);
  EXPECT_EQ(CaptionOf("Q"), "Q");
  Input::ReportKeyReleased(Key::LeftShift);
  app.Frame();
  EXPECT_EQ(CaptionOf("Q"), "q");
}

// Backspace deletes once when it's pressed, and again after 0.4, 0.74, 1.02 and 1.24 s.
TEST_F(KeyboardTest, HoldingBackspaceDeletesFasterAndFaster) {
  typed->SetText("abcdefghij");
  Input::ReportKeyPressed(Key::Backspace);
  app.Frame();
  EXPECT_EQ(typed->GetText(), "abcdefghi");
  app.Wait(0.3);
  EXPECT_EQ(typed->GetText(), "abcdefghi");
  app.Wait(0.88);
  EXPECT_EQ(typed->GetText(), "abcdef") << "after almost 1.2 s";
  Input::ReportKeyReleased(Key::Backspace);
  app.Wait(1);
  EXPECT_EQ(typed->GetText(), "abcdef");
}

TEST_F(KeyboardTest, DeletingStopsWhenTheFingerLeavesBackspace) {
  typed->SetText("abcdefghij");
  app.Press("Backspace");
  app.Wait(0.5);
  EXPECT_EQ(typed->GetText(), "abcdefghi") << "a finger that stays deletes for the first time after 0.4 s";
  const Vec2 awayFromKeyboard = {20, Stage::Size().y - 20};
  app.MoveTo(awayFromKeyboard);
  app.Release();
  app.Wait(2);
  EXPECT_EQ(typed->GetText(), "abcdefghi");
}

TEST_F(KeyboardTest, HoldingAnArrowRepeats) {
  std::vector<int> steps;
  keyboard->arrowKeyCallback = {keyboard.Get(), [&](int step) { steps.push_back(step); }};
  HoldKey(Key::Right, 0.3);
  EXPECT_EQ(steps, std::vector{1});
  app.Wait(0.6);
  EXPECT_EQ(steps, (std::vector{1, 1, 1}));  // repeated after 0.42 and 0.76 s
  Input::ReportKeyReleased(Key::Right);
  app.Wait(1);
  EXPECT_EQ(steps.size(), 3u);
}

TEST_F(KeyboardTest, RepeatedArrowPressesMoveOneStepEach) {
  int steps = 0;
  keyboard->arrowKeyCallback = {keyboard.Get(), [&](int step) { steps += step; }};
  for (int press = 0; press < 12; ++press) {
    HoldKey(Key::Right, 0.08);
    Input::ReportKeyReleased(Key::Right);
    app.Wait(0.07);
  }
  EXPECT_EQ(steps, 12);
}

TEST_F(KeyboardTest, KeysWorkAgainAfterEitherAnswerToAreYouSure) {
  int timesConfirmed = 0;
  for (std::string answer : {"ConfirmNo", "ConfirmYes"}) {
    keyboard->ShowConfirmationOverlay({keyboard.Get(), [&] { ++timesConfirmed; }});
    app.Type("a");
    EXPECT_EQ(typed->GetText(), "");
    app.Tap(answer);
    EXPECT_FALSE(keyboard->confirmationOverlay->IsActive());
    app.TapAt(app.Find("Row2/G")->Position());  // the second tap of a double tap on the answer
    TapAll("b");                                // waits until the keyboard accepts taps again
    EXPECT_EQ(typed->GetText(), "b");
    typed->SetText("");
  }
  EXPECT_EQ(timesConfirmed, 1);
}

// Looking at the word again disables the keyboard, and covering the word enables it.
TEST_F(KeyboardTest, LookingAtTheWordAgainClosesTheConfirmation) {
  int timesConfirmed = 0;
  auto askForConfirmation = [&] { keyboard->ShowConfirmationOverlay({keyboard.Get(), [&] { ++timesConfirmed; }}); };
  askForConfirmation();
  keyboard->Disable();
  keyboard->Enable();
  app.Type("a");
  EXPECT_EQ(typed->GetText(), "a");

  askForConfirmation();
  app.Frame();
  app.Tap("ConfirmYes");
  EXPECT_EQ(timesConfirmed, 1) << "the keyboard can ask again";
}

TEST_F(KeyboardTest, AllKeysButDoneFadeAfterARightAnswer) {
  const Color colourBefore = FaceOf("Done");
  keyboard->FadeOutAsCorrect();
  EXPECT_EQ(FaceOf("Done"), BrandColor::Green);
  EXPECT_FLOAT_EQ(app.Get<Group>("Done")->Opacity(), 1);
  EXPECT_FLOAT_EQ(app.Get<Group>("Q")->Opacity(), 0.3f);

  keyboard->Enable();
  EXPECT_EQ(FaceOf("Done"), colourBefore);
  TapAll("q");
  EXPECT_EQ(typed->GetText(), "q");
}

// Screens turn the keyboard off while they load.
TEST(KeyboardStartTest, WorksAfterBeingHiddenBeforeItsStart) {
  AppDriver app;
  auto keyboard = Instantiate<Keyboard>({"ui/Keyboard"}, &Stage::Scene());
  auto typed = SceneObject::Create("typed", &Stage::Scene())->Add<Text>();
  keyboard->target = typed;
  keyboard->Disable();
  app.Frame();
  keyboard->Enable();
  app.Tap("Q");
  EXPECT_EQ(typed->GetText(), "q");
}

TEST_F(KeyboardTest, ABackspaceWithinOneFrameErasesOneLetter) {
  app.Type("abc");
  Input::ReportKeyPressed(Key::Backspace);
  Input::ReportKeyReleased(Key::Backspace);
  app.Wait(3);
  EXPECT_EQ(typed->GetText(), "ab");
}

TEST_F(KeyboardTest, IgnoresKeysBehindADialog) {
  auto dialog = Instantiate<ChoiceModal>({"ui/ChoiceModal"}, &Stage::Scene());
  app.Type("a");
  dialog->ShowPopup({.title = "Stop here?"});
  app.Type("b");
  dialog->ClosePopup(/*animate=*/false);
  app.Type("c");
  EXPECT_EQ(typed->GetText(), "ac");
}
