#include "badges/BadgeManager.h"
#include "badges/pages/BadgesScene.h"
#include "badges/pages/BadgesView.h"
#include "badges/pages/TablesBadges.h"
#include "badges/parts/BadgePages.h"
#include "core/helpers/CollectionExtensions.h"
#include "network/AnalyticsManager.h"
#include "state/FeatureFlags.h"
#include "support/GuestChild.h"
#include "support/MenuChild.h"

using testing::ElementsAre;
using testing::HasSubstr;

class BadgePagesTest : public MenuChild {
 protected:
  enum class Design { New, Older };
  static constexpr int stars50 = 1, stars100 = 2, stars250 = 3, earlyBird = 30;

  Ref<BadgesView> page;
  Ref<BadgesScene> olderPage;

  ~BadgePagesTest() {
    BadgeManager::badges.clear();
    BadgeManager::badgeCategoryToShow.clear();
  }
  void OpenMenuWith(Design design, const std::string& product = "maths") {
    BadgeManager::badges.clear();
    OpenMenu(product);
    FeatureFlags::SetBadgesRedesignEnabled(design == Design::New);
    page = Stage::Scene().GetInSubtree<BadgesView>(true);
    olderPage = Stage::Scene().GetInSubtree<BadgesScene>(true);
  }
  static void EarnStars(int stars) {
    Set("totalStarsEarned", stars);
    BadgeManager::UpdateBadgeProgress("TOTALSTARSEARNED");
  }
  static Json Entry(int id) { return BadgeManager::EntryOf(BadgePages::ReadBadgeEntries(), id); }
  std::vector<int> Ids(BadgeCard::State state) const {
    std::vector<int> ids;
    for (const Ref<BadgeCard>& card : page->activeBadgeCards)
      if (card->id && card->state == state) ids.push_back(card->id);
    return ids;
  }
  Ref<BadgeCard> Card(int id) const {
    return TryFind(page->activeBadgeCards, [=](const Ref<BadgeCard>& card) { return card->id == id; });
  }
  using enum BadgeCard::State;
};

TEST_F(BadgePagesTest, NewBadgesAreCelebratedOnceAndOneByOne) {
  OpenMenuWith(Design::New);
  EarnStars(175);
  TapInDrawer("badgesMenuButton");
  // Each tap loads the page again, which mustn't repeat the celebration.
  for (int i = 0; i < 2; ++i) app->Tap(page->badgesNavbar->starsHeaderButton);
  EXPECT_THAT(Ids(InProgress), ElementsAre(stars50, stars100, stars250));
  // The child earns a badge while the progress bars are still filling.
  BadgeManager::UpdateOneProgressionPerDayBadge("earlyBird");
  app->Wait(3);

  EXPECT_EQ(page->badgeModal->badgeName->GetText(), "50 stars");
  EXPECT_TRUE(page->badgeModal->headerBanner->object->IsActive());
  app->PictureInAllShapes("badge-celebrated");
  app->Tap(page->badgeModal->closeButton);
  app->Wait(1.1);
  EXPECT_EQ(page->badgeModal->badgeName->GetText(), "100 stars");
  app->Tap(page->badgeModal->closeButton);
  app->Wait(1.1);
  EXPECT_TRUE(Card(stars50)->glow->IsEnabled() && Card(stars100)->glow->IsEnabled());
  app->Wait(3);

  EXPECT_FALSE(page->badgeModal->object->IsActive());
  EXPECT_THAT(Ids(Achieved), ElementsAre(stars100, stars50));
  EXPECT_THAT(Ids(InProgress), ElementsAre(stars250));
  EXPECT_THAT(Ids(Locked), ElementsAre(4, 5, 6, 7));  // for more stars
  EXPECT_FALSE(Entry(stars50).Has("recentlyAchieved") || Entry(stars100).Has("recentlyAchieved"));
  EXPECT_TRUE(Entry(earlyBird).Has("recentlyAchieved"));
  app->PictureInAllShapes("badges");
}

TEST_F(BadgePagesTest, PageOpensWithNewBadgesBeforeTheRequestedCategory) {
  OpenMenuWith(Design::New);
  EarnStars(175);
  BadgeManager::badgeCategoryToShow = "challenges";
  TapInDrawer("badgesMenuButton");
  EXPECT_EQ(page->selectedHeaderButton, page->badgesNavbar->starsHeaderButton->object);
  EXPECT_EQ(BadgeManager::badgeCategoryToShow, "challenges") << "it's still to come";
}

TEST_F(BadgePagesTest, ProgressBarStartsAtThePreviousBadge) {
  OpenMenuWith(Design::New);
  EarnStars(175);
  BadgePages::ClearRecentlyAchieved(BadgeManager::badges);  // the new badges have been celebrated
  TapInDrawer("badgesMenuButton");
  app->Wait(2);
  EXPECT_EQ(TextsOn(Card(stars250)->object), "250 stars|175|100|250") << "175 stars, on a bar from 100 to 250";
  EXPECT_FLOAT_EQ(Card(stars250)->progressSlider->Fraction(), 0.5f);
}

