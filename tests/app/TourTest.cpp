// A tour of each product, using only taps and the local services. Each stop is checked in all three window shapes.
#include "EveryProduct.h"
#include "games/challenge/SixtySecondChallenge.h"
#include "games/monkey/MonkeyMania.h"
#include "games/spaceman/Spaceman.h"
#include "games/wordsearch/WordSearch.h"
#include "localisation/ILocalizationManager.h"
#include "support/EnglishTexts.h"
#include "support/GuestChild.h"

namespace {

class Tour : public GuestChild, public EveryProduct {
 protected:
  // Only the times tables app has other languages.
  const std::map<std::string, Family> families = {{"es-ES", {"íñigo", "begoña", "núñez"}},
                                                  {"pt-BR", {"conceição", "joão", "assunção"}},
                                                  {"zh-CN", {"梓萱", "伟", "欧阳"}}};

  void Stop(const std::string& name) {
    app->PictureInAllShapes(fmt::format("tour-{}-{:02}-{}", GetParam(), ++stops, name));
  }
  static int Stars() { return State::GetJsonProperty(StateKeys::points); }

  void SignUp() {
    Random::Seed(Seed());
    product = GetParam();
    const bool isLanguage = families.contains(GetParam());
    if (isLanguage) {
      product = "tables";
      family = families.at(GetParam());
      language.emplace(GetParam());
    }
    GoOnline();
    GetStarted();
    app->UseLongFrames();
    OpenSettings();  // the settings ask guests to sign up
    FillInSignUp();
  }
  void FindLevel() {
    ASSERT_NO_FATAL_FAILURE(product == "tables" ? DoFirstTable() : DoPlacement());
    FollowTour();
    Stop("zone");
  }
  void Learn() {
    seen.clear();
    wantsHelp = true;
    ASSERT_NO_FATAL_FAILURE(DoExercise(ExerciseWithNewTopics(product)));
    EXPECT_FALSE(wantsHelp) << "no question had help and tools";
    EXPECT_TRUE(seen.contains("lesson") || product == "tables");  // the times tables app has no lessons
    FollowTour();
  }

  void SpendStars() {
    const int before = Stars();
    OpenPage("starsMenuButton");
    TapAndWait("petButton");
    Stop("world");
    if (product == "english") FlyToIreland();
    else if (product == "spell") BuyCauldron();
    else BuyForPet();
    app->Wait(2);
    Stop("bought");
    EXPECT_LT(Stars(), before);
    TapAndWait(product == "english" ? "MyTravels/backButton" : "exitButton");
    ASSERT_EQ(Scenes::Active(), "MainMenu");
  }
  void PlayGame() {
    const int before = Stars();
    if (product == "tables") {
      OpenPage("sixtySecondMenuButton");
      PlayChallenge();
    } else {
      OpenPage("gamesMenuButton");
      if (product == "maths") PlayMonkeyMania();
      else if (product == "english") PlayWordSearch();
      else PlaySpaceman();
    }
    for (int second = 0; second < 15 && Scenes::Active() != "MainMenu"; ++second) app->Wait(1);
    WaitForLoad();
    ASSERT_EQ(Scenes::Active(), "MainMenu");
    EXPECT_GT(Stars(), before);
  }

  void SeeBadges() {
    OpenPage("badgesMenuButton");
    for (int i = 0; i < 20 && app->Find("BadgesRedesignView/badgeModal")->IsActive(); ++i) {  // dialogs for new badges
      TapShown("closeButton");
    }
    Stop("badges");
  }
  void SeeFriends() {
    OpenPage("friendsMenuButton");
    for (const std::string tab : {"LeaderboardsButton", "SecretFilesButton"}) {
      Tap(tab);
      Stop(tab);
    }
  }
  void SwitchMusicOff() {
    OpenPage("settingsMenuButton");
    Tap("MusicToggle");
  }

