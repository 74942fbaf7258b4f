#include "core/BuildSettings.h"
#include "rewards/RewardWorld.h"
#include "rewards/menu/RewardsScene.h"
#include "rewards/menu/StarsScene.h"
#include "support/GuestChild.h"

// A reward's status is 1 while it's in the shop, 2 once it's bought, and 3 once it's used.
class MenuRewardWorld : public RewardWorld {
 protected:
  void BeginInMenu(const std::string& product, const std::string& members) {
    Begin(product, members);
    Enter("MainMenu");
    app->Find("LearnView")->SetActive(false);  // also hides its tours, which would block taps
    app->Find("signUp")->SetActive(false);
    app->Find("AvatarMessageManager")->SetActive(false);  // the sign-up's speech bubble
  }
  void BeginInOnlineMenu() {
    GoOnline();
    BeginInMenu("maths", "{}");
    Platform::OverrideReachability(Platform::Reachability::Lan);
    NetworkManager::Instance->internetIsAvailable = true;
  }
  void OpenPage(const std::string& button) {
    Stage::Scene().GetInSubtree<MainMenuNavigation>()->drawer->Show();
    app->Wait(1);
    Tap(button);
    app->Wait(0.5);
  }
};

TEST_F(MenuRewardWorld, RewardWorldOpensAfterTodaysWorkAndTheWeeksTarget) {
  BeginInMenu("spell", R"({"points":120})");
  OpenPage("starsMenuButton");
  app->PictureInAllShapes("stars-page");
  EXPECT_EQ(TextOf("starsValue"), "120");
  Tap("petButton");
  EXPECT_EQ(TextOf("StarsView/okPopup/card/heading/titleText"), "My wizard: locked for now");
  Tap("StarsView/okPopup/card/okButton");

  // Some work has been done today, so only the week's target matters now.
  State::UpdateTodaysWorkRecordForGames(5, 60);
  Set(R"({"applyTarget":true})");
  const int target = Finish(State::GetTargetStars());
  const auto card = app->Get<PetStarsButton>("petButton");
  auto setStarsThisWeek = [&](int stars) {
    State::SetJsonProperty("starsThisWeek", stars, productSection);
    Finish(card->Refresh());
  };
  setStarsThisWeek(target - 20);
  EXPECT_EQ(card->message, "To open My wizard, earn 20 more stars.");
  EXPECT_TRUE(card->locked && card->unlockable);
  setStarsThisWeek(target - 1);
  EXPECT_EQ(card->message, "To open My wizard, earn 1 more star.");

  setStarsThisWeek(target);
  Tap("petButton");
  WaitForLoad();
  EXPECT_EQ(Scenes::Active(), "Wizard");
}

TEST_F(MenuRewardWorld, ShopShowsNewRewardsAndRefusesOneThatIsTooDear) {
  BeginInOnlineMenu();
  OpenPage("rewardsMenuButton");
  app->Picture("rewards-none");

  Set(R"({"points":150,"rewards":[
    {"id":1,"text":"A trip to the pool","starsRequired":150,"statusId":1,"createdByUserType":5},
    {"id":2,"text":"Pancakes for breakfast on Sunday","starsRequired":151,"statusId":1,"createdByUserType":3},
    {"id":3,"text":"A comic","starsRequired":20,"statusId":2,"updatedAt":"2026-03-01 10:00:00"},
    {"id":4,"text":"A film","starsRequired":20,"statusId":3,"updatedAt":"2026-02-01 10:00:00"}]})");
  OpenPage("rewardsMenuButton");
  app->PictureInAllShapes("rewards-shop");
  EXPECT_EQ(Stored("rewardNumber").As(0), 4) << "the child has now seen all of them";
  Tap("reward2");
  EXPECT_EQ(MessageOf("rewardUnavailableModal"), "You need more stars");
}

TEST_F(MenuRewardWorld, RewardNeverNamesTheCreatorOfAnotherOne) {
  BeginInMenu("maths", R"({"points":150,"rewards":[
    {"id":1,"text":"A trip to the pool","starsRequired":1,"statusId":1,"createdByUserType":3},
    {"id":2,"text":"A comic","starsRequired":1,"statusId":1,"createdByUserType":5},
    {"id":3,"text":"A film","starsRequired":1,"statusId":1}]})");
  OpenPage("rewardsMenuButton");
  for (auto [reward, creator] : {std::pair("reward1", "Your teacher"), {"reward2", "Your parent"}, {"reward3", ""}}) {
    Tap(reward);
    EXPECT_EQ(TextOf("rewardInfoModal/modal/messages/card/from/creator"), creator) << reward;
    Tap("rewardInfoModal/modal/closeButton");
  }
}

