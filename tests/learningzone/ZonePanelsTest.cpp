// Tests the daily message, the weekly target with the streak savers, and the seasonal challenges.
#include <gmock/gmock.h>

#include "ZoneFixture.h"
#include "badges/BadgeManager.h"
#include "flow/menu/MainMenuNavigation.h"
#include "learningzone/panels/LZMessageManager.h"
#include "localisation/Terms.h"
#include "state/FeatureFlags.h"
#include "state/progress/StreakSaverManager.h"

namespace {

class ZonePanels : public ZoneFixture {
 protected:
  void SignInAfterPlacement(const std::string& product = "maths", const std::string& members = "{}") {
    SignIn(product, R"({"assessmentDone":true,"kelvraAge":"7.2","badgesLastChecked":"2026-01-01 00:00:00"})");
    for (auto& [name, value] : Json::Parse(members).Members()) Set(name, value);
    UserManager::student->first_name = "Ann";
    CurrentStateManager::SetJsonProperty(
        "walkthroughsCompleted", Json::Object({{"learningZone", true}, {"streakSaverPopup", true}}), "universal");
    CurrentStateManager::SetJsonProperty("streakSaverEnabled", true, "universal");
    FeatureFlags::SetStreakSaverEnabled(true);
    StreakSaverManager::SetSavingStreak(false);
    BadgeManager::badgesEarnedBetweenLZViews = 0;
  }
  static void GiveTwoStreakSavers() {
    StreakSaverManager::SetFirstStreakSaverEarned(true);
    StreakSaverManager::SetStreakSavers(2);
    StreakSaverManager::SetStreakSaverEarned(true);  // has no effect, because two is the maximum
  }
  // Opens the learning zone on the second day of the spring challenge, which the child hasn't joined yet.
  void OpenDuringChallenge() {
    Clock::SetUtc(Constants::SpringChallengeStartDate() + std::chrono::hours(30));
    SignInAfterPlacement();
    Open();
    zone->initialData->data.emplace();
  }
  void ShowChallengeMessage() {
    zone->ShowSeasonalChallengeMessage();
    app.Wait(1);
  }
  Ref<LZMessageManager> Messages() { return zone->object->GetInSubtree<LZMessageManager>(true); }
  std::string Message() { return Messages()->messageText->GetText(); }
};

}  // namespace

TEST_F(ZonePanels, MessageSuitsTheSituation) {
  const struct {
    std::string situation, product, members, message;
    bool hasButton = false;
  } cases[] = {
      {"the placement test is missing", "maths", R"({"assessmentDone":false})", Terms::labelStartCalibration()},
      {"a parent has promised a reward", "maths", R"({"rewards":[{"id":6,"text":"A trip","stars":500}]})",
       Terms::messageNewRewardSingle(), true},
      {"the child has never looked at the badges", "english", R"({"badgesLastChecked":""})", Terms::messageNewBadges(),
       true},
      {"the learning age is unknown", "spell", R"({"kelvraAge":"0"})",
       FormatWithName(Terms::messageTargetNeedsCalculating(), "Ann")},
  };
  for (auto& [situation, product, members, message, hasButton] : cases) {
    SCOPED_TRACE(situation);
    SignInAfterPlacement(product, members);
    Open();
    EXPECT_EQ(Message(), message);
    EXPECT_EQ(Messages()->messageAreaButton->object->ActiveSelf(), hasButton);
    if (hasButton) Picture("message-" + product);
  }
}

// In times tables, the reward world is a panda, which the child can dress.
TEST_F(ZonePanels, RewardWorldIsRecommendedOnAGoodDayUntilItHasBeenUsed) {
  SignInAfterPlacement("tables",
                       R"({"applyTarget":true,"targetStars":5,"starsThisWeek":7,"timesTablesData":{"7":{}}})");
  Set("workDuringWeek", Json::List({Json::Object({{"unixTimestamp", Days::TodayStart()}, {"points", 7}})}));
  Open();
  const std::string recommendation = FormatWithName(Terms::learningZoneIncompletePanda(), "Ann");
  EXPECT_EQ(Message(), recommendation);

  Set("accessoryIsOnScreen", Json::Object({{"belt", true}}));
  Messages()->RefreshMessage();
  app.Wait(2);
  const auto hasPlaceholder = testing::HasSubstr("%");
  EXPECT_THAT(Message(), testing::Not(testing::AnyOf("", recommendation, hasPlaceholder)));
}

