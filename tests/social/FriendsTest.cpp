#include "badges/BadgeManager.h"
#include "core/helpers/CollectionExtensions.h"
#include "localisation/Terms.h"
#include "rewards/wizard/WizardView.h"
#include "social/FriendsMenuButton.h"
#include "social/MyFriends.h"
#include "social/files/FolderElement.h"
#include "social/files/SecretFilesBadges.h"
#include "social/files/SecretFilesPetTab.h"
#include "social/files/SecretFilesRecordTab.h"
#include "social/lists/Leaderboards.h"
#include "social/lists/Newsfeed.h"
#include "state/FeatureFlags.h"
#include "state/progress/Days.h"
#include "support/MenuChild.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::UnorderedElementsAre;

class FriendsTest : public MenuChild {
 protected:
  Ref<FriendsMenuButton> button;
  Ref<MyFriends> friends;
  Ref<Newsfeed> feed;
  Ref<SecretFiles> files;

  FriendsTest() { GoOnline(); }
  ~FriendsTest() { BadgeManager::badges.clear(); }

  static constexpr int kim = 104, ann = 102, eve = 108;
  static constexpr int al = 1;  // a friend whose data comes from the test
  static constexpr int kimsClass = 41, evesClass = 42;
  const Vec2 outsideFolder = {20, 20};
  const std::string kimsNews =  // which two friends have liked
      "{'user_id': 104, 'created_at': '2026-03-10', 'message': 'Kim has done their work', 'likes': [1, 2]}";

  void Begin(const std::string& product = "maths", int id = kim, int classId = kimsClass) {
    BadgeManager::badges.clear();
    Student child{.id = id, .username = "kim8", .first_name = "Kim", .api_token = fmt::format("token-{}", id)};
    child.class_id = classId;
    child.school_name = "Hill School";
    OpenMenu(product, child);
    button = app->Get<FriendsMenuButton>("friendsMenuButton");
    friends = button->myFriends;
    feed = friends->newsfeed;
    files = friends->secretFiles;
  }
  void OpenFriends() {
    BuildSettings::Instance->enableMyPagesAccess = true;
    button->Refresh();
    TapInDrawer("friendsMenuButton");
    app->Wait(3);
  }
  // Sets what the page's lock depends on, and updates the lock.
  void UpdateLock(int starsToday, bool isPlaced, bool targetApplies) {
    const Json today = Json::Object({{"unixTimestamp", Days::TodayStart()}, {"points", starsToday}});
    Set("workDuringWeek", Json::List({today}));
    State::SetJsonProperty(StateKeys::starsThisWeek, starsToday);
    Set("assessmentDone", isPlaced);
    Set("applyTarget", targetApplies);
    button->message.clear();
    button->Refresh();
    app->Wait(0.1);
  }
  void AnswerNext(const std::string& operation, const std::string& data) {
    const Json reply = Parse("{'error': false, 'data': " + data + "}");
    backend->server.AnswerNext("POST", "/api/" + operation, {.body = reply.Write()});
  }
  static std::vector<std::string> RowsOf(const Ref<SceneObject>& list) {
    std::vector<std::string> rows;
    for (const Ref<SceneObject>& row : list->Children()) rows.push_back(TextsOn(row));
    return rows;
  }
  std::vector<std::string> LeaderboardRows() {
    return RowsOf(app->Get<Leaderboards>("leaderboards")->leaderboardContent);
  }
  // Opens the page with this news: "{'message': 'Kim has done their work'}, ..."
  void OpenFriendsWithNews(const std::string& events) {
    AnswerNext("getevents", "[" + events + "]");
    OpenFriends();
  }
  // Opens the page with a class of Kim and Al, who has this data: "'current_streak': 12"
  void OpenFriendsWithAl(const std::string& data) {
    AnswerNext("getleaderboarddata", "[{'id': 104}, {'id': 1, 'first_name': 'Al', " + data + "}]");
    OpenFriends();
  }
  Ref<FolderElement> OpenFolder(int userId) {
    Tap("SecretFilesButton");
    const auto folder =
        TryFind(files->folderElements, [=](auto& candidate) { return candidate->folderUserId == userId; });
    app->Tap(folder->folderFront);
    app->Wait(3.1);
    return folder;
  }
  // Opens a friend's pet page. `data` is the friend's leaderboard data.
  Ref<SecretFilesPetTab> OpenPetOf(const std::string& product, const std::string& data) {
    Begin(product);
    OpenFriendsWithAl("'" + product + "LeaderboardData': " + data);
    const Ref<FolderElement> folder = OpenFolder(al);
    for (const auto& tab : {folder->petTabButton, folder->recordsTabButton, folder->petTabButton}) app->Tap(tab);
    app->Wait(0.2);
    app->PictureInAllShapes("pet-" + product);
    return folder->petTabContainer->Get<SecretFilesPetTab>();
  }
  // Returns on how many days the child has done what this badge asks for.
  static int DaysOf(const std::string& badge) {
    return State::GetJsonProperty(badge + "DayCountMaths", productSection, 0);
  }
  bool WasLogged(const std::string& text) {
    return std::ranges::any_of(app->log, [&](const std::string& line) { return line.contains(text); });
  }
};

