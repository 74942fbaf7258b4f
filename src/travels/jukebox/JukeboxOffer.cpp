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
  const bool isBought = status != "Unpurchased";
  const bool isOn = status == "Active";
  jukebox->unpurchasedIcon->SetActive(!isBought);
  jukebox->purchasedIcon->SetActive(isBought);
  jukebox->moon->SetActive(!isOn);
  jukebox->musicalNote->SetActive(isOn);
  jukebox->jukeboxIconTab->SetActiveStatus(isOn);
  jukebox->jukeboxIconTab->menu->SetActive(isOn);
  if (!isOn) jukebox->jukeboxIconTab->ExpandOrReset("reset");
  WiggleJukeboxIfSomethingIsForSale(isBought);
}

// The child can buy the jukebox itself, or one of the country's songs.
void MyTravelsScene::WiggleJukeboxIfSomethingIsForSale(bool isJukeboxBought) {
  StopJukeboxWiggle();
  const bool isSomethingForSale =
      !isJukeboxBought || jukebox->IsSongAvailableForPurchaseInCountry(currentCountry->data.key);
  if (!isSomethingForSale) return;

  SceneObject& icon = isJukeboxBought ? *jukebox->purchasedIcon : *jukebox->unpurchasedIcon;
  TweenSequence(this).Append(Tweens::PunchRotation(icon, 8, 0.5f)).Wait(2).Loop(-1).Id(Jukebox::iconAnimation);
}

void MyTravelsScene::StopJukeboxWiggle() {
  Tweens::Stop(Jukebox::iconAnimation);
  jukebox->unpurchasedIcon->SetRotation(0);
  jukebox->purchasedIcon->SetRotation(0);
}

void MyTravelsScene::JukeboxClicked() {
  StopJukeboxWiggle();
  const std::string status = jukebox->GetJukeboxStatus();
  if (status == "Active") return jukebox->jukeboxIconTab->ExpandOrReset();

  const bool isBought = status == "Purchased";
  const int price = isBought ? jukebox->activationPrice : jukebox->price;
  const int stars = Travels::Stars();
  if (stars < price) {
    const std::string message =
        isBought ? Terms::messageStarsRequiredToTurnJukeboxOn() : Terms::messageStarsRequiredToBuyJukebox();
    return okPopup->ShowPopup({.title = Terms::travelsNotEnoughStars(), .message = Format(message, price)});
  }

  const std::string question = isBought ? Format(Terms::messageSpendStarsToActivateJukebox(), stars, price)
                                        : Format(Terms::messageOfferJukeboxForPurchase(), price);
  yesOrNoPopup->ShowPopup({.message = question,
                           .title = FirstToUpper(Terms::accessoryJukebox()),
                           .yesButtonOnClick = {{this, [=, this] { ActivateJukebox(price); }}}});
}

// Buying the jukebox also turns it on for the day.
void MyTravelsScene::ActivateJukebox(int price) {
  const bool isPaid = SpendStars(Travels::section, price);
  if (!isPaid) return;

  CurrentStateManager::SetJsonProperty(StateKeys::jukeboxOwned.In(Travels::section), true);
  CurrentStateManager::SetJsonProperty(StateKeys::dayJukeboxActivated.In(Travels::section), Days::Today());
  starsHUD->ShowHUDAndRemoveStars(price, {}, /*keep=*/true);
  UpdateJukeboxIcon();
  jukebox->Show(/*justActivated=*/true);
}
