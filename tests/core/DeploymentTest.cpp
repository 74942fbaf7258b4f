#include <gtest/gtest.h>

#include "../support/ScopedProductSettings.h"
#include "../support/TemporaryFolder.h"
#include "core/Constants.h"
#include "core/Deployment.h"
#include "core/Util.h"
#include "engine/storage/Files.h"
#include "engine/values/JsonRecords.h"

TEST(Deployment, RefusesInvalidFiles) {
  Deployment valid;
  valid.encryptionKey = std::string(32, 'a');
  valid.encryptionIV = std::string(16, '0');
  struct {
    const char* about;
    void (*change)(Deployment&);
    bool accepted;
  } cases[] = {
      {"right", [](Deployment&) {}, true},
      {"no key", [](Deployment& d) { d.encryptionKey = ""; }, false},
      {"capital letters in the key", [](Deployment& d) { d.encryptionKey = std::string(32, 'A'); }, false},
      {"a short vector", [](Deployment& d) { d.encryptionIV = "00"; }, false},
      {"every host would be American", [](Deployment& d) { d.usDomain = ""; }, false},
      {"a UK host would be American", [](Deployment& d) { d.qa.students = "qa.kelvra-us.example"; }, false},
      {"a US host may", [](Deployment& d) { d.usQa.students = "qa.kelvra-us.example"; }, true},
  };
  TemporaryFolder folder;
  const auto file = folder.path / "deployment.json";
  for (auto& [about, change, accepted] : cases) {
    Deployment deployment = valid;
    change(deployment);
    ASSERT_TRUE(Files::Write(file, ToJson(deployment).Write()));
    if (accepted) EXPECT_NO_THROW(Deployment::Read(file)) << about;
    else EXPECT_THROW(Deployment::Read(file), std::runtime_error) << about;
  }
}

TEST(Deployment, OnlyAllowsHttpForThisMachine) {
  EXPECT_EQ(Deployment::Address("api.kelvra-uk.example", "/api/"), "https://api.kelvra-uk.example/api/");
  EXPECT_EQ(Deployment::Address("http://127.0.0.1:8080", "/api/"), "http://127.0.0.1:8080/api/");
  for (std::string host : {"http://127.0.0.1:80@evil.example", "http://127.0.0.1.evil.example", "http://api.example"}) {
    EXPECT_TRUE(Deployment::Address(host, "").starts_with("https://")) << host;
  }
}

TEST(Deployment, EmbeddingPagesMustBeSecureOrigins) {
  for (const char* origin : {"https://school.example", "https://school.example:8443", "http://127.0.0.1:8099"}) {
    EXPECT_TRUE(Deployment::IsSecureOrigin(origin)) << origin;
  }
  for (const char* other : {"", "*", "null", "school.example", "http://school.example", "https://school.example/",
                            "https://*.example", "https://school.example\n", "http://127.0.0.1.stranger.example"}) {
    EXPECT_FALSE(Deployment::IsSecureOrigin(other)) << other;
  }
}

TEST(Deployment, EachRegionHasItsOwnAddresses) {
  ScopedProductSettings settings;
  const Deployment deploymentBefore = Deployment::Get();
  Deployment::Get().production = {"api.uk", "graph.uk", "parents.uk", "students.uk", "schools.uk"};
  Deployment::Get().usProduction.api = "api.us";

  Util::SetProductionUrls("eu");
  EXPECT_EQ(BuildSettings::Instance->baseUrl, "https://api.uk/api/");
  EXPECT_EQ(BuildSettings::Instance->internetConnectivityUrl, "https://api.uk/api/checkconnection");
  EXPECT_EQ(BuildSettings::Instance->graphQLUrl, "https://graph.uk/graphql");
  EXPECT_EQ(BuildSettings::Instance->ssoUrl, "https://parents.uk/sso/initiate/");
  EXPECT_EQ(BuildSettings::Instance->studentSsoUrl, "https://students.uk/sso/initiate/");
  EXPECT_EQ(BuildSettings::Instance->authSsoUrl, "https://schools.uk/sso/initiate/");

  Util::SetProductionUrls("US");
  EXPECT_EQ(BuildSettings::Instance->baseUrl, "https://api.us/api/");
  Deployment::Get() = deploymentBefore;
}

TEST(Deployment, LocalServicesOnlyReplacePlaceholderAddresses) {
  const char* localServices = "http://127.0.0.1:8099";
  const char* placeholder = "127.0.0.1:9";
  Deployment file;
  file.website = "www.kelvra-uk.example";
  const Deployment used = file.WithDefaultHost(localServices);
  EXPECT_EQ(used.usProduction.graphQL, localServices);
  EXPECT_EQ(used.conceptBucket, localServices);
  EXPECT_EQ(used.website, file.website);
  EXPECT_EQ(file.WithDefaultHost(nullptr).production.api, placeholder);

  file.production.api = "api.kelvra-uk.example";
  EXPECT_EQ(file.WithDefaultHost(localServices).conceptBucket, placeholder) << "this deployment has its own backend";
}
