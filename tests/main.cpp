#include <gtest/gtest.h>

#include "app/Connections.h"
#include "core/BuildSettings.h"
#include "core/Deployment.h"
#include "engine/assets/Catalogue.h"
#include "engine/objects/Stage.h"
#include "engine/scenes/Siblings.h"

// Whatever a test has done to the content, the screen's size, the build's settings, the addresses and the key pair, the
// next one begins with those of the start, so tests pass in any order. And no test that switches apps opens the real
// one, which would run on.
class FreshStart : public testing::EmptyTestEventListener {
  void OnTestStart(const testing::TestInfo&) override {
    Deployment::Get() = atTheStart;
    Siblings::SetFolder("no-siblings");
    Stage::SetSize({1920, 1090});
    *BuildSettings::Instance = {};
    ASSERT_TRUE(Assets::Open("build/content"));
  }

  // What the last test has destroyed has no next frame in which it would be freed.
  void OnTestProgramEnd(const testing::UnitTest&) override { Stage::FreeDestroyed(); }

  const Deployment atTheStart = Deployment::Get();
};

int main(int argc, char** argv) {
  testing::InitGoogleTest(&argc, argv);
  testing::UnitTest::GetInstance()->listeners().Append(new FreshStart);
  ConnectProgress();
  return RUN_ALL_TESTS();
}