TEST_F(ZonePanels, MessageIsVisibleEvenIfItIsReplacedWhilePoppingUp) {
  SignInAfterPlacement();
  Open();
  Messages()->RefreshMessage();
  app.Wait(0.1);
  Messages()->RefreshMessage();
  app.Wait(2);
  EXPECT_NE(Message(), "");
  EXPECT_EQ(Messages()->speech->Scale().x, 1);
}

TEST_F(ZonePanels, FriendsAreOnlyMentionedToChildrenWithAnAccount) {
  const std::string target = R"({"accessoryIsOnScreen":{},"applyTarget":true,"targetStars":50,"starsThisWeek":)";
  for (const char* stars : {"40}", "49}", "60}"}) {
    SignInAfterPlacement("maths", target + stars);
    Open();
    for (const char* token : {" ", "token"}) {
      UserManager::student->api_token = token;
      std::string messages;
      for (int i = 0; i < 40; ++i) messages += Finish(Messages()->GetMessage()) + "\n";
      EXPECT_EQ(messages.contains("friends"), UserManager::HasAccount()) << stars << messages;
    }
  }
}

TEST_F(ZonePanels, WinterMessageAppearsOnEachDayOfTheCalendar) {
  const std::string invitationToOpenTheDoor = Terms::messageLZEnglishXADayCompleted();
  struct Case {
    int month, day, hour;
    bool hasMessage;
  };
  const Case cases[] = {{11, 30, 18, false}, {12, 1, 0, true}, {12, 24, 18, true}, {12, 25, 0, false}};
  for (const auto& [month, day, hour, hasMessage] : cases) {
    Clock::SetUtc(MakeDateTime(2026, month, day, hour, 5));
    SignInAfterPlacement("english");
    BuildSettings::Instance->enableTestDateForAccessories = false;
    SetWork({{xADay}});
    Open(6);
    EXPECT_EQ(zone->okPopup->object->IsActive(), hasMessage) << day;
    if (hasMessage) EXPECT_EQ(zone->okPopup->messageText->GetText(), invitationToOpenTheDoor);
  }
}

TEST_F(ZonePanels, BadgeSeenThroughTheMenuIsNoLongerNew) {
  SignInAfterPlacement();
  Finish(BadgeManager::UpdateBadgeProgress("TOTALSTARSEARNED"));  // a new child's first update resets the counter
  BadgeManager::badgesEarnedBetweenLZViews = 1;
  Open();
  ASSERT_TRUE(Messages()->messageAreaButton->object->ActiveSelf());
  zone->object->GetInParents<MainMenuNavigation>()->badgesMenuButton->Press();
  app.Wait(1);
  EXPECT_FALSE(Messages()->messageAreaButton->object->ActiveSelf());
}

TEST_F(ZonePanels, RewardSeenThroughTheMenuIsNoLongerNew) {
  SignInAfterPlacement("maths", R"({"rewards":[{"id":6,"text":"A trip","stars":500}]})");
  Open();
  EXPECT_EQ(Message(), Terms::messageNewRewardSingle());
  app.Get<Button>("rewardsMenuButton")->Press();
  app.Wait(1);
  EXPECT_NE(Message(), Terms::messageNewRewardSingle());
}

TEST_F(ZonePanels, BadgesAreOnlyIntroducedOnce) {
  SignInAfterPlacement("maths", R"({"badgesLastChecked":""})");
  Open();
  EXPECT_EQ(Message(), Terms::messageNewBadges());
  Messages()->RefreshMessage();  // the app does this after each save
  app.Wait(1);
  EXPECT_EQ(Message(), Terms::messageNewBadges());

  Open();
  EXPECT_NE(Message(), Terms::messageNewBadges());
}

