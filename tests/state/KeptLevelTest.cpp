// Tests a child's level on two devices that haven't heard of each other.
#include "StateFixture.h"
#include "learningzone/placement/ZonePlacement.h"

using KeptLevel = StateFixture;

TEST_F(KeptLevel, ComesFromTheLatestTestWhicheverCopyHasMoreStars) {
  struct Case {
    const char *description, *keptMembers, *outdatedMembers;
  };
  const Case cases[] = {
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
      {"the same after a test was asked for", "'previousAge': '6', 'assessmentDone': false, 'forcedReassessment': true",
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
  };
  for (const auto& [description, keptMembers, outdatedMembers] : cases) {
    for (const int stars : {10, 30}) {  // the outdated copy has 20
      const Json latest = Parse(fmt::format("{{'maths': {{'totalStarsEarned': {}, {}}}}}", stars, keptMembers));
      const Json outdated = Parse(fmt::format("{{'maths': {{'totalStarsEarned': 20, {}}}}}", outdatedMembers));
      for (auto& [device, server] : {std::pair(latest, outdated), std::pair(outdated, latest)}) {
        SCOPED_TRACE(fmt::format("{}, {} stars, {}", description, stars, device == latest));
        const Json merged = device.Copy();
        Merge(merged, server);
        const bool hasChangedAgain = Merge(merged, server);
        EXPECT_FALSE(hasChangedAgain);
        EXPECT_EQ(merged["maths"].Get("totalStarsEarned", 0), std::max(20, stars));

        for (const char* other : {"totalStarsEarned", "saveTimestampUnix"}) merged["maths"].Remove(other);
        EXPECT_EQ(merged["maths"], Parse(fmt::format("{{{}}}", keptMembers)));
      }
    }
  }
}

// A grown-up asks for a level test, but cancels it. Later, there's another test, which gives a lower level.
TEST_F(KeptLevel, ComesFromTheLatestTestEvenIfAnEarlierRequestWasCancelled) {
  SetProduct(Constants::MATHS);
  const Ref<ZonePlacement> placement = SceneObject::Create("Placement", &Stage::Scene())->Add<ZonePlacement>();
  auto askForTest = [&](const char* uuid) {
    placement->UpdateAssessmentJsonPropertiesFromInitialData(
        {.reassessment = {.in_reassessment = true, .assessment_uuid = uuid}});
  };
  auto cancelTest = [&] {
    placement->UpdateAssessmentJsonPropertiesFromInitialData(
        {.reassessment = {.in_reassessment = false, .assessment_uuid = ""}});
  };
  auto set = [](const char* members) {
    for (const auto& [name, value] : Parse(members).Members()) State::SetJsonProperty(name, value, "versioned");
  };
  const char* notBegun = "{}";
  const char* halfDone = "{'assessmentData': {'uuid': 'a', 'startDate': '2026-03-10 15:00:00'}}";
  for (const char* cancelledTest : {notBegun, halfDone}) {
    SCOPED_TRACE(cancelledTest);
    set("{'kelvraAge': '7', 'assessmentDone': true, 'assessmentData': {'uuid': ''}}");
    askForTest("a");
    set(cancelledTest);
    const Json tablet = State::currentState.Copy();
    cancelTest();
    set("{'kelvraAge': '7.25'}");
    Merge(tablet, State::currentState);
    EXPECT_EQ(tablet["maths"].Get("kelvraAge", ""), "7.25");

    const Json laptop = State::currentState.Copy();
    EXPECT_EQ(laptop["maths"]["assessmentData"], Parse("{'uuid': ''}"));
    askForTest("b");
    set("{'kelvraAge': '6', 'assessmentData': {'uuid': 'b', 'startDate': '2026-03-10 15:00:00'}}");
    for (auto& [device, server] : {std::pair(laptop, State::currentState), std::pair(State::currentState, laptop)}) {
      const Json merged = device.Copy();
      Merge(merged, server);
      EXPECT_EQ(merged["maths"].Get("kelvraAge", ""), "6");
    }
  }
}
