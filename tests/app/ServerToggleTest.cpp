#include <gtest/gtest.h>

#include "app/developer/ServerToggle.h"
#include "core/BuildSettings.h"
#include "core/Constants.h"
#include "data/StudentDAO.h"
#include "engine/objects/Layouts.h"
#include "engine/objects/Stage.h"
#include "engine/storage/StoredSettings.h"
#include "network/ActiveServer.h"
#include "support/AppDriver.h"
#include "support/TemporaryFolder.h"

// Restores the settings that choosing a server changes.
class ServerToggleTest : public testing::Test {
 protected:
  ServerToggleTest() { Deployment::Get().qa.api = "qa.example"; }
  ~ServerToggleTest() {
    StoredSettings::Delete("server");
    Deployment::Get() = deploymentBefore;
    *BuildSettings::Instance = settingsBefore;
  }

 private:
  const BuildSettings settingsBefore = *BuildSettings::Instance;
  const Deployment deploymentBefore = Deployment::Get();
};

static Ref<StudentDAO> CreateDatabaseWithOneChild(const std::filesystem::path& folder) {
  const auto children = SceneObject::Create("Children", &Stage::Scene())->Add<StudentDAO>();
  children->database = std::make_shared<Database>(folder / "users.db");
  children->database->CreateTable<Student>();
  children->database->CreateTable<Parent>();
  children->database->Insert(Student{.id = 7, .username = "x", .first_name = "x", .api_token = "x"});
  return children;
}

TEST_F(ServerToggleTest, ShowsTheStoredServerAndOnlyDeletesChildrenIfItChanges) {
  TemporaryFolder folder;
  AppDriver app;
  const auto children = CreateDatabaseWithOneChild(folder.path);

  StoredSettings::SetText("server", "US-LIVE");
  auto picker = Instantiate({"app/ServerToggle"}, &Stage::Scene())->Get<ServerToggle>();
  app.Frame();
  EXPECT_TRUE(picker->usLiveToggle->IsOn());
  EXPECT_EQ(children->GetStudentsCount(), 1);

  app.Tap("ukQaToggle");
  EXPECT_EQ(StoredSettings::GetText("server"), "UK-QA");
  EXPECT_EQ(children->GetStudentsCount(), 0);
  EXPECT_TRUE(BuildSettings::Instance->baseUrl.starts_with("https://qa.example/"));
}

TEST_F(ServerToggleTest, UnknownServerMeansProduction) {
  StoredSettings::SetText("server", "uk-qa");  // the names are in capitals
  Util::SetUrlsForActiveServer();
  EXPECT_EQ(BuildSettings::Instance->baseUrl, Constants::production().url);
}
