// The jukebox's icon in the travels scene. Shows whether the jukebox has been bought and turned on, and lets the child
// pay for both.
#include "localisation/Format.h"
#include "localisation/Terms.h"
#include "rewards/RewardKeys.h"
#include "rewards/SpendStars.h"
#include "state/document/CurrentStateManager.h"
#include "state/progress/Days.h"
#include "travels/MyTravelsScene.h"

void MyTravelsScene::SetUpJukebox() {
  jukebox->myTravelsScene = this;
  jukebox->jukeboxIconTab->object->SetParent(&*icons->object);  // fades together with the other icons
  jukebox->jukeboxIconTab->onPressed.Add(this, [this] { JukeboxClicked(); });
  UpdateJukeboxIcon();
}

void MyTravelsScene::UpdateJukeboxIcon() {
  const JukeboxStatus status = jukebox->GetJukeboxStatus();
  const bool isBought = status != JukeboxStatus::Unpurchased;
  const bool isOn = status == JukeboxStatus::Active;
  jukebox->unpurchasedIcon->SetActive(!isBought);
  jukebox->purchasedIcon->SetActive(isBought);
  jukebox->moon->SetActive(!isOn);
  jukebox->musicalNote->SetActive(isOn);
  jukebox->jukeboxIconTab->SetActiveStatus(isOn);
  jukebox->jukeboxIconTab->menu->SetActive(isOn);
  if (!isOn) jukebox->jukeboxIconTab->Reset();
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
  const JukeboxStatus status = jukebox->GetJukeboxStatus();
  if (status == JukeboxStatus::Active) return jukebox->jukeboxIconTab->ExpandOrReset();

  const bool isPurchase = status == JukeboxStatus::Unpurchased;
  const int price = isPurchase ? jukebox->price : jukebox->activationPrice;
  const int stars = StarBalance();
  if (stars < price) {
    const std::string message =
        isPurchase ? Terms::messageStarsRequiredToBuyJukebox() : Terms::messageStarsRequiredToTurnJukeboxOn();
    return okPopup->ShowPopup({.title = Terms::travelsNotEnoughStars(), .message = Format(message, price)});
  }

  const std::string question = isPurchase ? Format(Terms::messageOfferJukeboxForPurchase(), price)
                                          : Format(Terms::messageSpendStarsToActivateJukebox(), stars, price);
  yesOrNoPopup->ShowPopup({.message = question,
                           .title = FirstToUpper(Terms::accessoryJukebox()),
                           .yesButtonOnClick = {{this, [=, this] { ActivateJukebox(price); }}}});
}

// Buying the jukebox also turns it on for the day.
void MyTravelsScene::ActivateJukebox(int price) {
  const bool isPaid = SpendStars(price);
  if (!isPaid) return;

  CurrentStateManager::SetJsonProperty(StateKeys::jukeboxOwned, true);
  CurrentStateManager::SetJsonProperty(StateKeys::dayJukeboxActivated, Days::Today());
  starsHUD->ShowHUDAndRemoveStars(price, {}, /*keep=*/true);
  UpdateJukeboxIcon();
  jukebox->Show(/*justActivated=*/true);
}
