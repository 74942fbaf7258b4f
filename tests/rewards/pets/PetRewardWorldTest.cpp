#include "engine/input/CancelledTouches.h"
#include "rewards/pets/PetKeeper.h"

namespace {

class PetRewardWorld : public PetKeeper {
 protected:
  void BeginInDecember(const std::vector<std::string>& owned) {
    Clock::SetUtc(MakeDateTime(2026, 12, 1, 15));
    // Without this flag, the new winter things would be removed as last winter's.
    BeginWith("PetCat", owned, R"("adventRemoved2026": true)");
  }
};

const std::vector<std::string> firstRobot = {"bodyParts1", "arms1",  "arms2", "legs1", "legs2",
                                             "hands1",     "hands2", "feet1", "feet2"};
constexpr int redPaint = 1;
// The first hand is red, and the robot wears a hat.
const std::string wholeRobotIsOnScreen = R"("accessoryIsOnScreen": {"bodyParts1": true, "arms1": true, "arms2": true,
    "legs1": true, "legs2": true, "hands1": 1, "hands2": true, "feet1": true, "feet2": true, "topHat": true})";

TEST_F(PetRewardWorld, PetIsChosenAtTheFirstVisit) {
  Begin("");
  app->PictureInAllShapes("pet-first-choice");
  EXPECT_FALSE(Room()->choosePet->closeButton->IsActive()) << "the child must choose one";
  for (int i = 0; i < 3; ++i) app->Tap(Room()->choosePet->nextButton);
  EXPECT_FALSE(Room()->choosePet->nextButton->IsActive());
  for (int i = 0; i < 3; ++i) app->Tap(Room()->choosePet->previousButton);
  Tap("saveButton");
  EXPECT_TRUE(Room()->currentPet->data.isRobot);
}

TEST_F(PetRewardWorld, RobotIsBuiltFromOneBoxAfterTheOther) {
  constexpr int priceOfPart = 3;
  BeginWith("RobotHeadOne", {}, fmt::format(R"("points": {})", firstRobot.size() * priceOfPart));
  app->Tap(Room()->okPopup->okButton);
  EXPECT_FALSE(Room()->armsBox->boxButton->IsPressable());

  // Each box opens once the parts from the boxes before it are in place.
  const std::pair<const char*, std::vector<std::string>> partsInBoxes[] = {{"bodyPartsBox", {"BodyPart1"}},
                                                                           {"armsBox", {"Arm1", "Arm2"}},
                                                                           {"legsBox", {"Leg1", "Leg2"}},
                                                                           {"handsBox", {"Hand1", "Hand2"}},
                                                                           {"feetBox", {"Foot1", "Foot2"}}};
  for (const auto& [box, parts] : partsInBoxes) {
    EXPECT_FALSE(Room()->accessoriesBox->boxButton->IsPressable());
    Tap(box);
    app->Picture(std::string("robot-") + box);
    for (const std::string& part : parts) {
      Buy(part);
      PutOn(part);
      ASSERT_TRUE(Thing(part)->inPosition) << part;
    }
  }
  EXPECT_TRUE(Room()->accessoriesBox->boxButton->IsPressable());
  EXPECT_EQ(Stored("points"), 0);

  LeaveAndComeBack();
  EXPECT_FALSE(Room()->okPopup->object->IsActive()) << "the welcome is only for a new robot";
  EXPECT_TRUE(IsRobotComplete());
}

TEST_F(PetRewardWorld, RobotCanBePainted) {
  constexpr int priceOfPaint = 10;
  BeginWith("RobotHeadOne", firstRobot, wholeRobotIsOnScreen + fmt::format(R"(, "points": {})", priceOfPaint));
  Tap("OrangePaint");
  app->Picture("robot-paint-offer");
  ConfirmPurchase();
  EXPECT_EQ(Stored("points"), 0);

  Touch("BodyPart1");
  Tap("OrangePaint");
  const Hand::Target head = {*Room()->currentPet->object, {0, 160}};
  app->Tap(head);
  Tap("OrangePaint");

  LeaveAndComeBack();
  app->PictureInAllShapes("robot-built");
  constexpr Color32 orange(255, 122, 0);
  EXPECT_EQ(Color32(Thing("BodyPart1")->layerTwo->GetColor()), orange);
  EXPECT_EQ(Color32(Room()->currentPet->layerTwo->GetColor()), orange);
}

