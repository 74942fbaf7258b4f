#include "../core/CoreFixture.h"
#include "scheduling/QuestionSchedulerManager.h"

namespace {
struct ScrollingConcepts : CoreFixture {};
}  // namespace

TEST_F(ScrollingConcepts, ConceptUsesAScrollingLessonIfThereIsOne) {
  const std::string page = "/2.8/concepts/eng_1012.json";
  struct {
    std::string product;
    ScopedProductSettings::Form form;
    std::string inBucket, packaged;
    bool isScrolling;
  } cases[] = {
      {"maths", ScopedProductSettings::Release, page, "", true},
      {"maths", ScopedProductSettings::Release, "/2.8/concepts/review/eng_1012.json", "", false},
      {"maths", ScopedProductSettings::Release, "", "text scrolling_1012", true},
      {"english", ScopedProductSettings::Release, "", "", false},
      {"tables", ScopedProductSettings::Release, page, "text scrolling_1012", false},
      {"spell", ScopedProductSettings::Release, page, "", false},
      {"spell", ScopedProductSettings::Development, "/2.8/concepts/review/eng_1012.json", "", true},
  };
  for (auto& [product, form, inBucket, packaged, isScrolling] : cases) {
    ScopedProductSettings settings(product, form);
    BuildSettings::Instance->enableDevConcepts = form == ScopedProductSettings::Development;
    BuildSettings::Instance->useTestBuckets = false;
    HttpServer server;
    Deployment::Get().conceptBucket = server.Address();
    if (!inBucket.empty()) server.On("GET", inBucket, [](const HttpRequest&) { return HttpAnswer{.body = "{}"}; });
    Package(packaged.empty() ? std::vector<std::string>() : std::vector{packaged});
    bool scrolls = Finish(QuestionSchedulerManager::IsScrollingConcept(1012));
    EXPECT_EQ(scrolls, isScrolling) << product << inBucket << packaged;
    if (!packaged.empty()) EXPECT_TRUE(server.Requests().empty()) << "the child would wait for an unnecessary request";
  }
}
