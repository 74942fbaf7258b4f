#include <gtest/gtest.h>

#include "app/Connections.h"
#include "core/Deployment.h"
#include "engine/scenes/Siblings.h"

// Whatever a test has done to the addresses and the key pair, the next one begins with those of the start. And no test
// that switches apps opens the real one, which would run on.
class FreshStart : public testing::EmptyTestEventListener {
  void OnTestStart(const testing::TestInfo&) override {
    Deployment::Get() = atTheStart;
    Siblings::SetFolder("no-siblings");
  }

  const Deployment atTheStart = Deployment::Get();
};

int main(int argc, char** argv) {
  testing::InitGoogleTest(&argc, argv);
  testing::UnitTest::GetInstance()->listeners().Append(new FreshStart);
  ConnectProgress();
  return RUN_ALL_TESTS();
}