TEST_F(ZonePanels, TargetDialogLeadsToTheStarsAndToTheStreakSavers) {
  SignInAfterPlacement("maths", R"({"points":120,"totalStarsEarned":500,"applyTarget":true})");
  GiveTwoStreakSavers();
  Open();
  app.Tap("targetOverviewButton");
  app.Wait(1);
  Picture("target");
  app.Tap("dial/targetGauge/targetGauge/count");
  app.Wait(1);
  Picture("total-stars");
  EXPECT_EQ(zone->targetOverviewPopup->object->GetInSubtree<TotalStarsPopup>()->spentAllTimeLabel->GetText(), "380");
  app.Tap("targetOverviewPopup/totalStarsPopup/modal/closeButton");

  app.Tap("streakSaverButton");
  app.Wait(1);
  Picture("savers");
  EXPECT_TRUE(zone->streakSaverModal->object->IsActive());
}

TEST_F(ZonePanels, StreakSaverCanBeActivated) {
  SignInAfterPlacement("maths", R"({"applyTarget":true})");
  GiveTwoStreakSavers();
  Open();
  app.Tap("targetOverviewButton");
  app.Wait(1);
  app.Tap("streakSaverButton");
  app.Wait(1);
  app.Tap("streakSaverModal/modal/buttons/primaryButton");
  app.Wait(1);
  EXPECT_TRUE(StreakSaverManager::StreakSaverActive());
  EXPECT_EQ(zone->streakSaverModal->title->GetText(), Terms::titleStreakSaverActive());
  Picture("saver-armed");

  app.Tap("streakSaverModal/modal/buttons/primaryButton");  // now it only closes the dialog
  app.Wait(1);
  EXPECT_FALSE(zone->streakSaverModal->object->IsActive());
  EXPECT_EQ(StreakSaverManager::StreakSavers(), 2);
}

TEST_F(ZonePanels, ChallengeIsOfferedAfterOtherMessages) {
  Clock::SetUtc(Constants::SpringChallengeStartDate() + std::chrono::hours(30));
  SignInAfterPlacement();
  StreakSaverManager::SetStreakSaverEarned(true);
  Open();
  zone->initialData->data.emplace();  // no progress in the challenge yet
  ShowChallengeMessage();
  EXPECT_EQ(zone->choiceModal->title->GetText(), Terms::title1StreakSaverEarned());

  // The challenge waits until both messages about streak savers are closed.
  zone->streakSaverModal->ShowPopup(Callback<>());
  zone->choiceModal->ClosePopup();
  app.Wait(1);
  EXPECT_FALSE(zone->choiceModal->object->IsActive());

  zone->streakSaverModal->ClosePopup();
  app.Wait(1);
  EXPECT_EQ(zone->choiceModal->title->GetText(), Terms::titleSpringChallengeStarted());
  Picture("challenge-invitation");
}

TEST_F(ZonePanels, DeclinedChallengeIsNotOfferedAgain) {
  OpenDuringChallenge();
  ShowChallengeMessage();
  ASSERT_EQ(zone->choiceModal->title->GetText(), Terms::titleSpringChallengeStarted());
  app.Tap("LearnView/choiceModal/modal/buttons/secondaryButton");
  app.Wait(1);
  ShowChallengeMessage();
  EXPECT_FALSE(zone->choiceModal->object->IsActive());
}

TEST_F(ZonePanels, CompletedChallengeIsCelebrated) {
  OpenDuringChallenge();
  zone->initialData->data->badge_progress = Json::Parse(R"({"SPRINGCHALLENGE":{"completed":true}})");
  ShowChallengeMessage();
  EXPECT_TRUE(zone->noticeModal->object->IsActive());
  Picture("challenge-completed");
}

