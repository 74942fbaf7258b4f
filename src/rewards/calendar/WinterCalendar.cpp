#include "rewards/calendar/WinterCalendar.h"

#include <algorithm>
#include <cstdlib>

#include "badges/BadgeManager.h"
#include "core/BuildSettings.h"
#include "engine/values/Clock.h"
#include "engine/values/culture/Culture.h"
#include "flow/AppDelegate.h"
#include "localisation/Terms.h"
#include "rewards/RewardKeys.h"
#include "rewards/SpendStars.h"
#include "state/document/KeptAchievements.h"

COMPONENT(WinterCalendar)

namespace Winter {

using State = CurrentStateManager;

static bool GivesSongs(int day) {
  return BuildSettings::IsCurrentProduct(Constants::MATHS) && WinterCalendar::JukeboxSongs().contains(day);
}
static int DayOfDoor(const SceneObject& door) { return std::atoi(door.name.c_str()); }
static Json Stored(const char* name) { return State::GetJsonProperty(name, "versioned", Json::Object()).Copy(); }

static DateTime Today() {
  const auto settings = BuildSettings::Instance;
  if (!settings->enableTestDateForAccessories) return Clock::Local();
  return MakeDateTime(YearOf(Clock::Local()), settings->testMonthToUseForAccessories,
                      settings->testDayToUseForAccessories);
}

static std::string GiftPicture(int day) {
  return GivesSongs(day) ? "advent/SongGift" : "pets/" + WinterCalendar::Accessories().at(day).front();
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
  const std::string pet = Winter::State::GetJsonProperty(StateKeys::pet.In("versioned"), "RobotHeadOne");
  return pet.contains("Coach") ? "Coach" : pet.contains("RobotHead") ? "Robot" : "Pet";
}

void WinterCalendar::RemoveWinterContentFromJsonIfRequired() {
  using Winter::State;
  const DateTime today = Winter::Today();
  const int year = YearOf(today);
  auto flagOf = [](int season) { return "adventRemoved" + std::to_string(season); };
  const std::string flag = flagOf(today < MakeDateTime(year, 3, 31) ? year - 1 : year);
  if (State::GetJsonProperty(flag, "versioned", false)) return;

  if (BuildSettings::IsCurrentProduct(Constants::MATHS))
    for (const char* name :
         {"accessoryIsOnScreen", "accessoryPositionOnScreen", "accessoriesPurchased", "accessoryPosition"})
      State::RemoveValuesInJsonProperty(name, Accessories(), "maths");
  State::RemoveJsonProperty(StateKeys::adventDoors);
  State::RemoveValuesInJsonProperty(StateKeys::songsOwned.property, JukeboxSongs(), StateKeys::songsOwned.section);
  State::RemoveJsonProperty(flagOf(year - 1), "versioned");
  State::SetJsonProperty(flag, true, "versioned");
}

// --- The panel

void WinterCalendar::Show() {
  fairyDustParticles->SetActive(false);
  door9ImageReplacement->SetActive(BuildSettings::IsCurrentProduct(Constants::MATHS));
  door22ImageReplacement->SetActive(BuildSettings::IsCurrentProduct(Constants::MATHS));
  LoadDoorState();
  panel->Show();
}

void WinterCalendar::Hide() { panel->Hide(); }

void WinterCalendar::LoadDoorState() {
  const Json opened = Winter::Stored("adventDoors");
  for (const Ref<SceneObject>& door : doorContainer->Children()) {
    door->SetActive(!opened.Get(door->name, false));
    if (!door->ActiveSelf()) ShowGift(Winter::DayOfDoor(*door));
  }
}

void WinterCalendar::ShowGift(int day) {
  if (Winter::GivesSongs(day)) return;
  const Ref<Image> gift = windows->Child(size_t(day - 1))->Find("gift")->Get<Image>();
  gift->SetPicture(Assets::LoadPicture(Winter::GiftPicture(day)));
  gift->object->SetActive(bool(gift->GetPicture()));
}

void WinterCalendar::ShowMessage(const std::string& message, const std::string& picture) {
  okPopup->ShowPopup({.title = "", .message = message, .icon = picture});
}

// --- Opening a door

void WinterCalendar::OpenDoor(Ref<SceneObject> door) {
  const int day = Winter::DayOfDoor(*door);
  const DateTime today = Winter::Today();
  fairyDustParticles->SetActive(false);
  if (MonthOf(today) == 12 && day == DayOf(today)) ActivateDoor(door);
  else if (MonthOf(today) == 1 || (MonthOf(today) == 12 && day < DayOf(today))) OfferPurchaseOfPastDayForDoor(door);
  else ShowMessage(Format(Terms::messageAdventFutureDoor(), ToOrdinal(day)), "rewards/Present");
}

void WinterCalendar::OfferPurchaseOfPastDayForDoor(Ref<SceneObject> door) {
  const int day = Winter::DayOfDoor(*door);
  if (Winter::State::GetJsonProperty(StateKeys::points) < doorPrice)
    return ShowMessage(Format(Terms::messageAdventMissedDoorNotEnoughStars(), day), "star");

  auto buy = [this, door] {
    if (!door->ActiveSelf() || !SpendStars("versioned", doorPrice)) return;
    if (starsHUD) starsHUD->RemoveStarsFromHUD(doorPrice);
    ActivateDoor(door);
  };
  const bool bringsPresents = BuildSettings::IsCurrentProduct(Constants::MATHS);
  const std::string offer = bringsPresents ? Terms::messageAdventMathsMissedDoorOfferPurchase()
                                           : Terms::messageAdventEnglishMissedDoorOfferPurchase();
  buyDoorPopup->ShowPopup({.title = bringsPresents ? Terms::petBuyAccessoryHeader() : "",
                           .message = Format(offer, ToOrdinal(day)),
                           .primaryLabel = Terms::buttonYes(),
                           .secondaryLabel = Terms::buttonNo(),
                           .icon = bringsPresents ? "rewards/Present" : "travels/santa1",
                           .primaryButtonOnClick = {this, buy},
                           .secondaryButtonOnClick = {this, [this] { menuClick->Play(); }}});
}

void WinterCalendar::UnlockAccessory(int day) {
  using Winter::State;
  if (Winter::GivesSongs(day)) {
    Json songs = Winter::Stored("songsOwned");
    const std::vector<std::string> given = JukeboxSongs().at(day);
    for (const std::string& song : given) songs.Set(song, true);
    State::SetJsonProperty(StateKeys::songsOwned.In("maths"), songs);
    if (myRobotJukebox) myRobotJukebox->RefreshChristmasTracksToDisplay();
    return;
  }
  Json purchased = Winter::Stored("accessoriesPurchased");
  const std::vector<std::string> names = Accessories().at(day);
  for (const std::string& name : names) {
    purchased.Set(name, true);
    if (!Achievements::IsWinterTreat(name)) continue;
    State::SetJsonProperty(name + "LengthTime", Clock::UnixSeconds(), "maths");
    auto consumables = State::GetJsonPropertyList(StateKeys::consumablesPurchased);
    if (std::ranges::count(consumables, name) == 0) consumables.push_back(name);
    State::SetJsonProperty(StateKeys::consumablesPurchased, consumables);
  }
  State::SetJsonProperty(StateKeys::accessoriesPurchased.In("maths"), purchased);
  for (const std::string& name : names) onAccessoryGiven.Call(name);
}

Task<void> WinterCalendar::ActivateDoor(Ref<SceneObject> door) {
  const int day = Winter::DayOfDoor(*door);
  if (BuildSettings::IsCurrentProduct(Constants::MATHS)) UnlockAccessory(day);
  Json opened = Winter::Stored("adventDoors");
  opened.Set(door->name, true);
  Winter::State::SetJsonProperty(StateKeys::adventDoors, opened);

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
  const size_t opened = Winter::Stored("adventDoors").Size();
  if (BuildSettings::IsCurrentProduct(Constants::ENGLISH) && opened >= 24) {
    ShowMessage(Terms::messageAdventCompletedEnglishWinterChallenge(), "rewards/Present");
    onAllDoorsOpened.Call();
  }
  if (!BuildSettings::IsCurrentProduct(Constants::MATHS)) return;

  const bool hasJukebox = myRobotJukebox && myRobotJukebox->GetJukeboxStatus() != "Unpurchased";
  std::string message = Terms::messageAdventWinterAccessoryAddedToBox();
  if (day == 1) message = Terms::messageAdventWinterTreeOpened();
  else if (Winter::GivesSongs(day))
    message = hasJukebox ? Terms::messageAdventSongAddedToJukebox() : Terms::messageAdventSongJukeboxNotYetOwned();
  else if (opened == 1)
    message = Format(Terms::messageAdventFirstKelvraMathsDoor(), Culture::Invariant().Lower(TypeOfPet()));
  else if (day == 24) message = Terms::messageAdventKMFinalDoor();
  ShowMessage(message, Winter::GiftPicture(day));
}
