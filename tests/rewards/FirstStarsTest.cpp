// A guest spends the stars of their first work in their reward world, and finds the purchase there the next morning.
#include "flow/menu/MainMenuNavigation.h"
#include "support/GuestChild.h"
#include "ui/adultcheck/ParentalGate.h"

namespace {

class GuestRewardWorld : public GuestChild, public testing::WithParamInterface<const char*> {
 protected:
  GuestRewardWorld() { product = GetParam(); }
  bool KnowsAnswer(const Question&) override { return true; }
  static int Stars() { return State::GetJsonProperty("points", productSection, 0); }
  void Answer(const std::string& dialog) { Tap(dialog + "/modal/buttons/primaryButton"); }

  void Work() {
    if (product == "tables") return DoFirstTable();
    DoPlacement();
    FollowTour();
    DoExercise(product == "spell" ? "words" : "newThisWeek");
  }
  // Guests have no PIN, so below the weekly target they need a grown-up to pass the parental gate.
  void EnterWorld() {
    State::SetJsonProperty("applyTarget", true, productSection);
    State::SetJsonProperty("starsThisWeek", 1, productSection);
    Tap("mainMenuButton");
    Tap("starsMenuButton");
    Tap("petButton");
    app->Wait(1);
    ParentalGate& gate = *Stage::Scene().GetInSubtree<MainMenuNavigation>()->pinModalManager->parentalGate;
    ASSERT_TRUE(gate.object->IsActive());
    gate.boxes->BeginTyping();
    app->Type(gate.correctCode);
    app->Tap(gate.primaryButton);
    app->Wait(3);
    WaitForLoad();
  }
  void BuyFirstThing() {
    if (product == "spell") BuyCauldron();
    else if (product == "maths") BuyRobotBody();
    else BuyWaterBottle();
  }
  void BuyCauldron() {
    Answer("firstLoadPopup");
    Tap("emporiumSign");
    app->Wait(0.5);
    Tap("cauldronLock");
    Answer("buyAccessoryOverlay");
  }
  void BuyRobotBody() {
    Tap("saveButton");  // chooses the first robot
    Tap("PetView/okPopup/card/okButton");
    Tap("bodyPartsBox");
    Tap("BodyPart1Placeholder");
    Answer("buyAccessoryPopup");
  }
  void BuyWaterBottle() {
    Tap("PetView/okPopup/card/okButton");
    Tap("pandaShopButton");
    Tap("WaterBottlePlaceholder");
    Answer("buyAccessoryPopup");
  }
};

}  // namespace

INSTANTIATE_TEST_SUITE_P(Products, GuestRewardWorld, testing::Values("maths", "tables", "spell"),
                         [](const auto& product) { return std::string(product.param); });

TEST_P(GuestRewardWorld, FirstStarsBuyAThingThatIsStillThereAfterARestart) {
  GetStarted();
  ASSERT_NO_FATAL_FAILURE(Work());
  FollowTour();
  const int earnedStars = Stars();
  ASSERT_NO_FATAL_FAILURE(EnterWorld());
  BuyFirstThing();
  const int starsLeft = Stars();
  EXPECT_LT(starsLeft, earnedStars);

  CloseFor(std::chrono::hours(20));
  Open(product);
  EXPECT_EQ(Stars(), starsLeft);
  EXPECT_EQ(State::GetJsonProperty("accessoriesPurchased", productSection).Size(), 1);
}
