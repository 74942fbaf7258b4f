// Tests a family's app together with the parents' pages in a browser.
#include <gmock/gmock.h>

#include "flow/menu/MainMenuNavigation.h"
#include "login/signin/LoginStudent.h"
#include "rewards/RewardKeys.h"
#include "rewards/menu/RewardsScene.h"
#include "services/Service.h"
#include "settings/child/ChildDetails.h"
#include "state/document/DayAndSeason.h"
#include "support/GuestChild.h"
#include "support/browser/Browser.h"

using testing::Contains, testing::HasSubstr, testing::Not;

namespace {

class Parents : public GuestChild {
 protected:
  static constexpr Browser::Look phone{.width = 390, .height = 844};
  static constexpr char familyPassword[] = "Otters-42", wrongPassword[] = "Otters-43";

  Parents() { product = "tables"; }
  bool KnowsAnswer(const Question&) override { return true; }

  void SignUp() {
    GoOnline();
    GetStarted();
    OpenSettings();
    FillInSignUp();
    ASSERT_EQ(Scenes::Active(), "MainMenu");
  }
  void LogIn(const std::string& username, const std::string& password) {
    const auto login = app->Get<LoginStudent>("studentLoginView");
    login->studentLoginView->Show(false);
    login->username->inputField->SetText(username);
    login->password->inputField->SetText(password);
    login->StudentLoginOnClick();
    app->Wait(0.1);
    WaitForLoad();
  }
  void SignInOn(Browser& browser, const std::string& address, const std::string& email = "jo@no-such-host.example",
                const std::string& password = familyPassword) {
    browser.Open(address);
    browser.Type("Your email address", email);
    browser.Type("Your password", password);
    browser.Press("Sign in");
  }
  static void GoBack(Browser& browser) {
    // The delay lets this call return before the page goes away.
    browser.Evaluate("window.isBeingLeft = true; setTimeout(() => history.back(), 50)");
    browser.WaitUntil("!window.isBeingLeft && document.readyState === 'complete'");
  }
  static void SaveFirstPin(Browser& browser, const std::string& pin) {  // needs no password
    browser.Type("Four digits", pin);
    browser.Press("Save the PIN");
  }
  static void SavePin(Browser& browser, const std::string& password, const std::string& pin) {
    browser.Type("Your password", password);
    browser.Type("Four digits", pin);
    browser.Press("Save the PIN");
  }
  static std::string ValueOf(Browser& browser, const std::string& selector) {
    return browser.Evaluate("document.querySelector('" + selector + "').value").As<std::string>();
  }

  // Calls the backend as the app does, and returns the data in its reply.
  Json CallBackend(const std::string& operation, const std::string& members) {
    const auto answer = backend->Service().Respond({.path = "/api/" + operation, .body = "{" + members + "}"});
    return Json::Parse(answer.body)["data"];
  }
  // Creates an account for Zoë, and makes her the parent of Kim, who had no family so far.
  void SignUpZoeAndKim() {
    GoOnline();
    CallBackend("registerparent",
                R"("first_name":"Zoë","last_name":"","email":"zoë@example.org","password":"Otters-42")");
    CallBackend("assignparent", R"("student_id":104,"api_token":"token-104","parent_email":"zoë@example.org",
      "parent_password":"Otters-42","parent_user_id":null,"parent_api_token":null)");
  }
  void SignInAsZoe(Browser& browser) { SignInOn(browser, backend->Address() + "/login", "zoë@example.org"); }
  // Leaves the browser on the page with Kim, which comes after creating the PIN.
  void OpenKimsFamily(Browser& browser) {
    SignUpZoeAndKim();
    SignInAsZoe(browser);
    SaveFirstPin(browser, "1111");
  }
  bool IsPinOfKimsFamily(const std::string& pin) {
    return CallBackend("unlockadultbypin", R"("user_id":104,"api_token":"token-104","pin":")" + pin + "\"")
        .Get("authenticated", false);
  }

  Ref<MainMenuNavigation> Menu() { return Stage::Scene().GetInSubtree<MainMenuNavigation>(); }
  void ComeBackToThePath() {
    Menu()->OpenSettings();
    app->Wait(1);
    Menu()->OpenLearningZone();
    app->Wait(3);
  }
  void OpenThePathAgain() {  // the app does this after each exercise
    SceneParameters::LoadScene("MainMenu");
    WaitForLoad();
  }
  void OpenRewards() {
    Menu()->drawer->Show();
    app->Wait(1);
    Tap("rewardsMenuButton");
    app->Wait(1);
  }
};

}  // namespace

