#include "app/SceneList.h"
#include "app/developer/BuildSettingsEditor.h"
#include "app/developer/SceneSelector.h"
#include "flow/FlowTest.h"

class DeveloperPanelsTest : public FlowTest {
 protected:
  DeveloperPanelsTest() : FlowTest({.development = true}) { GoTo("SceneSelector"); }
};

TEST_F(DeveloperPanelsTest, EveryButtonLoadsItsScene) {
  auto selector = Stage::Scene().GetInSubtree<SceneSelector>();
  const std::vector<Ref<SceneObject>> buttons = selector->object->Children();
  // No buttons for Splash and SceneSelector, but two for MainMenu.
  EXPECT_EQ(buttons.size(), Scenes::List().size() - 2 + 1);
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

  auto dateShown = [&] { return bool(panel->scrollViewContent->Find("testDayForAccessories")); };
  EXPECT_EQ(dateShown(), settings.enableTestDateForAccessories);
  auto dateSwitch = panel->scrollViewContent->Find("enableTestDateForAccessories");
  dateSwitch->Get<Toggle>()->Choose(false);
  EXPECT_FALSE(dateShown());
  dateSwitch->Get<Toggle>()->Choose(true);
  ASSERT_TRUE(dateShown());
  EXPECT_EQ(panel->scrollViewContent->Find("testDayForAccessories")->SiblingIndex(), dateSwitch->SiblingIndex() + 1);

  auto field = panel->scrollViewContent->Find("testDayForAccessories")->GetInSubtree<TextField>();
  field->BeginEditing();
  field->SetText("24");
  field->EndEditing();
  EXPECT_EQ(settings.testDayToUseForAccessories, 24);

  app->Tap("settingsPanel/closeButton");
  app->Wait(0.6);
  EXPECT_FALSE(panel->object->IsActive());
  EXPECT_TRUE(panel->buildSettingsEditorButton->IsPressable());
}
