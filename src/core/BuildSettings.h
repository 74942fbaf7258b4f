// The settings of a build: product, version, addresses and developer switches.
//
//   if (BuildSettings::Instance->enableGamesAccess) …
//
// Until a file from content/settings/ is read, the settings are those of a development build of the maths app. Tests
// change the product while they run, so don't cache anything that depends on it.
#pragma once

#include <filesystem>
#include <string>

#include "engine/values/Decimal.h"
#include "engine/values/Members.h"

namespace Constants {
struct Addresses;
}

struct BuildSettings {
  struct Shared {
    BuildSettings* operator->() const;
    BuildSettings& operator*() const { return *operator->(); }
  };
  static constexpr Shared Instance{};

  static bool IsCurrentProduct(int id) { return Instance->productId == id; }  // IsCurrentProduct(Constants::TABLES)

  // Reads a settings file. Throws if it is missing or has unknown names, because the defaults have the developer
  // switches on.
  static BuildSettings Read(const std::filesystem::path& file);

  BuildSettings();

  void UseBackend(const Constants::Addresses& addresses);

  // --- Product and versions
  int productId = 1;  // 1 maths, 2 english, 3 times tables, 4 spelling
  std::string appVersionMaths = "7.8.0";
  std::string appVersionEnglish = "2.8.0";
  std::string appVersionTables = "4.8.0";
  std::string appVersionSpell = "2.8.0";
  std::string buildProduct = "kelvramaths";
  enum class AndroidBuildTarget { GooglePlay, Amazon, LearnPad } androidBuildTarget = AndroidBuildTarget::GooglePlay;

  // --- Addresses of the chosen environment, initially UK production. UseBackend changes them.
  std::string internetConnectivityUrl, baseUrl, graphQLUrl, ssoUrl, studentSsoUrl, authSsoUrl;

  // --- Paths of the backend's operations, relative to `baseUrl`
  std::string assignAddedExtra = "assignaddedextra";
  std::string assignParent = "assignparent";
  std::string authenticateParent = "authenticateparent";
  std::string authenticateStudent = "authenticatestudent";
  std::string checkDatabase = "checkdatabase";
  std::string checkReassessment = "checkreassessment";
  std::string checkUsername = "checkusername";
  std::string getAREs = "getares";
  std::string getAddedExtras = "getaddedextras";
  std::string getAvailableGoals = "getavailablegoals";
  std::string getConcepts = "getconcepts";
  std::string getConversationalMessages = "getconversationalmessages";
  std::string getCountries = "getcountries";
  std::string getDetailsFromClassCode = "getdetailsfromclasscode";
  std::string getEvents = "getevents";
  std::string getInitialData = "getinitialdata";
  std::string getLeaderboardData = "getleaderboarddata";
  std::string getQuestions = "getquestions";
  std::string getSchools = "getschools";
  std::string getUnreadMessagesCount = "getunreadmessagescount";
  std::string getUsersGoal = "getusersgoal";
  std::string getUsersGoalsByProduct = "getusersgoalsbyproduct";
  std::string likeEvent = "likeevent";
  std::string recordEvent = "recordevent";
  std::string recordExerciseAttempt = "recordexerciseattempt";
  std::string recordQuestionAttempts = "recordquestionattempts";
  std::string registerHomeStudent = "registerhomestudent";
  std::string registerParent = "registerparent";
  std::string registerSchoolStudent = "registerschoolstudent";
  std::string removeAddedExtra = "removeaddedextra";
  std::string removeUserGoal = "removeusergoal";
  std::string reportQuestion = "reportquestion";
  std::string reportTopic = "reporttopic";
  std::string sendMessage = "sendmessage";
  std::string setReassessment = "setreassessment";
  std::string setUserGoal = "setusergoal";
  std::string unlockAdult = "unlockadult";
  std::string unlockByPin = "unlockadultbypin";
  std::string updateMessage = "updatemessage";
  std::string updateMySettings = "updatemysettings";
  std::string updateStudent = "updatestudent";
  std::string updateRewardStatus = "updaterewardstatus";
  std::string topicFeedback = "topicfeedback";
  std::string getGrowthBookFeatureEnabled = "getgrowthbookfeatureenabled";

