#include "core/BuildSettings.h"

#include <gtest/gtest.h>

TEST(BuildSettings, AreThereWithoutAnyScene) {
  EXPECT_EQ(BuildSettings::Instance->productId, 1);
}