TEST_F(PetRewardWorld, SlidingTapDoesntTakeTheRobotApart) {
  auto owned = firstRobot;
  owned.push_back("topHat");
  BeginWith("robotheadone", owned, wholeRobotIsOnScreen);
  TapWithSlidingFinger("BodyPart1");
  EXPECT_TRUE(Thing("Leg1")->inPosition && Thing("TopHat")->inPosition);
}

TEST_F(PetRewardWorld, RemovedPartTakesItsAttachments) {
  auto owned = firstRobot;
  owned.push_back("topHat");
  BeginWith("robotheadone", owned, wholeRobotIsOnScreen);
  Carry("Arm1", midAir);
  EXPECT_TRUE(IsLoose("Hand1"));
  EXPECT_TRUE(IsLoose("TopHat")) << "a robot with a missing part can't wear anything";
  EXPECT_TRUE(Thing("Hand2")->inPosition);
}

TEST_F(PetRewardWorld, LoosePartKeepsItsPaint) {
  BeginWith("robotheadone", firstRobot, wholeRobotIsOnScreen);
  ASSERT_EQ(Worn("hands1"), redPaint);
  Carry("Arm1", midAir);  // with its hand
  app->Wait(3);           // until both have fallen to the floor

  LeaveAndComeBack();
  ASSERT_TRUE(IsLoose("Hand1"));
  EXPECT_TRUE(Thing("Hand2")->inPosition);
  EXPECT_EQ(Stored("accessoryPositionOnScreen")["hands1"]["color"], redPaint);

  PutOn("Arm1");
  PutOn("Hand1");
  EXPECT_EQ(Worn("hands1"), redPaint);
}

TEST_F(PetRewardWorld, PartInItsBoxCannotBePainted) {
  auto owned = firstRobot;
  owned.push_back("bluePaint");
  BeginWith("RobotHeadOne", owned, wholeRobotIsOnScreen);
  const Vec2 toList = {160, 500};
  Carry("Hand2", toList);
  Tap("BluePaint");
  EXPECT_TRUE(Thing("Hand2")->inList);
  EXPECT_TRUE(Worn("hands2").IsMissing());
  EXPECT_EQ(Thing("Hand2")->layerTwo->GetColor(), Color());
}

TEST_F(PetRewardWorld, OilSpinsALimbWithoutTakingTheRobotApart) {
  auto owned = firstRobot;
  owned.push_back("oil");
  BeginWith("RobotHeadTwo", owned, wholeRobotIsOnScreen);
  const Ref<SceneObject> hand = Room()->currentPet->robotLeftHandPosition;
  const Vec2 positionBefore = hand->Position();
  const int siblingIndexBefore = hand->SiblingIndex();
  Tap("accessoriesBox");
  const Vec2 towardsTheLeftArm = {-20, 30};  // the nearest limb gets the oil
  PutOn("Oil", towardsTheLeftArm);
  EXPECT_EQ(hand->Parent()->name, "LeftArm") << "the hand must spin with its arm";

  app->Wait(1);
  EXPECT_LT((hand->Position() - positionBefore).Length(), 0.1);
  EXPECT_EQ(hand->SiblingIndex(), siblingIndexBefore);
  EXPECT_TRUE(Room()->interactable);
}

