// The app's constants. Values that depend on the installation or on today's date are functions.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "core/Deployment.h"
#include "engine/values/DateTime.h"

namespace Constants {

// --- IDs, as used in stored records
enum Product : int { MATHS = 1, ENGLISH = 2, TABLES = 3, SPELL = 4 };
enum ConceptTypeId : int { Standard = 1, Custom = 2, Inactive = 3, AssignmentOnly = 4 };
enum UserTypes : int {
  SuperUser = 1,
  Admin,
  Teacher,
  Student,
  Parent,
  HomeUser,
  LeadTeacher,
  UnverifiedTeacher,
  Coach,
  SuperCoach,
  SiteAdmin,
  AcctAdmin,
  MultiAcctAdmin
};

enum class Region { UK, US };
enum class ConceptType { Paged, Scrolling };
enum class Season { None, Christmas, Easter, GuyFawkes, Halloween, Summer };

// --- Products, countries, regions
extern const std::map<int, std::string> productStrings;  // "KelvraMaths"
inline constexpr char kelvraMathsUSAProductName[] = "KelvraMath";
extern const std::map<int, std::string> bundleIds;
// "ni" is "NorthernIreland", as in the term "labelCountryNorthernIreland".
extern const std::map<std::string, std::string> countryCodeAndName;
extern const std::vector<std::string> validRegionStrings;

// --- Addresses of an environment: Constants::usQa().graphQLUrl
struct Addresses {
  std::string url, connectivityUrl, graphQLUrl, ssoUrl, studentSsoUrl, authSsoUrl;
};
Addresses local();
Addresses dev();
Addresses staging();
Addresses qa();
Addresses production();
Addresses usDev();
Addresses usStaging();
Addresses usQa();
Addresses usProduction();
inline std::string localUrl() { return local().url; }

std::string usBaseUrl();  // the bare US domain

// --- Web pages
std::string teacherSignupUrl();
std::string usTeacherSignupUrl();
std::string teacherLoginUrl();
std::string usTeacherLoginUrl();
std::string parentLoginUrl();
std::string usParentLoginUrl();
std::string passwordResetUrl();
std::string usPasswordResetUrl();
std::string privacyPolicyUrl();
std::string privacyPolicyUrlUS();
std::string termsAndConditionsUrl();
std::string termsAndConditionsUrlUS();
std::string userLocationCloudFront();
std::string userLocationCloudFrontPreprod();

// --- Content buckets, either live or test, depending on the build settings. Append "/" and an object's key.
std::string TTSBucket();         // speech for questions
std::string TTSBucketSpell();    // the same, for the spelling product
std::string TTSConceptBucket();  // speech for concept pages
std::string ConceptBucket();     // concept documents, pictures, glossaries

// Every key in ConceptBucket() starts with one of these folders.
inline constexpr char conceptVersion[] = "2.8";          // scrolling pages
inline constexpr char conceptVersionFallback[] = "1.5";  // paged explanations

// --- Routes of deep links
inline constexpr char deepLinkParentSsoLogin[] = "parentssologin";
inline constexpr char deepLinkStudentSsoLogin[] = "studentssologin";
inline constexpr char deepLinkSwitchApp[] = "switchapp";
inline constexpr char deepLinkAccountDeletion[] = "accountdeletion";
inline constexpr char deepLinkClassCode[] = "classcode";

// --- Dates
inline constexpr char questionDatabaseUpdateTime[] = "2025-11-20 10:00:00";
inline constexpr char badgeUpdateTime[] = "2022-03-24 13:00:00";

inline constexpr int halloweenSeasonStartDay = 10, halloweenSeasonStartMonth = 10;
inline constexpr int halloweenSeasonEndDay = 4, halloweenSeasonEndMonth = 11;
inline constexpr int guyFawkesSeasonStartDay = 25, guyFawkesSeasonStartMonth = 10;
inline constexpr int guyFawkesSeasonEndDay = 20, guyFawkesSeasonEndMonth = 11;
inline constexpr int christmasSeasonStartDay = 24, christmasSeasonStartMonth = 11;
inline constexpr int christmasSeasonEndDay = 6, christmasSeasonEndMonth = 1;
inline constexpr int easterSeasonStartDay = 20, easterSeasonStartMonth = 3;
inline constexpr int easterSeasonEndDay = 4, easterSeasonEndMonth = 5;
inline constexpr int summerSeasonStartDay = 21, summerSeasonStartMonth = 6;
inline constexpr int summerSeasonEndDay = 5, summerSeasonEndMonth = 9;

// The dates of this year's seasonal challenges, each at 0:00.
DateTime SpringChallengeStartDate();
DateTime SpringChallengeFirstReminderEndDate();
DateTime SpringChallengeRegistrationEndDate();
DateTime SpringChallengeEndDate();
DateTime SpringChallengePrizeEndDate();
DateTime SummerChallengeStartDate();
DateTime SummerChallengeFirstReminderEndDate();
DateTime SummerChallengeRegistrationEndDate();
DateTime SummerChallengeEndDate();
DateTime SummerChallengePrizeEndDate();

// --- Thresholds and counts
inline constexpr int numberOfSecondsBeforeStudentIsLoggedOut = 60;
inline constexpr int dailyHealthyUsageStarLimit = 200;
inline constexpr float autoReadThreshold = 8.5f;  // sample questions are read aloud if the first isn't above this age
inline constexpr float naturalMoveTime = 0.5f;    // seconds; the longest that DONaturalMove and similar moves take
inline constexpr int tablesLevelMultiplier = 50;  // stars per times-tables belt
inline constexpr int tablesLevelAddition = 10;
inline constexpr int questionOnlyAssignmentQuestionCount = 10;
inline constexpr int questionOnlyAssignmentStartingQuestionNumber = 6;

// --- Markup in text
inline constexpr char fractionRegex[] = R"({{(.*?)\/(.*?)}})";
inline constexpr char powerRegex[] = R"(\^(\{(.*?)\}|.))";
inline constexpr char latexSpecifier[] = R"(\latex)";

// --- Names
inline constexpr char development[] = "Development";
inline constexpr char testGroupA[] = "oldAssessment";
inline constexpr char testGroupB[] = "newAssessment";

// Tweens that keep running when a change of scene stops all others.
std::vector<std::string> ExcludedAnimations();

// The key and the initialisation vector that encrypt stored names.
std::string encryptionKey();
std::string encryptionIV();

}  // namespace Constants
