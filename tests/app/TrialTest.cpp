#include <gtest/gtest.h>

#include "app/SampleRows.h"
#include "core/BuildSettings.h"
#include "engine/objects/Stage.h"
#include "engine/scenes/Scenes.h"
#include "exercise/ExerciseManager.h"
#include "state/UserManager.h"
#include "support/TemporaryFolder.h"
#include "support/WholeApp.h"

static constexpr char lookCoverWrite[] = "lcwc";  // a style that only the spelling app has

TEST(TrialTest, GuestPlaysSampleQuestionsWithoutTouchingStoredData) {
  TemporaryFolder stored;
  const TrialRequest secondSample{.option = "style", .name = lookCoverWrite, .sample = 2};
  WholeApp app({.dataFolder = stored.path, .trial = secondSample});
  app.Wait(5);
  ASSERT_EQ(Scenes::Active(), "Questions");
  EXPECT_EQ(BuildSettings::Instance->productId, Constants::SPELL);
  EXPECT_EQ(Stage::Scene().GetInSubtree<ExerciseManager>()->questionData.id,
            SampleRows::Load("spell", lookCoverWrite).at(1).id);
  EXPECT_EQ(UserManager::student->username, "Guest");
  EXPECT_TRUE(std::filesystem::is_empty(stored.path));
}

TEST(TrialTest, SamplesThatDoNotExistAreRefused) {
  const struct {
    const char* fault;
    TrialRequest request;
  } cases[] = {{"unknown style", {.option = "style", .name = "unheardof"}},
               {"style of another product", {.option = "style", .name = lookCoverWrite, .product = "maths"}},
               {"samples count from 1", {.option = "style", .name = lookCoverWrite, .sample = 0}},
               {"fewer than 99 samples", {.option = "style", .name = lookCoverWrite, .sample = 99}}};
  for (const auto& [fault, request] : cases) EXPECT_THROW(Trials::Plan(request), std::runtime_error) << fault;
}