TEST_F(BadgePagesTest, NoCelebrationStartsBehindTheMenuOrAfterLeavingThePage) {
  for (auto [design, leaves] :
       {std::pair(Design::New, false), {Design::New, true}, {Design::Older, false}, {Design::Older, true}}) {
    const bool isNew = design == Design::New;
    SCOPED_TRACE(testing::Message() << (isNew ? "new page" : "older page") << (leaves ? ", leaves" : ", stays"));
    OpenMenuWith(design);
    EarnStars(60);
    TapInDrawer("badgesMenuButton");
    app->Wait(1);
    app->Get<View>("drawer")->Show();
    app->Wait(4);
    const Ref<SceneObject> dialog = isNew ? page->badgeModal->object : olderPage->badgeModal->object;
    EXPECT_FALSE(dialog->ActiveSelf());

    if (leaves) Tap("learnMenuButton");
    else app->Get<View>("drawer")->Hide();
    app->Wait(1);
    EXPECT_EQ(dialog->ActiveSelf(), !leaves);
  }
}

TEST_F(BadgePagesTest, TappedTileExplainsHowToEarnItsBadge) {
  OpenMenuWith(Design::New);
  TapInDrawer("badgesMenuButton");
  EXPECT_TRUE(page->noAchievedBadgesText->IsActive());
  app->Tap(Card(stars50)->toggle);
  EXPECT_THAT(TextsOn(Card(stars50)->object), HasSubstr("Earn 50 stars in Maths."));
  app->Wait(2);
  app->PictureInAllShapes("badge-how-to-earn");

  Tap("lockedLink");
  app->Wait(0.2);
  app->Tap(Card(stars250)->lockedCard);
  EXPECT_EQ(page->noticeModal->messageText->GetText(), "Earn this badge first: 100 stars.");
}

TEST_F(BadgePagesTest, ProgressBarsWorkForBadgesWithoutAnAmount) {
  OpenMenuWith(Design::New, "tables");
  TapInDrawer("badgesMenuButton");
  constexpr int sevenTimesTable = 87, trickyQuestions = 70, twentyEarlyBirds = 32;
  // There's no badge 9999, so that entry must be ignored.
  Set("badges", Parse("[{'id': 87, 'progress': 50}, {'id': 70, 'progress': 80}, {'id': 32, 'progress': 45},"
                      " {'id': 9999, 'progress': 5}]"));
  app->Tap(page->badgesNavbar->myLearningActivitiesHeaderButton);
  app->Wait(2);

  struct Case {
    int id;
    const char* texts;  // the child's amount, and those at the two ends of the bar
    float fraction;
  };
  const Case cases[] = {{sevenTimesTable, "|50|0|100", 0.5f},
                        {trickyQuestions, "|0|0|5", 0},  // 80 questions are left, but the bar can't count down
                        {twentyEarlyBirds, "|9|5|20", (9 - 5) / (20 - 5.f)}};
  for (const auto& [id, texts, fraction] : cases) {
    EXPECT_THAT(TextsOn(Card(id)->object), testing::EndsWith(texts));
    EXPECT_FLOAT_EQ(Card(id)->progressSlider->Fraction(), fraction) << id;
  }
  EXPECT_EQ(page->duplicateRows.at(0)->ChildCount(), 4u) << "an empty one fills the row";
  app->PictureInAllShapes("badges-tables");
}

TEST_F(BadgePagesTest, TileOnlyCountsWhatIsComplete) {
  OpenMenuWith(Design::New);
  TapInDrawer("badgesMenuButton");
  constexpr int weekendStreak = 135, weekdayStreak = 140, robotBuilder = 501;
  Set("badges", Parse("[{'id': 135, 'progress': 50}, {'id': 140, 'progress': 80}, {'id': 501, 'progress': 44}]"));
  app->Tap(page->badgesNavbar->myPetHeaderButton);
  EXPECT_THAT(TextsOn(Card(robotBuilder)->object), testing::EndsWith("|4|0|9")) << "four of nine kinds of robot parts";
  app->Tap(page->badgesNavbar->streaksHeaderButton);
  EXPECT_THAT(TextsOn(Card(weekendStreak)->object), testing::EndsWith("|0|0|1")) << "Saturday alone isn't a weekend";
  EXPECT_THAT(TextsOn(Card(weekdayStreak)->object), testing::EndsWith("|0|0|1")) << "four days aren't a school week";
}