TEST_F(Parents, CreateAPinInTheBrowserThatOpensALockedTab) {
  ASSERT_NO_FATAL_FAILURE(SignUp());
  ComeBackToThePath();
  OpenSettings();
  Tap("ChildDetailsButton");
  app->Wait(3);
  const Ref<PinModalManager> checks = app->Get<ChildDetails>("childPanel")->pinModalManager;
  app->Tap(checks->noticeModal->primaryButton);  // the button "Create a PIN"
  app->Wait(1);
  checks->parentalGate->boxes->BeginTyping();
  app->Type(checks->parentalGate->correctCode);
  app->Tap(checks->parentalGate->primaryButton);
  app->Wait(3);
  EXPECT_FALSE(app->Find("childPanel")->IsActive());

  const std::string pin = "8024";
  Browser browser(phone);
  SignInOn(browser, Platform::lastOpenedUrl);
  browser.Picture("parents-pin");
  browser.Type("Four digits", pin);
  browser.Press("Save the PIN");
  EXPECT_THAT(browser.Text(), HasSubstr("Your PIN is set"));
  EXPECT_THAT(browser.Text(), HasSubstr("Mia"));

  Tap("ChildDetailsButton");
  app->Wait(3);
  checks->pinModal->boxes->BeginTyping();
  app->Type(pin);
  app->Tap(checks->pinModal->primaryButton);
  app->Wait(3);
  EXPECT_TRUE(app->Find("childPanel")->IsActive());
}

// By default, "Back" would show each page as the parent left it. The next three tests check what that would reveal.
TEST_F(Parents, FindAnEmptyFormForAnotherPinAfterGoingBack) {
  Browser browser;
  SignUpZoeAndKim();
  SignInAsZoe(browser);
  SaveFirstPin(browser, "1111");

  // First, "Back" leads to the form for the first PIN, which had no field for the password, and then to one that was
  // refused because of a wrong password.
  for (const std::string newPin : {"2468", "1111"}) {
    GoBack(browser);
    EXPECT_EQ(ValueOf(browser, ".pin"), "");
    SavePin(browser, wrongPassword, newPin);
    EXPECT_THAT(browser.Text(), HasSubstr("That password isn't right."));
    SavePin(browser, familyPassword, newPin);
    EXPECT_THAT(browser.Text(), HasSubstr("Your PIN is set"));
    EXPECT_TRUE(IsPinOfKimsFamily(newPin));
  }
}

TEST_F(Parents, DontFindTheirPasswordAfterGoingBackToTheDeletion) {
  Browser browser;
  OpenKimsFamily(browser);
  browser.Press("Your account");
  browser.Press("Delete…");
  browser.Type("Your password", familyPassword);
  browser.Press("Keep it");
  GoBack(browser);
  EXPECT_EQ(ValueOf(browser, "#password"), "");
}

TEST_F(Parents, DontSeeTheirFamilyAfterSigningOutAndGoingBack) {
  Browser browser;
  OpenKimsFamily(browser);
  browser.Press("See their work");
  browser.Press("Sign out");
  GoBack(browser);
  EXPECT_THAT(browser.Text(), testing::AllOf(HasSubstr("Sign in"), Not(HasSubstr("Kim"))));
}

TEST_F(Parents, FindTheLinkForAForgottenPinAboveTheirChildren) {
  Browser browser;
  OpenKimsFamily(browser);
  EXPECT_LT(browser.Text().find("Forgotten the PIN?"), browser.Text().find("Kim"))
      << "the app's \"Reset PIN\" button opens this page";
}

TEST_F(Parents, SeeTheExerciseThatTheChildHasFinished) {
  ASSERT_NO_FATAL_FAILURE(SignUp());
  ComeBackToThePath();
  ASSERT_NO_FATAL_FAILURE(DoFirstTable());

  Browser browser(phone);
  SignInOn(browser, Util::GetParentDashboardUrl());
  browser.Press("Your family");
  browser.Press("See their work");
  browser.Picture("parents-work");
  EXPECT_THAT(browser.Text(), HasSubstr("1 exercise in"));
}