TEST_F(PetRewardWorld, PetFoodIsUsedUpAndMustBeBoughtAgain) {
  BeginWith("PetCat", {}, R"("points": 3)");
  Touch("Apple");
  const Vec2 buyButton = Room()->buyAccessoryPopup->primaryButton->object->Position();
  for (int tap = 0; tap < 2; ++tap) app->TapAt(buyButton);
  app->Wait(1);
  EXPECT_EQ(Stored("points"), 1) << "a double tap must only buy one apple";

  PutOn("Apple");
  EXPECT_TRUE(Thing("Apple")->inList);
  EXPECT_FALSE(Stored("accessoriesPurchased").Has("apple"));
  EXPECT_EQ(Stored("consumablesPurchased"), Json::List({"apple"}));

  Touch("Apple");
  app->Picture("pet-too-dear");
  EXPECT_TRUE(Room()->messagePopup->object->IsActive());
  EXPECT_EQ(Stored("points"), 1);
}

TEST_F(PetRewardWorld, ThingsSnapIntoPlaceAndReplaceEachOther) {
  constexpr float snapDistance = 50;
  BeginWith("CoachOne", {"topHat", "bobbleHat", "flag", "guitar", "headphones"});
  PutOn("TopHat", {snapDistance + 1, 0});
  EXPECT_TRUE(IsLoose("TopHat"));
  app->Wait(3);
  PutOn("TopHat", {snapDistance - 1, 0});
  EXPECT_EQ(Worn("topHat"), true);

  for (const char* name : {"BobbleHat", "Flag", "Guitar", "Headphones"}) PutOn(name);
  app->Picture("coach");
  EXPECT_TRUE(Thing("TopHat")->inList) << "the bobble hat has replaced it";
  EXPECT_TRUE(Thing("Flag")->inList) << "the guitar has replaced it, because a coach only holds one thing";
  EXPECT_EQ(Stored("accessoryIsOnScreen"), Json::Parse(R"({"bobbleHat": true, "guitar": true, "headphones": true})"));
}

TEST_F(PetRewardWorld, HeadphonesPlayMusicWhileTheyAreWorn) {
  BeginWith("CoachOne", {"headphones"});
  const Ref<AudioSource> music = Room()->audioManager->Accessory("HeadphonesMusic");
  PutOn("Headphones");
  EXPECT_TRUE(music->IsPlaying());
  Carry("Headphones", midAir);
  EXPECT_FALSE(music->IsPlaying());
}

TEST_F(PetRewardWorld, SpinnerFliesOffAtAQuickTapOnceItHasSpunOften) {
  BeginWith("PetDog", {"fidgetSpinner"}, R"("accessoryIsOnScreen": {"fidgetSpinner": true})");
  const Vec2 hub = Thing("FidgetSpinner")->object->Position();
  constexpr double slowly = 0.6;  // a tap within half a second of the last one is quick
  for (int tap = 0; tap < 5; ++tap) {
    app->Wait(slowly);
    app->TapAt(hub);
  }
  EXPECT_TRUE(Thing("FidgetSpinner")->inPosition);

  app->TapAt(hub);
  EXPECT_TRUE(IsLoose("FidgetSpinner"));
  EXPECT_TRUE(Worn("fidgetSpinner").IsMissing());
}

TEST_F(PetRewardWorld, CandleBurnsForADayInItsHolder) {
  BeginWith("PetRabbit", {"candleHolder"}, R"("points": 3)");
  Buy("Candle");
  PutOn("Candle");
  EXPECT_TRUE(Thing("Candle")->inList) << "a candle needs its holder";
  LeaveAndComeBack();
  for (const char* name : {"CandleHolder", "Candle"}) PutOn(name);

  Clock::Skip(std::chrono::hours(12));
  LeaveAndComeBack();
  app->Picture("pet-candle");
  constexpr float fullHeight = 120, heightBurntInADay = 80;
  EXPECT_NEAR(Thing("Candle")->layerOne->object->Height(), fullHeight - heightBurntInADay / 2, 1);
  TapWithSlidingFinger("CandleHolder");
  EXPECT_TRUE(Thing("Candle")->inPosition);

  Clock::Skip(std::chrono::hours(12));
  LeaveAndComeBack();
  EXPECT_TRUE(Thing("Candle")->inList && Thing("Candle")->lockedOverlay->IsActive());
  EXPECT_EQ(Stored("accessoriesPurchased"), Json::Parse(R"({"candleHolder": true})"));
}

