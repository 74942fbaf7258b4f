#include <gtest/gtest.h>

#include "core/EmbeddingPages.h"

TEST(EmbeddingPages, AreOriginsOfPagesThatNobodyCanPretendToBe) {
  for (const char* origin : {"https://school.example", "https://school.example:8443", "http://127.0.0.1:8099"})
    EXPECT_TRUE(EmbeddingPages::IsOrigin(origin)) << origin;
  for (const char* other : {"", "*", "null", "school.example", "http://school.example", "https://school.example/",
                            "https://*.example", "https://school.example\n", "http://127.0.0.1.stranger.example"})
    EXPECT_FALSE(EmbeddingPages::IsOrigin(other)) << other;
}