  void LogOut() {
    OpenPage("signOutButton");
    TapAndWait("MainMenu/choiceModal/modal/buttons/secondaryButton");
    ASSERT_EQ(Scenes::Active(), "Login");
    Stop("children");
    TapShown("backButton");  // signs the parent out, too
    TapShown("primaryButton");
    Stop("logged-out");
    EXPECT_FALSE(UserManager::student);
  }
  void LogIn() {
    const std::string email = "parentLoginView/form/card/content/fields/email";
    const bool isEmailFilledIn = !app->Get<TextField>(email + "/inputField")->GetText().empty();
    if (!isEmailFilledIn) TypeInto(email, "jo@no-such-host.example");
    TypeInto("parentLoginView/form/card/content/fields/password", "Otters-42");
    Stop("log-in");
    TapAndWait("parentLoginView/form/goButton");
    PickFirstChild();
    ASSERT_EQ(Scenes::Active(), "MainMenu");
    Stop("back-again");
  }
  void OpenPage(const std::string& entry) {
    if (!app->Find("drawer")->IsActive()) TapShown("mainMenuButton");
    TapAndWait(entry);
    Stop(entry);
  }

 private:
  std::optional<ScopedLanguage> language;
  std::set<std::string> seen;
  bool wantsHelp = false;
  int stops = 0;

  bool KnowsAnswer(const Question&) override { return true; }
  // Calls Stop at the first question, and once at each other kind of screen.
  void Picture(const std::string& name) override {
    const bool isQuestion = name.starts_with("question-");
    const bool isNew = seen.insert(isQuestion ? "question" : name).second;
    if (isNew) Stop(name);
    if (isQuestion && wantsHelp) UseHelpAndTools();
  }

  // Taps the visible button, as several have this name.
  void TapShown(const std::string& name) {
    for (const Ref<Button>& button : Stage::Scene().GetAllInSubtree<Button>()) {
      const bool isShown = button->object->IsActive();
      if (button->object->name != name || !isShown) continue;
      app->Tap(button);
      app->Wait(1);
      return;
    }
    FAIL() << "no " << name << " is shown";
  }
  void Confirm(const std::string& dialog) { Tap(dialog + "/modal/buttons/primaryButton"); }

  void UseHelpAndTools() {
    PlayingChild(*app, PlayingChild::Hands::Finger).TapLessonsAway(*Stage::Scene().GetInSubtree<ExerciseManager>());
    app->Wait(0.5);
    if (!app->Find("helpButton")->IsActive()) return;
    wantsHelp = false;

    Tap("helpButton");
    Stop("help");
    Tap("Sidebar/ExitButton");

    Tap("tab");
    Tap("toolsButton");
    app->Stroke({Vec2(700, 500), Vec2(900, 600), Vec2(1000, 450)});
    Stop("tools");
    Tap("exitToolsButton");
  }

  // --- Reward worlds
  void BuyForPet() {
    const bool isRobot = product == "maths";  // times tables has the panda
    if (isRobot) Tap("saveButton");
    Tap("PetView/okPopup/card/okButton");
    Tap(isRobot ? "bodyPartsBox" : "pandaShopButton");
    Stop("shop");
    Tap(isRobot ? "BodyPart1Placeholder" : "WaterBottlePlaceholder");
    Confirm("buyAccessoryPopup");
  }
  void BuyCauldron() {
    Confirm("firstLoadPopup");
    TapAndWait("emporiumSign");
    Stop("shop");
    Tap("cauldronLock");
    Confirm("buyAccessoryOverlay");
    app->Drag("cauldron", Vec2(900, 500));
    app->Wait(2);
    EXPECT_TRUE(app->Find("cauldronPlace/cauldron"));
  }
  void FlyToIreland() {
    auto closeStampedPassport = [this] {
      TapShown("okButton");
      Tap("passport/panel/closeButton");
    };
    closeStampedPassport();
    Tap("mapCountries/ireland");
    Stop("ticket");
    TapShown("yesButton");
    app->Wait(8);
    Tap("pinSelection/Pins/green");
    Tap("confirmPinButton");
    closeStampedPassport();
  }

