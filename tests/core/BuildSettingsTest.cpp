#include <gtest/gtest.h>

#include "../support/ScopedProductSettings.h"
#include "../support/TemporaryFolder.h"
#include "core/BuildSettings.h"
#include "core/Constants.h"
#include "core/Util.h"
#include "engine/storage/Files.h"
#include "engine/values/culture/Culture.h"

static const std::vector<std::string> products = {"maths", "english", "tables", "spell"};

TEST(BuildSettings, HaveNoDeveloperSwitchOnInReleases) {
  for (const std::string& product : products) {
    const auto text = Files::Read("content/settings/kelvra" + product + "-release.json");
    ASSERT_TRUE(text) << text.error();
    const Json file = Json::Parse(*text);
    VisitMembers<BuildSettings>([&]<class T>(const char* name, T BuildSettings::*) {
      if constexpr (std::is_same_v<T, bool>) EXPECT_EQ(file[name].Write(), "false") << product << " " << name;
    });
  }
}

TEST(BuildSettings, NameTheirOwnProduct) {
  for (const std::string& product : products) {
    for (auto form : {ScopedProductSettings::Release, ScopedProductSettings::Development}) {
      ScopedProductSettings settings(product, form);
      EXPECT_EQ(BuildSettings::Instance->buildProduct, "kelvra" + product);
      EXPECT_EQ(BuildSettings::Instance->productId, Util::GetProductIdFromName(product));
    }
  }
}

TEST(BuildSettings, RefuseMissingFilesAndMisspeltNames) {
  TemporaryFolder folder;
  const std::string misspelt = "enableGameAccess";  // the switch is called enableGamesAccess
  ASSERT_TRUE(Files::Write(folder.path / "misspelt.json", "{\"" + misspelt + "\": false}"));
  EXPECT_THROW(BuildSettings::Read(folder.path / "misspelt.json"), std::runtime_error);
  EXPECT_THROW(BuildSettings::Read(folder.path / "missing.json"), std::runtime_error);
}

// A misspelt operation would be in the list of the other texts.
TEST(BuildSettings, NameEachBackendOperationAfterItsField) {
  BuildSettings settings;
  int operationCount = 0;
  std::vector<std::string> otherTexts;
  VisitMembers<BuildSettings>([&]<class T>(std::string name, T BuildSettings::* member) {
    if constexpr (std::is_same_v<T, std::string>) {
      const std::string operation = name == "unlockByPin" ? "unlockadultbypin" : Culture::Invariant().Lower(name);
      if (settings.*member == operation) ++operationCount;
      else otherTexts.push_back(name);
    }
  });
  EXPECT_EQ(otherTexts,
            (std::vector<std::string>{"appVersionMaths", "appVersionEnglish", "appVersionTables", "appVersionSpell",
                                      "buildProduct", "internetConnectivityUrl", "baseUrl", "graphQLUrl", "ssoUrl",
                                      "studentSsoUrl", "authSsoUrl", "buildDate"}));
  EXPECT_EQ(operationCount, 44);
}
