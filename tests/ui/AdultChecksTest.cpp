#include "engine/scenes/Platform.h"
#include "localisation/Terms.h"
#include "network/AnalyticsManager.h"
#include "network/NetworkConnections.h"
#include "network/NetworkTest.h"
#include "state/SceneParameters.h"
#include "ui/adultcheck/PinModalManager.h"
#include "ui/fields/PasswordTextInputField.h"

namespace {
struct AdultChecksTest : NetworkTest {
  Ref<PinModalManager> checks = Instantiate<PinModalManager>({"ui/PinModalManager"}, &Stage::Scene());
  Ref<ParentalGate> gate = checks->parentalGate;
  Ref<PinModal> pin = checks->pinModal;
  std::vector<std::string> calls;

  // Returns a callback that adds this name to `calls`.
  Callback<> NoteCall(const std::string& name) {
    return {gate.Get(), [this, name] { calls.push_back(name); }};
  }
  // Asks for a grown-up: for their PIN, or with the gate, which needs no account.
  void Ask(bool forceParentalGate = false) {
    checks->ShowWithAction(NoteCall("in"), NoteCall("hidden"), {}, {}, forceParentalGate);
    app->Wait(0.5);
  }
  void AskWithGate() { Ask(/*forceParentalGate=*/true); }
  // Sets the backend's reply to the next PIN. The app first sends a wrong one, to find out whether there is a PIN.
  void SetNextPinReply(const std::string& reply) {
    backend->server.AnswerNext("POST", "/api/unlockadultbypin", {.body = reply});
  }
  void Confirm(const std::string& dialog) {
    app->Tap(dialog + "/modal/buttons/primaryButton");
    app->Wait(0.5);
  }
  // Counts the PINs that were sent to the backend, without the first one, which only finds out whether there is a PIN.
  size_t TypedPinsSent() { return backend->ReceivedBodies("unlockadultbypin").size() - 1; }
  bool OffersToResetPin() { return pin->secondaryButton->object->IsActive(); }
  std::string VerifiedBy() { return Client().verifiedBy; }
};

// Some gates have a button that takes the child to the learning zone, if they'd rather not ask a grown-up.
struct GateQuitButtonTest : AdultChecksTest {
  std::string loadedScene;
  std::function<void(const std::string&)> loaderBefore =
      std::exchange(SceneParameters::loader, [this](const std::string& scene) { loadedScene = scene; });

  GateQuitButtonTest() {
    InstantiateLasting({"state/UserManager"});
    SignIn(101);
    checks->object->SetActive(true);
  }
  ~GateQuitButtonTest() {
    SceneParameters::sceneLoading = false;
    SceneParameters::loader = loaderBefore;
  }
  void ShowGate(bool canQuit) {
    gate->ShowWithAction(NoteCall("in"), {}, canQuit, NoteCall("hidden"));
    app->Wait(0.5);
  }
  void TapQuit() {
    app->Tap("parentalGate/modal/buttons/secondaryButton");
    app->Wait(0.5);
  }
};
using Calls = std::vector<std::string>;

constexpr char noPin[] = R"({"error": false, "message": "Pin not set", "data": null})";
constexpr Vec2 background = {20, 20};
}  // namespace

// --- The gate

TEST_F(AdultChecksTest, GateShowsFourDifferentNumbersInWords) {
  EXPECT_FALSE(gate->object->IsActive());
  AskWithGate();
  EXPECT_EQ(backend->ReceivedBodies("unlockadultbypin").size(), 0u) << "the gate works without a PIN";
  EXPECT_EQ(gate->title->GetText(), "Are you a grown-up?");

  const std::string code = gate->correctCode;
  const std::vector<std::string> numbersAsWords = ParentalGate::NumbersAsWords();
  std::string codeInWords;
  for (const char digit : code) {
    if (!codeInWords.empty()) codeInWords += ", ";
    codeInWords += numbersAsWords[digit - '0'];
  }
  EXPECT_EQ(gate->codeToEnterDisplay->GetText(), codeInWords);
  EXPECT_EQ(std::set<char>(code.begin(), code.end()).size(), 4u) << "all digits must be different";
}

