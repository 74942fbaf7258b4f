#include "ZoneFixture.h"

namespace {
class ZonePath : public ZoneFixture {};
}  // namespace

TEST_F(ZonePath, ShowsTheWorkOfTheLastDays) {
  SignIn("maths", R"({"assessmentDone":true,"kelvraAge":"7.2","xADayCountBeforeNTW":9})");
  UserManager::student->first_name = "Maya";
  SetWork({{}, {1}, {2}, {7, 1, 14}, {0}, {1, 15}});
  Settings::SetNumber("5walkthroughlearningZone", 1);
  Open();
  for (auto& child : zone->displayedExercises->Children()) printf("%s %g %g at %g %g\n", child->name.c_str(), child->Width(), child->Height(), child->LocalPosition().x, child->LocalPosition().y);
  printf("%g %g\n", zone->displayedExercises->Width(), zone->displayedExercises->Height());
  Picture("year-maths");
  ASSERT_EQ(zone->completedExercises.size(), 7);
  EXPECT_EQ(Offered(), "xADay newThisWeek");
}
