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
  const std::string pet = CurrentStateManager::GetJsonProperty(StateKeys::pet.In("versioned"), "RobotHead");
  return pet.contains("Coach") ? "myCoach" : pet.contains("RobotHead") ? "myRobot" : "myPet";
}

static std::string SubHeadingLabel(const std::string& categoryWithOwnPet) {
  if (categoryWithOwnPet == "myCoach") return Terms::labelMyCoach();
  if (categoryWithOwnPet == "myPet") return Terms::labelMyPet();
  return ILocalizationManager::GetTranslation("badgesHeading" + FirstToUpper(categoryWithOwnPet));
}

void BadgesSubheadings::GenerateSubHeadings(const std::vector<std::string>& subHeadings,
                                            Callback<std::string> subHeadingOnClick) {
  for (const Ref<SceneObject>& heading : headingRow->Children() | std::views::drop(1)) Destroy(heading);
  for (const std::string& category : subHeadings) {
    const Ref<SceneObject> heading = Duplicate(*subHeadingTemplate);
    heading->name = category;
    const std::string shown = CategoryWithOwnPet(category);
    heading->GetInSubtree<Text>(true)->SetText(SubHeadingLabel(shown));
    Util::LoadSpriteToImage("badgeCategories/" + shown, heading->Find("icon")->Get<Image>());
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
  AnalyticsManager::LogEvent(std::string("beta_control_badge_nav_item_press") + (isSecretFiles ? "_sf" : ""), "item",
                             category);
}

// Marks the current heading with dark text and a coloured background. The others are grey.
void BadgesSubheadings::SetActiveSubHeading(const std::string& subHeading) {
  for (const Ref<SceneObject>& heading : headingRow->Children()) {
    const bool isCurrent = heading->name == subHeading;
    heading->GetInSubtree<Text>(true)->SetColor(isCurrent ? Palette::Current().ink : BrandColor::Grey);
    heading->Get<Button>()->SetPressable(!isCurrent);
  }
}
