#include "rewards/calendar/WinterCalendar.h"

#include <algorithm>
#include <cstdlib>

#include "badges/BadgeManager.h"
#include "core/BuildSettings.h"
#include "engine/values/Clock.h"
#include "flow/AppDelegate.h"
#include "localisation/Terms.h"
#include "rewards/RewardKeys.h"
#include "rewards/SpendStars.h"
#include "rewards/calendar/Winter.h"
#include "rewards/pets/Pet.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"
#include "state/document/DayAndSeason.h"
#include "state/document/KeptAchievements.h"

COMPONENT(WinterCalendar)

namespace Winter {

using State = CurrentStateManager;

static bool GivesSongs(int day) {
  return BuildSettings::IsCurrentProduct(Constants::MATHS) && WinterCalendar::JukeboxSongs().contains(day);
}
static size_t OpenDoorCount() { return State::GetJsonProperty(StateKeys::adventDoors).Size(); }
static int DayOfDoor(const SceneObject& door) { return std::atoi(door.name.c_str()); }

// Returns a copy of an object in the child's document, to which a member can be added.
static Json CopyOf(const StateKey<Json>& key) { return State::GetJsonPropertyAs(key, Json::Object()).Copy(); }

// This flag says that the gifts of the winter that ended in `year` have been removed.
static std::string RemovedFlag(int year) { return "adventRemoved" + std::to_string(year); }

// Returns the year in which the latest winter ended.
static int EndOfLastWinter(const DateTime& today) {
  const int thisYear = YearOf(today);
  const bool isStillWinter = today < EndIn(thisYear);
  return isStillWinter ? thisYear - 1 : thisYear;
}

static std::string GiftPicture(int day) {
  if (GivesSongs(day)) return "advent/SongGift";
  return "pets/" + WinterCalendar::Accessories().at(day).front();
}

// Stores when the child got this treat, and lists it with the consumables that they've had.
static void RecordWinterTreat(const std::string& name) {
  State::SetJsonProperty(name + "LengthTime", Clock::UnixSeconds(), "maths");
  auto consumables = State::GetJsonPropertyList(StateKeys::consumablesPurchased);
  if (std::ranges::count(consumables, name) == 0) consumables.push_back(name);
  State::SetJsonProperty(StateKeys::consumablesPurchased, consumables);
}

}  // namespace Winter

// --- Gifts

WinterCalendar::Gifts WinterCalendar::Accessories() {
  return {{1, {"xmasTree"}},
          {2, {"reindeerNose"}},
          {3, {"skiLeft", "skiRight"}},
          {4, {"paperHat"}},
          {5, {"gingerbreadMan"}},
          {6, {"starDecPink"}},
          {7, {"antlerLeft", "antlerRight"}},
          {8, {"baubleBlue"}},
          {9, {"baubleGreen"}},
          {10, {"christmasCracker"}},
          {11, {"starDecBlue"}},
          {12, {"xmasPresentPink"}},
          {13, {"baubleYellow"}},
          {14, {"starDecGreen"}},
          {15, {"baublePink"}},
          {16, {"xmasPresentPurple"}},
          {17, {"starDecYellow"}},
          {18, {"snowflakeDec"}},
          {19, {"candyCane"}},
          {20, {"snowmanDec"}},
          {21, {"xmasPresentGreen"}},
          {22, {"xmasPresentBlue"}},
          {23, {"starMachine"}},
          {24, {"treeTopper"}}};
}

WinterCalendar::Gifts WinterCalendar::JukeboxSongs() {
  switch (BuildSettings::Instance->productId) {
    case Constants::MATHS: return {{9, {"christmasLogo"}}, {22, {"christmasMusicBox"}}};
    case Constants::ENGLISH: return {{23, {"byChristmas"}}, {24, {"christmasBells"}}};
    default: return {};
  }
}

std::string WinterCalendar::TypeOfPet() {
  const std::string pet = Winter::State::GetJsonProperty(StateKeys::pet.In(productSection), "RobotHeadOne");
  switch (KindOfPet(pet)) {
    case PetKind::Coach: return Terms::labelCoach();
    case PetKind::Robot: return Terms::labelRobot();
    default: return Terms::labelPet();
  }
}

