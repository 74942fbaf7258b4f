// The jukebox's icon in the travels scene. Shows whether the jukebox has been bought and turned on, and lets the child
// pay for both.
#include "localisation/Format.h"
#include "localisation/Terms.h"
#include "rewards/RewardKeys.h"
#include "rewards/SpendStars.h"
#include "state/progress/Days.h"
#include "travels/MyTravelsScene.h"
#include "travels/TravelRecord.h"

void MyTravelsScene::SetUpJukebox() {
  jukebox->myTravelsScene = this;
  jukebox->jukeboxIconTab->object->SetParent(&*icons->object);  // fades together with the other icons
  jukebox->jukeboxIconTab->onPressed.Add(this, [this] { JukeboxClicked(); });
  UpdateJukeboxIcon();
}

void MyTravelsScene::UpdateJukeboxIcon() {
  const std::string status = jukebox->GetJukeboxStatus();
  const bool isBought = status != "Unpurchased", isOn = status == "Active";
  SceneObject& icon = *jukebox->jukeboxIconTab->icon->object;
  icon.Find("Unpurchased")->SetActive(!isBought);
  icon.Find("Purchased")->SetActive(isBought);
  icon.Find("Purchased/Icon/Moon")->SetActive(!isOn);
  icon.Find("Purchased/Icon/MusicalNote")->SetActive(isOn);
  jukebox->jukeboxIconTab->SetActiveStatus(isOn);
  jukebox->jukeboxIconTab->menu->SetActive(isOn);
  if (!isOn) jukebox->jukeboxIconTab->ExpandOrReset("reset");

  StopJukeboxWiggle();
  if (isBought && !jukebox->IsSongAvailableForPurchaseInCountry(currentCountry->data.key)) return;
  TweenSequence(this)
      .Append(Tweens::PunchRotation(*icon.Find(isBought ? "Purchased" : "Unpurchased"), 8, 0.5f))
      .Wait(2)
      .Loop(-1)
      .Id(Jukebox::iconAnimation);
}

void MyTravelsScene::StopJukeboxWiggle() {
  Tweens::Stop(Jukebox::iconAnimation);
  for (const char* name : {"Unpurchased", "Purchased"})
    jukebox->jukeboxIconTab->icon->object->Find(name)->SetRotation(0);
}

void MyTravelsScene::JukeboxClicked() {
  StopJukeboxWiggle();
  const std::string status = jukebox->GetJukeboxStatus();
  if (status == "Active") return jukebox->jukeboxIconTab->ExpandOrReset();

  const bool isBought = status == "Purchased";
  const int price = isBought ? jukebox->activationPrice : jukebox->price;
  if (Travels::Stars() < price) {
    const std::string message =
        isBought ? Terms::messageStarsRequiredToTurnJukeboxOn() : Terms::messageStarsRequiredToBuyJukebox();
    return okPopup->ShowPopup({.title = Terms::travelsNotEnoughStars(), .message = Format(message, price)});
  }
  yesOrNoPopup->ShowPopup({.message = isBought
                                          ? Format(Terms::messageSpendStarsToActivateJukebox(), Travels::Stars(), price)
                                          : Format(Terms::messageOfferJukeboxForPurchase(), price),
                           .title = FirstToUpper(Terms::accessoryJukebox()),
                           .yesButtonOnClick = {{this, [=, this] { ActivateJukebox(price); }}}});
}

// Buying the jukebox also turns it on for the day.
void MyTravelsScene::ActivateJukebox(int price) {
  if (!SpendStars(Travels::section, price)) return;
  CurrentStateManager::SetJsonProperty(StateKeys::jukeboxOwned.In(Travels::section), true);
  CurrentStateManager::SetJsonProperty(StateKeys::dayJukeboxActivated.In(Travels::section), Days::Today());
  starsHUD->ShowHUDAndRemoveStars(price, {}, true);
  UpdateJukeboxIcon();
  jukebox->Show(true);
}
