// Checks the shipped texts: every term has one, with the placeholders that the screens replace.
#include <gtest/gtest.h>

#include <filesystem>
#include <map>
#include <set>

#include "engine/storage/Files.h"
#include "engine/values/Chars.h"
#include "engine/values/Pattern.h"
#include "engine/values/culture/Culture.h"
#include "localisation/ILocalizationManager.h"
#include "localisation/SubjectName.h"
#include "localisation/Terms.h"
#include "localisation/TextTable.h"
#include "support/EnglishTexts.h"

namespace {

TextTable EnglishTexts() { return ParseTextTable(ReadTextsFolder("en-GB").value()); }

std::vector<std::string> AllTerms() {
  std::string file = Files::Read("content/texts/terms.txt").value();
  std::vector<std::string_view> lines = LinesWithoutComments(file);
  return {lines.begin(), lines.end()};
}

// Returns labelA and labelB for "label{A,B}".
std::vector<std::string> ExpandNames(const std::string& names) {
  const size_t open = names.find('{');
  const size_t close = names.find('}');
  if (open == names.npos) return {names};
  const std::string before = names.substr(0, open);
  const std::string choices = names.substr(open + 1, close - open - 1);
  const std::string after = names.substr(close + 1);
  std::vector<std::string> all;
  for (const std::string& choice : Chars::Split(choices, ",")) all.push_back(before + choice + after);
  return all;
}

// Returns one placeholder of each kind, sorted: "%d %s".
std::string MarkersOf(const std::string& text) {
  static const Pattern marker("%([1-9][sd]?|[a-z][1-9]?)");
  std::set<std::string> found;
  for (const auto& match : marker.FindAll(text)) found.insert(match.text);
  return Chars::Join({found.begin(), found.end()}, " ");
}

// The placeholders in a text, and the terms whose texts have exactly these. "label{A,B}" means labelA and labelB.
const std::vector<std::pair<std::string, std::string>> termsByMarkers = {
    {"%s",
     "messageHi messageLogOutNoParentAccount messageTableMastered messageYoureOnAXDayStreak "
     "messageYouDidntKelvraYesterday questionAdd{,Apos,Ed,Er,Est,Ing,Pl} question{MazeSpell,Syl,WPop,WS} "
     "titleResults{Amazing,Great,Super,GreatEffort,TryAgain}User messageTryQuestionsAgain messageCompletedLastLesson "
     "labelTimesTable labelXTable labelXSeconds learningZoneIncomplete{Pet,Coach,Robot,Panda} learningZoneNoSouvenirs "
     "learningZoneWizardLevelOne messageTargetNeedsCalculating messageStudentOverusing messageDefaultNoTarget{,2} "
     "titleEnterDateOfBirth messageEnterDateOfBirth labelHowConfidentAreYouInX WalkthroughWelcome "
     "messageOfflineWorkingWarning messageLastWorkDone messageNoWorkOnThisDevice messageDownloadContentOptional "
     "messageContinueTo{Link,SSO} messageAreYouSureYouWantToSignOutCompletely "
     "messageXIsAreadyTakenPleaseChooseADifferentName messageThisIsYourBadge messageBuyReward messageXLocked "
     "messageMustBeInGreenZoneToUnlockX messageFriendsSectionLocked "
     "messageAdvent{FutureDoor,MathsMissedDoorOfferPurchase,EnglishMissedDoorOfferPurchase,MissedDoorNotEnoughStars,"
     "FirstKelvraMathsDoor} messageYouHaventEarnedEnoughStars messageBeltLockedByStars "
     "messageStarsRequiredTo{BuyJukebox,TurnJukeboxOn,BuySong} messageOfferJukeboxForPurchase messageTravelToBuySong "
     "travels{TravelToX,TravelToXToBuy,WelcomeToX,NeedXStarsForSouvenir} messageMustComplete{PU,New}OrXADayFirst "
     "messageYouMustDoYourXADayFirst labelWinUpToXStars crosswordGameOver wordSearchGameOverFoundOneWord "
     "labelFoundXWords labelEarnedXPoints labelCollectedXStars labelWellDoneX titleExplosionGameLevelReached "
     "bestLevelOnOperand feedMeXCarrots messageAccountDeletionConfirmation{Parent,Student} "
     "messageNoParentAccountLinked addToExistingAccount messageSuccessfullyLinkedAccount messageSeasonalChallenge "
     "messageAppModeTooltip "
     "settingsInfoHealthyUsageLimit messageYouSavedYourStreak messageNeedPinOrMoreStarsFor{Green,Amber}"},
    {"%d",
     "titleSampleContentResults exerciseIntro{XADay,Assessment,TrickyQuestions}Title "
     "exerciseIntroTrickyQuestionsTitleMax labelYouHaveStarsToSpend messageBaselineExercisesRemaining "
     "messageDoNextActivityToKeepStreak labelSaversLeft titleYouHaveStreakSavers labelAddedOnDay titleYouveEarnedStars "
     "messageYourNewBestLevel badgeAchievedOn"},
    {"%d %s", "exerciseIntroSampleQuestionsTitle messageTargetInRedZone{,Singular}"},
    {"%d1 %d2", "titleResultsBaseline{StepLeft,StepsLeft,ManyStepsLeft}"},
    {"%s1", "messageStarsRequiredTo{BuySong,TurnJukeboxOn}Robot"},
    {"%s1 %s2",
     "labelAgreeToTermsAndPrivacyPolicy messageSpendStarsToActivateJukebox messageOfferSongForPurchaseRobot "
     "messageTargetInGreenZone{Alt,FriendsAlt}"},
    {"%d %s1 %s2", "messageTargetInAmberZone{Alt,SingularAlt,FriendsAlt,FriendsSingularAlt}"},
    {"%s1 %s2 %s3", "messageOfferSongForPurchase"},
    {"%1s", "wizardPotion{Rarity,Type,Uses} wizardCantUseStaff"},
    {"%1s %2s",
     "messageWouldYouLikeToBuyReplenishable{,Bubble,Candle} wizardTransform wizardBuyAccessory "
     "travelsNeedXStarsToTravel"},
    {"%1s %2s %3s", "wizardMixPotions travelsTravelToXMessage travelsBuySouvenirMessage"},
    {"%n", "labelQuestionNumber"},
    {"%x %y", "labelXOutOfY{,Days}"},
    {"%1 %2", "muddleAgeDependentDescription"},
    {"%s %w", "wordSearchGameOver"},
    {"%w", "wordSearchGameOverSingular spacemanFailure"},
    {"%p %s", "messageDefaultNoTargetPet"},
    {"%p", "myFriendsStarsAllTimeMessage badge{Spring,Summer}ChallengeUnregistered"},
    {"%c %d", "avatarMessageChallenge{Register,RegisterReminder,Progress,Halfway,Reminder}"},
    {"%e %p %s", "badgeChallengeStarsProgress"},
    {"%d %e %p %s", "badgeChallengeStarsAndDaysProgress"},
    {"%b", "messageEarnXBadgeBeforeThisOne"},
};

}  // namespace

