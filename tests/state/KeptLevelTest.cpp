// Tests a child's level on two devices that haven't heard of each other.
#include "StateFixture.h"
#include "learningzone/placement/ZonePlacement.h"

using KeptLevel = StateFixture;

// The first test has no uuid, and a test that a grown-up has requested has one. While a test is running, the child has
// no "kelvraAge", and "previousAge" is the level before the test.
TEST_F(KeptLevel, ComesFromTheLatestTestWhicheverCopyHasMoreStars) {
  struct Case {
    const char *reason, *keptMembers, *outdatedMembers;
  };
  const Case cases[] = {
      {"a requested test replaces the first one, even if its level is lower",
       "'kelvraAge': '6', 'previousAge': '7', 'assessmentDone': true, 'assessmentData': {'uuid': 'a'}",
       "'kelvraAge': '7.5', 'assessmentDone': true, 'assessmentData': {'uuid': ''}"},
      {"a requested test that's half done doesn't count yet",
       "'kelvraAge': '7.5', 'assessmentDone': true, 'assessmentData': {}",
       "'previousAge': '7', 'assessmentDone': false, 'assessmentData': {'uuid': 'a'}"},
      {"the later of two requested tests counts",
       "'kelvraAge': '6', 'assessmentData': {'uuid': 'b', 'startDate': '2026-03-09 08:00:00'}",
       "'kelvraAge': '7', 'assessmentData': {'uuid': 'a', 'startDate': '2026-03-08 08:00:00'}"},
      {"a test with a date in the future doesn't count as later",
       "'kelvraAge': '6', 'assessmentData': {'uuid': 'a', 'startDate': '2026-03-08 08:00:00'}",
       "'kelvraAge': '7', 'assessmentData': {'uuid': 'b', 'startDate': '2026-03-12 08:00:00'}"},
      {"after the same test, one more lesson is done",
       "'kelvraAge': '6.25', 'assessmentData': {'uuid': 'a', 'startDate': '2026-03-08 08:00:00'}",
       "'kelvraAge': '6', 'uploadAssessmentToServer': true, 'assessmentData': {'uuid': 'a'}"},
      {"a first test that has only begun doesn't count yet",
       "'kelvraAge': '6', 'assessmentDone': true, 'assessmentData': {'uuid': ''}",
       "'assessmentDone': false, 'assessmentData': {'uuid': '', 'startDate': '2026-03-10 08:00:00'}"},
      {"more lessons are done, even if a new test is requested",
       "'previousAge': '6', 'assessmentDone': false, 'forcedReassessment': true",
       "'kelvraAge': '5', 'assessmentDone': true, 'assessmentData': {'uuid': ''}"},
      {"more lessons are done, and the other copy's new test hasn't begun",
       "'kelvraAge': '6.25', 'assessmentData': {'uuid': ''}",
       "'previousAge': '6', 'assessmentDone': false, 'forcedReassessment': true"},
      {"the same, after an earlier requested test",
       "'kelvraAge': '6.25', 'assessmentData': {'uuid': 'a'}, 'previousAssessmentData': {'uuid': ''}",
       "'previousAge': '6', 'assessmentDone': false, 'previousAssessmentData': {'uuid': 'a'}"},
      {"a requested test replaces a level that an older version stored without its test",
       "'kelvraAge': '6.5', 'assessmentData': {'uuid': 'a'}", "'kelvraAge': '7', 'assessmentDone': true"},
      {"the level is the same, but all lessons are done",
       "'kelvraAge': '11', 'assessmentData': {}, 'appCompletionMessageShown': true",
       "'kelvraAge': '11', 'assessmentData': {}"},
      {"neither copy has finished the test, but one has done more rounds",
       "'assessmentDone': false, 'assessmentData': {'uuid': '', 'iterationScores': [1, 2]}",
       "'assessmentDone': false, 'assessmentData': {'uuid': '', 'iterationScores': [1]}"},
  };
  for (const auto& [reason, keptMembers, outdatedMembers] : cases) {
    for (const int stars : {10, 30}) {  // the outdated copy has 20
      const Json latest = Parse(fmt::format("{{'maths': {{'totalStarsEarned': {}, {}}}}}", stars, keptMembers));
      const Json outdated = Parse(fmt::format("{{'maths': {{'totalStarsEarned': 20, {}}}}}", outdatedMembers));
      for (auto& [device, server] : {std::pair(latest, outdated), std::pair(outdated, latest)}) {
        SCOPED_TRACE(fmt::format("{}, {} stars, {}", reason, stars, device == latest));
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

// After two months without work, a first test that was half done starts over as a requested test. A laptop may still
// have the old one.
TEST_F(KeptLevel, RoundsOfAnAbandonedTestDontReplaceThoseOfANewOne) {
  const Json laptop = Parse(
      "{'maths': {'saveTimestampUnix': 1, 'assessmentDone': false,"
      " 'assessmentData': {'uuid': '', 'iterationScores': [1, 2]}}}");
  const Json server = Parse(
      "{'maths': {'saveTimestampUnix': 2, 'assessmentDone': false, 'forcedReassessment': true,"
      " 'assessmentData': {'uuid': 'a', 'iterationScores': [1]}}}");
  for (auto& [device, other] : {std::pair(laptop, server), std::pair(server, laptop)}) {
    const Json merged = device.Copy();
    Merge(merged, other);
    EXPECT_EQ(merged["maths"]["assessmentData"].Get("uuid", ""), "a");
  }
}

// A grown-up has requested a level test for a child at level 7, and then cancelled it.
class CancelledLevelTest : public StateFixture {
 protected:
  // What was stored of the test when it was cancelled
  static constexpr char notBegun[] = "{}";
  static constexpr char halfDone[] = "{'assessmentData': {'uuid': 'a', 'startDate': '2026-03-10 15:00:00'}}";
  Ref<ZonePlacement> placement;

  CancelledLevelTest() {
    SetProduct(Constants::MATHS);
    placement = SceneObject::Create("Placement", &Stage::Scene())->Add<ZonePlacement>();
  }
  void RequestTest(const char* uuid) {
    placement->UpdateAssessmentJsonPropertiesFromInitialData(
        {.reassessment = {.in_reassessment = true, .assessment_uuid = uuid}});
  }
  void CancelTest() {
    placement->UpdateAssessmentJsonPropertiesFromInitialData(
        {.reassessment = {.in_reassessment = false, .assessment_uuid = ""}});
  }
  static void Set(const char* members) {
    for (const auto& [name, value] : Parse(members).Members()) State::SetJsonProperty(name, value, productSection);
  }
  void RequestTestAtLevel7(const char* storedTest) {
    Set("{'kelvraAge': '7', 'assessmentDone': true, 'assessmentData': {'uuid': ''}}");
    RequestTest("a");
    Set(storedTest);
  }
  static std::string Level(const Json& document) { return document["maths"].Get("kelvraAge", ""); }
};

TEST_F(CancelledLevelTest, DoesntUndoTheLessonsAfterIt) {
  for (const char* cancelledTest : {notBegun, halfDone}) {
    RequestTestAtLevel7(cancelledTest);
    const Json tablet = State::currentState.Copy();  // doesn't hear that the test is cancelled
    CancelTest();
    Set("{'kelvraAge': '7.25'}");
    Merge(tablet, State::currentState);
    EXPECT_EQ(Level(tablet), "7.25") << cancelledTest;
  }
}

TEST_F(CancelledLevelTest, DoesntCountAgainstALaterTestWithALowerLevel) {
  for (const char* cancelledTest : {notBegun, halfDone}) {
    SCOPED_TRACE(cancelledTest);
    RequestTestAtLevel7(cancelledTest);
    CancelTest();
    Set("{'kelvraAge': '7.25'}");
    const Json laptop = State::currentState.Copy();  // doesn't hear of the later test
    EXPECT_EQ(laptop["maths"]["assessmentData"], Parse("{'uuid': ''}")) << "the level is from the first test again";

    RequestTest("b");
    Set("{'kelvraAge': '6', 'assessmentData': {'uuid': 'b', 'startDate': '2026-03-10 15:00:00'}}");
    for (auto& [device, server] : {std::pair(laptop, State::currentState), std::pair(State::currentState, laptop)}) {
      const Json merged = device.Copy();
      Merge(merged, server);
      EXPECT_EQ(Level(merged), "6");
    }
  }
}
