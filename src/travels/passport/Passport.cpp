#include "travels/passport/Passport.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/assets/Catalogue.h"
#include "engine/drawing/graphics/Group.h"
#include "engine/drawing/graphics/Image.h"
#include "engine/tasks/Waits.h"
#include "engine/text/Text.h"
#include "engine/tweens/Tween.h"
#include "travels/Pages.h"
#include "travels/TravelRecord.h"

COMPONENT(Passport)

namespace Travels {

// Gives each stamp a different colour and angle from those next to it, above it and below it.
static void SetUpSlot(SceneObject& slot, const MyTravelsCountry& country, size_t number) {
  slot.name = country.key;
  slot.Get<CountryInformation>()->data = country;
  slot.Find("name")->Get<Text>()->SetText(country.DisplayName());
  for (const char* path : {"Blank", "Stamp/emblem"}) slot.Find(path)->Get<Image>()->SetPicture(country.Emblem());

  static const char* const inks[] = {"#C62F4B", "#0068CF", "#037F35", "#773DBD", "#B85400"};
  static const float angles[] = {7, -5, 3, -8, 5, -3, 9};
  Color ink;
  ParseFieldValue(inks[number % std::size(inks)], ink);
  for (const char* path : {"Stamp/ring", "Stamp/band"}) slot.Find(path)->Get<Graphic>()->SetColor(ink);
  slot.Find("Stamp")->SetRotation(angles[number % std::size(angles)]);
}

}  // namespace Travels

void Passport::Awake() {
  for (const Ref<SceneObject>& page : pages->Children()) Destroy(page);
  seasonalStamps.clear();

  std::vector<Ref<SceneObject>> slots;
  for (const MyTravelsCountry& country : Travels::World::Load().countries) {
    const bool isSeasonal = country.season != Constants::Season::None;
    if (isSeasonal) {
      seasonalStamps.push_back(country);
      continue;
    }
    const Ref<SceneObject> slot = Instantiate({"travels/StampSlot"}, &*seasonalStampsContainer);
    slots.push_back(slot);
    Travels::SetUpSlot(*slot, country, slots.size());
  }
  Travels::PlaceSlotsOnPages(*pages, blankPage, slots);
  ShowCurrentPage();
}

void Passport::InitialiseStampsFromCurrentState(std::optional<Json> visited) {
  countriesVisited = visited.value_or(Travels::CountriesVisited());
  ResetPassport();
  std::vector<Ref<SceneObject>> seasonalStampsForUser = InstantiateRequiredSeasonalStamps();
  Travels::PlaceSlotsOnPages(*pages, blankPage, seasonalStampsForUser);
  for (const Ref<SceneObject>& slot : Travels::Slots(*pages)) UpdateSlot(*slot);
  ShowCurrentPage();
}

// Turns seasonal slots back into placeholders, and removes pages that only had such slots.
void Passport::ResetPassport() {
  currentPage = 0;
  for (const Ref<SceneObject>& slot : Travels::Slots(*pages)) {
    const bool isSeasonal = slot->Get<CountryInformation>()->data.season != Constants::Season::None;
    if (!isSeasonal) continue;
    slot->name = Travels::seasonalSlot;
    for (const Ref<SceneObject>& part : slot->Children()) Destroy(part);
  }
  RemoveEmptyPages();
}

void Passport::RemoveEmptyPages() {
  const auto isPlaceholder = [](const Ref<SceneObject>& slot) { return slot->name == Travels::seasonalSlot; };
  for (const Ref<SceneObject>& page : pages->Children()) {
    const bool isEmpty = std::ranges::all_of(page->Children(), isPlaceholder);
    if (isEmpty) Destroy(page);
  }
}