TEST_F(PetRewardWorld, BubbleMixtureFillsTheMachineForADay) {
  BeginWith("PetRabbit", {"bubbleMachine"}, R"("points": 3)");
  Buy("BubbleMixture");
  LeaveAndComeBack();
  for (const char* name : {"BubbleMachine", "BubbleMixture"}) PutOn(name);
  const Ref<Button> fillTheMachine = Room()->yesOrNoPopup->yesButton;
  app->Tap(fillTheMachine);

  Clock::Skip(std::chrono::hours(12));
  LeaveAndComeBack();
  app->Picture("pet-bubbles");
  EXPECT_TRUE(Thing("BubbleMixture")->object->Find("Bubbles")->IsActive());

  Clock::Skip(std::chrono::hours(12));
  LeaveAndComeBack();
  EXPECT_EQ(Stored("accessoriesPurchased"), Json::Parse(R"({"bubbleMachine": true})"));
}

TEST_F(PetRewardWorld, ConfettiSoapAndPolishAreUsedUp) {
  BeginWith("PetDragon", {}, R"("points": 9)");
  const Vec2 ontoPet = {1050, 500};
  for (const char* name : {"SoapAndSponge", "PolishAndCloth", "Confetti"}) {
    Buy(name);
    Carry(name, Thing(name)->positionInList->Position() + Vec2(0, 60));  // as if to scroll the list
    EXPECT_EQ(Stored("accessoriesPurchased").Size(), 1u) << name;
    Carry(name, ontoPet);
    EXPECT_TRUE(Thing(name)->inList) << name;
  }
  app->Picture("pet-confetti");
  EXPECT_EQ(Stored("accessoriesPurchased").Size(), 0u);
}

TEST_F(PetRewardWorld, NothingIsUsedUpIfTheDeviceCancelsTheTouch) {
  BeginWith("PetDragon", {"apple", "soapAndSponge", "confetti"});
  const Ref<SceneObject> mouth = Thing("Apple")->positionInScene;
  for (const char* name : {"Apple", "SoapAndSponge", "Confetti"}) {
    app->Press(Grip(name));
    app->MoveTo(mouth);
    Input::ReportPointerCancelled(0);
    app->Release();
    app->Wait(0.8);
    EXPECT_TRUE(Thing(name)->inList) << name;
  }
  EXPECT_EQ(Stored("accessoriesPurchased").Size(), 3u);
}

TEST_F(PetRewardWorld, ThrownToolFliesAsFastAsTheFingerMoved) {
  BeginWith("PetCat", {});
  app->Drag("Hammer", midAir);
  app->Wait(3);
  const Vec2 velocity = {600, 300};
  app->Throw("Hammer", velocity);
  EXPECT_LT(Distance(app->Find("Hammer")->Get<RigidBody>()->Velocity(), velocity), 60);
}

TEST_F(PetRewardWorld, ChangingThePetKeepsTheToolsAndTheRobot) {
  BeginWith("RobotHeadOne", firstRobot, wholeRobotIsOnScreen);
  app->Drag("Hammer", midAir);
  app->Wait(3);
  for (const Ref<SceneObject>& arrow : {Room()->choosePet->nextButton, Room()->choosePet->previousButton}) {
    Tap("changePetButton");
    app->Tap(arrow);
    Tap("saveButton");
    EXPECT_TRUE(app->Find("Hammer")->IsInSubtreeOf(*Room()->foreground));
    EXPECT_TRUE(Thing("TopHat")->inPosition);
  }
  EXPECT_TRUE(IsRobotComplete());
  EXPECT_EQ(Room()->currentPet->robotBodyPosition->ChildCount(), 1u) << "the robot must not get a second body";
}

