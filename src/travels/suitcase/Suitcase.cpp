#include "travels/suitcase/Suitcase.h"

#include <algorithm>

#include "core/BuildSettings.h"
#include "engine/assets/Catalogue.h"
#include "localisation/Format.h"
#include "localisation/Terms.h"
#include "network/AnalyticsManager.h"
#include "rewards/SpendStars.h"
#include "state/document/CurrentStateManager.h"
#include "travels/Pages.h"
#include "travels/TravelRecord.h"
#include "travels/animations/SouvenirAnimation.h"

COMPONENT(Suitcase)

void Suitcase::Awake() {
  const Travels::World world = Travels::World::Load();
  std::vector<Ref<SceneObject>> slots;
  for (const SouvenirInformation& data : world.souvenirs) {
    const bool isSeasonal = !data.season.empty();
    if (isSeasonal) {
      seasonalSouvenirs.push_back(data);
      continue;
    }
    const Ref<SouvenirSlot> slot = CreateSlot(data, world.Country(data.countryKey));
    AddSouvenir(*slot, data);
    slots.push_back(slot->object);
  }
  Travels::PlaceSlotsOnPages(*pages, blankPage, slots);
}

Ref<SouvenirSlot> Suitcase::CreateSlot(const SouvenirInformation& data, const MyTravelsCountry& country) {
  // The slot waits in this container until it gets a page.
  const auto slot = Instantiate<SouvenirSlot>({"travels/SouvenirSlot"}, &*seasonalSouvenirsContainer);
  for (const Ref<Image>& image : {slot->souvenir->picture, slot->shadow})
    image->SetPicture(Assets::LoadPicture("souvenirs/" + data.key));
  slot->emblem->SetPicture(country.Emblem());
  slot->price->SetText(std::to_string(data.price));

  TakeAnimation(data.animation, *slot->souvenir->object);
  return slot;
}

// Moves the animation with this name into the souvenir. Animations are grouped by kind.
void Suitcase::TakeAnimation(const std::string& name, SceneObject& souvenir) {
  for (const Ref<SceneObject>& family : animations->Children()) {
    const Ref<SceneObject> animation = family->Find(name);
    if (animation) animation->SetParent(&souvenir, SceneObject::Keep::LocalTransform);
  }
}

void Suitcase::AddSouvenir(SouvenirSlot& slot, const SouvenirInformation& data) {
  slot.object->name = data.key;
  const Ref<Souvenir> souvenir = slot.souvenir;
  souvenir->data = data;
  souvenir->souvenirsOutOfSuitcase = souvenirsOutOfSuitcase;
  souvenir->foreground = foreground;
  souvenir->animationCanvas = animationCanvas;

  souvenir->InitialiseInSlot();
  slot.blank->Get<Button>()->onClick.Add(this, [this, souvenir] { BlankSouvenirClicked(souvenir); });
  souvenirs.push_back(souvenir);
}

void Suitcase::AddOwnedSeasonalSouvenirs() {
  std::vector<Ref<SceneObject>> seasonalSlots;
  for (const SouvenirInformation& data : seasonalSouvenirs) {
    if (!IsSouvenirOwnedForKey(data.key)) continue;
    const Template source = Assets::LoadTemplate("travels/Souvenir_" + data.key);
    if (!source) continue;

    const auto slot = Instantiate<SouvenirSlot>(source, &*seasonalSouvenirsContainer);
    seasonalSlots.push_back(slot->object);
    AddSouvenir(*slot, data);
  }
  Travels::PlaceSlotsOnPages(*pages, blankPage, seasonalSlots);
}

void Suitcase::InitialiseSouvenirs() {
  AddOwnedSeasonalSouvenirs();
  for (const Ref<Souvenir>& souvenir : souvenirs)
    if (IsSouvenirOwnedForKey(souvenir->data.key)) ShowAsOwned(*souvenir);
  currentPage = 0;
  ShowCurrentPage();
}

void Suitcase::ShowAsOwned(Souvenir& souvenir) {
  const SouvenirSlot& slot = *souvenir.positionInSuitcase;
  slot.blank->Get<Image>()->SetOpacity(0.5f);
  slot.blank->Get<Button>()->SetEnabled(false);
  slot.tag->SetActive(false);
  souvenir.object->SetActive(true);
}

// --- What is for sale

bool Suitcase::IsSouvenirOwnedForKey(const std::string& souvenirKey) const {
  return BuildSettings::Instance->enableAllSouvenirs || Travels::SouvenirsPurchased().Has(souvenirKey);
}

