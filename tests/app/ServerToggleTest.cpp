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

static Ref<StudentDAO> CreateDatabaseWithOneChild(const std::filesystem::path& folder) {
  const auto children = SceneObject::Create("Children", &Stage::Scene())->Add<StudentDAO>();
  children->database = std::make_shared<Database>(folder / "users.db");
  children->database->CreateTable<Student>();
  children->database->CreateTable<Parent>();
  children->database->Insert(Student{.id = 7, .username = "x", .first_name = "x", .api_token = "x"});
  return children;
}

TEST(ServerToggle, ShowsTheStoredServerAndOnlyDeletesChildrenIfItChanges) {
  const BuildSettings settingsBefore = *BuildSettings::Instance;
  const Deployment deploymentBefore = Deployment::Get();
  Deployment::Get().qa.api = "qa.example";
  Deployment::Get().encryptionKey = "0123456789abcdef0123456789abcdef";
  Deployment::Get().encryptionIV = "fedcba9876543210";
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

  StoredSettings::SetText("server", "uk-qa");  // an unknown server
  Util::SetUrlsForActiveServer();
  EXPECT_EQ(BuildSettings::Instance->baseUrl, Constants::production().url);

  StoredSettings::Delete("server");
  Deployment::Get() = deploymentBefore;
  *BuildSettings::Instance = settingsBefore;
}