TEST_F(BadgePagesTest, LostChallengeIsNotShown) {
  Clock::SetUtc(MakeDateTime(2025, 8, 20));  // too late to register for the summer challenge
  OpenMenuWith(Design::New);
  BadgeManager::badgeCategoryToShow = "challenges";
  TapInDrawer("badgesMenuButton");
  EXPECT_EQ(page->selectedHeaderButton, page->badgesNavbar->specialAwardsHeaderButton->object)
      << "the challenges are under this heading";
  for (const Ref<BadgeCard>& card : page->activeBadgeCards) EXPECT_NE(card->id, BadgeManager::mathsSummerChallengeId);
  EXPECT_TRUE(Entry(BadgeManager::mathsSummerChallengeId).IsNull());
}

TEST_F(BadgePagesTest, RepeatedBadgeShowsItsLatestDateAndItsCount) {
  OpenMenuWith(Design::New);
  TapInDrawer("badgesMenuButton");
  const Badge& threeDayStreak = *BadgePages::Find(20);
  // Only the history counts how often the badge was earned.
  const Json entry = Parse(
      "{'achieved': '2024-03-01 10:00:00', 'achievedHistory':"
      " {'1': '2024-05-02 10:00:00', '2': '2023-12-24 10:00:00'}}");
  BadgeModalRedesign& dialog = *page->badgeModal;
  dialog.ShowPopup(threeDayStreak, entry, /*showBadgeEarnedBanner=*/false);
  EXPECT_THAT(TextsOn(dialog.object), HasSubstr("2 May 2024|Times earned|2|"));
  app->Wait(0.1);
  EXPECT_FALSE(dialog.closeButton->object->CanvasBounds().Overlaps(dialog.badgeStats->object->CanvasBounds()));
  app->PictureInAllShapes("badge-repeated");
}

TEST_F(BadgePagesTest, TimeOnThePageIsReportedOncePerVisit) {
  OpenMenuWith(Design::New);
  AnalyticsService::Reset();
  for (int visit = 0; visit < 2; ++visit) {
    TapInDrawer("badgesMenuButton");
    TapInDrawer("learnMenuButton");
  }
  auto isReport = [](const AnalyticsService::Event& event) {
    return event.name == "time_spent_on_page" && event.parameters.at(0).first == "badges_redesign";
  };
  EXPECT_EQ(std::ranges::count_if(AnalyticsService::Events(), isReport), 2);
}

// --- The older badges page

TEST_F(BadgePagesTest, OlderPageCelebratesBadgesOneByOne) {
  OpenMenuWith(Design::Older);
  EarnStars(175);
  TapInDrawer("badgesMenuButton");
  EXPECT_FALSE(Entry(stars50).Has("recentlyAchieved"));
  app->Wait(4);
  for (const char* name : {"50 stars", "100 stars"}) {
    ASSERT_TRUE(olderPage->badgeModal->object->IsActive());
    EXPECT_EQ(olderPage->badgeModal->title->GetText(), name);
    app->PictureInAllShapes("older-badge-celebrated");
    app->Tap(olderPage->badgeModal->closeButton);
    app->Wait(2);
  }
  EXPECT_FALSE(olderPage->badgeModal->object->IsActive());
}

TEST_F(BadgePagesTest, OlderPageShowsProgressOnlyOnUnfinishedBadges) {
  OpenMenuWith(Design::Older);
  EarnStars(175);
  BadgePages::ClearRecentlyAchieved(BadgeManager::badges);  // the new badges have been celebrated
  TapInDrawer("badgesMenuButton");
  app->Wait(2);
  EXPECT_FALSE(app->Find("badge50Stars/ProgressBar")->IsActive());
  constexpr float barWidth = 256;
  constexpr float progress = 0.7f;  // 175 of 250 stars
  EXPECT_NEAR(app->Find("badge250Stars/ProgressBar/FillMask/Fill")->Width(), barWidth * progress, 1);
  app->PictureInAllShapes("older-badges");
}

TEST_F(BadgePagesTest, OlderPageStacksRepeatedBadgesAndPolishesRareOnes) {
  OpenMenuWith(Design::Older);
  TapInDrawer("badgesMenuButton");
  // The badges for 3 and 1000 days in a row
  Set("badges", Parse("[{'id': 20, 'progress': 33, 'achievedHistory': {'1': '2026-01-05'}},"
                      " {'id': 29, 'progress': 100, 'achieved': '2026-01-05'}]"));
  app->Tap(olderPage->subHeadings->headingRow->Find("streak"));
  EXPECT_TRUE(app->Find("badgeMillennialStreak/BadgeImageShiny")->IsActive());
  EXPECT_EQ(app->Find("badge3DayStreak")->ChildCount(), olderPage->badgeTemplate->ChildCount() + 1) << "stacked";
}