TEST_F(PetRewardWorld, RoomOnlyHasThingsForItsPetAndTheSeason) {
  BeginWith("PetPenguin", {"pumpkin"});
  EXPECT_FALSE(Thing("Pumpkin")) << "it's for Halloween";
  EXPECT_FALSE(Thing("XmasTree"));
  EXPECT_FALSE(Thing("Oil")) << "it's for robots";
}

TEST_F(PetRewardWorld, UnknownAndOutOfSeasonThingsStayInTheDocument) {
  const std::string positions = R"({"yoyo": {"position": [0.5, 0.5]}, "football": 7, "pumpkin": {"position": [1, 0]}})";
  // This version doesn't know the yo-yo, the football's position is invalid, and pumpkins are for Halloween.
  BeginWith("PetPenguin", {"yoyo", "football", "pumpkin"}, R"("accessoryPositionOnScreen": )" + positions);
  EXPECT_TRUE(Thing("Football")->inList);
  LeaveAndComeBack();
  EXPECT_EQ(Stored("accessoryPositionOnScreen"), Json::Parse(positions));
}

TEST_F(PetRewardWorld, ThingsFromAnOlderDocumentAreStillOwned) {
  Begin(R"("pet": "PetCat", "points": 10, "accessoriesPurchased": ["football", "jukebox"])");
  EXPECT_FALSE(Thing("Football")->lockedOverlay->IsActive());
  Buy("TopHat");
  EXPECT_EQ(Stored("accessoriesPurchased"), Json::Parse(R"({"football": true, "jukebox": true, "topHat": true})"));
}

TEST_F(PetRewardWorld, ThingsDontOverlapTheListInANarrowerWindow) {
  // In the wider window where this position was saved, the headphones were next to the list.
  BeginWith("PetPenguin", {"headphones"},
            R"("accessoryPositionOnScreen": {"headphones": {"position": [0.1, 0.1], "rotation": 0}})");
  app->Wait(2);
  float leftEdge = Room()->screenSizeX;
  for (const Vec2 corner : Thing("Headphones")->object->Corners()) leftEdge = std::min(leftEdge, corner.x);
  const float rightEdgeOfList = Room()->accessories->Corners()[2].x;
  EXPECT_GT(leftEdge, rightEdgeOfList - 10);
}

TEST_F(PetRewardWorld, ANewHatReplacesOneThatIsOutOfSeason) {
  BeginWith("PetCat", {"witchesHat", "topHat", "balloon"},
            R"("accessoryIsOnScreen": {"witchesHat": true, "balloon": true})");
  PutOn("TopHat");
  EXPECT_EQ(Stored("accessoryIsOnScreen"), Json::Parse(R"({"balloon": true, "topHat": true})"));
}

TEST_F(PetRewardWorld, ACandleNeedsItsHolderInTheRoom) {
  auto owned = firstRobot;
  owned.push_back("candleHolder");
  const char* withoutOneFoot = R"("points": 3, "accessoryIsOnScreen": {"bodyParts1": true, "arms1": true,
      "arms2": true, "legs1": true, "legs2": true, "hands1": true, "hands2": true, "feet1": true,
      "candleHolder": true})";
  BeginWith("RobotHeadOne", owned, withoutOneFoot);
  Tap("feetBox");
  PutOn("Foot2");
  Tap("accessoriesBox");
  ASSERT_TRUE(Thing("CandleHolder")->inList) << "the robot wasn't complete when the room opened";

  Buy("Candle");
  ASSERT_EQ(Stored("points"), 0);
  PutOn("Candle");
  EXPECT_TRUE(Thing("Candle")->inList);
}

TEST_F(PetRewardWorld, RoomIsUnchangedAfterClosingTheAppInIt) {
  BeginWith("PetCat", {"football"}, R"("points": 12)");
  Buy("TopHat");
  PutOn("TopHat");
  Carry("Football", midAir);
  app->Wait(3);

  Reopen();
  EXPECT_EQ(Stored("points"), 2);
  EXPECT_TRUE(Thing("TopHat")->inPosition);
  EXPECT_TRUE(IsLoose("Football"));
}