TEST_F(ZonePanels, ChallengeWaitsUntilTheStreakIsSaved) {
  Clock::SetUtc(Constants::SpringChallengeStartDate() + std::chrono::hours(30));
  SignInAfterPlacement();
  MissDaysWithASaver();
  Open();
  ASSERT_TRUE(zone->streakSaverModal->object->IsActive());
  zone->initialData->data.emplace();  // no progress in the challenge yet
  zone->ShowSeasonalChallengeMessage();
  zone->streakSaverModal->ClosePopup(false);
  // The child has chosen an exercise, and the backend is slow to answer.
  zone->streakNews->upcomingExerciseModal->ClosePopup();
  app.Wait(1);
  EXPECT_FALSE(zone->choiceModal->object->IsActive());

  StreakSaverManager::SetSavingStreak(false);  // the child has finished that exercise
  zone->ShowSeasonalChallengeMessage();
  app.Wait(1);
  EXPECT_EQ(zone->choiceModal->title->GetText(), Terms::titleSpringChallengeStarted());
}

// The progress in a challenge doesn't say its year. But if there's some before the challenge starts, it's last year's.
TEST_F(ZonePanels, LastYearsChallengeIsForgotten) {
  usesShippedContent = true;
  BadgeManager::badges.clear();
  Clock::SetUtc(MakeDateTime(2027, 3, 3, 10));
  // 258 is the badge for the summer challenge.
  SignInAfterPlacement("maths", R"({"badges":[{"id":258,"progress":60,"registered":true,"starsEarned":500}]})");
  UserManager::student->family_id = 4;
  Open();  // removes the old progress

  Clock::SetUtc(MakeDateTime(2027, 7, 3, 10));
  Open();
  EXPECT_THAT(Message(), testing::HasSubstr("The summer challenge is here!")) << "the child seems to have joined it";
  BadgeManager::badges.clear();
}

TEST_F(ZonePanels, ChallengeCardIsOnlyHiddenByItsOwnChallenge) {
  SignInAfterPlacement();
  Open();
  const auto card = zone->load->challengeProgress;
  const Json progress =
      Json::Parse(R"({"registered":true,"currentStreak":4,"streakRequired":14,"starsEarned":310,"starsRequired":800})");
  const Json notRegistered = Json::Object();
  card->UpdateAndShow("SPRINGCHALLENGE", progress, /*firstShow=*/false);
  card->UpdateAndShow("SUMMERCHALLENGE", notRegistered, /*firstShow=*/false);
  app.Wait(1);
  EXPECT_TRUE(card->object->IsActive());
  Picture("challenge-card");
  card->UpdateAndShow("SPRINGCHALLENGE", notRegistered, /*firstShow=*/false);
  EXPECT_FALSE(card->object->IsActive());
}

// The challenge in January has two weeks. In each of them, the child has to reach their weekly target.
TEST_F(ZonePanels, BackToSchoolCountsEachWeekSeparately) {
  const DateTime startOfFirstWeek = BadgeManager::StartingDateOfJanBackToSchoolChallenge();
  const DateTime startOfSecondWeek = BadgeManager::FirstDateUserShouldBeInGreenZoneJan();
  const DateTime end = BadgeManager::FinalDateUserShouldBeInGreenZoneJan();
  Clock::SetUtc(end - std::chrono::hours(30));
  SignInAfterPlacement("maths", R"({"applyTarget":true,"targetStars":100})");
  Open();
  auto workOnDayAfter = [](DateTime date, int stars) {
    return Json::Object({{"unixTimestamp", ToUnixSeconds(date) + Days::length}, {"points", stars}});
  };
  Set("workDuringWeek", Json::List({workOnDayAfter(startOfSecondWeek, 99), workOnDayAfter(startOfFirstWeek, 100)}));
  Finish(zone->CheckBackToSchoolQuestProgress("january"));

  // The first week begins in January, and the second one is in February.
  const char* isFirstWeekDone = "backToSchoolJan2026Earned";
  const char* isSecondWeekDone = "backToSchoolFeb2026Earned";
  EXPECT_TRUE(CurrentStateManager::GetJsonProperty(isFirstWeekDone, productSection, false));
  EXPECT_FALSE(CurrentStateManager::GetJsonProperty(isSecondWeekDone, productSection, false))
      << "99 of 100 stars aren't enough";
}