std::vector<Ref<SceneObject>> Passport::InstantiateRequiredSeasonalStamps() {
  std::vector<Ref<SceneObject>> stamps;
  for (const MyTravelsCountry& country : seasonalStamps) {
    const bool isVisited = countriesVisited.Has(country.key);
    if (!isVisited) continue;
    const Template source = Assets::LoadTemplate("travels/Stamp_" + country.key);
    if (!source) continue;

    const Ref<SceneObject> stamp = Instantiate(source, &*seasonalStampsContainer);
    stamp->name = country.key;
    stamps.push_back(stamp);
  }
  return stamps;
}

void Passport::UpdateSlot(SceneObject& slot) {
  const std::optional<DateTime> date = Travels::DateOfVisit(countriesVisited[slot.name]);
  const Ref<SceneObject> stamp = slot.Find("Stamp");
  stamp->SetActive(date.has_value());
  slot.Find("Blank")->SetActive(!date);
  if (!date) return;

  const std::string dateText = fmt::format("{}/{}/{}", DayOf(*date), MonthOf(*date), YearOf(*date));
  stamp->GetInSubtree<Text>(/*includeInactive=*/true)->SetText(dateText);
}

Ref<SceneObject> Passport::FindStamp(const std::string& countryKey) const {
  for (const Ref<SceneObject>& slot : Travels::Slots(*pages))
    if (slot->name == countryKey) return slot;
  return {};
}

void Passport::UpdateStamp(const std::string& countryKey) {
  countriesVisited = Travels::CountriesVisited();
  const Ref<SceneObject> slot = FindStamp(countryKey);
  const bool isSeasonal = std::ranges::count(seasonalStamps, countryKey, &MyTravelsCountry::key) > 0;
  if (slot) UpdateSlot(*slot);
  else if (isSeasonal) InitialiseStampsFromCurrentState();  // adds a slot for it
}

void Passport::PlaceStamp(const std::string& countryKey) {
  const Ref<SceneObject> slot = FindStamp(countryKey);
  if (slot) AnimateStampPlacement(slot);
}

Routine Passport::AnimateStampPlacement(Ref<SceneObject> slot) {
  currentPage = slot->Parent()->SiblingIndex();
  ShowCurrentPage();
  slot->SetAsLastSibling();  // in front of its neighbours
  Ref<Group> stamp = slot->Find("Stamp")->Get<Group>();
  stamp->object->SetActive(true);
  stamp->object->SetScale(3);
  stamp->SetOpacity(0);

  while (panel && !panel->IsVisible()) co_await NextFrame();
  if (!stamp) co_return;  // the passport has been rebuilt since
  if (stampPlacing) stampPlacing->Play();
  Tweens::FadeTo(*stamp, 1, 0.75f).With(Ease::Linear).Delay(0.1f);
  Tweens::ScaleTo(*stamp->object, 1, 0.75f).With(Ease::InCirc).Delay(0.1f);
}

void Passport::OpenAtFirstStamp() {
  const auto isStamped = [](const Ref<SceneObject>& slot) { return slot->Find("Stamp")->ActiveSelf(); };
  const std::vector<Ref<SceneObject>> slots = Travels::Slots(*pages);
  const auto firstStamped = std::ranges::find_if(slots, isStamped);
  currentPage = firstStamped == slots.end() ? 0 : (*firstStamped)->Parent()->SiblingIndex();
  ShowCurrentPage();
}

void Passport::Show() {
  if (panel) panel->Show();
}

void Passport::Hide() {
  if (panel) panel->Hide();
}

void Passport::ChangePage(int direction) {
  const int newPage = currentPage + direction;
  if (!Travels::HasPage(*pages, newPage)) return;

  currentPage = newPage;
  if (pageTurning) pageTurning->Play();
  ShowCurrentPage();
}

void Passport::ShowCurrentPage() {
  const bool hasPrevious = Travels::HasPage(*pages, currentPage - 1);
  const bool hasNext = Travels::HasPage(*pages, currentPage + 1);
  Travels::ShowOnlyPage(*pages, currentPage);
  for (const auto& control : {pageLeft, pageLeftSide})
    if (control) control->SetActive(hasPrevious);
  for (const auto& control : {pageRight, pageRightSide})
    if (control) control->SetActive(hasNext);
}