  // --- Games, each played until its first star
  template <class Game>
  Ref<Game> Start(const std::string& game, const std::string& startButton) {
    if (!game.empty()) {
      TapAndWait(game);
      WaitForLoad();  // loading begins a moment after the tap
      Stop("game-intro");
    }
    Tap(startButton);
    Stop("game");
    return Stage::Scene().GetInSubtree<Game>();
  }
  void PlayMonkeyMania() {
    const auto game = Start<MonkeyMania>("monkeyMania", "startButton");
    ASSERT_TRUE(game);
    auto labelOf = [](const Ref<Button>& button) { return button->object->GetInSubtree<Text>()->GetText(); };
    for (int step = 0; step < 5; ++step) {
      const auto answer = std::ranges::find(game->mcButtons, game->currentAnswer, labelOf);
      ASSERT_NE(answer, game->mcButtons.end());
      app->Tap(*answer);
      app->Wait(0.6);
    }
    app->Wait(2);
    Tap("homeButton");
    Confirm("choiceModal");
  }
  void PlayWordSearch() {
    const auto game = Start<WordSearch>("wordsearch", "timedButton");
    ASSERT_TRUE(game);
    for (int word = 0; word < 5; ++word) {
      const int lastLetter = int(game->wordToFind.size()) - 1;
      app->Drag(game->TileOfLetter(0), game->TileOfLetter(lastLetter));
      app->Wait(0.7);
    }
    Tap("quitButton");
    Stop("game-over");
    Tap("gameOver/popup/card/quitButton");
  }
  void PlayChallenge() {
    const auto game = Start<SixtySecondChallenge>("", "startButton");
    ASSERT_TRUE(game);
    while (game->timeLeft > 5 && !HasFailure()) {
      app->Tap(game->bombs[game->currentCorrectIndex]);
      app->Wait(3);
    }
    app->Wait(6);
    Stop("game-over");
    Tap("collectStars");
  }
  void PlaySpaceman() {
    const auto game = Start<Spaceman>("spaceman", "playButton");
    ASSERT_TRUE(game);
    const std::set<char> letters(game->wordToFind.begin(), game->wordToFind.end());
    for (const char letter : letters) Tap({char(letter - 'a' + 'A')});  // the keys are named by their capitals
    app->Wait(2);
    Stop("game-over");
    Tap("leaveButton");
  }
};

}  // namespace

FOR_EVERY_PRODUCT(Tour)
INSTANTIATE_TEST_SUITE_P(Languages, Tour, testing::Values("es-ES", "pt-BR", "zh-CN"),
                         [](const auto& row) { return row.param.substr(0, 2); });

TEST_P(Tour, LeadsFromTheSignUpThroughEverythingToTheNextLogIn) {
  ASSERT_NO_FATAL_FAILURE(SignUp());
  ASSERT_NO_FATAL_FAILURE(FindLevel());
  if (GetParam() != product) EXPECT_EQ(ILocalizationManager::CurrentLanguage(), GetParam());
  ASSERT_NO_FATAL_FAILURE(Learn());
  ASSERT_NO_FATAL_FAILURE(SpendStars());
  ASSERT_NO_FATAL_FAILURE(PlayGame());
  SeeBadges();
  OpenPage("rewardsMenuButton");
  SeeFriends();
  SwitchMusicOff();
  OpenPage("learnMenuButton");

  const int child = UserManager::student->id;
  const size_t finished = CompletedExerciseCount();
  const std::vector<std::string> offered = OfferedExercises();
  const Json before = Json::Parse(State::currentState[product].Write());
  EXPECT_TRUE(before.Get("muteMusic", false));

  ASSERT_NO_FATAL_FAILURE(LogOut());
  const Json saved = Json::Parse(backend->StateOf(child))[product];
  ASSERT_NO_FATAL_FAILURE(LogIn());

  EXPECT_EQ(UserManager::student->id, child);
  EXPECT_EQ(Culture::Invariant().Lower(UserManager::student->first_name.value()), family.child);
  EXPECT_EQ(CompletedExerciseCount(), finished);
  EXPECT_EQ(OfferedExercises(), offered);
  for (const auto& [name, value] : before.Members()) {
    if (name.starts_with("saveTimestamp")) continue;
    EXPECT_EQ(saved[name].Write(), value.Write()) << name << " at the backend";
    EXPECT_EQ(State::currentState[product][name].Write(), value.Write()) << name;
  }
}