// --- Access

TEST_F(FriendsTest, LockDependsOnTodaysWorkThePlacementTestAndTheTarget) {
  Begin();
  struct Case {
    std::string what;
    int starsToday;
    bool isPlaced, targetApplies;
    bool isLocked, canBeUnlocked;
    std::string message;
  };
  const Case cases[] = {{"no work today", 0, true, false, true, false, Terms::messagePageLockedNoWorkToday()},
                        {"no work today, and a target", 0, true, true, true, false,
                         Format(Terms::messageMustBeInGreenZoneToUnlockX(), "Friends")},
                        {"target reached", 500, true, true, false, false, ""},
                        {"target not reached", 1, true, true, true, true, ""},
                        {"no placement test", 500, false, true, true, false, Terms::messagePressBaseline()}};
  for (const auto& [what, starsToday, isPlaced, targetApplies, isLocked, canBeUnlocked, message] : cases) {
    SCOPED_TRACE(what);
    UpdateLock(starsToday, isPlaced, targetApplies);
    EXPECT_EQ(button->locked, isLocked);
    EXPECT_EQ(button->unlockable, canBeUnlocked);
    EXPECT_EQ(button->message, message);
    EXPECT_EQ(button->padlock->ActiveSelf(), isLocked);
  }
}

TEST_F(FriendsTest, LockedPageSaysWhatIsMissing) {
  Begin();
  UpdateLock(/*starsToday=*/500, /*isPlaced=*/false, /*targetApplies=*/true);
  TapInDrawer("friendsMenuButton");
  EXPECT_THAT(TextsOn(button->okPopup->object), HasSubstr(Terms::messagePressBaseline()));
  EXPECT_FALSE(friends->object->IsActive());
}

TEST_F(FriendsTest, GrownUpCanOpenThePageBeforeTheTargetIsReached) {
  Begin();
  UpdateLock(/*starsToday=*/1, /*isPlaced=*/true, /*targetApplies=*/true);
  TapInDrawer("friendsMenuButton");
  app->Wait(1);
  EXPECT_FALSE(friends->object->IsActive());
  Tap("pinModal/modal/messages/boxes");
  app->Type("4321");  // the PIN of Kim's teacher
  Tap("pinModal/modal/buttons/primaryButton");
  app->Wait(4);
  EXPECT_TRUE(friends->object->IsActive());
}

TEST_F(FriendsTest, GuestsAreSentStraightToSignUp) {
  OpenMenu("maths");
  EXPECT_TRUE(app->Get<FriendsMenuButton>("friendsMenuButton")->Refresh().IsDone());
  TapInDrawer("friendsMenuButton");
  EXPECT_TRUE(app->Find("signUp/baseView")->IsActive());
  EXPECT_FALSE(app->Find("FriendsView")->IsActive());
  EXPECT_THAT(backend->ReceivedBodies("getevents"), testing::IsEmpty());
}