TEST_F(PetRewardWorld, MovingThingHasArrivedAtTheNextVisit) {
  BeginWith("PetCat", {"topHat", "flag"}, R"("accessoryIsOnScreen": {"flag": true})");
  CarryAndLetGo("TopHat", Thing("TopHat")->positionInScene->Position() + Vec2(30, 20));
  LeaveAndComeBack();
  EXPECT_TRUE(Thing("TopHat")->inPosition);

  CarryAndLetGo("Flag", Thing("Flag")->positionInList->Position());
  LeaveAndComeBack();
  EXPECT_TRUE(Thing("Flag")->inList);

  app->Drag("Hammer", midAir);
  app->Drag("Hammer", "HammerHook");
  LeaveAndComeBack();
  EXPECT_EQ(app->Find("Hammer")->Parent()->name, "HammerHook");
}

TEST_F(PetRewardWorld, ThingsAreStillOnTheFloorInALowerWindow) {
  BeginWith("PetCat", {"football", "topHat"});
  Carry("Football", midAir);
  Carry("TopHat", midAir - Vec2(300, 0));
  app->Wait(3);
  app->Resize(1560, 720);
  app->Wait(3);
  const float floor = Room()->screenBoundsEdgeCollider->Bounds().Bottom();
  for (const char* name : {"Football", "TopHat"})
    EXPECT_GT(Thing(name)->layerOnePolygonCollider->Bounds().Bottom(), floor - 3) << name;
}

TEST_F(PetRewardWorld, CalendarsTreeCanBePutUpAndDropsItsBaubles) {
  BeginInDecember({"baubleBlue"});
  EXPECT_TRUE(Room()->snowGenerator->IsActive());
  Tap("calendarButton");
  app->Wait(1);
  app->Tap(Room()->winterCalendar->doorContainer->Child(0));
  app->Wait(4);
  app->Tap(Room()->winterCalendar->okPopup->primaryButton);
  app->Wait(0.5);
  Tap("closeCalendar");

  ASSERT_TRUE(Thing("XmasTree"));
  PutOn("XmasTree");
  PutOn("BlueBauble");
  app->PictureInAllShapes("pet-winter");
  EXPECT_EQ(Worn("baubleBlue"), true);
  Carry("XmasTree", midAir);
  EXPECT_TRUE(IsLoose("BlueBauble"));
}

TEST_F(PetRewardWorld, DoubleTapThatClosesTheCalendarDoesntChangeThePet) {
  BeginInDecember({});
  Tap("calendarButton");
  app->Wait(1);
  const Vec2 closeButton = app->Find("closeCalendar/face")->Position();
  app->TapAt(closeButton);
  app->Wait(0.35);
  app->TapAt(closeButton);  // the button for choosing another pet is underneath
  app->Wait(1);
  EXPECT_FALSE(Room()->choosePet->closeButton->IsActive());
}

TEST_F(PetRewardWorld, JukeboxPriceIncludesSwitchingItOn) {
  BeginWith("PetCat", {}, R"("points": 150)");
  app->Tap(Room()->jukebox->jukeboxIconTab->icon);
  app->Tap(Room()->yesOrNoPopup->yesButton);
  app->Wait(1);
  EXPECT_EQ(Stored("points"), 0);
  EXPECT_EQ(Room()->jukebox->GetJukeboxStatus(), JukeboxStatus::Active);
}

TEST_F(PetRewardWorld, PandaOnlyWearsTheBeltsOfItsLevel) {
  Begin(R"("points": 40, "timesTablesLevel": 1)", "tables");
  app->Tap(Room()->okPopup->okButton);
  Tap("pandaShopButton");
  Touch("YellowStripeBelt");  // needs a higher level
  app->Tap(Room()->okPopup->okButton);
  app->Wait(0.5);

  for (const char* belt : {"WhiteBelt", "YellowBelt"}) {
    Buy(belt);
    PutOn(belt);
  }
  app->PictureInAllShapes("panda-belt");
  LeaveAndComeBack();
  EXPECT_EQ(Stored("points"), 20);
  EXPECT_TRUE(Thing("YellowBelt")->inPosition && Thing("WhiteBelt")->inList);
}

