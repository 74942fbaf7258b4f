// The room where the child spends the maths app's stars on a robot, a coach or an animal, and the hall of the panda in
// the times tables app. Positions are relative to the centre of the pet canvas.
#pragma once

#include "engine/animation/Emitter.h"
#include "engine/scenes/Platform.h"
#include "engine/values/Json.h"
#include "rewards/HoldableFlag.h"
#include "rewards/TargetGauge.h"
#include "rewards/calendar/WinterCalendar.h"
#include "rewards/jukebox/MyRobotJukebox.h"
#include "rewards/pets/PetAudioManager.h"
#include "rewards/pets/PetView.h"
#include "rewards/pets/room/Box.h"
#include "rewards/pets/room/ChoosePet.h"
#include "rewards/pets/room/SprayPaint.h"
#include "rewards/pets/things/PetAccessoryView.h"
#include "rewards/pets/things/Tool.h"
#include "state/document/StateSection.h"
#include "ui/Callback.h"
#include "ui/dialogs/ChoiceModal.h"
#include "ui/dialogs/OkPopup.h"
#include "ui/dialogs/YesOrNoPopup.h"

class PetScene : public Component, public HandlesPause {
 public:
  Ref<PetAudioManager> audioManager;
  Ref<SceneObject> petPosition, foreground, animations;
  Ref<SceneObject> sceneAnchors;  // contains an anchor for each item that has a fixed place in the room
  Ref<Image> anchorHint;          // shows where the dragged item belongs
  Ref<Collider> screenBoundsEdgeCollider, accessoriesEdgeCollider;
  Ref<SceneObject> accessories, closeAccessoryListButton;  // the panel with the lists
  Ref<ScrollView> accessoriesList, bodyPartsList, armsList, legsList, handsList, feetList;
  Ref<ChoiceModal> buyAccessoryPopup, messagePopup;
  Ref<TotalStarsPopup> starsToSpendModal;
  Ref<OkPopup> okPopup;
  Ref<YesOrNoPopup> yesOrNoPopup;
  Ref<TargetGauge> starsHUD;
  Ref<SceneObject> snowGenerator;
  Ref<MyRobotJukebox> jukebox;
  // The panda's hall only has the first of these, and the other pets' room has all the others.
  OptionalRef<Button> pandaShopButton;
  OptionalRef<Box> accessoriesBox, armsBox, bodyPartsBox, feetBox, handsBox, legsBox;
  OptionalRef<SceneObject> paintShelf, tools;
  OptionalRef<ChoosePet> choosePet;
  OptionalRef<WinterCalendar> winterCalendar;
  OptionalRef<SceneObject> winterCalendarIcon;

  Ref<PetView> currentPet;
  std::vector<Ref<PetAccessoryView>> accessoryViews;  // without the robot's parts
  std::vector<Ref<SprayPaint>> sprayPaints;
  Ref<Box> currentlyOpenBox;
  HoldableFlag interactable;  // held while an item flies to its place; nothing can be picked up then
  // Copies from the child's document. Each is written back as a whole.
  Json accessoriesOnScreen, accessoriesPurchased, accessoryPositionOnScreen;
  float screenSizeX = 0, screenSizeY = 0;  // from the middle of the room to its edges
  float edgeOfAccessoriesList = 0;

  // --- The visit (PetScene.cpp)
  void Start() override;
  void Update() override;
  void OnPauseChanged(bool paused) override;
  void SetUpScene();
  void RemoveCurrentPet();
  void Exit();
  void SettingsButtonPressed();
  void WinterCalendarClicked() { winterCalendar->Show(); }

  // --- Lists and positions (PetThings.cpp)
  void InitialiseAccessory(const PetAccessory& part, bool addToTop);
  void AddAccessory(const std::string& key);
  const std::vector<PetAccessory>& AllAccessories() const {
    return IsPandasHall() ? catalogue.pandaAccessories : catalogue.accessories;
  }
  void SetOpenList(const Ref<ScrollView>& list);  // null closes the panel
  void ShowListContaining(const PetAccessoryView& view);
  void OpenShop() { SetOpenList(accessoriesList); }
  void CloseList();
  void ScrollUp() { ArrowScroll(-3); }
  void ScrollDown() { ArrowScroll(3); }
  void UpdateAnchorHint(const Ref<PetAccessoryView>& carried);
  Ref<SceneObject> SceneAnchor(const std::string& name) const { return sceneAnchors->Find(name); }
  bool IsXmasTreeIsInScene() const;
  bool IsOffScreen(Vec2 position) const;
  void RecentreIfOffScreen(RigidBody& body) const;  // for loose things that have been thrown out of the room
  Json PositionToJson(const SceneObject& thing) const;
  void UpdateAccessoryPositionsInJson();  // also stores that loose items aren't worn
  void SaveAccessoriesOnScreen();

