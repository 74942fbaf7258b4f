#include "badges/parts/BadgesNavbar.h"

#include <algorithm>

#include "core/BuildSettings.h"
#include "core/Util.h"
#include "core/colours/BrandColor.h"
#include "core/helpers/StringExtensions.h"
#include "engine/drawing/graphics/Image.h"
#include "engine/text/Text.h"
#include "localisation/ILocalizationManager.h"
#include "network/AnalyticsManager.h"

COMPONENT(BadgesNavbar)

static std::string PetWorldCategory() {
  switch (BuildSettings::Instance->productId) {
    case Constants::ENGLISH: return "myTravels";
    case Constants::TABLES: return "myPanda";
    case Constants::SPELL: return "myWizard";
    default: return "myRobot";
  }
}

void BadgesNavbar::Awake() {
  const std::string petWorld = PetWorldCategory();
  HeaderToCategories = {{starsHeaderButton, {"stars"}},
                        {streaksHeaderButton, {"streak"}},
                        {myLearningActivitiesHeaderButton, {"learningZone", "myJourney", "games"}},
                        {myPetHeaderButton, {petWorld}},
                        {specialAwardsHeaderButton, {"challenges", "quests"}}};
  Util::LoadSpriteToImage("badgeCategories/" + petWorld, myPetHeaderButton->object->Find("icon")->Get<Image>());
  UpdatePetHeaderText();
  ILocalizationManager::onTextsChanged.Add(this, [this] { UpdatePetHeaderText(); });
}

void BadgesNavbar::UpdatePetHeaderText() {
  const std::string name = ILocalizationManager::GetTranslation("label" + FirstToUpper(PetWorldCategory()));
  myPetHeaderButton->object->GetInSubtree<Text>(true)->SetText(name);
}

Color BadgesNavbar::LabelColor(bool isChosen) {
  return isChosen ? BrandColor::SetShade(BrandColor::KelvraPrimaryGrey, 0.3f)
                  : BrandColor::SetSaturation(BrandColor::KelvraPrimaryGrey, 0.9f);
}

void BadgesNavbar::SelectHeaderButton(Ref<SceneObject> headerButton) {
  for (const auto& [button, categories] : HeaderToCategories) {
    const bool isChosen = button->object == headerButton;
    const Color imageColor = isChosen ? BrandColor::GetProductTint(80) : Color(1, 1, 1, 1);
    if (auto text = button->object->GetInSubtree<Text>(true)) text->SetColor(LabelColor(isChosen));
    if (auto image = button->object->GetInSubtree<Image>(true)) image->SetColor(imageColor);
  }
}

Ref<Button> BadgesNavbar::GetHeaderButtonByCategory(const std::string& category) const {
  for (const auto& [button, categories] : HeaderToCategories)
    if (std::ranges::count(categories, category) > 0) return button;
  return {};
}

bool BadgesNavbar::Lists(const Ref<SceneObject>& headerButton, const std::string& category) const {
  const Ref<Button> header = GetHeaderButtonByCategory(category);
  return header && header->object == headerButton;
}

void BadgesNavbar::LogEvent(Ref<SceneObject> header) {
  const std::string event = isSecretFiles ? "beta_test_badge_nav_item_press_sf" : "beta_test_badge_nav_item_press";
  AnalyticsManager::LogEvent(event, "item", header->GetInSubtree<Text>(true)->GetText());
}
