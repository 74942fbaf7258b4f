#include "../core/CoreFixture.h"
#include "scheduling/QuestionSchedulerManager.h"

namespace {
struct ScrollingConcepts : CoreFixture {};
}  // namespace

TEST_F(ScrollingConcepts, ConceptUsesAScrollingLessonIfThereIsOne) {
  const std::string lesson = "/2.8/concepts/eng_1012.json";
  const std::string lessonUnderReview = "/2.8/concepts/review/eng_1012.json";
  // Only maths and English have scrolling lessons. Developers' builds also have them in spelling, and show lessons that
  // are under review.
  struct {
    std::string product;
    ScopedProductSettings::Form form;
    std::string inBucket, packaged;
    bool isScrolling;
  } cases[] = {
      {"maths", ScopedProductSettings::Release, lesson, "", true},
      {"maths", ScopedProductSettings::Release, lessonUnderReview, "", false},
      {"maths", ScopedProductSettings::Release, "", "text scrolling_1012", true},
      {"english", ScopedProductSettings::Release, "", "", false},
      {"tables", ScopedProductSettings::Release, lesson, "text scrolling_1012", false},
      {"spell", ScopedProductSettings::Release, lesson, "", false},
      {"spell", ScopedProductSettings::Development, lessonUnderReview, "", true},
  };
  for (auto& [product, form, inBucket, packaged, isScrolling] : cases) {
    ScopedProductSettings settings(product, form);
    BuildSettings::Instance->enableDevConcepts = form == ScopedProductSettings::Development;
    BuildSettings::Instance->useTestBuckets = false;
    HttpServer server;
    Deployment::Get().conceptBucket = server.Address();
    if (!inBucket.empty()) server.On("GET", inBucket, [](const HttpRequest&) { return HttpAnswer{.body = "{}"}; });
    Package(packaged.empty() ? std::vector<std::string>() : std::vector{packaged});

    EXPECT_EQ(Finish(QuestionSchedulerManager::IsScrollingConcept(1012)), isScrolling)
        << product << inBucket << packaged;
    if (!packaged.empty()) EXPECT_TRUE(server.Requests().empty()) << "the child would wait for an unnecessary request";
  }
}
