#include "app/developer/BuildSettingsEditor.h"

#include <utility>

#include "core/helpers/StringExtensions.h"
#include "engine/text/Text.h"
#include "engine/tweens/Tween.h"
#include "engine/values/Pattern.h"

COMPONENT(BuildSettingsEditor)

static const std::vector<std::pair<std::string, bool BuildSettings::*>> toggleBuildSettingsToShow = {
    {"enableAllPotions", &BuildSettings::enableAllPotions},
    {"enableAllSouvenirs", &BuildSettings::enableAllSouvenirs},
    {"enableCheatButton", &BuildSettings::enableCheatButton},
    {"enableGamesAccess", &BuildSettings::enableGamesAccess},
    {"forceLocalLogin", &BuildSettings::forceLocalLogin},
    {"enableMyPagesAccess", &BuildSettings::enableMyPagesAccess},
    {"forceOfflineWorking", &BuildSettings::forceOfflineWorking},
    {"enableParentalGateBypass", &BuildSettings::enableParentalGateBypass},
    {"enableQuestionAndConceptDebugLabel", &BuildSettings::enableQuestionAndConceptDebugLabel},
    {"enableQuestionTester", &BuildSettings::enableQuestionTester},
    {"conceptsInReview", &BuildSettings::enableDevConcepts},
    {"useTestBuckets", &BuildSettings::useTestBuckets},
    {"enableTestDateForAccessories", &BuildSettings::enableTestDateForAccessories},
    {"enableBadgeRedesign", &BuildSettings::enableBadgeRedesign},
    {"displayConceptBounds", &BuildSettings::displayConceptBounds},
    {"ignoreConceptFeedback", &BuildSettings::ignoreConceptFeedback},
    {"logRemoteConfig", &BuildSettings::logRemoteConfig}};

static constexpr char testDateSwitch[] = "enableTestDateForAccessories";
static constexpr char testDay[] = "testDayForAccessories", testMonth[] = "testMonthForAccessories";

// Turns "useTestBuckets" into "use Test Buckets".
static std::string LabelOfSetting(const std::string& name) { return Pattern("(\\B[A-Z])").Replace(name, " $1"); }

void BuildSettingsEditor::Start() {
  constexpr float slideDistance = 614;
  inactivePositionX = object->LocalPosition().x;
  activePositionX = inactivePositionX + slideDistance;
  for (const auto& [name, setting] : toggleBuildSettingsToShow) AddToggle(name, setting);
  UpdateTestDateInputs();
}

void BuildSettingsEditor::AddToggle(const std::string& name, bool BuildSettings::* setting) {
  Ref<SceneObject> row = Instantiate(toggleTemplate, scrollViewContent.Get());
  row->name = name;
  row->GetInSubtree<Text>()->SetText(LabelOfSetting(name));
  Ref<Toggle> toggle = row->Get<Toggle>();
  toggle->SetOn(*BuildSettings::Instance.*setting);
  toggle->onChange.Add(this, [this, setting](bool isOn) { BuildSettingChanged(setting, isOn); });
}

void BuildSettingsEditor::BuildSettingChanged(bool BuildSettings::* setting, bool isOn) {
  *BuildSettings::Instance.*setting = isOn;
  if (setting == &BuildSettings::enableTestDateForAccessories) UpdateTestDateInputs();
}

// --- The test date, below its switch

void BuildSettingsEditor::UpdateTestDateInputs() {
  for (const char* name : {testDay, testMonth}) Destroy(scrollViewContent->Find(name));
  if (!BuildSettings::Instance->enableTestDateForAccessories) return;
  const int switchIndex = scrollViewContent->Find(testDateSwitch)->SiblingIndex();
  AddDateInput(testDay, &BuildSettings::testDayToUseForAccessories, switchIndex + 1);
  AddDateInput(testMonth, &BuildSettings::testMonthToUseForAccessories, switchIndex + 2);
}

void BuildSettingsEditor::AddDateInput(const std::string& name, int BuildSettings::* setting, int siblingIndex) {
  Ref<SceneObject> row = Instantiate(inputFieldTemplate, scrollViewContent.Get());
  row->name = name;
  row->SetSiblingIndex(siblingIndex);
  row->GetInSubtree<Text>()->SetText(LabelOfSetting(name));

  Ref<TextField> field = row->GetInSubtree<TextField>();
  field->SetKind(FieldKind::WholeNumber);
  field->SetText(std::to_string(*BuildSettings::Instance.*setting));
  field->onEnd.Add(this, [this, setting](const std::string& text) { UpdateDateForBuildSettings(setting, text); });
}

void BuildSettingsEditor::UpdateDateForBuildSettings(int BuildSettings::* setting, const std::string& typedNumber) {
  *BuildSettings::Instance.*setting = ParseInt(typedNumber);
}

// --- Sliding in and out

void BuildSettingsEditor::SetVisibility(bool visibility) {
  constexpr float slideTime = 0.5f;
  if (visibility) {
    object->SetActive(true);
    buildSettingsEditorButton->SetPressable(false);
    Tweens::MoveLocalXTo(*object, activePositionX, slideTime).With(Ease::OutSine);
  } else if (object->ActiveSelf()) {
    auto finishHiding = [this] {
      object->SetActive(false);
      buildSettingsEditorButton->SetPressable(true);
    };
    Tweens::MoveLocalXTo(*object, inactivePositionX, slideTime).With(Ease::InSine).Then(this, finishHiding);
  }
}
