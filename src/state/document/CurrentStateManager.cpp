#include "state/document/CurrentStateManager.h"

#include <ranges>

#include "core/BuildSettings.h"
#include "core/Util.h"
#include "engine/storage/StoredSettings.h"
#include "engine/values/culture/Culture.h"
#include "state/SceneParameters.h"
#include "state/progress/Days.h"
#include "state/progress/StreakSaverManager.h"

COMPONENT(CurrentStateManager)

Ref<CurrentStateManager> CurrentStateManager::Instance;
Json CurrentStateManager::currentState;
Json CurrentStateManager::tempCurrentState;

static StateSection ProductSection() {
  switch (BuildSettings::Instance->productId) {
    case Constants::ENGLISH: return "english";
    case Constants::TABLES: return "tables";
    case Constants::SPELL: return "spell";
    default: return "maths";
  }
}

static std::string_view NameInDocument(StateSection section) {
  return (section == productSection ? ProductSection() : section).Name();
}

void CurrentStateManager::Awake() {
  if (Instance) return Destroy(*object);
  Instance = this;
  NullCurrentState();
}

Json CurrentStateManager::Section(StateSection section, const Json& document) {
  return document[NameInDocument(section)];
}

void CurrentStateManager::SetJsonValue(std::string_view property, const Json& value, StateSection section,
                                       Json document, bool updateTimeStamp) {
  if (!document.IsObject() || value.IsNull()) return;
  Json target = document.GetOrAddObject(NameInDocument(section));
  // If the value is the same, don't renew the timestamp. With a new one, this copy would win over real changes on
  // another device. An object that was changed in place also looks the same here. But the next save notices that, and
  // renews the timestamp. It only checks these two sections, so always renew those of the other products here.
  const bool isSame = target[property] == value;
  const bool isCheckedWhenSaving = section == productSection || section == "universal";
  if (isSame && isCheckedWhenSaving) return;
  target.Set(property, value);
  if (updateTimeStamp) UpdateSaveTimestamp(target);
}

// If the clock was set back, counts up from the last timestamp, so that the server's older copy doesn't look newer.
void CurrentStateManager::UpdateSaveTimestamp(Json section) {
  const int64_t lastTimestamp = section.Get<int64_t>("saveTimestampUnix", 0);
  const int64_t now = Days::Now();
  section.Set("saveTimestampUnix", now < lastTimestamp ? lastTimestamp + 1 : now);
}

void CurrentStateManager::RemoveJsonProperty(std::string_view property, StateSection section, const Json& document) {
  Section(section, document).Remove(property);
}

void CurrentStateManager::RemoveValuesInJsonProperty(std::string_view property,
                                                     const std::map<int, std::vector<std::string>>& namesByDay,
                                                     StateSection section) {
  Json owned = GetJsonProperty(property, section);  // shared with the document, so this changes the document
  for (const auto& names : std::views::values(namesByDay)) {
    for (const std::string& name : names) owned.Remove(name);
  }
}

Json CurrentStateManager::GenerateNewCurrentState() {
  Json document = Json::Object();
  for (auto section : {"maths", "spell", "tables", "english", "universal"}) {
    document.Set(section, Json::Object({{"totalStarsEarned", 0}, {"saveTimestampUnix", 0}}));
  }
  return document;
}

void CurrentStateManager::NullCurrentState() {
  currentState = {};
  tempCurrentState = {};
  // Clear the messages for this child, so that the next one doesn't see them.
  StreakSaverManager::SetSavingStreak(false);
  StreakSaverManager::SetStreakReset(false);
  SceneParameters::mainMenuMessageType.clear();
  SceneParameters::mainMenuMessage.clear();
}

std::string CurrentStateManager::GetProduct() { return std::string(ProductSection().Name()); }

// Only the maths app has a US region.
Constants::Region CurrentStateManager::UserRegion() {
  const std::string storedRegion = Culture::Invariant().Lower(StoredSettings::GetText("region"));
  const bool isInUS = BuildSettings::IsCurrentProduct(Constants::MATHS) && storedRegion.contains("us");
  return isInUS ? Constants::Region::US : Constants::Region::UK;
}