void WinterCalendar::RemoveWinterContentFromJsonIfRequired() {
  using Winter::State;
  const DateTime today = Util::TodayForSeasons();
  const std::string flag = Winter::RemovedFlag(Winter::EndOfLastWinter(today));
  const bool isAlreadyRemoved = State::GetJsonProperty(flag, productSection, false);
  if (isAlreadyRemoved) return;

  if (BuildSettings::IsCurrentProduct(Constants::MATHS)) {
    for (const char* property :
         {"accessoryIsOnScreen", "accessoryPositionOnScreen", "accessoriesPurchased", "accessoryPosition"})
      State::RemoveValuesInJsonProperty(property, Accessories(), "maths");
  }
  State::RemoveJsonProperty(StateKeys::adventDoors);
  State::RemoveValuesInJsonProperty(StateKeys::songsOwned.property, JukeboxSongs(), StateKeys::songsOwned.section);

  // Remove last year's flag first, because it may be the one to set.
  State::RemoveJsonProperty(Winter::RemovedFlag(YearOf(today) - 1), productSection);
  State::SetJsonProperty(flag, true, productSection);
}

bool WinterCalendar::AreAllDoorsOpen() {
  constexpr size_t doorCount = 24;
  return Winter::OpenDoorCount() >= doorCount;
}

// --- The panel

void WinterCalendar::Show() {
  const bool isMaths = BuildSettings::IsCurrentProduct(Constants::MATHS);
  fairyDustParticles->SetActive(false);
  door9ImageReplacement->SetActive(isMaths);
  door22ImageReplacement->SetActive(isMaths);
  LoadDoorState();
  panel->Show();
}

void WinterCalendar::Hide() { panel->Hide(); }

void WinterCalendar::LoadDoorState() {
  const Json opened = Winter::CopyOf(StateKeys::adventDoors);
  for (const Ref<SceneObject>& door : doorContainer->Children()) {
    const bool isOpen = opened.Get(door->name, false);
    door->SetActive(!isOpen);
    if (isOpen) ShowGift(Winter::DayOfDoor(*door));
  }
}

void WinterCalendar::ShowGift(int day) {
  if (Winter::GivesSongs(day)) return;  // Show has already shown its picture
  const Ref<Image> gift = windows->Child(size_t(day - 1))->Find("gift")->Get<Image>();
  gift->SetPicture(Assets::LoadPicture(Winter::GiftPicture(day)));
  gift->object->SetActive(bool(gift->GetPicture()));
}

void WinterCalendar::ShowMessage(const std::string& message, const std::string& picture) {
  okPopup->ShowPopup({.title = "", .message = message, .icon = picture});
}

// --- Opening a door

void WinterCalendar::OpenDoor(Ref<SceneObject> door) {
  fairyDustParticles->SetActive(false);

  const int day = Winter::DayOfDoor(*door);
  const DateTime today = Util::TodayForSeasons();
  const bool isDecember = MonthOf(today) == 12;
  const bool isTodaysDoor = isDecember && day == DayOf(today);
  const bool isMissedDoor = MonthOf(today) == 1 || (isDecember && day < DayOf(today));
  if (isTodaysDoor) ActivateDoor(door);
  else if (isMissedDoor) OfferPurchaseOfPastDayForDoor(door);
  else ShowMessage(Format(Terms::messageAdventFutureDoor(), ToOrdinal(day)), "rewards/Present");
}

void WinterCalendar::OfferPurchaseOfPastDayForDoor(Ref<SceneObject> door) {
  const int day = Winter::DayOfDoor(*door);
  const int balance = StarBalance();
  if (balance < doorPrice) return ShowMessage(Format(Terms::messageAdventMissedDoorNotEnoughStars(), day), "star");

  const bool bringsPresents = BuildSettings::IsCurrentProduct(Constants::MATHS);
  const std::string offer = bringsPresents ? Terms::messageAdventMathsMissedDoorOfferPurchase()
                                           : Terms::messageAdventEnglishMissedDoorOfferPurchase();
  buyDoorPopup->ShowPopup({.title = bringsPresents ? Terms::petBuyAccessoryHeader() : "",
                           .message = Format(offer, ToOrdinal(day)),
                           .primaryLabel = Terms::buttonYes(),
                           .secondaryLabel = Terms::buttonNo(),
                           .icon = bringsPresents ? "rewards/Present" : "travels/santa1",
                           .primaryButtonOnClick = {this, [this, door] { BuyDoor(door); }},
                           .secondaryButtonOnClick = {this, [this] { menuClick->Play(); }}});
}

