#include <gtest/gtest.h>

#include "app/Connections.h"
#include "core/BuildSettings.h"
#include "core/Deployment.h"
#include "engine/assets/Catalogue.h"
#include "engine/objects/Stage.h"
#include "engine/scenes/Siblings.h"

// Before each test, restores the content, the screen's size and world unit, the build settings, the addresses and the
// key pair, so that tests pass in any order. If a test switches to another app, it mustn't open the real one, which
// would keep running.
class FreshStart : public testing::EmptyTestEventListener {
  void OnTestStart(const testing::TestInfo&) override {
    Deployment::Get() = atTheStart;
    Siblings::OverrideProgramFolder("no-siblings");
    Stage::SetSize({1920, 1090});
    Stage::SetScene({}, /*canvasUnitsPerWorldUnit=*/100);
    *BuildSettings::Instance = {};
    ASSERT_TRUE(Assets::Open("build/content"));
  }

  // Destroyed objects are freed in the next frame, but there's none after the last test.
  void OnTestProgramEnd(const testing::UnitTest&) override { Stage::FreeDestroyedObjects(); }

  const Deployment atTheStart = Deployment::Get();
};

int main(int argc, char** argv) {
  testing::InitGoogleTest(&argc, argv);
  testing::UnitTest::GetInstance()->listeners().Append(new FreshStart);
  ConnectProgressHooks();
  return RUN_ALL_TESTS();
}
