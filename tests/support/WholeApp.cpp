#include "support/WholeApp.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <utility>

#include "badges/BadgeManager.h"
#include "core/BuildSettings.h"
#include "core/colours/Themes.h"
#include "driver/WindowShapes.h"
#include "engine/objects/Layouts.h"
#include "engine/scenes/Platform.h"
#include "engine/scenes/Scenes.h"
#include "engine/storage/DataFolder.h"
#include "engine/storage/Files.h"
#include "engine/storage/StoredSettings.h"
#include "engine/values/Log.h"
#include "flow/ProcessDeepLinkManager.h"
#include "localisation/ILocalizationManager.h"
#include "scheduling/placement/AssessmentManager.h"
#include "state/SceneParameters.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"
#include "support/EnglishTexts.h"

// Resets everything that would be new in a separate process.
static void ResetGlobalState() {
  SceneParameters::loader = {};
  SceneParameters::sceneLoading = false;
  SceneParameters::LoadScene("");
  SceneParameters::lastScene.clear();
  ILocalizationManager::countryCodeOfUser = {};
  ProcessDeepLinkManager::Reset();
  AssessmentManager::ClearConceptCache();
  KelvraUIThemeManager::Instance->loaded = false;
  UserManager::NullParentAndStudent(true);
  CurrentStateManager::NullCurrentState();
}

WholeApp::LogCollector::LogCollector(WholeApp& app) {
  Log::SetSink([&app](Log::Level level, const std::string& line) {
    app.log.push_back(line);
    if (level == Log::Level::Error) app.errors.push_back(line);
  });
}

WholeApp::LogCollector::~LogCollector() { Log::SetSink({}); }

WholeApp::WholeApp(AppOptions options) {
  BadgeManager::badges.clear();  // the previous test may have run another product
  SceneParameters::given = {};   // or may have set parameters without an app, which a lesson would then use
  Platform::SetUrlOpeningEnabled(false);
  UseEnglishTexts();

  // The window starts with its largest size, because it can't draw beyond that later.
  const int width = options.width;
  const int height = options.height;
  options.width = std::max(width, enclosingWindowShape.width);
  options.height = std::max(height, enclosingWindowShape.height);
  if (options.layoutFolder.empty()) options.layoutFolder = "src";
  options.window = TestWindowKind();
  application = StartApp(options);
  application->Resize(width, height);
  application->DrawOnlyForScreenshots();
}

void WholeApp::EmptyScenesExcept(const std::set<std::string>& names) {
  std::vector<SceneEntry> scenes = Scenes::List();
  for (SceneEntry& scene : scenes) {
    if (!names.contains(scene.name)) scene.layout = "support/EmptyScene";
  }
  Scenes::SetList(scenes);
}

WholeApp::~WholeApp() {
  MoveToBackground();
  application.reset();
  ResetGlobalState();
  DataFolder::Use("");
  StoredSettings::Load();
  *BuildSettings::Instance = {};
  for (const std::string& error : errors) ADD_FAILURE() << "logged: " << error;
}

void WholeApp::Replace(const std::string& layout, const std::string& other) {
  Layouts::SetSource([=, read = Layouts::SourceFromFolders({"src", "tests"})](const std::string& name) {
    return read(name == layout ? other : name);
  });
}

void WholeApp::MoveToBackground() {
  Platform::QueuePauseEvent(true);
  Frame();
}

void WholeApp::MoveToForeground(const std::string& link) {
  if (!link.empty()) Platform::QueueLinkEvent(link);
  Platform::QueuePauseEvent(false);
  Frame();
}

void WholeApp::ReportFailure(const std::string& what) { ADD_FAILURE() << what; }

void WholeApp::ExpectError(const std::string& text) {
  const size_t erasedCount = std::erase_if(errors, [&](const std::string& error) { return error.contains(text); });
  if (erasedCount == 0) ADD_FAILURE() << "no error was logged with: " << text;
}