  // --- The robot (PetRobot.cpp)
  void UpdateClickableBoxes();
  void CloseBox();
  bool IsPartsParentAttached(const std::string& type) const { return currentPet->IsPartsParentAttached(type); }
  void ChangeColor(const Ref<Image>& layer, const SprayPaint& paint, bool saveJsonProperty);
  void SprayPaintOnClick(const SprayPaint& paint);  // paints the selected part

  // --- Buying, and consumables (PetShop.cpp)
  void OpenUnlockAccessoryPopup(Ref<PetAccessoryView> view);
  void OpenUnlockAccessoryPopup(Ref<SprayPaint> paint);
  void BuyAccessory(PetAccessoryView& view);
  void BuySprayPaint(SprayPaint& paint);
  void RemoveAccessory(PetAccessoryView& view);  // locks a used-up consumable, which has to be bought again
  bool UsesTablesLevel(const PetAccessoryView& view) const;
  bool LockedByTablesLevel(const PetAccessoryView& view) const;
  static std::string GetLocalisedAccessoryName(const std::string& name);
  void JukeboxClicked();
  void UpdateJukeboxIcon();
  void ShowStarsToSpendModal();
  Ref<Emitter> Animation(const std::string& name) const;
  void SetAnimations(PetAccessoryView& part);  // shows the item's effect, such as a flame
  void HideAnimations(PetAccessoryView& part);
  void TemporaryAnimation(PetAccessoryView& part, float duration);

  FIELDS(audioManager, petPosition, foreground, animations, sceneAnchors, anchorHint, screenBoundsEdgeCollider,
         accessoriesEdgeCollider, accessories, closeAccessoryListButton, accessoriesList, bodyPartsList, armsList,
         legsList, handsList, feetList, buyAccessoryPopup, messagePopup, starsToSpendModal, okPopup, yesOrNoPopup,
         starsHUD, snowGenerator, pandaShopButton, accessoriesBox, armsBox, bodyPartsBox, feetBox, handsBox, legsBox,
         paintShelf, tools, choosePet, jukebox, winterCalendar, winterCalendarIcon)
  ACTIONS(Exit, SettingsButtonPressed, OpenShop, CloseList, ScrollUp, ScrollDown, ShowStarsToSpendModal,
          WinterCalendarClicked)

 private:
  PetCatalogue catalogue;
  std::vector<Ref<PetAccessoryView>> partViews;
  std::vector<Ref<Tool>> allTools;
  Ref<ScrollView> shownList;
  Ref<SceneObject> polishSparkle;
  Routine expressions;
  int64_t openedAt = 0;

  bool IsPandasHall() const { return bool(pandaShopButton); }
  std::string AnalyticsPage() const { return IsPandasHall() ? "my_panda" : "my_robot"; }
  void SetUpRoom();
  void LoadAccessoryState();
  void ShowPet(const Pet& pet);
  void DestroyAccessories();
  void CalculateScreenSize();  // also fits the room's walls and its loose items to the screen
  void PlaceWalls(float floorDepth);
  void MoveLooseItemsInwards(float distance);
  void ShowWelcomeOnce(const std::string& key, StateSection section, std::string title, std::string message);
  Routine ChangeExpressions();
  Task<void> AutosaveRoom();

  bool ShouldAddAccessoryToScene(const PetAccessory& item) const;
  void InitialiseAccessories();
  void InitialiseTools();
  Ref<SceneObject> AnchorOf(const PetAccessory& item) const;
  Ref<PetAccessoryView> CreateAccessoryView(const PetAccessory& part, const Ref<ScrollView>& list,
                                            Ref<SceneObject> anchor);
  void RestoreAccessory(PetAccessoryView& view);
  void DropAnywhere(PetAccessoryView& view);
  bool HasSavedPosition(const std::string& key) const;
  void RestorePosition(SceneObject& thing, const Json& entry) const;
  bool IsLoose(const SceneObject& thing) const;
  void ArrowScroll(int items);

  std::vector<Ref<Box>> PartBoxes() const { return {bodyPartsBox, armsBox, legsBox, handsBox, feetBox}; }
  void FillBoxes();
  void FillPaintShelf();
  void SetBoxStatus(bool active);
  void SetUpRobot();
  void GreetNewRobot();
  void InitialiseRobotPart(const Box& box, const PetAccessory& part);
  void RestorePaint(const Ref<Image>& layer, const Json& stored, bool save);

  struct Offer {
    std::string name, picture;
    int price;
    std::string question;  // with placeholders for the price and the name
    std::string refusal;   // if there are too few stars, with a placeholder for the name
    Callback<> buy;
  };
  void ShowOffer(const Offer& offer);
  bool TryPurchase(int price, const std::string& key);  // returns false if it's already bought or too dear
  void RecordConsumable(const std::string& key);
  void ActivateJukebox(bool isPurchase, int price);
  void InitialiseAnimations();
  void InitialiseConsumable(PetAccessoryView& view);
  void ShowBurntCandle(PetAccessoryView& candle, int64_t secondsBurnt, bool isLit);
  void ShowPouredMixture(PetAccessoryView& mixture, bool isBubbling);
  void SparkleAfterPolishing();
  std::string StarsToSpendMessage() const;
};
