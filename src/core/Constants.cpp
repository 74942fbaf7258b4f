#include "core/Constants.h"

#include "core/BuildSettings.h"
#include "engine/values/Clock.h"

namespace Constants {

const std::map<int, std::string> productStrings = {
    {MATHS, "KelvraMaths"}, {ENGLISH, "KelvraEnglish"}, {TABLES, "KelvraTables"}, {SPELL, "KelvraSpell"}};

const std::map<int, std::string> bundleIds = {{MATHS, "com.tovrik.kelvramaths.ks2"},
                                              {ENGLISH, "com.tovrik.kelvraenglish"},
                                              {TABLES, "com.tovrik.kelvramaths.tables"},
                                              {SPELL, "com.tovrik.kelvraspell"}};

const std::map<std::string, std::string> countryCodeAndName = {{"aus", "Australia"},
                                                               {"br", "Brazil"},
                                                               {"can", "Canada"},
                                                               {"chn", "China"},
                                                               {"col", "Colombia"},
                                                               {"eng", "England"},
                                                               {"dom", "DominicanRepublic"},
                                                               {"esp", "Spain"},
                                                               {"eur", "Europe"},
                                                               {"leb", "Lebanon"},
                                                               {"ni", "NorthernIreland"},
                                                               {"nig", "Nigeria"},
                                                               {"nz", "NewZealand"},
                                                               {"oth", "Other"},
                                                               {"prt", "Portugal"},
                                                               {"roi", "Ireland"},
                                                               {"saf", "SouthAfrica"},
                                                               {"sco", "Scotland"},
                                                               {"sng", "Singapore"},
                                                               {"usa", "USA"},
                                                               {"wal", "Wales"}};

const std::vector<std::string> validRegionStrings = {"uk", "us", "eu", "row"};

static Addresses AddressesOf(const Deployment::Backend& hosts) {
  return {.url = Deployment::Address(hosts.api, "/api/"),
          .connectivityUrl = Deployment::Address(hosts.api, "/api/checkconnection"),
          .graphQLUrl = Deployment::Address(hosts.graphQL, "/graphql"),
          .ssoUrl = Deployment::Address(hosts.parents, "/sso/initiate/"),
          .studentSsoUrl = Deployment::Address(hosts.students, "/sso/initiate/"),
          .authSsoUrl = Deployment::Address(hosts.schools, "/sso/initiate/")};
}

Addresses local() { return AddressesOf(Deployment::Get().local); }
Addresses dev() { return AddressesOf(Deployment::Get().dev); }
Addresses staging() { return AddressesOf(Deployment::Get().staging); }
Addresses qa() { return AddressesOf(Deployment::Get().qa); }
Addresses production() { return AddressesOf(Deployment::Get().production); }
Addresses usDev() { return AddressesOf(Deployment::Get().usDev); }
Addresses usStaging() { return AddressesOf(Deployment::Get().usStaging); }
Addresses usQa() { return AddressesOf(Deployment::Get().usQa); }
Addresses usProduction() { return AddressesOf(Deployment::Get().usProduction); }

std::string usBaseUrl() { return Deployment::Get().usDomain; }

static std::string Page(std::string Deployment::* host, std::string_view path) {
  return Deployment::Address(Deployment::Get().*host, path);
}

std::string teacherSignupUrl() { return Page(&Deployment::website, "/for-schools"); }
std::string usTeacherSignupUrl() { return Page(&Deployment::website, "/us/for-schools"); }
std::string teacherLoginUrl() { return Page(&Deployment::teachersPortal, "/login"); }
std::string usTeacherLoginUrl() { return Page(&Deployment::educatorsPortal, "/login"); }
std::string parentLoginUrl() { return Page(&Deployment::parentsPortal, "/login"); }
std::string usParentLoginUrl() { return Page(&Deployment::familiesPortal, "/login"); }
std::string passwordResetUrl() { return Page(&Deployment::parentsPortal, "/password/reset"); }
std::string usPasswordResetUrl() { return Page(&Deployment::familiesPortal, "/password/reset"); }
std::string privacyPolicyUrl() { return Page(&Deployment::website, "/privacy-policy"); }
std::string privacyPolicyUrlUS() { return Page(&Deployment::website, "/us/privacy-policy"); }
std::string termsAndConditionsUrl() { return Page(&Deployment::companyWebsite, "/terms-of-use/"); }
std::string termsAndConditionsUrlUS() { return Page(&Deployment::website, "/us/terms-and-conditions"); }
std::string userLocationCloudFront() { return Page(&Deployment::userLocation, "/prod/userlocation"); }
std::string userLocationCloudFrontPreprod() {
  return Page(&Deployment::userLocationPreproduction, "/stage/userlocation");
}

static std::string Bucket(std::string Deployment::* live, std::string Deployment::* test) {
  return Page(BuildSettings::Instance->useTestBuckets ? test : live, "");
}

std::string TTSBucket() { return Bucket(&Deployment::speechBucket, &Deployment::speechTestBucket); }
std::string TTSBucketSpell() {
  return Bucket(&Deployment::spellingSpeechBucket, &Deployment::spellingSpeechTestBucket);
}
std::string TTSConceptBucket() {
  return Bucket(&Deployment::conceptSpeechBucket, &Deployment::conceptSpeechTestBucket);
}
std::string ConceptBucket() { return Bucket(&Deployment::conceptBucket, &Deployment::conceptTestBucket); }

static DateTime DateThisYear(int month, int day) { return MakeDateTime(YearOf(Clock::Local()), month, day); }

DateTime SpringChallengeStartDate() { return DateThisYear(4, 1); }
DateTime SpringChallengeFirstReminderEndDate() { return DateThisYear(4, 11); }
DateTime SpringChallengeRegistrationEndDate() { return DateThisYear(4, 24); }
DateTime SpringChallengeEndDate() { return DateThisYear(5, 1); }
DateTime SpringChallengePrizeEndDate() { return DateThisYear(5, 29); }
DateTime SummerChallengeStartDate() { return DateThisYear(7, 1); }
DateTime SummerChallengeFirstReminderEndDate() { return DateThisYear(7, 11); }
DateTime SummerChallengeRegistrationEndDate() { return DateThisYear(8, 18); }
DateTime SummerChallengeEndDate() { return DateThisYear(9, 1); }
DateTime SummerChallengePrizeEndDate() { return DateThisYear(9, 26); }

std::vector<std::string> ExcludedAnimations() { return {"loadingIndicator", "targetGaugeNeedle"}; }

std::string encryptionKey() { return Deployment::Get().encryptionKey; }
std::string encryptionIV() { return Deployment::Get().encryptionIV; }

}  // namespace Constants
