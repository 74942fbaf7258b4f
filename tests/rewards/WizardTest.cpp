#include "engine/assets/Catalogue.h"
#include "engine/input/CancelledTouches.h"
#include "rewards/RewardWorld.h"
#include "rewards/wizard/WizardScene.h"

// The potions A2 and B2 make C2, which turns the wizard into another one.
class WizardRewardWorld : public RewardWorld {
 protected:
  Ref<WizardScene> room;
  const Vec2 onWizard = {900, 500};

  void EnterRoom() {
    Enter("Wizard");
    room = Stage::Scene().GetInSubtree<WizardScene>();
  }
  void BeginWithCauldron(const std::string& members) {
    Begin("spell", R"({"wizardLastMessageShown":1,"accessoriesPurchased":{"cauldron":true},
                       "accessoryIsOnScreen":{"cauldron":true}})");
    Set(members);
    EnterRoom();
  }
  void OpenShop() {
    if (!room->emporium->emporiumIsOpen) Tap("emporiumSign");
    app->Wait(0.3);
  }
  void OpenShopWithBroomInNarrowWindow() {
    Begin("spell", R"({"wizardLastMessageShown":1,"accessoriesPurchased":{"broom":true}})");
    app->Resize(1024, 768);
    EnterRoom();
    OpenShop();
    app->Wait(0.5);
  }
  void Buy(const std::string& lock) {
    OpenShop();
    Tap(lock);
    Answer("buyAccessoryOverlay");
  }
  void Carry(const Hand::Target& thing, const Hand::Target& to) {
    app->Press(thing);
    app->MoveTo(to);
    app->Wait(0.6);
    app->Release();
    app->Wait(1.5);
  }
  Vec2 AboveCauldron() { return room->cauldronParticlePosition->Position() + Vec2(0, 160); }
  void Pour(const std::string& key) { Carry(room->ShelfPotion(key), AboveCauldron()); }
  void MakeC2() {
    Pour("A2");
    Pour("B2");
    app->Wait(6);
    Tap("mixPotionPopup/scrollImage/closeScroll");
    app->Wait(1);
  }
  Ref<PotionView> FloatingPotion() { return room->newPotionPosition->GetInSubtree<PotionView>(); }
  static int UsesLeft(const std::string& potion) { return Stored("potionsOwned").Get(potion, 0); }
  // A picture's name consists of the wizard's key and what he has on: "C1None", "C1Hat", "C1Staff" or "C1Both".
  bool Shows(const std::string& picture) {
    return room->currentWizardView->wizardImage->GetPicture() == Assets::LoadPicture("wizard/" + picture);
  }
  std::string Message() {
    return room->popupMessage->IsActive() ? room->popupMessage->GetInSubtree<Text>()->GetText() : "";
  }
};

TEST_F(WizardRewardWorld, ClothesCanBeBoughtAndPutOn) {
  constexpr int priceOfCauldron = 10, priceOfHat = 15, priceOfBroom = 25;
  Begin("spell", R"({"points":74})");
  EnterRoom();
  app->Picture("wizard-first-visit");
  Answer("firstLoadPopup");
  OpenShop();
  app->PictureInAllShapes("wizard-shop");
  for (std::string thing : {"cauldron", "wizardHat", "broom"}) {
    Buy(thing + "Lock");
    Carry(thing, onWizard);
  }
  EXPECT_TRUE(Shows("C1Both"));
  EXPECT_EQ(Points(), 74 - priceOfCauldron - priceOfHat - priceOfBroom);
  EnterRoom();
  EXPECT_TRUE(Shows("C1Both"));
}

TEST_F(WizardRewardWorld, FirstPotionOfTheDayCostsAFifth) {
  BeginWithCauldron(R"({"points":24,"potionForPurchase":"A2"})");
  Buy("potionLockedOverlay");
  EXPECT_EQ(Points(), 20);
  Carry("potionPlaceholder/potionA2", "potionsScrollView");

  Set(R"({"potionForPurchase":"B2"})");
  EnterRoom();
  Buy("potionLockedOverlay");
  EXPECT_EQ(Points(), 0) << "the second one costs 20 stars";
  EXPECT_EQ(Stored("potionsOwned"), Json::Parse(R"({"A2":10,"B2":10})")) << "each can be used ten times";
}

