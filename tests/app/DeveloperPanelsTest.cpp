#include "app/SceneList.h"
#include "app/developer/BuildSettingsEditor.h"
#include "app/developer/SceneSelector.h"
#include "flow/FlowTest.h"

class DeveloperPanelsTest : public FlowTest {
 protected:
  DeveloperPanelsTest() : FlowTest({.development = true}) { GoTo("SceneSelector"); }
};

TEST_F(DeveloperPanelsTest, EveryButtonLoadsItsScene) {
  const auto selector = Stage::Scene().GetInSubtree<SceneSelector>();
  const size_t scenesWithoutButton = 2;   // Splash and SceneSelector
  const size_t scenesWithTwoButtons = 1;  // MainMenu
  EXPECT_EQ(selector->object->ChildCount(), Scenes::List().size() - scenesWithoutButton + scenesWithTwoButtons);

  app->Tap("Results");
  app->Wait(4);
  EXPECT_EQ(Scenes::Active(), "Results");
}

TEST_F(DeveloperPanelsTest, SwitchesTakeEffectImmediately) {
  BuildSettings& settings = *BuildSettings::Instance;
  auto panel = app->Get<BuildSettingsEditor>("settingsPanel");
  app->Tap("buildSettingsEditorButton");
  app->Wait(0.6);
  EXPECT_FALSE(panel->buildSettingsEditorButton->IsPressable());

  const bool before = settings.enableAllPotions;
  app->Tap("enableAllPotions");
  EXPECT_NE(settings.enableAllPotions, before);

  // The row with the test day only exists while its switch is on.
  auto dayRow = [&] { return panel->scrollViewContent->Find("testDayForAccessories"); };
  EXPECT_EQ(bool(dayRow()), settings.enableTestDateForAccessories);
  const auto daySwitch = panel->scrollViewContent->Find("enableTestDateForAccessories");
  daySwitch->Get<Toggle>()->Choose(false);
  EXPECT_FALSE(dayRow());
  daySwitch->Get<Toggle>()->Choose(true);
  ASSERT_TRUE(dayRow());
  EXPECT_EQ(dayRow()->SiblingIndex(), daySwitch->SiblingIndex() + 1);

  const auto field = dayRow()->GetInSubtree<TextField>();
  field->BeginEditing();
  field->SetText("24");
  field->EndEditing();
  EXPECT_EQ(settings.testDayToUseForAccessories, 24);

  app->Tap("settingsPanel/closeButton");
  app->Wait(0.6);
  EXPECT_FALSE(panel->object->IsActive());
  EXPECT_TRUE(panel->buildSettingsEditorButton->IsPressable());
}