// The concepts of the 12 times tables have the IDs 1 to 12, or 401 to 412 in Brazil and Portugal.
TEST(TopicNames, OnlyThePackagedTablesAreNamedByNumber) {
  UseEnglishTexts();
  const int productBefore = std::exchange(BuildSettings::Instance->productId, Constants::TABLES);
  for (auto [id, name] : {std::pair(7, "7 times table"), {412, "12 times table"}, {225, "Friday quiz"}}) {
    EXPECT_EQ(TopicName(id, "Friday quiz"), name);
  }
  BuildSettings::Instance->productId = productBefore;
}

TEST(Terms, AllHaveAnEnglishText) {
  TextTable english = EnglishTexts();
  std::vector<std::string> terms = AllTerms();
  for (const std::string& term : terms) EXPECT_FALSE(english[term].empty()) << term;
}

// The app puts the names of some terms together while it runs, such as "songTitle" and the name of a song, so the
// compiler doesn't notice if one of them is deleted.
TEST(Terms, AreNotDeletedByMistake) {
  constexpr size_t fewestTerms = 2882;
  EXPECT_GE(AllTerms().size(), fewestTerms) << "if you have deleted unused terms, change the number";
}

TEST(Terms, HaveThePlaceholdersThatScreensReplace) {
  TextTable english = EnglishTexts();
  for (const auto& [markers, names] : termsByMarkers) {
    for (const std::string& namesWithBraces : Chars::Split(names, " ")) {  // "label{A,B}"
      for (const std::string& name : ExpandNames(namesWithBraces)) EXPECT_EQ(MarkersOf(english[name]), markers) << name;
    }
  }
}