TEST_F(WizardRewardWorld, MixedPotionsMakeOneThatBringsAnotherWizard) {
  BeginWithCauldron(R"({"points":4,"potionsOwned":{"A2":10},"potionForPurchase":"B2",
                        "accessoriesPurchased":{"cauldron":true,"wizardHat":true,"broom":true},
                        "accessoryIsOnScreen":{"cauldron":true,"wizardHat":true,"broom":true}})");
  EXPECT_TRUE(Shows("C1Both"));
  Buy("potionLockedOverlay");
  Carry("potionPlaceholder/potionB2", AboveCauldron());  // straight from the shop
  Pour("A2");
  app->Wait(2);
  app->PictureInAllShapes("wizard-mixing");
  EXPECT_EQ(Stored("potionsOwned"), Json::Parse(R"({"A2":9,"B2":9,"C2":1})"));
  EXPECT_EQ(Saved()["spell"]["potionsOwned"], Stored("potionsOwned"));
  app->Wait(4);
  app->Picture("wizard-mixed");
  Tap("mixPotionPopup/scrollImage/closeScroll");
  app->Wait(1);

  Carry("newPotionPosition/potionC2", AboveCauldron());
  EXPECT_EQ(Saved()["spell"]["currentWizard"].As<std::string>(), "C2")
      << "the new wizard must be saved now, because the child may leave at any moment";
  EXPECT_FALSE(room->interactable);
  app->Wait(5);
  app->Picture("wizard-changed");
  EXPECT_TRUE(room->interactable);
  EXPECT_TRUE(Shows("C2Hat")) << "this wizard can't hold a broom";
  EXPECT_FALSE(Stored("accessoryIsOnScreen").Get("broom", true));
  EXPECT_EQ(UsesLeft("C2"), 0);
  EXPECT_FALSE(room->ShelfPotion("C2")->object->IsActive());

  Tap("exitButton");
  WaitForLoad();
  EXPECT_EQ(Scenes::Active(), "MainMenu");
  EXPECT_EQ(Wizard::PictureOf(State::currentState["spell"]), Assets::LoadPicture("wizard/C2Hat"));
}

TEST_F(WizardRewardWorld, NewPotionDisappearsOnceAllOfItsKindAreUsed) {
  BeginWithCauldron(R"({"potionsOwned":{"A2":2,"B2":2,"C2":1,"C4":1}})");
  MakeC2();
  for (int usesLeft : {1, 0}) {
    EXPECT_TRUE(FloatingPotion());
    Pour("C2");  // from the shelf
    app->Wait(6);
    EXPECT_EQ(UsesLeft("C2"), usesLeft);
  }
  EXPECT_FALSE(FloatingPotion());

  MakeC2();
  Carry(FloatingPotion(), "potionsScrollView");
  Pour("C4");
  app->Wait(6);
  EXPECT_FALSE(FloatingPotion()) << "the used-up one mustn't come back";
}

TEST_F(WizardRewardWorld, TappedPotionSaysHowOftenItCanBeUsed) {
  BeginWithCauldron(R"({"potionsOwned":{"A2":2}})");
  app->Tap(room->ShelfPotion("A2"));
  app->Wait(2);
  app->Picture("wizard-potion");
  EXPECT_EQ(room->potionInfoScroll->potionUsesText->GetText(), "Uses left: 2");
}

TEST_F(WizardRewardWorld, WrongPotionsDontMakeANewOne) {
  BeginWithCauldron(R"({"potionsOwned":{"A2":2,"A3":1,"B3":1}})");
  for (const char* wrongForA2 : {"A3", "B3"}) {
    Pour("A2");
    Pour(wrongForA2);
    EXPECT_FALSE(room->cauldronInteractable);
    app->Wait(4.5);
    EXPECT_NE(Message(), "") << wrongForA2;
    app->Wait(6);
  }
  EXPECT_EQ(Stored("potionsOwned"), Json::Parse(R"({"A2":0,"A3":0,"B3":0})")) << "they are used up all the same";
}

