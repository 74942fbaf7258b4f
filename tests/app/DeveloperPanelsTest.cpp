#include "app/SceneList.h"
#include "app/developer/BuildSettingsEditor.h"
#include "app/developer/SceneSelector.h"
#include "flow/FlowTest.h"

class DeveloperPanelsTest : public FlowTest {
 protected:
  DeveloperPanelsTest() : FlowTest({.development = true}) { GoTo("SceneSelector"); }

  Ref<BuildSettingsEditor> OpenSettingsPanel() {
    app->Tap("buildSettingsEditorButton");
    app->Wait(0.6);
    return app->Get<BuildSettingsEditor>("settingsPanel");
  }
};

TEST_F(DeveloperPanelsTest, EverySceneHasAButton) {
  const auto selector = Stage::Scene().GetInSubtree<SceneSelector>();
  const size_t scenesWithoutButton = 2;   // Splash and SceneSelector
  const size_t scenesWithTwoButtons = 1;  // MainMenu
  EXPECT_EQ(selector->object->ChildCount(), Scenes::List().size() - scenesWithoutButton + scenesWithTwoButtons);
}

TEST_F(DeveloperPanelsTest, ButtonLoadsItsScene) {
  app->Tap("Results");
  app->Wait(4);
  EXPECT_EQ(Scenes::Active(), "Results");
}

TEST_F(DeveloperPanelsTest, SettingsPanelCanOnlyBeOpenedWhileItIsClosed) {
  const auto panel = OpenSettingsPanel();
  EXPECT_TRUE(panel->object->IsActive());
  EXPECT_FALSE(panel->buildSettingsEditorButton->IsPressable());

  app->Tap("settingsPanel/closeButton");
  app->Wait(0.6);
  EXPECT_FALSE(panel->object->IsActive());
  EXPECT_TRUE(panel->buildSettingsEditorButton->IsPressable());
}

TEST_F(DeveloperPanelsTest, SwitchesTakeEffectImmediately) {
  OpenSettingsPanel();
  const bool before = BuildSettings::Instance->enableAllPotions;
  app->Tap("enableAllPotions");
  EXPECT_NE(BuildSettings::Instance->enableAllPotions, before);
}

TEST_F(DeveloperPanelsTest, TestDayCanOnlyBeTypedWhileItsSwitchIsOn) {
  const BuildSettings& settings = *BuildSettings::Instance;
  const auto panel = OpenSettingsPanel();
  auto dayRow = [&] { return panel->scrollViewContent->Find("testDayForAccessories"); };
  EXPECT_EQ(bool(dayRow()), settings.enableTestDateForAccessories);
  const auto daySwitch = panel->scrollViewContent->Find("enableTestDateForAccessories");
  daySwitch->Get<Toggle>()->Choose(false);
  EXPECT_FALSE(dayRow());
  daySwitch->Get<Toggle>()->Choose(true);
  ASSERT_TRUE(dayRow());
  EXPECT_EQ(dayRow()->SiblingIndex(), daySwitch->SiblingIndex() + 1) << "the day is right below its switch";

  const auto field = dayRow()->GetInSubtree<TextField>();
  field->BeginEditing();
  field->SetText("24");
  field->EndEditing();
  EXPECT_EQ(settings.testDayToUseForAccessories, 24);
}
