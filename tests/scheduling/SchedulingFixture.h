// A signed-in child on a device with one product's content: the fixed content to test rules, or the shipped content.
#pragma once

#include "../data/DataFixture.h"
#include "engine/values/Random.h"
#include "scheduling/QuestionSchedulerManager.h"
#include "scheduling/placement/AssessmentManager.h"
#include "state/SceneParameters.h"
#include "support/EnglishTexts.h"
#include "support/Finish.h"
#include "support/FixedContent.h"
#include "support/ScopedProductSettings.h"

class SchedulingFixture : public DataFixture {
 protected:
  std::unique_ptr<ScopedProductSettings> product;
  bool usesShippedContent = false;

  SchedulingFixture() {
    UseEnglishTexts();
    Random::Seed(7);
    SceneParameters::LoadScene("");
  }
  ~SchedulingFixture() {
    SceneParameters::LoadScene("");
    AssessmentManager::ClearConceptCache();
  }

  // Signs in with these members in the child's section: R"({"kelvraAge":"6.5"})".
  void SignIn(const std::string& productName, const std::string& members = "{}", const std::string& country = "eng") {
    CloseApp();
    AssessmentManager::ClearConceptCache();
    product.reset();  // must be done first, because each one restores the previous settings
    product = std::make_unique<ScopedProductSettings>(productName);
    ASSERT_TRUE(Assets::Open(usesShippedContent ? "build/content" : FixedContent()));
    StartApp();
    UserManager::student = Student{.id = 5, .username = "annlee", .api_token = "token"};
    CurrentStateManager::currentState = CurrentStateManager::GenerateNewCurrentState();
    for (auto& [name, value] : Json::Parse(members).Members()) Set(name, value);
    CurrentStateManager::SetJsonProperty("countryCode", country, "universal");
  }
  static void Set(const std::string& name, const Json& value) {
    CurrentStateManager::SetJsonProperty(name, value, productSection);
  }
  static QuestionSchedulerManager::ScheduledExerciseData Schedule(const std::string& exercise) {
    return Finish(QuestionSchedulerManager::GetScheduledExerciseData(ExerciseKind::Called(exercise)));
  }
};