TEST_F(FriendsTest, UnreadableRepliesLeavePagesEmptyUntilTheNextVisit) {
  Begin();
  backend->server.AnswerNext("POST", "/api/getevents", {.body = "<html>"});
  AnswerNext("getleaderboarddata", "7");
  OpenFriends();
  EXPECT_TRUE(feed->noEventsMessage->IsActive());
  app->PictureInAllShapes("no-news");
  Tap("SecretFilesButton");
  EXPECT_EQ(TextsOn(files->object), Terms::labelNoSecretFiles());

  OpenFriends();
  EXPECT_FALSE(feed->noEventsMessage->IsActive());
}

TEST_F(FriendsTest, VisitingThePageCountsTowardsABadgeOnceADay) {
  Begin();
  for (int visit = 0; visit < 2; ++visit) {
    OpenFriends();
    EXPECT_EQ(DaysOf("hawkeye"), 1);
  }
}

TEST_F(FriendsTest, OfflineMessageReplacesNoFriendsMessage) {
  Begin();
  BuildSettings::Instance->forceOfflineWorking = true;
  OpenFriends();
  EXPECT_EQ(TextsOn(feed->object), Terms::messageFeatureUnavailableOffline());
  app->PictureInAllShapes("friends-offline");
  Tap("SecretFilesButton");
  EXPECT_EQ(TextsOn(files->object), Terms::messageFeatureUnavailableOffline());
  Tap("LeaderboardsButton");
  EXPECT_EQ(app->Get<Leaderboards>("leaderboards")->messageText->GetText(), Terms::messageFeatureUnavailableOffline());
}

// --- Leaderboards

// Dot had a streak of nine days, but hasn't worked since the day before yesterday.
TEST_F(FriendsTest, LeaderboardRanksTheClassAndIgnoresStreaksThatEnded) {
  constexpr char currentStreaks[] = "pages/tab2", longestStreaks[] = "pages/tab3";
  Begin();
  OpenFriends();
  Tap("LeaderboardsButton");
  app->PictureInAllShapes("leaderboard");
  Tap(currentStreaks);
  const std::vector<std::string> rows = LeaderboardRows();
  const std::string cy = "<b>Cy L|0";  // he has typed "<b>" in front of his name
  EXPECT_THAT(rows, UnorderedElementsAre("Ann B|4", "Bo|2", "Dot F|0", cy, "Kim R|0"));
  EXPECT_EQ(rows.at(0), "Ann B|4");
  Tap(longestStreaks);
  EXPECT_EQ(LeaderboardRows().at(0), "Dot F|9");
}

TEST(FriendNames, LastNameIsShortenedToItsInitial) {
  for (auto [lastName, shortName] : {std::pair("Reid", "Mia R"), {" reid", "Mia R"}})
    EXPECT_EQ(Friends::ShortName({.first_name = "Mia", .last_name = lastName}), shortName);
  EXPECT_EQ(Friends::ShortName({.first_name = "梓萱", .last_name = "王"}), "王梓萱");
}

// A child who signed up with a class code has one name, which is stored as both first and last name.
TEST(FriendNames, ChildWithOneNameHasNoInitial) {
  for (const char* lastName : {" ", "Mia"})
    EXPECT_EQ(Friends::ShortName({.first_name = "Mia", .last_name = lastName}), "Mia");
}