TEST_F(PetRewardWorld, PurchaseForThePandaDoesntMakeTheMathsSectionLookNew) {
  Begin(R"("points": 42)", "tables");
  app->Tap(Room()->okPopup->okButton);
  Tap("pandaShopButton");
  const auto mathsTimestamp = [] { return State::GetJsonProperty<int64_t>("saveTimestampUnix", "maths", 0); };
  const int64_t timestampBefore = mathsTimestamp();
  Buy("WaterBottle");
  EXPECT_EQ(Stored("points"), 40);
  EXPECT_EQ(mathsTimestamp(), timestampBefore) << "this app's copy of it may be old, and mustn't replace a newer one";
}

TEST_F(PetRewardWorld, PurchasesAreKeptIfTheAppIsKilledInTheRoom) {
  Begin(R"("points": 42)", "tables");
  app->Tap(Room()->okPopup->okButton);
  Tap("pandaShopButton");
  Buy("WaterBottle");

  KillApp();
  Reopen("tables");
  EXPECT_EQ(Stored("points"), 40);
  EXPECT_TRUE(Stored("accessoriesPurchased").Has("waterBottle"));
}

// In Safari, leaving the page has the same effect as killing the app, because Safari drops what a page saves then.
TEST_F(PetRewardWorld, PositionsAreKeptIfTheAppIsKilledInTheRoom) {
  BeginWith("PetCat", {"topHat", "football"});
  Tap("changePetButton");
  app->Tap(Room()->choosePet->nextButton);
  Tap("saveButton");
  const std::string pet = Room()->currentPet->data.name;
  PutOn("TopHat");
  Carry("Football", midAir);
  app->Press("Hammer");
  app->MoveTo(midAir - Vec2(500, 0));
  app->Wait(0.4);  // otherwise, it would fly
  app->Release();
  app->Wait(10);
  const Vec2 football = Thing("Football")->object->Position();
  const Vec2 hammer = app->Find("Hammer")->Position();

  KillApp();
  Clock::Skip(std::chrono::hours(24));
  Reopen();
  app->Wait(8);
  app->Picture("pet-next-day");
  EXPECT_EQ(Room()->currentPet->data.name, pet);
  EXPECT_TRUE(Thing("TopHat")->inPosition);
  ASSERT_TRUE(IsLoose("Football"));
  EXPECT_LT(Distance(Thing("Football")->object->Position(), football), 20);
  EXPECT_LT(Distance(app->Find("Hammer")->Position(), hammer), 20);
}

TEST_F(PetRewardWorld, EveryThingHasAnAnchorANameAndSounds) {
  BeginWith("PetCat", {});
  const PetCatalogue catalogue = PetCatalogue::Load();
  Room()->currentPet->data.isPanda = true;  // because only pandas have belts
  for (const auto& things : {catalogue.accessories, catalogue.pandaAccessories}) {
    for (const PetAccessory& thing : things) {
      SCOPED_TRACE(thing.name);
      EXPECT_NE(PetScene::GetLocalisedAccessoryName(thing.name), thing.name);
      const Ref<SceneObject> anchor =
          thing.hasPositionInScene ? Room()->SceneAnchor(thing.name) : Room()->currentPet->GetAccessoryPosition(thing);
      const bool landsOnFloor = thing.position == "Drop";
      EXPECT_TRUE(landsOnFloor || anchor);
      for (const std::string& sound : {thing.soundEffect, thing.collisionSound})
        EXPECT_TRUE(sound.empty() || Room()->audioManager->Accessory(sound)) << sound;
    }
  }
}

}  // namespace