TEST_F(AdultChecksTest, GateIgnoresLetters) {
  AskWithGate();
  const std::string firstThreeDigits = gate->correctCode.substr(0, 3);
  app->Type("x" + firstThreeDigits);
  EXPECT_FALSE(gate->primaryButton->Interactable());
  EXPECT_EQ(gate->inputBoxes[3]->GetColor(), gate->selectedBoxColour) << "the last box still waits for its digit";
}

TEST_F(AdultChecksTest, GateAcceptsTheRightCodeAfterAWrongOne) {
  AskWithGate();
  const std::string code = gate->correctCode;
  std::string wrongCode = code;
  std::swap(wrongCode[0], wrongCode[1]);
  app->Type(wrongCode);
  Confirm("parentalGate");
  EXPECT_TRUE(gate->titleIcon->object->IsActive());
  EXPECT_EQ(gate->title->GetText(), "Not quite right");
  EXPECT_EQ(gate->correctCode, code) << "it still asks for the same numbers";
  EXPECT_EQ(calls, Calls{});

  // Neither Return nor a tap on the boxes stops them from taking keys.
  app->PressKey(Key::Return);
  app->Tap("parentalGate/modal/messages/boxes");
  for (int i = 0; i < 4; ++i) app->PressKey(Key::Backspace);
  app->Type(code);
  Confirm("parentalGate");
  EXPECT_EQ(calls, (Calls{"hidden", "in"}));
  EXPECT_EQ(VerifiedBy(), "parent");
  EXPECT_FALSE(checks->object->IsActive());
}

TEST_F(AdultChecksTest, GateShowsARandomCodeEachTime) {
  std::set<std::string> codes;
  for (int i = 0; i < 5; ++i) {
    AskWithGate();
    codes.insert(gate->correctCode);
    gate->Hide();
  }
  EXPECT_GT(codes.size(), 2u) << "a few random codes may be the same, but not almost all of them";
}

TEST_F(AdultChecksTest, LinkOpensAfterTheRightAnswer) {
  checks->object->SetActive(true);
  Platform::lastOpenedUrl.clear();
  gate->ShowWithLink("https://example.org/terms");
  EXPECT_EQ(Platform::lastOpenedUrl, "");
  app->Wait(0.5);
  app->Type(gate->correctCode);
  app->PressKey(Key::Return);
  EXPECT_EQ(Platform::lastOpenedUrl, "https://example.org/terms");
}

TEST_F(AdultChecksTest, AnalyticsRecordWhichLinkWasRequested) {
  checks->object->SetActive(true);
  gate->ShowWithLink("https://example.org/terms");
  EXPECT_EQ(AnalyticsService::Events().back(),
            (AnalyticsService::Event{"external_link", {{"url", "https://example.org/terms"}}}));
}

TEST_F(AdultChecksTest, DeveloperBypassIsOffInAReleaseBuild) {
  BuildSettings::Instance->enableParentalGateBypass = true;
  AskWithGate();
  EXPECT_EQ(calls, Calls{});
}

TEST_F(AdultChecksTest, DeveloperBypassSkipsGateAndPinInADevelopmentBuild) {
  BuildSettings::Instance->enableParentalGateBypass = true;
  BuildSettings::Instance->isDevelopmentEnabled = true;
  for (const bool isGate : {true, false}) {
    SCOPED_TRACE(isGate ? "gate" : "PIN");
    calls.clear();
    Ask(/*forceParentalGate=*/isGate);
    EXPECT_EQ(calls, (Calls{"hidden", "in"}));
  }
}

TEST_F(GateQuitButtonTest, IsHiddenIfThereIsNothingToQuit) {
  ShowGate(/*canQuit=*/false);
  EXPECT_FALSE(gate->quitButton->IsActive());
  gate->ShowQuitPopup();  // which is what the button calls
  EXPECT_FALSE(gate->choiceModal->object->IsActive());
}