TEST(OlderBadgePage, ShowsNewBadgesFirstAndOtherEarnedBadgesLast) {
  std::vector<Badge> badges = {{.id = 1}, {.id = 2}, {.id = 3}, {.id = 4}};
  const Json entries = Json::Parse(R"([{"id": 1, "progress": 100, "achieved": "x"}, {"id": 2, "progress": 40},
      {"id": 3, "achieved": "x", "recentlyAchieved": true}, {"id": 4, "progress": 70}])");
  BadgesScene::SortBadges(badges, entries.Items());
  std::string order;
  for (const Badge& badge : badges) order += std::to_string(badge.id);
  EXPECT_EQ(order, "3421");
}

TEST_F(BadgePagesTest, ChallengeSaysWhatToDoNext) {
  OpenMenuWith(Design::Older);
  Clock::SetUtc(MakeDateTime(2025, 9, 1));
  BadgeManager::badges.clear();
  TapInDrawer("badgesMenuButton");

  struct Case {
    const char* what;
    int dayInSeptember;
    const char *entry, *endOfMessage;
    bool hasButton;
  };
  const Case cases[] = {
      {"still to do", 1, "{'registered': true, 'starsRequired': 500, 'starsEarned': 120, 'currentStreak': 3}",
       "Earn 500 stars this summer, and practise for 14 days in a row.\n \n"
       "You have 120 of 500 stars in Maths. Days in a row: 3.",
       false},
      {"there's a prize", 1, "{'achieved': '2025-08-01'}", "get your prize on the parents' dashboard.", true},
      {"too late for the prize", 27, "{'achieved': '2025-08-01'}", "Well done!", false},
      {"earned last year", 1, "{'achieved': '2024-08-01'}", "Well done!", false},
      {"not registered", 1, "{}", "sign you up on the parents' dashboard.", true}};
  BadgeModal& modal = *olderPage->badgeModal;
  for (const auto& [what, dayInSeptember, entry, endOfMessage, hasButton] : cases) {
    Clock::SetUtc(MakeDateTime(2025, 9, dayInSeptember));
    modal.ShowPopup(*BadgePages::Find(BadgeManager::mathsSummerChallengeId), Parse(entry), /*isBadgeRare=*/true,
                    /*recentlyAchieved=*/false);
    EXPECT_THAT(modal.messageText->GetText(), testing::EndsWith(endOfMessage)) << what;
    EXPECT_EQ(modal.primaryButton->object->IsActive(), hasButton) << what;
  }

  app->Wait(1);
  app->Tap(modal.primaryButton);
  app->Wait(1);
  EXPECT_TRUE(modal.parentalGate->object->IsActive());
}

TEST_F(BadgePagesTest, OnlyAMasteredTableCanBeOpened) {
  OpenMenuWith(Design::Older, "tables");
  Set("timesTablesData", Parse("{'2': {'mastered': true}, '5': {'mastered': true}, '7': {'mastered': false}}"));
  TapInDrawer("badgesMenuButton");
  Tap("BadgesView/tablesButton");
  app->PictureInAllShapes("table-badges");
  const Ref<TablesBadges> panel = olderPage->object->GetInSubtree<TablesBadges>();
  auto badgeOf = [&](size_t table) { return panel->badges.at(table - 1); };
  app->Tap(badgeOf(7));
  EXPECT_FALSE(panel->badgeInfoPopup->IsActive());
  for (size_t table : {2u, 5u}) {
    app->Tap(badgeOf(table));
    EXPECT_EQ(TextsOn(panel->badgeInfoPopup), fmt::format("{0}|This is your badge for the {0} times table.", table));
    app->PictureInAllShapes("table-badge");
    app->Tap(panel->badgeInfoPopup->Find("Container/closeButton"));
  }
}

// --- A guest

class GuestOnBadgePage : public GuestChild {
 protected:
  bool KnowsAnswer(const Question&) override { return true; }
  std::string Headings() {
    std::string names;
    for (const Ref<SceneObject>& heading : app->Find("BadgesView/card/subHeadings/content")->Children())
      if (heading->ActiveSelf()) names += heading->name + " ";
    return names;
  }
};

TEST_F(GuestOnBadgePage, SeesNewBadgesRightAfterSigningUp) {
  Clock::SetUtc(MakeDateTime(2026, 7, 10, 15));
  GoOnline();
  product = "maths";
  GetStarted();
  Tap("LearnView/mainMenuButton");
  Tap("badgesMenuButton");
  app->Wait(1);
  EXPECT_EQ(Headings(), "stars streak myJourney learningZone games myRobot ");
  Tap("BadgesView/mainMenuButton");
  Tap("settingsMenuButton");
  ASSERT_NO_FATAL_FAILURE(FillInSignUp());
  EXPECT_EQ(Headings(), "stars streak myJourney learningZone games myRobot quests ");
  app->PictureInAllShapes("badges-after-sign-up");
}
