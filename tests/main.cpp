#include <gtest/gtest.h>

#include "app/Connections.h"

int main(int argc, char** argv) {
  testing::InitGoogleTest(&argc, argv);
  ConnectProgress();
  return RUN_ALL_TESTS();
}