TEST_F(GateQuitButtonTest, AsksBeforeAChildWithoutAParentAccountGoesToTheLearningZone) {
  ShowGate(/*canQuit=*/true);
  TapQuit();
  EXPECT_EQ(gate->choiceModal->title->GetText(), "Stop here?");
  app->Tap("choiceModal/modal/buttons/secondaryButton");  // "Back"
  EXPECT_FALSE(gate->choiceModal->object->IsActive());
  EXPECT_EQ(loadedScene, "");

  TapQuit();
  app->Tap("choiceModal/modal/buttons/primaryButton");  // "Yes"
  EXPECT_EQ(loadedScene, "MainMenu") << "the learning zone is in the main menu";
}

TEST_F(GateQuitButtonTest, DoesntAskIfTheParentsHaveAnAccount) {
  UserManager::student->family_id = 11;
  ShowGate(/*canQuit=*/true);
  TapQuit();
  EXPECT_EQ(loadedScene, "MainMenu") << "the learning zone is in the main menu";
}

// --- The PIN

TEST_F(AdultChecksTest, WrongPinCanBeCorrected) {
  Ask();
  ASSERT_TRUE(pin->object->IsActive());
  app->Type("123");
  EXPECT_FALSE(pin->primaryButton->Interactable());
  app->Type("5");
  Confirm("pinModal");
  EXPECT_EQ(pin->title->GetText(), "That PIN is not right");
  EXPECT_TRUE(OffersToResetPin());
  EXPECT_EQ(TypedPinsSent(), 1u) << "the last digit sent the PIN, so Confirm doesn't send it again";
  EXPECT_EQ(calls, Calls{});

  app->PressKey(Key::Backspace);
  app->Type("4");
  Confirm("pinModal");
  EXPECT_EQ(calls, (Calls{"hidden", "in"}));
  EXPECT_EQ(VerifiedBy(), "parent");
  EXPECT_FALSE(checks->object->IsActive());
}

TEST_F(AdultChecksTest, NextDigitAfterAWrongPinStartsANewOne) {
  Ask();
  app->Type("1243");
  Confirm("pinModal");
  app->Type("1234");
  Confirm("pinModal");
  EXPECT_EQ(calls, (Calls{"hidden", "in"}));
}

TEST_F(AdultChecksTest, PinCanBeTriedAgainAfterAnUnreadableReply) {
  Ask();
  for (int i = 0; i < 2; ++i) SetNextPinReply("<html>");  // the last digit sends the PIN, and Confirm sends it again
  app->Type("1234");
  Confirm("pinModal");
  EXPECT_EQ(pin->primaryButton->label->GetText(), Terms::buttonConfirmPin());
  EXPECT_EQ(pin->title->GetText(), Terms::labelError());
  EXPECT_FALSE(OffersToResetPin()) << "the PIN may have been right";
  app->Picture("pin-without-an-answer");
  EXPECT_EQ(calls, Calls{});

  Confirm("pinModal");
  EXPECT_EQ(calls, (Calls{"hidden", "in"}));
}

TEST_F(AdultChecksTest, PinWorksOnceTheNetworkIsBack) {
  Ask();
  backend->server.SwitchOff();
  app->Type("1234");
  Confirm("pinModal");
  EXPECT_EQ(pin->title->GetText(), Terms::titleDeviceOffline());
  backend->server.SwitchOn();
  Confirm("pinModal");
  EXPECT_EQ(calls, (Calls{"hidden", "in"}));
}

TEST_F(AdultChecksTest, DigitsLeftByAnAdultDontLetAChildIn) {
  for (const bool isGate : {false, true}) {
    SCOPED_TRACE(isGate ? "gate" : "PIN");
    Ask(/*forceParentalGate=*/isGate);
    const Ref<ChoiceModal> dialog = isGate ? Ref<ChoiceModal>(gate) : Ref<ChoiceModal>(pin);
    const std::string dialogName = isGate ? "parentalGate" : "pinModal";
    const std::string code = isGate ? gate->correctCode : "1234";
    app->Type(code);
    if (!isGate) {
      backend->server.SwitchOff();  // or the adult would be let in
      Confirm("pinModal");
      backend->server.SwitchOn();
    }

    // The digits are deleted after a minute.
    app->Wait(55);
    EXPECT_TRUE(dialog->primaryButton->Interactable());
    app->Wait(6);
    EXPECT_FALSE(dialog->primaryButton->Interactable());
    app->PictureInAllShapes(isGate ? "gate-left" : "pin-left");
    Confirm(dialogName);
    EXPECT_EQ(calls, Calls{});

    app->Type(code);
    Confirm(dialogName);
    EXPECT_EQ(calls, (Calls{"hidden", "in"}));
    calls.clear();
  }
}