bool Suitcase::IsSouvenirAvailableForPurchaseForCountryKey(const std::string& countryKey) const {
  return std::ranges::any_of(souvenirs, [&](const Ref<Souvenir>& souvenir) {
    return souvenir->data.countryKey == countryKey && !IsSouvenirOwnedForKey(souvenir->data.key);
  });
}

void Suitcase::SetCurrentCountryKey(const std::string& countryKey) {
  currentCountryKey = countryKey;
  UpdateSuitcaseForCurrentCountry();
}

// Opens the page with the country's souvenirs, and makes those that are for sale pulse.
void Suitcase::UpdateSuitcaseForCurrentCountry() {
  StopPulses();
  for (const Ref<Souvenir>& souvenir : souvenirs) {
    if (souvenir->data.countryKey != currentCountryKey) continue;
    const SouvenirSlot& slot = *souvenir->positionInSuitcase;
    currentPage = slot.object->Parent()->SiblingIndex();
    const bool isForSale = !IsSouvenirOwnedForKey(souvenir->data.key);
    if (isForSale) Tweens::ScaleTo(*slot.blank, 1.2f, 0.5f).Loop(-1, /*pingPong=*/true);
  }
  ShowCurrentPage();
}

void Suitcase::StopPulses() {
  for (const Ref<Souvenir>& souvenir : souvenirs) {
    SceneObject& blank = *souvenir->positionInSuitcase->blank;
    Tweens::StopTweensOf(blank);
    blank.SetScale(1);
  }
}

// --- Buying

void Suitcase::BlankSouvenirClicked(Ref<Souvenir> clickedSouvenir) {
  const SouvenirInformation& data = clickedSouvenir->data;
  if (IsSouvenirOwnedForKey(data.key)) return;

  const std::string& country = countryKeyToName[data.countryKey];
  const bool isInItsCountry = data.countryKey == currentCountryKey;
  if (!isInItsCountry) {
    return okPopup->ShowPopup({.title = Format(Terms::travelsTravelToX(), country),
                               .message = Format(Terms::travelsTravelToXToBuy(), country)});
  }
  const bool isTooDear = StarBalance() < data.price;
  if (isTooDear) {
    return okPopup->ShowPopup({.title = Terms::travelsNotEnoughStars(),
                               .message = Format(Terms::travelsNeedXStarsForSouvenir(), data.price)});
  }
  yesOrNoPopup->ShowPopup({.message = Format(Terms::travelsBuySouvenirMessage(), data.price, data.displayName, country),
                           .title = Terms::travelsBuySouvenir(),
                           .yesButtonOnClick = {{this, [=, this] { Buy(clickedSouvenir); }}}});
}

// Takes the stars and stores the souvenir in one step. The star counter and the slot only show the result.
void Suitcase::Buy(Ref<Souvenir> souvenir) {
  const SouvenirInformation& data = souvenir->data;
  if (IsSouvenirOwnedForKey(data.key)) return;
  const bool isPaid = SpendStars(data.price);
  if (!isPaid) return;

  Json purchased = Travels::SouvenirsPurchased();
  purchased.Set(data.key, 1);
  CurrentStateManager::SetJsonProperty("souvenirsPurchased", purchased, Travels::section);

  const auto showPurchase = [=, this] { SouvenirPurchased(*souvenir); };
  starsHUD->ShowHUDAndRemoveStars(data.price, {this, showPurchase}, /*keep=*/true);
  AnalyticsManager::LogStarsSpent(Travels::analyticsPage, data.price);
}

void Suitcase::SouvenirPurchased(Souvenir& souvenir) {
  StopPulses();
  ShowAsOwned(souvenir);
  souvenir.picture->SetOpacity(0);
  Tweens::FadeTo(*souvenir.picture, 1, 3);
  if (twinkle->object->IsActive()) twinkle->Play();
}

// --- Pages

void Suitcase::Hide() { panel->Hide(); }

void Suitcase::ChangePage(int direction) {
  const int newPage = currentPage + direction;
  if (!Travels::HasPage(*pages, newPage)) return;

  currentPage = newPage;
  pageTurning->Play();
  ShowCurrentPage();
}

void Suitcase::ShowCurrentPage() {
  Travels::ShowOnlyPage(*pages, currentPage);
  pageLeft->SetActive(Travels::HasPage(*pages, currentPage - 1));
  pageRight->SetActive(Travels::HasPage(*pages, currentPage + 1));
}

void Suitcase::PutSouvenirsBackInSuitcase() {
  for (const Ref<Souvenir>& souvenir : souvenirs) souvenir->ReturnToSuitcase();
}