TEST_F(FriendsTest, EqualScoresShareARank) {
  Begin();
  Json friendsData = Json::List();
  for (const int stars : {3, 12, 1, 12, 5, 3, 12})
    friendsData.Add(Json::Object({{"first_name", "A"}, {"last_name", " "}, {"seven_days_stars", stars}}));
  AnswerNext("getleaderboarddata", friendsData.Write());
  OpenFriends();
  Tap("LeaderboardsButton");
  EXPECT_THAT(LeaderboardRows(), ElementsAre("A|12", "A|12", "A|12", "A|5", "A|3", "A|3", "4|A|1"));

  const auto board = app->Get<Leaderboards>("leaderboards");
  auto medalOfRow = [&](size_t row) {
    return board->leaderboardContent->Child(row)->Get<LeaderboardRow>()->numberImage->GetPicture();
  };
  EXPECT_TRUE(medalOfRow(2) == board->goldMedal);
  EXPECT_TRUE(medalOfRow(3) == board->silverMedal);
  EXPECT_TRUE(medalOfRow(5) == board->bronzeMedal);
}

// Eve's teacher has closed the leaderboards, but not the secret files.
TEST_F(FriendsTest, ClassIsOnlyHiddenWhereTheTeacherTurnedItOff) {
  Begin("maths", eve, evesClass);
  OpenFriends();
  EXPECT_EQ(backend->ReceivedBodies("getleaderboarddata").size(), 2u) << "one list must be without the class";
  Tap("LeaderboardsButton");
  EXPECT_THAT(LeaderboardRows(), ElementsAre(testing::StartsWith("Eve W|")));
  Tap("SecretFilesButton");
  EXPECT_EQ(files->folderElements.size(), 2u) << "Eve's own folder, and her classmate Fay's";
}

TEST_F(FriendsTest, HiddenClassDoesntAppearIfTheListWithoutItIsMissing) {
  Begin("maths", eve, evesClass);
  OpenFriends();
  button->myFriendsInitialData->filteredLeaderboardData.clear();  // as if the request for this list had failed
  Tap("LeaderboardsButton");
  EXPECT_THAT(LeaderboardRows(), testing::IsEmpty());
}

// --- News

TEST_F(FriendsTest, LikeCountsOnceAndOnlyIfTheBackendAcceptsIt) {
  Begin();
  OpenFriends();
  app->PictureInAllShapes("news");
  const Ref<EventRow> row = feed->content->Child(0)->Get<EventRow>();
  EXPECT_THAT(row->eventInfo->GetText(), testing::StartsWith("Ann B "));

  backend->server.AnswerNext("POST", "/api/likeevent", {.body = "<html>"});
  for (const int likesAfterTap : {0, 1, 1}) {
    app->Tap(row->likeButton);
    app->Wait(0.5);
    EXPECT_EQ(State::GetJsonProperty("eventsLiked", productSection, 0), likesAfterTap);
  }
  EXPECT_EQ(backend->ReceivedBodies("likeevent").size(), 2u);

  TapInDrawer("learnMenuButton");
  EXPECT_EQ(feed->content->ChildCount(), 0u);
  OpenFriends();
  EXPECT_FALSE(feed->content->Child(0)->Get<EventRow>()->likeButton->IsPressable());
}

TEST_F(FriendsTest, ChildsOwnNewsIsInTheSecondPerson) {
  Begin();
  OpenFriendsWithNews(kimsNews);
  EXPECT_THAT(RowsOf(feed->content), ElementsAre("You have done your work|Today|2"));
}

TEST_F(FriendsTest, NewsAboutLearningAgesIsLeftOut) {
  Begin();
  OpenFriendsWithNews("{'tag': 'INCREASEDAGE'}, " + kimsNews);
  EXPECT_EQ(feed->content->ChildCount(), 1u);
}

TEST_F(FriendsTest, NewsCountsAsReadOnceTheChildHasScrolledFarEnough) {
  Begin();
  std::string longNews = kimsNews;
  for (int i = 1; i < 12; ++i) longNews += ", " + kimsNews;
  OpenFriendsWithNews(longNews);

  const float scrollRange = feed->content->Height() - feed->scrollView->object->Height();
  const float farEnough = Newsfeed::newsFlashThreshold;
  for (auto [distance, daysWithNewsRead] : {std::pair(farEnough - 1, 0), {farEnough + 20, 1}}) {
    feed->scrollView->SetVerticalPosition(1 - distance / scrollRange);
    app->Wait(0.1);
    EXPECT_EQ(DaysOf("newsFlash"), daysWithNewsRead);
  }
}

