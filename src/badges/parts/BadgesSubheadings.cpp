#include "badges/parts/BadgesSubheadings.h"

#include <ranges>

#include "core/Util.h"
#include "core/colours/BrandColor.h"
#include "core/colours/Palette.h"
#include "core/helpers/StringExtensions.h"
#include "engine/drawing/graphics/Image.h"
#include "engine/text/Text.h"
#include "engine/ui/Layout.h"
#include "engine/widgets/Button.h"
#include "localisation/ILocalizationManager.h"
#include "localisation/Terms.h"
#include "network/AnalyticsManager.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(BadgesSubheadings)

// The robot's category has another name if the child has chosen a coach or a pet instead.
static std::string CategoryWithOwnPet(const std::string& category) {
  if (category != "myRobot") return category;
  const std::string pet = CurrentStateManager::GetJsonProperty(StateKeys::pet.In(productSection), "RobotHead");
  if (pet.contains("Coach")) return "myCoach";
  if (pet.contains("RobotHead")) return "myRobot";
  return "myPet";
}

static std::string SubHeadingLabel(const std::string& categoryWithOwnPet) {
  if (categoryWithOwnPet == "myCoach") return Terms::labelMyCoach();
  if (categoryWithOwnPet == "myPet") return Terms::labelMyPet();
  return ILocalizationManager::GetTranslation("badgesHeading" + FirstToUpper(categoryWithOwnPet));
}

void BadgesSubheadings::GenerateSubHeadings(const std::vector<std::string>& subHeadings,
                                            Callback<std::string> subHeadingOnClick) {
  const auto oldHeadings = headingRow->Children() | std::views::drop(1);  // the first child is the template
  for (const Ref<SceneObject>& heading : oldHeadings) Destroy(heading);

  for (const std::string& category : subHeadings) {
    const std::string shownCategory = CategoryWithOwnPet(category);
    const Ref<SceneObject> heading = Duplicate(*subHeadingTemplate);
    heading->name = category;
    heading->GetInSubtree<Text>(true)->SetText(SubHeadingLabel(shownCategory));
    Util::LoadSpriteToImage("badgeCategories/" + shownCategory, heading->Find("icon")->Get<Image>());
    heading->Get<Button>()->onClick.Add(this, [=, this] {
      subHeadingOnClick.Call(category);
      LogPress(category);
    });
  }
  subHeadingTemplate->SetActive(false);
  LayoutNow(*headingRow);
}

void BadgesSubheadings::LogPress(const std::string& category) const {
  if (!UserManager::isInBadgesBetaControlGroup) return;
  const std::string event =
      isSecretFiles ? "beta_control_badge_nav_item_press_sf" : "beta_control_badge_nav_item_press";
  AnalyticsManager::LogEvent(event, "item", category);
}

// Marks the current heading with dark text and a coloured background. The others are grey.
void BadgesSubheadings::SetActiveSubHeading(const std::string& subHeading) {
  for (const Ref<SceneObject>& heading : headingRow->Children()) {
    const bool isCurrent = heading->name == subHeading;
    heading->GetInSubtree<Text>(true)->SetColor(isCurrent ? Palette::Current().ink : BrandColor::Grey);
    heading->Get<Button>()->SetPressable(!isCurrent);
  }
}
