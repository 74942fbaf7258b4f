// A child's level on two devices that have not heard of each other.
#include "StateFixture.h"
#include "state/document/CurrentStateChecker.h"

using KeptLevel = StateFixture;

TEST_F(KeptLevel, IsThatOfTheLatestTestWithItsLessonsWhoeverHasMoreStars) {
  struct Case {
    const char *what, *counts, *givesWay;
  };
  for (auto& [what, counts, givesWay] : std::vector<Case>{
           {"asked for, and lower than the first one's",
            "'kelvraAge': '6', 'previousAge': '7', 'assessmentDone': true, 'assessmentData': {'uuid': 'a'}",
            "'kelvraAge': '7.5', 'assessmentDone': true, 'assessmentData': {'uuid': ''}"},
           {"asked for, and half done", "'previousAge': '7', 'assessmentDone': false, 'assessmentData': {'uuid': 'a'}",
            "'kelvraAge': '7.5', 'assessmentDone': true, 'assessmentData': {}"},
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
           {"the test was taken back, and is half done elsewhere", "'kelvraAge': '6', 'assessmentDone': true",
            "'previousAge': '6', 'assessmentDone': false, 'assessmentData': {'uuid': 'a'}"},
           {"the test was taken back when it was half done, and the child has gone on",
            "'kelvraAge': '6.25', 'assessmentData': {'uuid': 'a', 'startDate': '2026-03-01 08:00:00'}",
            "'kelvraAge': '6', 'previousAge': '6', 'assessmentData': {'uuid': 'b', 'startDate': '2026-03-05 08:00:00',"
            "'lastIterationDate': null}"},
           {"the test was taken back, but done elsewhere", "'kelvraAge': '6.5', 'assessmentData': {'uuid': 'a'}",
            "'kelvraAge': '6', 'assessmentDone': true"},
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

// A level whose test was taken back is higher than the latest test's, which counts more than the one before, which is
// higher still.
TEST_F(KeptLevel, GoesRoundInNoCircle) {
  Json devices[] = {
      Parse("{'maths': {'kelvraAge': '7', 'assessmentDone': true}}"),
      Parse("{'maths': {'kelvraAge': '6', 'assessmentData': {'uuid': 'b', 'startDate': '2026-03-08 08:00:00'}}}"),
      Parse("{'maths': {'kelvraAge': '8', 'assessmentData': {'uuid': 'a', 'startDate': '2026-03-01 08:00:00'}}}")};
  Json server = devices[0];
  auto meet = [&](Json& device) {
    const bool isNews =
        CurrentStateChecker::UpdateDeviceCurrentStateWithDatabaseCopyIfRequired(device, server.Copy()).second;
    server = device.Copy();
    return isNews;
  };
  for (int round = 0; round < 3; ++round) {
    for (Json& device : devices) meet(device);
  }
  for (Json& device : devices) EXPECT_FALSE(meet(device));
  EXPECT_EQ(server["maths"]["assessmentData"].Get("uuid", ""), "b");
}