TEST_F(FriendsTest, ChildCanCelebrateTheirOwnNews) {
  Begin();
  OpenFriendsWithNews(kimsNews);
  app->Tap(feed->content->Child(0)->Get<EventRow>()->party);
  app->Wait(1);
  EXPECT_THAT(TextsOn(app->Find("PartyPopup")), HasSubstr("Nice work!"));
}

TEST_F(FriendsTest, NewsNamesItsDay) {
  Begin();
  for (auto [time, label] : {std::pair("2026-03-09 23:59:00", "Yesterday"),
                             {"2026-03-04 00:00:00", "Wednesday"},
                             {"2026-03-03 23:59:59", "3 Mar 2026"}})
    EXPECT_EQ(Newsfeed::DateLabel(time), label);
}

TEST(FriendNews, CanBePutInTheSecondPersonInOtherLanguages) {
  EXPECT_EQ(Newsfeed::InSecondPerson("Ana concluiu o exercício", "Ana", "pt-BR"), "Você completou o exercício");
  EXPECT_EQ(Newsfeed::InSecondPerson("Ana ha alcanzado el nivel", "Ana", "es-ES"), "Has alcanzado el nivel");

  // The backend may send English sentences to a child who uses another language.
  for (auto language : {"pt-BR", "es-ES"})
    EXPECT_EQ(Newsfeed::InSecondPerson("Ana has revised their words", "Ana", language), "You have revised your words");
}

// --- Secret files

TEST_F(FriendsTest, FolderOpensWithItsRecords) {
  Begin();
  OpenFriends();
  const Ref<FolderElement> folder = OpenFolder(ann);
  const std::string annsStreak = "4", kimsStreak = "None yet";
  EXPECT_THAT(TextsOn(folder->recordsContainer), HasSubstr("Streak now|10 Mar 2026|" + annsStreak + "|" + kimsStreak));
  EXPECT_EQ(DaysOf("secretAgent"), 1) << "opening a folder must count towards a badge";
  app->PictureInAllShapes("records");
}

TEST_F(FriendsTest, FolderShowsTheFriendsBadgesInBothDesigns) {
  Begin();
  OpenFriends();
  const Ref<FolderElement> folder = OpenFolder(ann);
  const std::string annsBadges = "|50 stars|100 stars";
  for (const bool hasRedesign : {true, false}) {
    FeatureFlags::SetBadgesRedesignEnabled(hasRedesign);
    app->Tap(folder->badgesTabButton);
    app->Wait(0.2);
    EXPECT_THAT(TextsOn(folder->tabContentsContainer), testing::EndsWith(annsBadges));
    app->PictureInAllShapes(hasRedesign ? "friends-badges" : "friends-older-badges");
    app->Tap(folder->recordsTabButton);
    EXPECT_THAT(TextsOn(folder->tabContentsContainer), testing::Not(HasSubstr("50 stars")));
  }
}

TEST_F(FriendsTest, ClosedFolderReturnsToItsPlace) {
  Begin();
  OpenFriends();
  Tap("SecretFilesButton");
  app->PictureInAllShapes("folders");
  const std::vector<std::string> foldersBefore = RowsOf(files->content);
  EXPECT_THAT(foldersBefore.at(0), testing::StartsWith("Me|"));

  OpenFolder(ann);
  // The first tap closes the folder, and the second one has no effect.
  for (int tap = 0; tap < 2; ++tap) {
    app->TapAt(outsideFolder);
    app->Wait(1.6);
  }
  EXPECT_EQ(RowsOf(files->content), foldersBefore);
  EXPECT_FALSE(files->overlay->object->IsActive());
}

