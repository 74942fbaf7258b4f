// The addresses of this installation's services, and the key that encrypts stored names. The file is outside the source
// tree: $XDG_CONFIG_HOME/kelvra/deployment.json. `run` creates it if it is missing. Constants.h builds the URLs.
#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

#include "engine/values/Json.h"
#include "engine/values/Members.h"

struct Deployment {
  // Hosts, which are reached over https. The only exception is "http://127.0.0.1:PORT", for services on this machine.
  struct Backend {
    std::string api = nowhere, graphQL = nowhere;
    std::string parents = nowhere, students = nowhere, schools = nowhere;  // for single sign-on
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

  // Bare domains. If the host of a link contains usDomain, the app switches to the US region, so no UK host may contain
  // it.
  std::string ukDomain = "kelvra-uk.example", usDomain = "kelvra-us.example";

  // False if nobody can have an account, as on a website without services. Every child is then a guest, and their work
  // stays on the device.
  bool hasAccounts = true;
  // The origins of web pages that may embed the app and control it, such as "https://school.example". They can sign
  // users in, and receive names and tokens. Messages from any other page are ignored.
  std::vector<std::string> embeddingPages;

  // Overrides values of RemoteConfigManager: {"questionOnlyAssignmentQuestionCount": 10}
  Json remoteConfiguration = Json::Object();

  std::string encryptionKey, encryptionIV;  // 32 and 16 hexadecimal digits. If they change, stored names are lost

  // Reads the file on first use. Without a valid file there is no key, so names can be neither stored nor read.
  static Deployment& Get();
  // Throws if the file can't be used. Invalid entries of embeddingPages are only ignored.
  static Deployment Read(const std::filesystem::path& file);
  static std::filesystem::path File();
  // Returns a copy that uses this address for every host that isn't set. If production has a real backend, the copy is
  // unchanged. `Get` takes the address from LOCAL_SERVICES, which is set by whatever starts the app. We never rewrite
  // the file, because it holds the key.
  Deployment WithDefaultHost(const char* address) const;

  // Returns whether the text is the origin of a web page, without a path or a trailing slash. Only accepts https, and
  // http on this machine, because nobody else can impersonate those pages.
  static bool IsSecureOrigin(const std::string& text);

  // "https://" + host + path
  static std::string Address(const std::string& host, std::string_view path);

  RECORD(local, dev, staging, qa, production, usDev, usStaging, usQa, usProduction, website, companyWebsite,
         teachersPortal, parentsPortal, educatorsPortal, familiesPortal, userLocation, userLocationPreproduction,
         appVersionService, contentCatalogue, contentTestCatalogue, contentApi, contentApiToken, stagingParentsPortal,
         speechBucket, spellingSpeechBucket, conceptSpeechBucket, conceptBucket, speechTestBucket,
         spellingSpeechTestBucket, conceptSpeechTestBucket, conceptTestBucket, ukDomain, usDomain, hasAccounts,
         embeddingPages, remoteConfiguration, encryptionKey, encryptionIV)

 private:
  // The default for hosts: nothing listens there, so requests fail immediately.
  static constexpr const char* nowhere = "127.0.0.1:9";
};
