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

static SceneObject& BlankOf(const Souvenir& souvenir) { return *souvenir.positionInSuitcase->Find("Blank"); }

void Suitcase::Awake() {
  const Travels::World world = Travels::World::Load();
  std::vector<Ref<SceneObject>> slots;
  for (const SouvenirInformation& data : world.souvenirs) {
    if (!data.season.empty()) {
      seasonalSouvenirs.push_back(data);
      continue;
    }
    Ref<SceneObject> slot = Instantiate({"travels/SouvenirSlot"}, &*seasonalSouvenirsContainer);
    for (const char* path : {"Souvenir", "Blank/shadow"})
      slot->Find(path)->Get<Image>()->SetPicture(Assets::LoadPicture("souvenirs/" + data.key));
    slot->Find("Blank/tag/emblem")->Get<Image>()->SetPicture(world.Country(data.countryKey).Emblem());
    slot->Find("Blank/tag/price")->Get<Text>()->SetText(std::to_string(data.price));
    for (const Ref<SceneObject>& family : animations->Children()) {
      if (Ref<SceneObject> animation = family->Find(data.animation))
        animation->SetParent(&*slot->Find("Souvenir"), SceneObject::Keep::LocalTransform);
    }
    AddSouvenir(*slot, data);
    slots.push_back(slot);
  }
  Travels::PlaceSlotsOnPages(*pages, blankPage, slots);
}

void Suitcase::AddSouvenir(SceneObject& slot, const SouvenirInformation& data) {
  slot.name = data.key;
  Ref<Souvenir> souvenir = slot.GetInSubtree<Souvenir>(true);
  souvenir->data = data;
  souvenir->souvenirsOutOfSuitcase = souvenirsOutOfSuitcase;
  souvenir->foreground = foreground;
  souvenir->animationCanvas = animationCanvas;
  souvenir->InitialiseInSlot();
  BlankOf(*souvenir).Get<Button>()->onClick.Add(this, [this, souvenir] { BlankSouvenirClicked(souvenir); });
  souvenirs.push_back(souvenir);
}

void Suitcase::InitialiseSouvenirs() {
  std::vector<Ref<SceneObject>> seasonalSouvenirsForUser;
  for (const SouvenirInformation& data : seasonalSouvenirs) {
    if (!IsSouvenirOwnedForKey(data.key)) continue;
    const Template source = Assets::LoadTemplate("travels/Souvenir_" + data.key);
    if (!source) continue;
    seasonalSouvenirsForUser.push_back(Instantiate(source, &*seasonalSouvenirsContainer));
    AddSouvenir(*seasonalSouvenirsForUser.back(), data);
  }
  Travels::PlaceSlotsOnPages(*pages, blankPage, seasonalSouvenirsForUser);
  for (const Ref<Souvenir>& souvenir : souvenirs)
    if (IsSouvenirOwnedForKey(souvenir->data.key)) ShowAsOwned(*souvenir);
  currentPage = 0;
  ShowCurrentPage();
}

void Suitcase::ShowAsOwned(Souvenir& souvenir) {
  SceneObject& blank = BlankOf(souvenir);
  blank.Get<Image>()->SetOpacity(0.5f);
  blank.Get<Button>()->SetEnabled(false);
  blank.Find("tag")->SetActive(false);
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

void Suitcase::UpdateSuitcaseForCurrentCountry() {
  StopPulses();
  for (const Ref<Souvenir>& souvenir : souvenirs) {
    if (souvenir->data.countryKey != currentCountryKey) continue;
    currentPage = souvenir->positionInSuitcase->Parent()->SiblingIndex();
    if (!IsSouvenirOwnedForKey(souvenir->data.key)) Tweens::ScaleTo(BlankOf(*souvenir), 1.2f, 0.5f).Loop(-1, true);
  }
  ShowCurrentPage();
}

void Suitcase::StopPulses() {
  for (const Ref<Souvenir>& souvenir : souvenirs) {
    Tweens::StopTweensOf(BlankOf(*souvenir));
    BlankOf(*souvenir).SetScale(1);
  }
}

// --- Buying

void Suitcase::BlankSouvenirClicked(Ref<Souvenir> clickedSouvenir) {
  const SouvenirInformation& data = clickedSouvenir->data;
  const std::string& country = countryKeyToName[data.countryKey];
  if (IsSouvenirOwnedForKey(data.key)) return;
  if (data.countryKey != currentCountryKey) {
    return okPopup->ShowPopup({.title = Format(Terms::travelsTravelToX(), country),
                               .message = Format(Terms::travelsTravelToXToBuy(), country)});
  }
  if (Travels::Stars() < data.price) {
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
  if (IsSouvenirOwnedForKey(data.key) || !SpendStars(Travels::section, data.price)) return;
  Json purchased = Travels::SouvenirsPurchased();
  purchased.Set(data.key, 1);
  CurrentStateManager::SetJsonProperty("souvenirsPurchased", purchased, Travels::section);
  starsHUD->ShowHUDAndRemoveStars(data.price, {this, [=, this] { SouvenirPurchased(*souvenir); }}, true);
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
  if (currentPage + direction < 0 || currentPage + direction >= int(pages->ChildCount())) return;
  currentPage += direction;
  pageTurning->Play();
  ShowCurrentPage();
}

void Suitcase::ShowCurrentPage() {
  Travels::ShowOnlyPage(*pages, currentPage);
  pageLeft->SetActive(currentPage > 0);
  pageRight->SetActive(currentPage + 1 < int(pages->ChildCount()));
}

void Suitcase::PutSouvenirsBackInSuitcase() {
  for (const Ref<Souvenir>& souvenir : souvenirs) souvenir->ReturnToSuitcase();
}
