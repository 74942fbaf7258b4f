#include "engine/storage/Settings.h"

#include <gtest/gtest.h>

#include "../../support/Killed.h"
#include "../../support/TemporaryFolder.h"
#include "../values/CollectedLog.h"
#include "engine/storage/DataFolder.h"
#include "engine/storage/Files.h"

namespace {

class SettingsFixture : public testing::Test {
 protected:
  SettingsFixture() { DataFolder::Use(folder.path / "product"); }
  ~SettingsFixture() override { DataFolder::Use(""); }
  void Restart() {
    Settings::WriteIfChanged();
    Settings::Load();
  }

  TemporaryFolder folder;
  CollectedLog log;
};

}  // namespace

TEST_F(SettingsFixture, ValuesOutliveTheRun) {
  EXPECT_EQ(Settings::GetNumber("stars", -1), -1);
  EXPECT_EQ(Settings::GetText("name", "nobody"), "nobody");
  Settings::SetNumber("stars", 9'007'199'254'740'993);
  Settings::SetText("name", "Zoë \"\\\n");
  Settings::SetText("empty", "");
  Settings::SetNumber("gone", 1);
  Settings::Delete("gone");
  Restart();
  EXPECT_EQ(Settings::GetNumber("stars"), 9'007'199'254'740'993);
  EXPECT_EQ(Settings::GetText("name"), "Zoë \"\\\n");
  EXPECT_EQ(Settings::GetText("empty", "fallback"), "");
  EXPECT_FALSE(Settings::Has("gone"));

  Settings::DeleteAll();
  Restart();
  EXPECT_FALSE(Settings::Has("stars"));
  EXPECT_TRUE(log.errors.empty());
}

TEST_F(SettingsFixture, OnlyChangesAreWritten) {
  Settings::SetNumber("a", 1);
  Settings::WriteIfChanged();
  ASSERT_TRUE(Files::Delete(DataFolder::Path() / "settings"));
  Settings::SetNumber("a", 1);
  Settings::WriteIfChanged();
  EXPECT_FALSE(Files::Exists(DataFolder::Path() / "settings"));
}

TEST_F(SettingsFixture, ADamagedFileIsSetAsideAndNamed) {
  for (std::string damage : {"{\"a\": 1", "", "[1, 2]", "\xff\xfe"}) {
    ASSERT_TRUE(Files::Write(DataFolder::Path() / "settings", damage));
    log.errors.clear();
    Settings::Load();
    ASSERT_EQ(log.errors.size(), 1u) << damage;
    EXPECT_TRUE(log.errors[0].contains("settings.damaged"));
    EXPECT_EQ(Files::Read(DataFolder::Path() / "settings.damaged"), damage);
    EXPECT_EQ(Settings::GetNumber("a", 7), 7);
    Settings::SetNumber("a", 2);
    Restart();
    EXPECT_EQ(Settings::GetNumber("a"), 2);
  }
}

TEST_F(SettingsFixture, AFailedWriteIsLoggedOnceAndTriedAgain) {
  auto inTheWay = DataFolder::Path() / "settings.new";  // a folder where the new file would be written
  std::filesystem::create_directory(inTheWay);
  Settings::SetNumber("a", 1);
  Settings::WriteIfChanged();
  Settings::WriteIfChanged();
  EXPECT_EQ(log.errors.size(), 1u);
  std::filesystem::remove(inTheWay);
  Restart();
  EXPECT_EQ(Settings::GetNumber("a"), 1);
}

TEST_F(SettingsFixture, KilledWhileWritingLeavesOldOrNewSettings) {
  Settings::SetNumber("round", 0);
  Settings::SetText("text", std::string(50'000, 'a'));
  Settings::WriteIfChanged();
  for (int attempt = 0; attempt < 10; attempt++) {
    RunAndKill(2'000 + attempt * 700, [] {
      for (int round = 0;; round++) {
        Settings::SetNumber("round", round % 26);
        Settings::SetText("text", std::string(50'000, static_cast<char>('a' + round % 26)));
        Settings::WriteIfChanged();
      }
    });
    Settings::Load();
    char letter = static_cast<char>('a' + Settings::GetNumber("round", -1));
    EXPECT_EQ(Settings::GetText("text"), std::string(50'000, letter));
  }
  EXPECT_TRUE(log.errors.empty());
}

TEST(DataFolder, FollowsTheUsersChoice) {
  std::string before = getenv("XDG_DATA_HOME") ? getenv("XDG_DATA_HOME") : "";
  setenv("XDG_DATA_HOME", "/somewhere", 1);
  EXPECT_EQ(DataFolder::OfProduct("product"), "/somewhere/product");
  setenv("XDG_DATA_HOME", "relative", 1);
  EXPECT_TRUE(DataFolder::OfProduct("product").string().ends_with("/.local/share/product"));
  before.empty() ? unsetenv("XDG_DATA_HOME") : setenv("XDG_DATA_HOME", before.c_str(), 1);
}

TEST(DataFolder, IsMadeForThisUserOnly) {
  TemporaryFolder folder;
  CollectedLog log;
  DataFolder::Use(folder.path / "some/product/");
  EXPECT_EQ(DataFolder::Path(), folder.path / "some/product");
  EXPECT_EQ(std::filesystem::status(DataFolder::Path()).permissions(), std::filesystem::perms::owner_all);
  EXPECT_TRUE(log.errors.empty());
  DataFolder::Use("/dev/null/product");
  EXPECT_EQ(log.errors.size(), 1u);
  DataFolder::Use("");
}
