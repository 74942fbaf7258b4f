#include "app/developer/BuildSettingsEditor.h"

#include <utility>

#include "core/BuildSettings.h"
#include "core/helpers/StringExtensions.h"
#include "engine/text/Text.h"
#include "engine/tweens/Tween.h"
#include "engine/values/Pattern.h"

COMPONENT(BuildSettingsEditor)

using BuildSwitch = bool BuildSettings::*;
static const std::vector<std::pair<std::string, BuildSwitch>> toggleBuildSettingsToShow = {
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
  for (const auto& [name, flag] : toggleBuildSettingsToShow) AddToggle(name, *BuildSettings::Instance.*flag);
  UpdateTestDateInputs();
}

void BuildSettingsEditor::AddToggle(const std::string& name, bool isOn) {
  Ref<SceneObject> row = Instantiate(toggleTemplate, scrollViewContent.Get());
  row->name = name;
  row->GetInSubtree<Text>()->SetText(LabelOfSetting(name));
  Ref<Toggle> toggle = row->Get<Toggle>();
  toggle->SetOn(isOn);
  toggle->onChange.Add(this, [this, toggle](bool) { BuildSettingChanged(toggle); });
}

void BuildSettingsEditor::BuildSettingChanged(Ref<Toggle> toggleChanged) {
  const std::string& changedName = toggleChanged->object->name;
  for (const auto& [name, flag] : toggleBuildSettingsToShow) {
    if (name == changedName) *BuildSettings::Instance.*flag = toggleChanged->IsOn();
  }
  if (changedName == testDateSwitch) UpdateTestDateInputs();
}

// --- The test date, below its switch

void BuildSettingsEditor::UpdateTestDateInputs() {
  for (const char* name : {testDay, testMonth}) Destroy(scrollViewContent->Find(name));
  if (!BuildSettings::Instance->enableTestDateForAccessories) return;
  const int switchIndex = scrollViewContent->Find(testDateSwitch)->SiblingIndex();
  AddDateInput(testDay, BuildSettings::Instance->testDayToUseForAccessories, switchIndex + 1);
  AddDateInput(testMonth, BuildSettings::Instance->testMonthToUseForAccessories, switchIndex + 2);
}

void BuildSettingsEditor::AddDateInput(const std::string& name, int value, int siblingIndex) {
  Ref<SceneObject> row = Instantiate(inputFieldTemplate, scrollViewContent.Get());
  row->name = name;
  row->SetSiblingIndex(siblingIndex);
  row->GetInSubtree<Text>()->SetText(LabelOfSetting(name));

  Ref<TextField> field = row->GetInSubtree<TextField>();
  field->SetKind(FieldKind::WholeNumber);
  field->SetText(std::to_string(value));
  field->onEnd.Add(this, [this, field](const std::string&) { UpdateDateForBuildSettings(field); });
}

void BuildSettingsEditor::UpdateDateForBuildSettings(Ref<TextField> inputFieldChanged) {
  const std::string& name = inputFieldChanged->object->Parent()->name;
  const int value = ParseInt(inputFieldChanged->GetText());
  if (name == testDay) BuildSettings::Instance->testDayToUseForAccessories = value;
  if (name == testMonth) BuildSettings::Instance->testMonthToUseForAccessories = value;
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
