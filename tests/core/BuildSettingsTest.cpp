#include <gtest/gtest.h>

#include "../support/ScopedProductSettings.h"
#include "../support/TemporaryFolder.h"
#include "core/BuildSettings.h"
#include "core/Constants.h"
#include "core/Util.h"
#include "engine/storage/Files.h"
#include "engine/values/culture/Culture.h"

TEST(BuildSettings, HaveNoDeveloperSwitchOnInReleases) {
  for (std::string product : {"maths", "english", "tables", "spell"}) {
    const auto text = Files::Read("content/settings/kelvra" + product + "-release.json");
    ASSERT_TRUE(text) << text.error();
    const Json file = Json::Parse(*text);
    VisitMembers<BuildSettings>([&]<class T>(const char* name, T BuildSettings::*) {
      if constexpr (std::is_same_v<T, bool>) EXPECT_EQ(file[name].Write(), "false") << product << " " << name;
    });

    for (auto form : {ScopedProductSettings::Release, ScopedProductSettings::Development}) {
      ScopedProductSettings settings(product, form);
      EXPECT_EQ(BuildSettings::Instance->buildProduct, "kelvra" + product);
      EXPECT_EQ(BuildSettings::Instance->productId, Util::GetProductIdFromName(product));
    }
  }
}

TEST(BuildSettings, RefuseMissingFilesAndMisspeltNames) {
  TemporaryFolder folder;
  ASSERT_TRUE(Files::Write(folder.path / "misspelt.json", R"({"enableGameAccess": false})"));
  EXPECT_THROW(BuildSettings::Read(folder.path / "misspelt.json"), std::runtime_error);
  EXPECT_THROW(BuildSettings::Read(folder.path / "missing.json"), std::runtime_error);
}

TEST(BuildSettings, NameEachBackendOperationAfterItsField) {
  BuildSettings settings;
  int namedAfterTheirField = 0;
  VisitMembers<BuildSettings>([&]<class T>(std::string name, T BuildSettings::* member) {
    if constexpr (std::is_same_v<T, std::string>) {
      const std::string operation = name == "unlockByPin" ? "unlockadultbypin" : Culture::Invariant().Lower(name);
      if (settings.*member == operation) ++namedAfterTheirField;
    }
  });
  constexpr int operationCount = 44;
  EXPECT_EQ(namedAfterTheirField, operationCount);
}