TEST_F(FriendsTest, LeavingThePageClosesItsFolder) {
  Begin();
  OpenFriends();
  const Ref<FolderElement> folder = OpenFolder(kim);
  EXPECT_TRUE(folder->folderBody->IsActive());
  button->mainMenuNavigation->OpenLearningZone();
  app->Wait(1);
  EXPECT_FALSE(folder);
  EXPECT_FALSE(files->overlay->object->ActiveSelf());
  EXPECT_TRUE(files->scrollView->vertical) << "the folders must scroll again";
}

TEST_F(FriendsTest, SecretFileShowsEndedStreakAsZero) {
  Begin();
  OpenFriendsWithAl("'current_streak': 12, 'records': [{'recordID': 'currentStreak', 'date': 86400, 'value': 12}]");
  EXPECT_THAT(TextsOn(OpenFolder(al)->recordsContainer), HasSubstr("Streak now|2 Jan 1970|0|"));
}

TEST_F(FriendsTest, RecordsListScrollsBackToTheTop) {
  Begin();
  std::string records;
  for (int i = 0; i < 20; ++i) records += "{'recordID': 'longestStreak', 'date': 86400, 'value': 6},";
  records.pop_back();
  OpenFriendsWithAl("'records': [" + records + "]");
  const Ref<FolderElement> folder = OpenFolder(al);
  const Ref<ScrollView> list = folder->recordsContainer->Get<SecretFilesRecordTab>()->scrollView;
  list->SetVerticalPosition(0);
  EXPECT_NEAR(list->Position().y, 0, 0.01);
  for (const auto& tab : {folder->badgesTabButton, folder->recordsTabButton}) app->Tap(tab);
  EXPECT_NEAR(list->Position().y, 1, 0.01);
}

TEST_F(FriendsTest, DoubleTapLeavesFolderOpen) {
  Begin();
  OpenFriends();
  Tap("SecretFilesButton");
  const Ref<FolderElement> folder = files->folderElements.at(0);
  app->Tap(folder->folderFront);
  app->Wait(0.2);
  app->TapAt(outsideFolder);  // where the folder was before it opened
  app->Wait(3.1);
  EXPECT_TRUE(folder->folderBody->IsActive());
}

TEST_F(FriendsTest, InvalidRecordsOfAFriendAreSkippedAndLogged) {
  const std::string unknownRecord = "{'recordID': 'oddRecord', 'date': 1, 'value': 1}";
  const std::string impossibleDate = "{'recordID': 'currentStreak', 'date': 9000000000000000000, 'value': 1}";
  const std::string validRecord = "{'recordID': 'longestStreak', 'date': 86400, 'value': 6}";
  Begin();
  OpenFriendsWithAl("'records': [" + unknownRecord + "," + impossibleDate + "," + validRecord + "]");
  EXPECT_EQ(TextsOn(OpenFolder(al)->recordsContainer), "Record|Date|Al|Me|Longest streak|2 Jan 1970|6|None yet");
  EXPECT_TRUE(WasLogged("oddRecord"));
}

TEST_F(FriendsTest, OnlyKnownBadgesThatAFriendHasEarnedAreShown) {
  const std::string unknownBadge = "{'id': 9999, 'achieved': 'x'}";
  const std::string badgeEarnedTwice = "{'id': 1, 'achievedHistory': ['a', 'b']}";
  const std::string badgeNotEarnedYet = "{'id': 2}";
  Begin();
  OpenFriendsWithAl("'badges': [" + unknownBadge + "," + badgeEarnedTwice + "," + badgeNotEarnedYet + "]");
  const Ref<FolderElement> folder = OpenFolder(al);
  FeatureFlags::SetBadgesRedesignEnabled(false);
  app->Tap(folder->badgesTabButton);

  const auto tab = folder->badgesContainer->Get<SecretFilesBadgesTab>();
  EXPECT_EQ(TextsOn(tab->grid), "50 stars");
  const Ref<SceneObject> badge = tab->grid->Child(1);  // after the template
  const size_t partsOfBadgeEarnedOnce = tab->badgeTemplate->ChildCount();
  EXPECT_EQ(badge->ChildCount(), partsOfBadgeEarnedOnce + 1) << "the picture must be there twice";
  EXPECT_TRUE(WasLogged("9999"));
}

