// A device with an empty data folder and a packaged catalogue that the tests fill. StartApp() simulates the app's
// start.
#pragma once

#include <gtest/gtest.h>

#include "core/BuildSettings.h"
#include "data/DatabaseManager.h"
#include "engine/assets/Catalogue.h"
#include "engine/assets/CatalogueIndex.h"
#include "engine/objects/Stage.h"
#include "engine/scenes/Platform.h"
#include "engine/scenes/Scenes.h"
#include "engine/storage/DataFolder.h"
#include "engine/storage/Files.h"
#include "engine/storage/StoredSettings.h"
#include "engine/values/Clock.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"
#include "support/TemporaryFolder.h"

// Returns the result of a task that finished without waiting.
template <class T>
T Now(const Task<T>& task) {
  EXPECT_TRUE(task.IsDone());
  return task.operator co_await().await_resume();
}

class DataFixture : public testing::Test {
 protected:
  TemporaryFolder folder;
  Platform::Device deviceBefore = Platform::ThisDevice();
  std::filesystem::path data = folder.path / "data";
  std::filesystem::path packaged = folder.path / "packaged";

  DataFixture() {
    DataFolder::Use(data);
    StoredSettings::Load();
    Package({});
    *BuildSettings::Instance = {};
    Clock::SetUtc(*ParseDateTime("2026-03-10 15:00:00"));
  }

  ~DataFixture() {
    CloseApp();
    DataFolder::Use({});
    StoredSettings::Load();
    Layouts::ClearCache();
    Platform::Reset();
    Platform::ThisDevice() = deviceBefore;
    Clock::Reset();
    *BuildSettings::Instance = {};
  }

  // Packages files that are already in the folder `packaged`.
  void Package(std::vector<CatalogueEntry> files) {
    EXPECT_TRUE(Files::Write(packaged / CatalogueIndex::fileName, CatalogueIndex::Write(std::move(files))));
    EXPECT_TRUE(Assets::Open(packaged));
    Layouts::SetSourceFolder("src");
  }

  void StartApp() { InstantiateLasting({"data/DatabaseManager"}); }

  void CloseApp() {
    StoredSettings::WriteIfChanged();
    Stage::Clear();
    CurrentStateManager::currentState = {};
    UserManager::student.reset();
  }

  StudentDAO& Students() { return *StudentDAO::Instance; }
  QuestionDAO& Questions() { return *QuestionDAO::Instance; }
};
