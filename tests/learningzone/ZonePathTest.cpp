#include "ZoneFixture.h"

namespace {
class ZonePath : public ZoneFixture {
 protected:
  void SignInWithWork(const std::string& product, const std::string& members = "") {
    SignIn(product, R"({"assessmentDone":true,"kelvraAge":"7.2","timesTablesData":{"7":{}},"xADayCountBeforeNTW":9)" + members + "}");
    UserManager::student->first_name = "Maya";
    Settings::SetNumber("5walkthroughlearningZone", 1);
  }
};
}  // namespace

TEST_F(ZonePath, PicturesOfAllProducts) {
  const std::vector<std::vector<int>> lists[] = {{{}, {1}, {2}, {7, 1, 14}, {1, 15}}, {{}, {9}, {10, 9}, {7}}, {{}, {5}, {6}, {7, 5}}};
  for (auto& [product, list] : {std::pair("maths", 0), {"english", 0}, {"tables", 1}, {"spell", 2}}) {
    SignInWithWork(product, R"(,"trickyQuestions":[1001003,2001003,3001003,5001003],"revisedTimes":2)");
    SetWork(lists[list]);
    Open();
    Picture(std::string("work-") + product);
  }
}