TEST_F(AdultChecksTest, RepeatedConfirmsLetTheAdultInOnce) {
  Ask();
  app->Type("1234");
  app->Tap("pinModal/modal/buttons/primaryButton");
  pin->ValidatePin();
  pin->ValidatePin();
  app->Wait(1);
  EXPECT_EQ(calls, (Calls{"hidden", "in"}));
}

TEST_F(AdultChecksTest, ReplyAfterTheDialogWasClosedLetsNobodyIn) {
  for (const bool asksAgain : {false, true}) {
    calls.clear();
    Ask();
    pin->customInput->inputField->Type("1234");  // not app->Type, which runs a frame, so the reply might arrive
    pin->ValidatePin();
    pin->CloseButtonPressed();
    if (asksAgain) pin->ShowWithAction(NoteCall("in again"), NoteCall("hidden again"));
    app->Wait(1);
    EXPECT_EQ(calls, Calls{"hidden"});
    pin->ClosePopup(/*animate=*/false);
  }
}

TEST_F(AdultChecksTest, HideActionRunsOnceIfTheCheckFails) {
  struct {
    const char* name;
    const char* probeReply;  // "" if there's a PIN
    std::function<void()> leave;
  } cases[] = {{"no answer", R"({"error": true, "message": "Oh dear", "data": null})", [] {}},
               {"a hotel's page", "<html>", [] {}},
               {"PIN closed", "", [&] { app->Tap("pinModal/modal/closeButton"); }},
               {"PIN, background", "", [&] { app->TapAt(background); }},
               {"notice closed", noPin, [&] { app->Tap("noticeModal/modal/closeButton"); }},
               {"notice, background", noPin, [&] { app->TapAt(background); }},
               {"gate after the notice closed", noPin,
                [&] {
                  app->Tap("noticeModal/modal/buttons/primaryButton");
                  app->Wait(0.5);
                  EXPECT_EQ(calls, Calls{});
                  app->Tap("parentalGate/modal/closeButton");
                }},
               {"PIN reset, gate left by its background", "", [&] {
                  pin->ResetPinOnPress();
                  app->Wait(0.5);
                  EXPECT_EQ(calls, Calls{});
                  app->TapAt(background);
                }}};
  for (const auto& [name, probeReply, leave] : cases) {
    SCOPED_TRACE(name);
    calls.clear();
    if (*probeReply) SetNextPinReply(probeReply);
    Ask();
    leave();
    app->Wait(1);
    EXPECT_EQ(calls, Calls{"hidden"});
    EXPECT_FALSE(checks->object->IsActive());
  }
}

TEST_F(AdultChecksTest, NewRequestIsNotClosedByTheEndOfThePreviousOne) {
  AskWithGate();
  gate->CloseButtonPressed();
  app->Wait(0.1);
  AskWithGate();
  app->Wait(1);
  EXPECT_TRUE(gate->object->IsActive());
}

TEST_F(AdultChecksTest, NoticeSaysWhoCanSetAPinIfThereIsNone) {
  struct {
    std::optional<int> familyId, classId;
    const char* message;
  } cases[] = {{11, 3, "Create a PIN on the parents' dashboard."},
               {{}, {}, "Create a PIN on the parents' dashboard."},
               {{}, 3, "Your teacher can set a PIN for your class."}};
  for (const auto& [familyId, classId, message] : cases) {
    UserManager::student->family_id = familyId;
    UserManager::student->class_id = classId;
    SetNextPinReply(noPin);
    Ask();
    EXPECT_EQ(checks->noticeModal->messageText->GetText(), message);
    app->TapAt(background);
    app->Wait(1);
  }
}

