// Tests a child's level on two devices that haven't heard of each other.
#include "StateFixture.h"
#include "learningzone/placement/ZonePlacement.h"
#include "state/document/CurrentStateChecker.h"

using KeptLevel = StateFixture;

TEST_F(KeptLevel, ComesFromTheLatestTestWhicheverCopyHasMoreStars) {
  struct Case {
    const char *what, *counts, *givesWay;
  };
  for (auto& [what, counts, givesWay] : std::vector<Case>{
           {"asked for, and lower than the first one's",
            "'kelvraAge': '6', 'previousAge': '7', 'assessmentDone': true, 'assessmentData': {'uuid': 'a'}",
            "'kelvraAge': '7.5', 'assessmentDone': true, 'assessmentData': {'uuid': ''}"},
           {"asked for, and half done elsewhere: it begins anew",
            "'kelvraAge': '7.5', 'assessmentDone': true, 'assessmentData': {}",
            "'previousAge': '7', 'assessmentDone': false, 'assessmentData': {'uuid': 'a'}"},
           {"asked for later", "'kelvraAge': '6', 'assessmentData': {'uuid': 'b', 'startDate': '2026-03-09 08:00:00'}",
            "'kelvraAge': '7', 'assessmentData': {'uuid': 'a', 'startDate': '2026-03-08 08:00:00'}"},
           {"the other's clock was ahead",
            "'kelvraAge': '6', 'assessmentData': {'uuid': 'a', 'startDate': '2026-03-08 08:00:00'}",
            "'kelvraAge': '7', 'assessmentData': {'uuid': 'b', 'startDate': '2026-03-12 08:00:00'}"},
           {"the same test, and a lesson more",
            "'kelvraAge': '6.25', 'assessmentData': {'uuid': 'a', 'startDate': '2026-03-08 08:00:00'}",
            "'kelvraAge': '6', 'uploadAssessmentToServer': true, 'assessmentData': {'uuid': 'a'}"},
           {"a device that is behind begins with a first test",
            "'kelvraAge': '6', 'assessmentDone': true, 'assessmentData': {'uuid': ''}",
            "'assessmentDone': false, 'assessmentData': {'uuid': '', 'startDate': '2026-03-10 08:00:00'}"},
           {"the same after a test was asked for",
            "'previousAge': '6', 'assessmentDone': false, 'forcedReassessment': true",
            "'kelvraAge': '5', 'assessmentDone': true, 'assessmentData': {'uuid': ''}"},
           {"a test is asked for, but the child has gone on", "'kelvraAge': '6.25', 'assessmentData': {'uuid': ''}",
            "'previousAge': '6', 'assessmentDone': false, 'forcedReassessment': true"},
           {"asked for again, but not begun",
            "'kelvraAge': '6.25', 'assessmentData': {'uuid': 'a'}, 'previousAssessmentData': {'uuid': ''}",
            "'previousAge': '6', 'assessmentDone': false, 'previousAssessmentData': {'uuid': 'a'}"},
           {"a level without a test, from an older version", "'kelvraAge': '6.5', 'assessmentData': {'uuid': 'a'}",
            "'kelvraAge': '7', 'assessmentDone': true"},
           {"the last lesson of all", "'kelvraAge': '11', 'assessmentData': {}, 'appCompletionMessageShown': true",
            "'kelvraAge': '11', 'assessmentData': {}"},
       }) {
    for (int starsOfFirst : {10, 30}) {
      const Json members = Parse(fmt::format("{{{}}}", counts));
      const Json first = Parse(fmt::format("{{'maths': {{'totalStarsEarned': {}, {}}}}}", starsOfFirst, counts));
      const Json second = Parse(fmt::format("{{'maths': {{'totalStarsEarned': 20, {}}}}}", givesWay));
      for (auto& [device, server] : {std::pair(first, second), std::pair(second, first)}) {
        SCOPED_TRACE(fmt::format("{}, {} stars, {}", what, starsOfFirst, device == first));
        const Json merged = device.Copy();
        CurrentStateChecker::UpdateDeviceCurrentStateWithDatabaseCopyIfRequired(merged, server);
        EXPECT_FALSE(CurrentStateChecker::UpdateDeviceCurrentStateWithDatabaseCopyIfRequired(merged, server).second);
        EXPECT_EQ(merged["maths"].Get("totalStarsEarned", 0), std::max(20, starsOfFirst));
        for (const char* other : {"totalStarsEarned", "saveTimestampUnix"}) merged["maths"].Remove(other);
        EXPECT_EQ(merged["maths"], members);
      }
    }
  }
}

// A grown-up asks for a level test, but cancels it. Later, there's another test, which gives a lower level.
TEST_F(KeptLevel, ComesFromTheLatestTestEvenIfAnEarlierRequestWasCancelled) {
  SetProduct(Constants::MATHS);
  const Ref<ZonePlacement> placement = SceneObject::Create("Placement", &Stage::Scene())->Add<ZonePlacement>();
  auto hear = [&](bool isAsked, const char* test) {
    placement->UpdateAssessmentJsonPropertiesFromInitialData(
        {.reassessment = {.in_reassessment = isAsked, .assessment_uuid = test}});
  };
  auto set = [](const char* members) {
    for (const auto& [name, value] : Parse(members).Members()) State::SetJsonProperty(name, value, "versioned");
  };
  for (const char* half : {"{}", "{'assessmentData': {'uuid': 'a', 'startDate': '2026-03-10 15:00:00'}}"}) {
    SCOPED_TRACE(half);
    set("{'kelvraAge': '7', 'assessmentDone': true, 'assessmentData': {'uuid': ''}}");
    hear(true, "a");
    set(half);
    const Json tablet = State::currentState.Copy();
    hear(false, "");
    set("{'kelvraAge': '7.25'}");
    CurrentStateChecker::UpdateDeviceCurrentStateWithDatabaseCopyIfRequired(tablet, State::currentState);
    EXPECT_EQ(tablet["maths"].Get("kelvraAge", ""), "7.25");
    const Json laptop = State::currentState.Copy();
    EXPECT_EQ(laptop["maths"]["assessmentData"], Parse("{'uuid': ''}"));
    hear(true, "b");
    set("{'kelvraAge': '6', 'assessmentData': {'uuid': 'b', 'startDate': '2026-03-10 15:00:00'}}");
    for (auto& [device, server] : {std::pair(laptop, State::currentState), std::pair(State::currentState, laptop)}) {
      const Json merged = device.Copy();
      CurrentStateChecker::UpdateDeviceCurrentStateWithDatabaseCopyIfRequired(merged, server);
      EXPECT_EQ(merged["maths"].Get("kelvraAge", ""), "6");
    }
  }
}
