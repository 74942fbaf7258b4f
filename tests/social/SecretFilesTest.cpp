// Tests the folders with friends' records, badges and pets.
#include "FriendsFixture.h"
#include "core/helpers/CollectionExtensions.h"
#include "rewards/wizard/WizardView.h"
#include "social/files/FolderElement.h"
#include "social/files/SecretFilesBadges.h"
#include "social/files/SecretFilesPetTab.h"
#include "social/files/SecretFilesRecordTab.h"
#include "state/FeatureFlags.h"

using testing::HasSubstr;

class SecretFilesTest : public FriendsFixture {
 protected:
  static constexpr int ann = 102;
  static constexpr int al = 1;  // a friend whose data comes from the test
  const Vec2 outsideFolder = {20, 20};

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
  bool WasLogged(const std::string& text) {
    return std::ranges::any_of(app->log, [&](const std::string& line) { return line.contains(text); });
  }
};

TEST_F(SecretFilesTest, FolderOpensWithItsRecords) {
  Begin();
  OpenFriends();
  const Ref<FolderElement> folder = OpenFolder(ann);
  const std::string annsStreak = "4", kimsStreak = "None yet";
  EXPECT_THAT(TextsOn(folder->recordsContainer), HasSubstr("Streak now|10 Mar 2026|" + annsStreak + "|" + kimsStreak));
  EXPECT_EQ(DaysOf("secretAgent"), 1) << "opening a folder must count towards a badge";
  app->PictureInAllShapes("records");
}

TEST_F(SecretFilesTest, ClosedFolderReturnsToItsPlace) {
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

TEST_F(SecretFilesTest, LeavingThePageClosesItsFolder) {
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

TEST_F(SecretFilesTest, DoubleTapLeavesFolderOpen) {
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

// --- Records

TEST_F(SecretFilesTest, SecretFileShowsEndedStreakAsZero) {
  Begin();
  OpenFriendsWithAl("'current_streak': 12, 'records': [{'recordID': 'currentStreak', 'date': 86400, 'value': 12}]");
  EXPECT_THAT(TextsOn(OpenFolder(al)->recordsContainer), HasSubstr("Streak now|2 Jan 1970|0|"));
}

TEST_F(SecretFilesTest, RecordsListScrollsBackToTheTop) {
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

TEST_F(SecretFilesTest, InvalidRecordsOfAFriendAreSkippedAndLogged) {
  const std::string unknownRecord = "{'recordID': 'oddRecord', 'date': 1, 'value': 1}";
  const std::string impossibleDate = "{'recordID': 'currentStreak', 'date': 9000000000000000000, 'value': 1}";
  const std::string validRecord = "{'recordID': 'longestStreak', 'date': 86400, 'value': 6}";
  Begin();
  OpenFriendsWithAl("'records': [" + unknownRecord + "," + impossibleDate + "," + validRecord + "]");
  EXPECT_EQ(TextsOn(OpenFolder(al)->recordsContainer), "Record|Date|Al|Me|Longest streak|2 Jan 1970|6|None yet");
  EXPECT_TRUE(WasLogged("oddRecord"));
}

// --- Badges

TEST_F(SecretFilesTest, FolderShowsTheFriendsBadgesInBothDesigns) {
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

TEST_F(SecretFilesTest, OnlyKnownBadgesThatAFriendHasEarnedAreShown) {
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

// --- Pets, wizards and passports

TEST_F(SecretFilesTest, ARobotWearsItsPartsAndColours) {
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

TEST_F(SecretFilesTest, OtherPetsGetNoRobotParts) {
  const auto tab =
      OpenPetOf("maths", "{'currentPet': 'PetCat', 'accessoryIsOnScreen': {'bodyParts1': 1, 'topHat': true}}");
  const Ref<PetView> cat = tab->object->GetInSubtree<PetView>();
  EXPECT_EQ(cat->robotBodyPosition->ChildCount(), 0u);
  EXPECT_TRUE(cat->object->Find("anchors/TopHat/topHat"));
}

TEST_F(SecretFilesTest, ThePandaWearsItsBelt) {
  const auto tab = OpenPetOf("tables", "{'accessoryIsOnScreen': {'redBelt': true}}");
  EXPECT_TRUE(tab->object->GetInSubtree<PetView>()->object->Find("anchors/Belt/redBelt"));
}

// The friend's wizard has a hat and a cauldron. The staff was taken off, and the broom's value is invalid.
TEST_F(SecretFilesTest, WizardWearsWhatTheFriendHasPutOn) {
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

TEST_F(SecretFilesTest, ThePassportOpensAtTheFriendsFirstStamp) {
  const std::string visit = fmt::format("{{'date': {}}}", ToUnixSeconds(MakeDateTime(2026, 1, 5)));
  const auto tab = OpenPetOf("english", "{'countriesVisited': {'japan': " + visit + ", 'france': " + visit + "}}");
  auto slotOf = [&](const char* country) { return tab->passport->FindStamp(country); };
  EXPECT_FALSE(slotOf("canada")->IsActive()) << "the first page has no stamps";
  EXPECT_TRUE(slotOf("france")->Find("Stamp")->IsActive());
  EXPECT_FALSE(slotOf("japan")->IsActive()) << "this stamp is on a later page";
  EXPECT_THAT(TextsOn(slotOf("france")), HasSubstr("5/1/2026"));
}
