#include <gtest/gtest.h>

#include "../../support/Killed.h"
#include "../../support/TemporaryFolder.h"
#include "../values/CollectedLog.h"
#include "engine/storage/DataFolder.h"
#include "engine/storage/Files.h"
#include "engine/storage/StoredSettings.h"

namespace {

class SettingsFixture : public testing::Test {
 protected:
  SettingsFixture() { DataFolder::Use(folder.path / "product"); }
  ~SettingsFixture() override { DataFolder::Use(""); }
  void Restart() {
    StoredSettings::WriteIfChanged();
    StoredSettings::Load();
  }

  TemporaryFolder folder;
  CollectedLog log;
};

}  // namespace

TEST_F(SettingsFixture, ValuesAreStillThereAfterARestart) {
  constexpr int64_t tooPreciseForADouble = 9'007'199'254'740'993;
  EXPECT_EQ(StoredSettings::GetNumber("stars", -1), -1);
  EXPECT_EQ(StoredSettings::GetText("name", "nobody"), "nobody");
  StoredSettings::SetNumber("stars", tooPreciseForADouble);
  StoredSettings::SetText("name", "Zoë \"\\\n");
  StoredSettings::SetText("empty", "");
  StoredSettings::SetNumber("gone", 1);
  StoredSettings::Delete("gone");

  Restart();
  EXPECT_EQ(StoredSettings::GetNumber("stars"), tooPreciseForADouble);
  EXPECT_EQ(StoredSettings::GetText("name"), "Zoë \"\\\n");
  EXPECT_EQ(StoredSettings::GetText("empty", "fallback"), "");
  EXPECT_FALSE(StoredSettings::Has("gone"));

  StoredSettings::DeleteAll();
  Restart();
  EXPECT_FALSE(StoredSettings::Has("stars"));
  EXPECT_TRUE(log.errors.empty());
}

TEST_F(SettingsFixture, OnlyChangesAreWritten) {
  StoredSettings::SetNumber("a", 1);
  StoredSettings::WriteIfChanged();
  ASSERT_TRUE(Files::Delete(DataFolder::Path() / "settings"));
  StoredSettings::SetNumber("a", 1);
  StoredSettings::WriteIfChanged();
  EXPECT_FALSE(Files::Exists(DataFolder::Path() / "settings"));
}

TEST_F(SettingsFixture, DamagedFileIsSetAsideAndReported) {
  for (std::string damage : {"{\"a\": 1", "", "[1, 2]", "\xff\xfe"}) {
    ASSERT_TRUE(Files::Write(DataFolder::Path() / "settings", damage));
    log.errors.clear();
    StoredSettings::Load();
    ASSERT_EQ(log.errors.size(), 1u) << damage;
    EXPECT_TRUE(log.errors[0].contains("settings.damaged"));
    EXPECT_EQ(Files::Read(DataFolder::Path() / "settings.damaged"), damage);
    EXPECT_EQ(StoredSettings::GetNumber("a", 7), 7);
    StoredSettings::SetNumber("a", 2);
    Restart();
    EXPECT_EQ(StoredSettings::GetNumber("a"), 2);
  }
}

TEST_F(SettingsFixture, FailedWriteIsLoggedOnceAndRetried) {
  auto inTheWay = DataFolder::Path() / "settings.new";  // this folder blocks the path of the new file
  std::filesystem::create_directory(inTheWay);
  StoredSettings::SetNumber("a", 1);
  StoredSettings::WriteIfChanged();
  StoredSettings::WriteIfChanged();
  EXPECT_EQ(log.errors.size(), 1u);
  std::filesystem::remove(inTheWay);
  Restart();
  EXPECT_EQ(StoredSettings::GetNumber("a"), 1);
}

TEST_F(SettingsFixture, KillingAWriterLeavesOnlyOldOrOnlyNewSettings) {
  StoredSettings::SetNumber("round", 0);
  StoredSettings::SetText("text", std::string(50'000, 'a'));
  StoredSettings::WriteIfChanged();
  auto letterOf = [](int64_t round) { return static_cast<char>('a' + round); };
  for (int attempt = 0; attempt < 10; attempt++) {
    RunAndKill(2'000 + attempt * 700, [&] {
      for (int count = 0;; count++) {
        const int round = count % 26;
        StoredSettings::SetNumber("round", round);
        StoredSettings::SetText("text", std::string(50'000, letterOf(round)));
        StoredSettings::WriteIfChanged();
      }
    });
    StoredSettings::Load();
    const char letter = letterOf(StoredSettings::GetNumber("round", -1));
    EXPECT_EQ(StoredSettings::GetText("text"), std::string(50'000, letter));
  }
  EXPECT_TRUE(log.errors.empty());
}

TEST(DataFolder, FollowsXdgDataHome) {
  const char* value = getenv("XDG_DATA_HOME");
  const std::string valueBefore = value ? value : "";
  setenv("XDG_DATA_HOME", "/somewhere", 1);
  EXPECT_EQ(DataFolder::DefaultPathFor("product"), "/somewhere/product");
  setenv("XDG_DATA_HOME", "relative", 1);
  EXPECT_TRUE(DataFolder::DefaultPathFor("product").string().ends_with("/.local/share/product"));

  if (valueBefore.empty()) unsetenv("XDG_DATA_HOME");
  else setenv("XDG_DATA_HOME", valueBefore.c_str(), 1);
}

TEST(DataFolder, IsOnlyAccessibleToThisUser) {
  TemporaryFolder folder;
  CollectedLog log;
  DataFolder::Use(folder.path / "some/product/");
  EXPECT_EQ(DataFolder::Path(), folder.path / "some/product");
  EXPECT_EQ(std::filesystem::status(DataFolder::Path()).permissions(), std::filesystem::perms::owner_all);
  EXPECT_TRUE(log.errors.empty());
  DataFolder::Use("");
}

TEST(DataFolder, LogsAnErrorIfItCantBeMade) {
  CollectedLog log;
  DataFolder::Use("/dev/null/product");
  EXPECT_EQ(log.errors.size(), 1u);
  DataFolder::Use("");
}
