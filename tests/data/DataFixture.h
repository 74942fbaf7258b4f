// A device with an empty data folder, and a packaged catalogue that tests fill. StartApp() is a start of the app.
#pragma once

#include <gtest/gtest.h>

#include "core/BuildSettings.h"
#include "core/Deployment.h"
#include "data/DatabaseManager.h"
#include "engine/assets/Catalogue.h"
#include "engine/assets/CatalogueIndex.h"
#include "engine/objects/Stage.h"
#include "engine/scenes/Platform.h"
#include "engine/scenes/Scenes.h"
#include "engine/storage/DataFolder.h"
#include "engine/storage/Files.h"
#include "engine/storage/Settings.h"
#include "engine/values/Clock.h"
#include "state/CurrentStateManager.h"
#include "state/UserManager.h"
#include "support/TemporaryFolder.h"

// The result of a task that has not waited for anything.
template <class T>
T Now(const Task<T>& task) {
  EXPECT_TRUE(task.IsDone());
  return task.operator co_await().await_resume();
}

class DataFixture : public testing::Test {
 protected:
  TemporaryFolder folder;
  Platform::Device deviceBefore = Platform::ThisDevice();
  std::filesystem::path data = folder.path / "data", packaged = folder.path / "packaged";

  DataFixture() {
    Deployment::Get().encryptionKey = "0123456789abcdef0123456789abcdef";
    Deployment::Get().encryptionIV = "fedcba9876543210";
    DataFolder::Use(data);
    Settings::Load();
    Layouts::SetFolder("src");
    *BuildSettings::Instance = {};
    Clock::SetUtc(*ParseDateTime("2026-03-10 15:00:00"));
  }

  ~DataFixture() {
    CloseApp();
    DataFolder::Use({});
    Settings::Load();
    Layouts::ForgetAll();
    Platform::Reset();
    Platform::ThisDevice() = deviceBefore;
    Clock::Reset();
    *BuildSettings::Instance = {};
  }

  void StartApp() { InstantiateLasting({"data/DatabaseManager"}); }

  void CloseApp() {
    Settings::WriteIfChanged();
    Stage::Clear();
    CurrentStateManager::currentState = {};
    UserManager::student.reset();
  }

  StudentDAO& Students() { return *StudentDAO::Instance; }
  QuestionDAO& Questions() { return *QuestionDAO::Instance; }
};