TEST_F(Parents, PromiseARewardThatTheChildEarns) {
  ASSERT_NO_FATAL_FAILURE(SignUp());
  Browser browser(phone);
  SignInOn(browser, Util::GetParentDashboardUrl());
  browser.Press("Your family");
  browser.Press("Promise a reward");
  browser.Type("Reward", "A trip to the pool");
  browser.Type("Price in stars", "12");
  browser.Press("Promise this reward");
  EXPECT_THAT(browser.Text(), HasSubstr("12 stars"));

  ComeBackToThePath();
  ASSERT_NO_FATAL_FAILURE(DoFirstTable());
  const int stars = State::GetJsonProperty(StateKeys::points);
  ASSERT_GE(stars, 12);
  FollowTour();
  OpenRewards();
  const Ref<SceneObject> reward = app->Find("rewardShopTabContent")->Child(0);
  EXPECT_EQ(reward->Get<RewardButton>()->messageLabel->GetText(), "A trip to the pool");
  app->Tap(reward);
  app->Wait(0.5);
  Tap("rewardInfoModal/modal/buttons/primaryButton");  // buys it
  Tap("rewardInfoModal/modal/buttons/primaryButton");  // confirms that
  app->Wait(2);
  EXPECT_EQ(State::GetJsonProperty(StateKeys::points), stars - 12);

  browser.Open(browser.Address());
  browser.Picture("parents-reward-bought");
  browser.Press("Mark as given: A trip to the pool");
  EXPECT_THAT(browser.Text(), HasSubstr("given ✓"));

  OpenThePathAgain();
  EXPECT_EQ(State::GetJsonPropertyList(StateKeys::rewards).at(0).Get("statusId", 0), RewardStatus::used);
  EXPECT_EQ(State::GetJsonProperty(StateKeys::points), stars - 12);
}

// The second click of a double click may hit the page that opens next. So each page ignores clicks for its first 0.4
// seconds, with a CSS animation.
TEST_F(Parents, CanDoubleClickWithoutDeletingTheNextReward) {
  GoOnline();
  Browser browser;
  SignInOn(browser, backend->Address() + "/login", "pat@example.org", "Kites-42");
  browser.Press("Promise a reward");
  for (const char* reward : {"A trip to the pool", "Pancakes"}) {
    browser.Type("Reward", reward);
    browser.Type("Price in stars", "12");
    browser.Press("Promise this reward");
  }

  const std::string firstDeleteButton = "document.querySelector('.rows button')";
  browser.WaitUntil("getComputedStyle(" + firstDeleteButton + ").pointerEvents !== 'none'");  // it takes clicks now
  const Json centre = browser.Evaluate("(() => { const box = " + firstDeleteButton + R"(.getBoundingClientRect();
    return {x: box.x + box.width / 2, y: box.y + box.height / 2}; })())");
  // Slows the page's animation down, so that the second click comes early enough even on a slow machine.
  browser.Send("Animation.enable");
  browser.Send("Animation.setPlaybackRate", Json::Object({{"playbackRate", 0.01}}));
  for (int click = 0; click < 2; ++click) {
    browser.ClickAt(centre.Get("x", 0.0), centre.Get("y", 0.0));
    browser.WaitUntil("location.search === '?done=saved' && document.readyState === 'complete'");
  }

  browser.WaitUntil("performance.now() > 500");  // by now, the second click would have deleted the other reward
  browser.Open(browser.Address());
  EXPECT_EQ(browser.Evaluate("document.querySelectorAll('.rows button').length").As(0), 1);
}

TEST_F(Parents, CanRequestALevelTestAndCancelIt) {
  product = "maths";
  GoOnline();
  backend->SetState(101, R"({"universal":{"countryCode":"eng"},
      "maths":{"assessmentDone":true,"kelvraAge":"7.95","points":50,"totalStarsEarned":50}})");
  Open(product);
  LogIn("sam7", "apples");
  EXPECT_THAT(OfferedExercises(), Not(Contains("assessment")));

  Browser browser;
  SignInOn(browser, Util::GetParentDashboardUrl(), "pat@example.org", "Kites-42");
  browser.Press("See their work");
  browser.Press("Goals");
  browser.Press("Take the level test again in Maths");
  OpenThePathAgain();
  EXPECT_THAT(OfferedExercises(), Contains("assessment"));
  EXPECT_EQ(State::GetJsonProperty(StateKeys::points), 50);

  browser.Press("Cancel the test in Maths");
  OpenThePathAgain();
  EXPECT_THAT(OfferedExercises(), Not(Contains("assessment")));
  EXPECT_EQ(State::GetJsonProperty(StateKeys::kelvraAge), Decimal(7.95));
}