TEST_F(WizardRewardWorld, UnknownWizardAndPotionsAreIgnoredButKept) {
  BeginWithCauldron(R"({"potionsOwned":{"A2":1,"B2":1,"Z9":4},"currentWizard":"nobody"})");
  EXPECT_TRUE(Shows("C1None")) << "the first wizard";
  Pour("A2");
  Pour("B2");
  EXPECT_EQ(Stored("potionsOwned"), Json::Parse(R"({"A2":0,"B2":0,"C2":1,"Z9":4})"));
}

TEST_F(WizardRewardWorld, NextPotionOnOfferIsChosenAsSoonAsOneIsBought) {
  BeginWithCauldron(R"({"points":40,"potionForPurchase":"A2"})");
  Buy("potionLockedOverlay");
  EXPECT_NE(Stored("potionForPurchase"), Json("A2"))
      << "if the child left without closing the shop, the same potion would be offered again";
}

TEST_F(WizardRewardWorld, BoughtPotionThatIsLeftInTheShopMovesToTheShelf) {
  BeginWithCauldron(R"({"points":40,"potionForPurchase":"A2"})");
  Buy("potionLockedOverlay");
  room->emporium->CloseEmporium();
  app->Wait(1.5);
  const Ref<PotionView> potion = room->ShelfPotion("A2");
  EXPECT_TRUE(potion->object->IsActive());
  EXPECT_EQ(potion->object->Parent(), potion->potionPosition.Get());

  OpenShop();
  app->Picture("wizard-next-offer");
  const Ref<PotionView> nextOffer = room->emporium->potionPlaceholder->object->GetInSubtree<PotionView>();
  EXPECT_NE(nextOffer->data.key, "A2");
  EXPECT_TRUE(nextOffer->IsLocked()) << "it hasn't been paid for";
  EXPECT_TRUE(room->emporium->potionLockedOverlay->IsActive()) << "the lock shows the price";
}

TEST_F(WizardRewardWorld, HatDroppedJustBeforeLeavingStaysOn) {
  Begin("spell", R"({"wizardLastMessageShown":1,"accessoriesPurchased":{"wizardHat":true}})");
  EnterRoom();
  OpenShop();
  app->Press("wizardHat");
  app->MoveTo(onWizard);
  app->Wait(0.6);
  app->Release();
  Tap("exitButton");
  WaitForLoad();
  EXPECT_TRUE(Stored("accessoryIsOnScreen").Get("wizardHat", false));
}

TEST_F(WizardRewardWorld, PotionInTheCauldronStillMixesAfterAnotherOfItsKindIsBought) {
  BeginWithCauldron(R"({"points":4,"potionsOwned":{"A2":1,"B2":1},"potionForPurchase":"A2"})");
  Pour("A2");  // waits for a second potion
  Buy("potionLockedOverlay");
  Carry("potionPlaceholder/potionA2", "potionsScrollView");
  Pour("B2");
  EXPECT_EQ(Stored("potionsOwned"), Json::Parse(R"({"A2":10,"B2":0,"C2":1})"))
      << "the child had one use of A2, bought ten, and has used one";
  EXPECT_TRUE(room->ShelfPotion("A2")->object->IsActive());
}

TEST_F(WizardRewardWorld, WizardOnlyTakesHisOwnStaff) {
  BeginWithCauldron(R"({"points":39})");
  OpenShop();
  Tap("longStaffLock");
  const std::string offer = app->Find("buyAccessoryOverlay/modal/messages/messageText")->Get<Text>()->GetText();
  EXPECT_TRUE(offer.starts_with("The Apprentice Wizard can't hold this one.")) << offer;
  Answer("buyAccessoryOverlay");
  Carry("longStaff", onWizard);
  EXPECT_EQ(Message(), "The Apprentice Wizard can't hold this one. Potions can bring a wizard who can.");
  EXPECT_TRUE(room->longStaff->inEmporium);
  EXPECT_EQ(Points(), 39 - 25) << "the staff has been paid";
}

