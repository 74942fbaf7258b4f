// Where this installation's services are, and the key pair of the stored names. It stands outside the source tree, in
// $XDG_CONFIG_HOME/kelvra/deployment.json, which `run` makes when it is missing. Constants.h builds the addresses.
#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

#include "engine/values/Json.h"
#include "engine/values/Members.h"

struct Deployment {
  // Hosts, reached over https. Only "http://127.0.0.1:PORT" goes without it, for a stand-in on this machine.
  struct Backend {
    std::string api = nowhere, graphQL = nowhere;
    std::string parents = nowhere, students = nowhere, schools = nowhere;  // sign-on
    RECORD(api, graphQL, parents, students, schools)
  };
  Backend local, dev, staging, qa, production, usDev, usStaging, usQa, usProduction;

  std::string website = nowhere, companyWebsite = nowhere;
  std::string teachersPortal = nowhere, parentsPortal = nowhere;    // UK
  std::string educatorsPortal = nowhere, familiesPortal = nowhere;  // US
  std::string userLocation = nowhere, userLocationPreproduction = nowhere;

  std::string appVersionService = nowhere;
  std::string contentCatalogue = nowhere, contentTestCatalogue = nowhere;
  std::string contentApi = nowhere, contentApiToken;
  std::string stagingParentsPortal = nowhere;

  std::string speechBucket = nowhere, spellingSpeechBucket = nowhere, conceptSpeechBucket = nowhere;
  std::string conceptBucket = nowhere;
  std::string speechTestBucket = nowhere, spellingSpeechTestBucket = nowhere, conceptSpeechTestBucket = nowhere;
  std::string conceptTestBucket = nowhere;

  // Bare domains. A link whose host contains the US one switches the region, so no UK host may.
  std::string ukDomain = "kelvra-uk.example", usDomain = "kelvra-us.example";

  // Whether anybody can have an account. On a web site without services each child is a guest, whose work stays on the
  // device.
  bool hasAccounts = true;
  // Web pages that may show the app inside themselves and direct it, by their origins: "https://school.example". They
  // sign users in, and are told names and tokens. Nobody else is heard.
  std::vector<std::string> embeddingPages;

  // Values that lie over those of RemoteConfigManager: {"questionOnlyAssignmentQuestionCount": 10}
  Json remoteConfiguration = Json::Object();

  std::string encryptionKey, encryptionIV;  // 32 and 16 hexadecimal digits. Without the same pair, names are lost

  // Read at the first use. Without a file that can be used there is no key pair: names can be neither stored nor read.
  static Deployment& Get();
  // Throws when something in the file can't be right.
  static Deployment Read(const std::filesystem::path& file);
  static std::filesystem::path File();
  // With this address in place of every host that leads nowhere, unless production has a real backend. `Get` takes it
  // from LOCAL_SERVICES, where `run` puts it: the file itself is never rewritten, since it holds the key pair.
  Deployment WithLocalServices(const char* address) const;

  // Whether this is one as browsers write it, of a page that nobody else can pretend to be.
  static bool IsOrigin(const std::string& text);

  // "https://" + host + path
  static std::string Address(const std::string& host, std::string_view path);

  RECORD(local, dev, staging, qa, production, usDev, usStaging, usQa, usProduction, website, companyWebsite,
         teachersPortal, parentsPortal, educatorsPortal, familiesPortal, userLocation, userLocationPreproduction,
         appVersionService, contentCatalogue, contentTestCatalogue, contentApi, contentApiToken, stagingParentsPortal,
         speechBucket, spellingSpeechBucket, conceptSpeechBucket, conceptBucket, speechTestBucket,
         spellingSpeechTestBucket, conceptSpeechTestBucket, conceptTestBucket, ukDomain, usDomain, hasAccounts,
         embeddingPages, remoteConfiguration, encryptionKey, encryptionIV)

 private:
  // Nothing answers there, and a request fails at once.
  static constexpr const char* nowhere = "127.0.0.1:9";
};