TEST_F(AdultChecksTest, ChildIsToldThatTheInternetIsNeeded) {
  const auto hookBefore = std::exchange(AppHooks::ExplainOffline, [this] { calls.push_back("offline"); });
  BuildSettings::Instance->forceOfflineWorking = true;
  Ask();
  EXPECT_EQ(calls, (Calls{"hidden", "offline"}));
  AppHooks::ExplainOffline = hookBefore;
}

TEST_F(AdultChecksTest, OfflineNoticeStillSaysWhyTheAppIsLocked) {
  BuildSettings::Instance->forceOfflineWorking = true;
  checks->ShowWithLockReason("Take a break.", NoteCall("in"));
  app->Wait(0.5);
  ASSERT_TRUE(checks->noticeModal->object->IsActive());
  app->PictureInAllShapes("lock-without-an-answer");
  EXPECT_EQ(checks->noticeModal->title->GetText(), Terms::titleDeviceOffline());
  EXPECT_EQ(checks->lockReasonPanels[0]->GetInSubtree<Text>(true)->GetText(), "Take a break.");
  app->Tap("noticeModal/modal/buttons/primaryButton");
  app->Wait(1);
  EXPECT_FALSE(checks->object->IsActive());
  EXPECT_EQ(calls, Calls{});
}

TEST_F(AdultChecksTest, LockDialogsCloseAtMidnightButOtherChecksStay) {
  struct {
    const char* name;
    const char* probeReply;  // "" if there's a PIN
    bool isGate;
  } cases[] = {{"PIN", "", false}, {"notice", noPin, false}, {"gate", "", true}};
  for (const auto& [name, probeReply, isGate] : cases) {
    SCOPED_TRACE(name);
    if (*probeReply) SetNextPinReply(probeReply);
    checks->ShowWithLockReason("Take a break.", NoteCall("in"), isGate);
    app->Wait(0.5);
    EXPECT_TRUE(checks->object->IsActive());
    Clock::Skip(std::chrono::days(1));
    app->Wait(1);
    EXPECT_FALSE(checks->object->IsActive());
  }

  Ask();
  Clock::Skip(std::chrono::days(1));
  app->Wait(1);
  EXPECT_TRUE(pin->object->IsActive());
  EXPECT_EQ(calls, Calls{});
}

TEST_F(AdultChecksTest, RepeatedTapsSendOneRequest) {
  for (int tap = 0; tap < 3; ++tap) checks->ShowWithLockReason("Take a break.", NoteCall("in"));
  app->Wait(0.5);
  EXPECT_EQ(backend->ReceivedBodies("unlockadultbypin").size(), 1u);
  ASSERT_TRUE(pin->object->IsActive());
  app->Type("1234");
  Confirm("pinModal");
  EXPECT_EQ(calls, Calls{"in"});
}

TEST_F(AdultChecksTest, RequestStartedByAHideActionHasItsOwnCheck) {
  const Callback<> askForSecond = {
      gate.Get(), [this] { checks->ShowWithAction(NoteCall("second"), {}, {}, {}, /*forceParentalGate=*/true); }};
  checks->ShowWithAction(NoteCall("first"), askForSecond, {}, {}, /*forceParentalGate=*/true);
  app->Wait(0.5);
  app->Type(gate->correctCode);
  Confirm("parentalGate");
  EXPECT_EQ(calls, Calls{"first"});
  EXPECT_TRUE(gate->object->IsActive());
}

TEST_F(AdultChecksTest, ForgottenPasswordShowsTheGate) {
  auto field = Instantiate<PasswordTextInputField>({"ui/PasswordTextInputField"}, &Stage::Scene());
  auto fieldsGate = Instantiate<ParentalGate>({"ui/ParentalGate"}, &Stage::Scene());
  field->showForgotPassword = true;
  app->Frame();
  field->forgotPassword->Press();
  EXPECT_TRUE(fieldsGate->object->IsActive());
}