TEST_F(WizardRewardWorld, ShopRefusesIfThereAreTooFewStars) {
  BeginWithCauldron(R"({"points":14})");
  Buy("wizardHatLock");  // for 15 stars
  EXPECT_EQ(Points(), 14);
  EXPECT_TRUE(room->wizardHat->IsLocked());
  EXPECT_TRUE(Message().starts_with("You need more stars"));
}

TEST_F(WizardRewardWorld, WizardAlsoTakesHisStaffInANarrowWindow) {
  OpenShopWithBroomInNarrowWindow();
  Carry("broom", room->currentWizardView->staff->Position());
  EXPECT_TRUE(Shows("C1Staff"));
}

TEST_F(WizardRewardWorld, SlidingTapOnABoughtThingLeavesTheShopOpen) {
  OpenShopWithBroomInNarrowWindow();
  const Vec2 grip = room->broom->object->Position();
  Carry(grip, grip + Vec2(15, 0));
  EXPECT_TRUE(room->emporium->emporiumIsOpen);
}

TEST_F(WizardRewardWorld, DoubleTapOnTheSignDoesntOfferAPurchase) {
  BeginWithCauldron(R"({"points":39})");
  const Vec2 sign = room->emporiumSign->Position();
  app->TapAt(sign);
  app->Wait(0.3);
  app->TapAt(sign);
  app->Wait(0.5);
  EXPECT_TRUE(room->emporium->emporiumIsOpen);
  EXPECT_FALSE(room->emporium->buyAccessoryOverlay->object->IsActive());
}

TEST_F(WizardRewardWorld, PotionDroppedNextToTheCauldronLandsOnTheFloor) {
  BeginWithCauldron(R"({"potionsOwned":{"A2":1}})");
  const Vec2 nextToCauldron = {1650, 700};
  Carry(room->ShelfPotion("A2"), nextToCauldron);
  app->Wait(2);
  EXPECT_FALSE(room->alreadyMixingPotion);
  EXPECT_NEAR(room->ShelfPotion("A2")->object->Position().y, 140, 50);
  Pour("A2");
  EXPECT_TRUE(room->alreadyMixingPotion);
}

TEST_F(WizardRewardWorld, PotionIsNotUsedUpIfTheDeviceCancelsTheTouch) {
  BeginWithCauldron(R"({"potionsOwned":{"C2":1}})");
  const Ref<PotionView> potion = room->ShelfPotion("C2");
  app->Press(potion);
  app->MoveTo(AboveCauldron());
  app->Wait(0.6);
  Input::ReportPointerCancelled(0);
  app->Release();
  app->Wait(1.5);
  EXPECT_TRUE(potion->inShelf);
  EXPECT_EQ(UsesLeft("C2"), 1);
}

TEST_F(WizardRewardWorld, SlidingTapLeavesAPotionAtTheShelfsEdge) {
  BeginWithCauldron(R"({"potionsOwned":{"A6":1}})");
  const Ref<PotionView> potion = room->ShelfPotion("A6");
  const Ref<ScrollView> shelf = room->potionsScrollView;
  app->Wait(0.5);

  // Scrolls until the potion is at the shelf's upper edge, where its lower half can still be touched.
  constexpr float edgeAboveCentre = 415;
  const float scrollDistance = shelf->object->Position().y + edgeAboveCentre - potion->object->Position().y;
  shelf->content->SetAnchoredPosition(shelf->content->AnchoredPosition() + Vec2(0, scrollDistance));
  app->Frame();

  const Vec2 grip = potion->object->Position() - Vec2(0, 30);
  Carry(grip, grip + Vec2(15, 0));
  EXPECT_TRUE(potion->inShelf);
}

TEST(WizardShop, RandomNumberDeterminesTheRarity) {
  const struct {
    int rarity, highestNumber, lowestNumber;
  } cases[] = {{1, 100, 73}, {2, 72, 49}, {3, 48, 29}, {4, 28, 15}, {5, 14, 5}, {6, 4, 0}};
  for (const auto& [rarity, highestNumber, lowestNumber] : cases) {
    EXPECT_EQ(Emporium::RarityForRandomNumber(highestNumber), rarity) << highestNumber;
    EXPECT_EQ(Emporium::RarityForRandomNumber(lowestNumber), rarity) << lowestNumber;
  }
}
