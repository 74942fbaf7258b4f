#include <gtest/gtest.h>

#include "app/SampleRows.h"
#include "core/BuildSettings.h"
#include "engine/objects/Stage.h"
#include "engine/scenes/Scenes.h"
#include "exercise/ExerciseManager.h"
#include "state/UserManager.h"
#include "support/TemporaryFolder.h"
#include "support/WholeApp.h"

TEST(TrialTest, GuestPlaysSampleQuestionsWithoutTouchingStoredData) {
  TemporaryFolder stored;
  WholeApp app({.dataFolder = stored.path, .trial = TrialRequest{.option = "style", .name = "lcwc", .sample = 2}});
  app.Wait(5);
  ASSERT_EQ(Scenes::Active(), "Questions");
  EXPECT_EQ(BuildSettings::Instance->productId, Constants::SPELL);
  EXPECT_EQ(Stage::Scene().GetInSubtree<ExerciseManager>()->questionData.id,
            SampleRows::Load("spell", "lcwc").at(1).id);
  EXPECT_EQ(UserManager::student->username, "Guest");
  EXPECT_TRUE(std::filesystem::is_empty(stored.path));
}

TEST(TrialTest, SamplesThatDoNotExistAreRefused) {
  const TrialRequest requests[] = {{.option = "style", .name = "unheardof"},
                                   {.option = "style", .name = "lcwc", .product = "maths"},
                                   {.option = "style", .name = "lcwc", .sample = 0},
                                   {.option = "style", .name = "lcwc", .sample = 99}};
  for (const TrialRequest& request : requests) EXPECT_THROW(Trials::Plan(request), std::runtime_error) << request.name;
}