TEST_F(MenuRewardWorld, RewardIsOnlyPaidForOnceTheBackendConfirms) {
  BeginInOnlineMenu();
  Set(R"({"points":150,"rewards":[{"id":1,"text":"A trip to the pool","starsRequired":150,"statusId":1}]})");
  OpenPage("rewardsMenuButton");
  auto buyReward = [&] {
    Tap("reward1");
    Answer("rewardInfoModal");
    app->Picture("rewards-confirm");
    Answer("rewardInfoModal");
  };
  auto setBackendsReply = [&](const std::string& reply) {
    backend->server.AnswerNext("POST", "/api/updaterewardstatus", {.body = reply});
  };
  for (const char* refusal : {R"({"error":true})", "<html>"}) {
    setBackendsReply(refusal);
    buyReward();
    EXPECT_EQ(Points(), 150);
    Tap("RewardsView/okPopup/card/okButton");
  }

  BuildSettings::Instance->forceOfflineWorking = true;
  buyReward();
  EXPECT_EQ(TextOf("RewardsView/okPopup/card/messageText"), "This needs the internet. Try again when you are online.");
  Tap("RewardsView/okPopup/card/okButton");

  BuildSettings::Instance->forceOfflineWorking = false;
  NetworkManager::Instance->internetIsAvailable = true;
  setBackendsReply(R"({"error":false})");
  buyReward();
  EXPECT_EQ(Points(), 0);
  Answer("purchaseSuccessfulModal");
  app->Picture("rewards-bought");
  EXPECT_EQ(app->Find("purchasedTabContent")->Child(0)->name, "reward1");
}

TEST_F(MenuRewardWorld, NewRewardsOpenTheShop) {
  const std::string comic = R"({"id":3,"text":"A comic","starsRequired":5,"statusId":2})";
  BeginInMenu("maths", R"({"rewards":[)" + comic + "]}");
  OpenPage("rewardsMenuButton");
  Tap("purchasedTabButton");
  OpenPage("rewardsMenuButton");
  EXPECT_TRUE(app->Find("purchasedTab")->IsActive()) << "there are no new rewards";

  Set(R"({"rewards":[)" + comic + R"(,{"id":4,"text":"A film","starsRequired":5,"statusId":1}]})");
  OpenPage("rewardsMenuButton");
  EXPECT_TRUE(app->Find("reward4")->IsActive());
}

TEST_F(MenuRewardWorld, ThePagesDrawNothingAtRest) {
  BeginInMenu("maths", R"({"rewards":[{"id":3,"text":"A comic","starsRequired":0,"statusId":1}]})");
  for (const char* button : {"starsMenuButton", "rewardsMenuButton"}) {
    OpenPage(button);
    app->Wait(2);
    Stage::ConsumeRedrawRequest();
    app->Wait(2);
    EXPECT_FALSE(Stage::ConsumeRedrawRequest()) << button;
  }
}

class GuestWithoutRewards : public GuestChild {
 protected:
  bool KnowsAnswer(const Question&) override { return true; }
};

TEST_F(GuestWithoutRewards, SeesTheRewardsPageAsSoonAsTheyHaveAnAccount) {
  GoOnline();
  product = "english";
  GetStarted();
  Tap("LearnView/mainMenuButton");
  EXPECT_FALSE(app->Find("rewardsMenuButton")->IsActive());
  Tap("signOutButton");
  Tap("MainMenu/choiceModal/modal/buttons/primaryButton");  // "Stay", which leads to the sign-up
  ASSERT_NO_FATAL_FAILURE(FillInSignUp());
  Tap("rewardsMenuButton");  // the menu is still open
  EXPECT_TRUE(app->Find("noRewardsMessage")->IsActive());
}

TEST(RewardList, RewardThatIsListedTwiceHasItsLatestStatus) {
  constexpr int inShop = 1, bought = 2, used = 3;
  const std::pair<int, int> listed[] = {{1, inShop}, {2, bought}, {3, inShop}, {2, inShop}, {1, used}};
  std::vector<Json> rewards;
  for (const auto& [id, status] : listed) rewards.push_back(Json::Object({{"id", id}, {"statusId", status}}));

  std::vector<std::pair<int, int>> kept;
  for (const Json& reward : RewardsScene::RemoveDuplicateRewards(rewards))
    kept.emplace_back(reward.Get("id", 0), reward.Get("statusId", 0));
  EXPECT_EQ(kept, (std::vector<std::pair<int, int>>{{1, used}, {2, bought}, {3, inShop}}));
}
