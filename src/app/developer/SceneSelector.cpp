#include "app/developer/SceneSelector.h"

#include <algorithm>

#include "core/colours/BrandColor.h"
#include "engine/assets/Catalogue.h"
#include "engine/scenes/Scenes.h"
#include "engine/storage/StoredSettings.h"
#include "engine/tasks/Waits.h"
#include "engine/text/Text.h"
#include "engine/values/Log.h"
#include "engine/widgets/Button.h"
#include "localisation/ILocalizationManager.h"
#include "network/NetworkManager.h"
#include "state/ExerciseNames.h"
#include "state/SceneParameters.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(SceneSelector)

// --- The list

void SceneSelector::Start() {
  for (const Ref<SceneObject>& old : object->Children()) Destroy(old);
  for (const SceneEntry& scene : Scenes::List()) {
    if (scene.name == "Splash" || scene.name == "SceneSelector") continue;
    AddButton(scene.name, [name = scene.name] { SceneParameters::LoadScene(name); });
  }
  // The other buttons show the loading overlay and clean up the last scene first. This one only loads the scene.
  AddButton("MainMenu (catalogue)", [] { Scenes::Load("MainMenu"); });
  FillLocaleDropdown();
}

void SceneSelector::AddButton(const std::string& label, std::function<void()> onClick) {
  Ref<SceneObject> button = Instantiate(sceneButton, object.Get());
  button->name = label;
  button->Child(0)->Get<Text>()->SetText(label);
  button->Get<Button>()->onClick.Add(this, std::move(onClick));
  scrollView->SetVerticalPosition(1);
}

void SceneSelector::FillLocaleDropdown() {
  const std::vector<std::string> locales = ILocalizationManager::GetAllLanguages();
  std::vector<DropDownOption> options;
  for (const std::string& locale : locales) options.push_back({locale, {}});
  localeDropdown->SetOptions(options);

  const auto current = std::ranges::find(locales, ILocalizationManager::CurrentLanguage());
  localeDropdown->SetChosen(int(current - locales.begin()));
}

// --- Actions

void SceneSelector::LoadQuestiontester() {
  SceneParameters::LoadScene("ExerciseIntro", {.exercise = ExerciseNames::questionTester});
}

void SceneSelector::SetLocaleOnClick() { ILocalizationManager::SetForcedLocale(localeDropdown->ChosenText()); }

void SceneSelector::ClearCatalogueCache() {
  Log::Info("About to clear the content cache");
  const bool succeeded = Assets::ClearDownloadCache();
  Log::Info("{}", succeeded ? "Cache cleared." : "Failure to clear cache.");
  ShowOutcomeOnButton("ClearCacheButton", succeeded);
}

void SceneSelector::ClearPlayerSettings() {
  Log::Info("About to clear the stored settings");
  StoredSettings::DeleteAll();
  UserManager::NullParentAndStudent(/*nullParent=*/true);
  CurrentStateManager::NullCurrentState();
  Log::Info("Cache cleared.");
  ShowOutcomeOnButton("ClearPlayerButton", true);
}

void SceneSelector::ForceTestGroup(const std::string& group) { StoredSettings::SetText("DEVtestGroup", group); }

static void ColourPanelButton(const std::string& name, const Color& color) {
  Stage::Find(name)->Get<Graphic>()->SetColor(color);
}

Task<void> SceneSelector::ShowOutcomeOnButton(std::string buttonName, bool succeeded) {
  ColourPanelButton(buttonName, succeeded ? BrandColor::Green : BrandColor::Red);
  co_await Seconds(2);
  ColourPanelButton(buttonName, BrandColor::DarkBlue);
}

Task<void> SceneSelector::TestGrowthBookConnectivity() {
  const Student student = UserManager::student.value_or(Student());
  const auto reply = co_await NetworkManager::Instance->IsGrowthBookFeatureEnabled(student.id, student.api_token,
                                                                                   "in-app-test-feature");
  const bool isReachable = !reply.error && reply.data;
  ColourPanelButton("GrowthBookConnectivityButton", isReachable ? BrandColor::Green : BrandColor::Red);
}
