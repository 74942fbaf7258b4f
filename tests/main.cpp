#include <gtest/gtest.h>

#include "app/Connections.h"
#include "core/Deployment.h"

// Whatever a test has done to the addresses and the key pair, the next one begins with those of the start.
class FreshDeployment : public testing::EmptyTestEventListener {
  void OnTestStart(const testing::TestInfo&) override { Deployment::Get() = atTheStart; }

  const Deployment atTheStart = Deployment::Get();
};

int main(int argc, char** argv) {
  testing::InitGoogleTest(&argc, argv);
  testing::UnitTest::GetInstance()->listeners().Append(new FreshDeployment);
  ConnectProgress();
  return RUN_ALL_TESTS();
}