void WinterCalendar::BuyDoor(Ref<SceneObject> door) {
  const bool isStillClosed = door->ActiveSelf();
  if (!isStillClosed) return;
  const bool isPaid = SpendStars(doorPrice);
  if (!isPaid) return;

  if (starsHUD) starsHUD->RemoveStarsFromHUD(doorPrice);
  ActivateDoor(door);
}

void WinterCalendar::UnlockAccessory(int day) {
  using Winter::State;
  Json purchased = Winter::CopyOf(StateKeys::accessoriesPurchased);
  const std::vector<std::string> names = Accessories().at(day);
  for (const std::string& name : names) {
    purchased.Set(name, true);
    if (Achievements::IsWinterTreat(name)) Winter::RecordWinterTreat(name);
  }
  State::SetJsonProperty(StateKeys::accessoriesPurchased, purchased);
  for (const std::string& name : names) onAccessoryGiven.Call(name);
}

void WinterCalendar::UnlockSongs(int day) {
  Json owned = Winter::CopyOf(StateKeys::songsOwned);
  const std::vector<std::string> songs = JukeboxSongs().at(day);
  for (const std::string& song : songs) owned.Set(song, true);
  Winter::State::SetJsonProperty(StateKeys::songsOwned, owned);
  if (myRobotJukebox) myRobotJukebox->RefreshChristmasTracksToDisplay();
}

Task<void> WinterCalendar::ActivateDoor(Ref<SceneObject> door) {
  const int day = Winter::DayOfDoor(*door);
  const bool isMaths = BuildSettings::IsCurrentProduct(Constants::MATHS);
  if (Winter::GivesSongs(day)) UnlockSongs(day);
  else if (isMaths) UnlockAccessory(day);

  Json opened = Winter::CopyOf(StateKeys::adventDoors);
  opened.Set(door->name, true);
  Winter::State::SetJsonProperty(StateKeys::adventDoors, opened);
  UserManager::SaveStudentSoon();  // if the gift were lost, the door would cost stars tomorrow

  doorOpeningSound->Play();
  ShowGift(day);
  door->SetActive(false);
  fairyDustParticles->SetPosition(door->Position());
  fairyDustParticles->SetActive(true);

  co_await BadgeManager::UpdateBadgeProgress("WINTERCHALLENGE");
  co_await Seconds(1);
  ShowDoorOpenPopup(day);
  if (AppDelegate::Instance) AppDelegate::Instance->UpdateStudentInDatabaseAndOnServer();
}

void WinterCalendar::ShowDoorOpenPopup(int day) {
  if (BuildSettings::IsCurrentProduct(Constants::MATHS))
    return ShowMessage(DoorOpenMessage(day), Winter::GiftPicture(day));

  // The English app only has a message for the last door.
  const bool isComplete = BuildSettings::IsCurrentProduct(Constants::ENGLISH) && AreAllDoorsOpen();
  if (!isComplete) return;
  ShowMessage(Terms::messageAdventCompletedEnglishWinterChallenge(), "rewards/Present");
  onAllDoorsOpened.Call();
}

// In the maths app. If several messages fit, the first one wins.
std::string WinterCalendar::DoorOpenMessage(int day) const {
  const bool hasJukebox = myRobotJukebox && myRobotJukebox->GetJukeboxStatus() != JukeboxStatus::Unpurchased;
  if (day == 1) return Terms::messageAdventWinterTreeOpened();
  if (Winter::GivesSongs(day))
    return hasJukebox ? Terms::messageAdventSongAddedToJukebox() : Terms::messageAdventSongJukeboxNotYetOwned();
  if (Winter::OpenDoorCount() == 1) return Format(Terms::messageAdventFirstKelvraMathsDoor(), TypeOfPet());
  if (day == 24) return Terms::messageAdventKMFinalDoor();
  return Terms::messageAdventWinterAccessoryAddedToBox();
}