// The app searches the lower-case sentence for these words, to turn them into links.
TEST(Terms, LinkedWordsCanBeFound) {
  TextTable english = EnglishTexts();
  std::string terms = english["labelTerms"];
  std::string privacy = english["labelPrivacy"];
  const std::string charactersWithAMeaning = ".?*+|()[]{}^$\\";  // in a search pattern
  EXPECT_EQ((terms + privacy).find_first_of(charactersWithAMeaning), std::string::npos);
  EXPECT_FALSE(terms.contains(privacy) || privacy.contains(terms));
}

// The screens replace %p with the subject, and %d with the day on which the child earned the badge. A seasonal
// challenge also says how many stars it needs (%s, or %d in HowToEarn), and some need a number of days in a row (%t).
TEST(Terms, BadgesHaveAllTheirTexts) {
  TextTable english = EnglishTexts();
  static const Pattern anyBadgeText("^(badge.*[a-z0-9])(Name|Unachieved|Achieved|Earned|HowToEarn)$");
  static const Pattern seasonalChallenge("(Spring|Summer|Autumn)Challenge");
  static const Pattern needsDaysInARow("(Spring|Summer)Challenge\\d{4}$");  // but not its steps, such as 250 stars
  std::set<std::string> badges;
  for (const std::string& term : AllTerms()) {
    const auto match = anyBadgeText.Find(term);
    if (match) badges.insert((*match)[1]);
  }
  constexpr size_t badgeCount = 249;
  EXPECT_EQ(badges.size(), badgeCount) << "if you have added a badge, change the number";
  for (const std::string& badge : badges) {
    bool isChallenge = seasonalChallenge.IsFoundIn(badge);
    EXPECT_FALSE(english[badge + "Name"].empty()) << badge;
    EXPECT_FALSE(english[badge + "Unachieved"].empty()) << badge;
    const std::string starsAndDays = needsDaysInARow.IsFoundIn(badge) ? "%s %t" : "%s";
    EXPECT_EQ(MarkersOf(english[badge + "Unachieved"]), isChallenge ? starsAndDays : "") << badge;
    EXPECT_FALSE(english[badge + "Achieved"].empty()) << badge;
    EXPECT_EQ(MarkersOf(english[badge + "Earned"]), "%d %p") << badge;
    EXPECT_EQ(MarkersOf(english[badge + "HowToEarn"]), isChallenge ? "%d %p" : "%p") << badge;
  }
}

// It's easy to forget the American text when you change the English one.
TEST(Terms, AmericanTextsMatchTheBritishOnes) {
  const TextTable english = EnglishTexts();
  const TextTable american = ParseTextTable(ReadTextsFolder("en-US").value());
  static const Pattern british("colour|practis|programme|travell|\\bgrey|\\bmaths\\b|\\bspelt\\b");
  for (const auto& [term, text] : american) {
    const std::string& original = english.at(term);
    EXPECT_FALSE(british.IsFoundIn(Culture::Invariant().Lower(text))) << term << ": " << text;
    EXPECT_EQ(MarkersOf(text), MarkersOf(original)) << term;

    // A text that was changed in only one of the two has few words in common with the other.
    const std::vector<std::string> words = Chars::Split(original, " ");
    const auto commonWords = std::ranges::count_if(words, [&](const std::string& word) { return text.contains(word); });
    const bool isShort = words.size() < 5;
    EXPECT_TRUE(isShort || commonWords * 2 >= std::ssize(words)) << term << ": " << text;
  }
}

TEST(Terms, UsedInLayoutFilesExist) {
  TextTable english = EnglishTexts();
  static const Pattern termAttribute("\\bterm=\"([^\"{]*)\"");
  for (const auto& file : std::filesystem::recursive_directory_iterator("src")) {
    if (file.path().extension() != ".xml") continue;
    const std::string layout = Files::Read(file.path()).value();
    for (const auto& match : termAttribute.FindAll(layout)) {
      EXPECT_FALSE(english[match[1]].empty()) << file.path() << ": " << match[1];
    }
  }
}