  // --- Switches. Some of them lift a restriction, so that developers can get everywhere.
  bool bypassUpdateStudentCalls = false;  // saving doesn't send the child's document to the backend
  bool disableWalkthroughs = false;
  bool enableABTestingDebugLabel = false;
  bool displayConceptBounds = false;
  bool enableAccessCodes = true;   // sign-in starts with "AccessCodeLogin"
  bool enableAllPotions = true;    // mixing potions doesn't use them up
  bool enableAllSouvenirs = true;  // all souvenirs count as bought
  bool enableCheatButton = true;
  bool enableGamesAccess = true;    // games are never locked
  bool forceLocalLogin = true;      // signs in with the data on the device, not through the backend
  bool enableMyPagesAccess = true;  // the friends area is never locked
  bool enableCollectStars = true;   // results always offer stars
  bool forceOfflineWorking = false;
  bool enableParentalGateBypass = true;  // skips the adult checks, but only if isDevelopmentEnabled is set
  bool enableQuestionAndConceptDebugLabel = true;
  bool enableQuestionTester = true;
  bool enableDevConcepts = true;  // concept documents come from the folder "review/"
  bool enableSceneSelector = true;
  bool enableTestDateForAccessories = true;  // seasons depend on the test date below
  bool enableBadgeRedesign = false;
  bool isDevelopmentEnabled = true;  // the stored setting "server" chooses the backend, and debug details are shown
  bool logCurrentState = true;
  bool logExerciseScheduling = true;
  bool logNetworkCalls = true;
  bool logRemoteConfig = true;
  bool sampleQuestionsBuild = false;
  bool previewExtrasBuild = false;
  Decimal earlyYearGamesThreshold = Decimal(8.5);  // above this learning age, the explosion games last longer
  int testDayToUseForAccessories = 1;
  int testMonthToUseForAccessories = 1;
  bool enableBuildDateDebugLabel = false;
  std::string buildDate;
  bool useTestBuckets = false;
  bool ignoreConceptFeedback = false;

  RECORD(productId, appVersionMaths, appVersionEnglish, appVersionTables, appVersionSpell, buildProduct,
         androidBuildTarget, internetConnectivityUrl, baseUrl, graphQLUrl, ssoUrl, studentSsoUrl, authSsoUrl,
         assignAddedExtra, assignParent, authenticateParent, authenticateStudent, checkDatabase, checkReassessment,
         checkUsername, getAREs, getAddedExtras, getAvailableGoals, getConcepts, getConversationalMessages,
         getCountries, getDetailsFromClassCode, getEvents, getInitialData, getLeaderboardData, getQuestions, getSchools,
         getUnreadMessagesCount, getUsersGoal, getUsersGoalsByProduct, likeEvent, recordEvent, recordExerciseAttempt,
         recordQuestionAttempts, registerHomeStudent, registerParent, registerSchoolStudent, removeAddedExtra,
         removeUserGoal, reportQuestion, reportTopic, sendMessage, setReassessment, setUserGoal, unlockAdult,
         unlockByPin, updateMessage, updateMySettings, updateStudent, updateRewardStatus, topicFeedback,
         getGrowthBookFeatureEnabled, bypassUpdateStudentCalls, disableWalkthroughs, enableABTestingDebugLabel,
         displayConceptBounds, enableAccessCodes, enableAllPotions, enableAllSouvenirs, enableCheatButton,
         enableGamesAccess, forceLocalLogin, enableMyPagesAccess, enableCollectStars, forceOfflineWorking,
         enableParentalGateBypass, enableQuestionAndConceptDebugLabel, enableQuestionTester, enableDevConcepts,
         enableSceneSelector, enableTestDateForAccessories, enableBadgeRedesign, isDevelopmentEnabled, logCurrentState,
         logExerciseScheduling, logNetworkCalls, logRemoteConfig, sampleQuestionsBuild, previewExtrasBuild,
         earlyYearGamesThreshold, testDayToUseForAccessories, testMonthToUseForAccessories, enableBuildDateDebugLabel,
         buildDate, useTestBuckets, ignoreConceptFeedback)
};