TEST_F(FriendsTest, ARobotWearsItsPartsAndColours) {
  const std::string yellowPaint = "'3'", redPaint = "'red'";  // a paint is stored by its number or its name
  const auto tab = OpenPetOf("maths", "{'currentPet': 'robotHeadTwo', 'robotHeadColour': " + yellowPaint +
                                          ", 'accessoryIsOnScreen': {'bodyParts1': " + redPaint +
                                          ", 'topHat': true, 'oddHat': true}}");
  ASSERT_EQ(tab->petPosition->ChildCount(), 1u);
  const Ref<PetView> robot = tab->object->GetInSubtree<PetView>();
  const Color yellow = Color::Hex(0xFDB912);
  const Color red = Color::Hex(0xDC3737);
  EXPECT_EQ(robot->layerTwo->GetColor(), yellow);
  EXPECT_EQ(robot->robotBodyPosition->Find("layerTwo")->Get<Image>()->GetColor(), red);
  EXPECT_TRUE(robot->object->Find("anchors/TopHat/topHat"));
  EXPECT_TRUE(WasLogged("oddHat")) << "the app doesn't know this hat";
}

TEST_F(FriendsTest, OtherPetsGetNoRobotParts) {
  const auto tab =
      OpenPetOf("maths", "{'currentPet': 'PetCat', 'accessoryIsOnScreen': {'bodyParts1': 1, 'topHat': true}}");
  const Ref<PetView> cat = tab->object->GetInSubtree<PetView>();
  EXPECT_EQ(cat->robotBodyPosition->ChildCount(), 0u);
  EXPECT_TRUE(cat->object->Find("anchors/TopHat/topHat"));
}

TEST_F(FriendsTest, ThePandaWearsItsBelt) {
  const auto tab = OpenPetOf("tables", "{'accessoryIsOnScreen': {'redBelt': true}}");
  EXPECT_TRUE(tab->object->GetInSubtree<PetView>()->object->Find("anchors/Belt/redBelt"));
}

// The friend's wizard has a hat and a cauldron. The staff was taken off, and the broom's value is invalid.
TEST_F(FriendsTest, WizardWearsWhatTheFriendHasPutOn) {
  const std::string secondWizard = "C2";
  const auto tab = OpenPetOf("spell", "{'currentWizard': '" + secondWizard +
                                          "', 'accessoryIsOnScreen':"
                                          " {'wizardHat': true, 'cauldron': true, 'broom': 1, 'magicStaff': false}}");
  const auto wizards = tab->object->GetAllInSubtree<WizardView>();
  ASSERT_EQ(wizards.size(), 1u);
  const Picture onlyWithHat = Wizard::FromKey(secondWizard).Sprite("Hat");
  EXPECT_TRUE(wizards[0]->wizardImage->GetPicture() == onlyWithHat);
  EXPECT_TRUE(tab->cauldronPosition->IsActive());
}

TEST_F(FriendsTest, ThePassportOpensAtTheFriendsFirstStamp) {
  const std::string visit = fmt::format("{{'date': {}}}", ToUnixSeconds(MakeDateTime(2026, 1, 5)));
  const auto tab = OpenPetOf("english", "{'countriesVisited': {'japan': " + visit + ", 'france': " + visit + "}}");
  auto slotOf = [&](const char* country) { return tab->passport->FindStamp(country); };
  EXPECT_FALSE(slotOf("canada")->IsActive()) << "the first page has no stamps";
  EXPECT_TRUE(slotOf("france")->Find("Stamp")->IsActive());
  EXPECT_FALSE(slotOf("japan")->IsActive()) << "this stamp is on a later page";
  EXPECT_THAT(TextsOn(slotOf("france")), HasSubstr("5/1/2026"));
}
