#include "app/InitialInstantiation.h"

#include <cstdlib>

#include "app/Managers.h"
#include "core/BuildSettings.h"
#include "core/Util.h"
#include "core/colours/Themes.h"
#include "data/DatabaseManager.h"
#include "data/StudentDAO.h"
#include "engine/scenes/Platform.h"
#include "engine/scenes/Scenes.h"
#include "engine/storage/StoredSettings.h"
#include "engine/tasks/Waits.h"
#include "engine/values/Log.h"
#include "flow/AppDelegate.h"
#include "flow/ProcessDeepLinkManager.h"
#include "flow/overlays/LoadingIndicator.h"
#include "flow/session/HandshakeManager.h"
#include "localisation/ILocalizationManager.h"
#include "localisation/terms/app.h"
#include "network/ActiveServer.h"
#include "network/AnalyticsManager.h"
#include "network/RemoteConfigManager.h"

COMPONENT(InitialInstantiation)

static void ClearDownloadCacheOnce() {
  const bool isCleared = StoredSettings::GetNumber("addressableCacheCleared") != 0;
  if (isCleared) return;
  Assets::ClearDownloadCache();
  StoredSettings::SetNumber("addressableCacheCleared", 1);
}

static void ShowStorageErrorIfAny() {
  using StartupProblem = DatabaseManager::StartupProblem;
  const StartupProblem startupProblem = DatabaseManager::Instance->startupProblem;
  if (startupProblem == StartupProblem::None) return;
  const bool wasDamaged = startupProblem == StartupProblem::UserDatabaseWasDamaged;
  AppDelegate::Instance->okPopup->ShowPopup(
      {.title = wasDamaged ? Terms::titleSavedWorkWasDamaged() : Terms::titleNothingCanBeSaved(),
       .message = wasDamaged ? Terms::messageSavedWorkWasDamaged() : Terms::messageNothingCanBeSaved(),
       .error = true});
}

Task<void> InitialInstantiation::StartUp() {
  ClearDownloadCacheOnce();
  InstantiateManagers();
  SetThemeFromCatalogue();
  RemoteServicesManager::InitializeRemoteServices();
  Scenes::onActiveSceneChanged.Add(AppDelegate::Instance.Get(), AnalyticsManager::SetCurrentScreen);

  co_await LoadTexts();
  LoadingIndicator::Instance->Show();

  // During startup, developers already use the server of their choice, and everyone else that of the default region.
  const bool canChooseServer = BuildSettings::Instance->isDevelopmentEnabled;
  if (canChooseServer) Util::SetUrlsForActiveServer();
  co_await EnsureManagersAreInitialised();
  if (!canChooseServer) Util::SetProductionUrls(StoredSettings::GetText("region", "uk"));

  OpenFirstScreen();
  ShowStorageErrorIfAny();
}

// If the translations can't be loaded, the app still works, but shows their keys instead.
Task<void> InitialInstantiation::LoadTexts() {
  try {
    co_await ILocalizationManager::InitializeAsync();
  } catch (const std::exception& error) {
    Log::Error("The app is starting without its texts: {}", error.what());
  }
}

void InitialInstantiation::SetThemeFromCatalogue() {
  KelvraUIThemeList& themes = KelvraUIThemeManager::Instance->themeList;
  const std::string key = BuildSettings::Instance->buildProduct + "Theme";
  if (auto theme = KelvraUIData::Load(key)) return themes.SetThemeByThemeName(*theme);
  Log::Warning("There is no theme {}, so the product's default theme is used", key);
  themes.SetThemeByProductId(BuildSettings::Instance->productId);
}

static bool IsDatabaseReadyOrBroken() {
  if (!StudentDAO::Instance) return false;
  return StudentDAO::Instance->database ||
         DatabaseManager::Instance->startupProblem != DatabaseManager::StartupProblem::None;
}

static bool IsRemoteConfigReady() { return RemoteConfigManager::isRemoteConfigInitialized; }

Task<void> InitialInstantiation::EnsureManagersAreInitialised() {
  constexpr float databaseTimeLimit = 10;  // seconds
  co_await Until(AllManagersExist);
  // Wait for the database, because the first screen may need the family or the guest stored there.
  co_await Util::AwaitWithTimeOut(this, IsDatabaseReadyOrBroken, databaseTimeLimit);
  co_await Util::AwaitWithTimeOut(this, IsRemoteConfigReady, RemoteConfigManager::initializationTimeLimit);
}

// Reads the link that started the app, if any. If startup took more than a minute, ignores links from our other apps,
// because they sign a user in, and the next child may have the device by now.
void InitialInstantiation::ProcessLaunchLink() {
  const std::string link = std::exchange(Platform::ThisDevice().launchLink, "");
  const bool isBlank = link.find_first_not_of(" \t\r\n") == std::string::npos;
  // If another link came while the app was starting, keep that one, because it's newer.
  const bool hasNewerLink = ProcessDeepLinkManager::IsLinkPending();
  if (isBlank || hasNewerLink) return;

  ProcessDeepLinkManager::ProcessLink(link);
  const bool isLate = std::abs(Days::Now() - openedAt) > Constants::numberOfSecondsBeforeStudentIsLoggedOut;
  const bool isFromOtherApp = ProcessDeepLinkManager::route == Constants::deepLinkSwitchApp;
  if (isLate && isFromOtherApp) ProcessDeepLinkManager::Reset();
}

// Opens the screen that the link asks for. Without a link, lets the web page around the app choose the screen. If
// there's no such page, the app starts as usual.
void InitialInstantiation::OpenFirstScreen() {
  ProcessLaunchLink();
  AppDelegate::Instance->isReady = true;
  const bool hasLink = ProcessDeepLinkManager::IsLinkPending();
  if (hasLink) AppDelegate::Instance->DetermineLoginState(/*useDeepLinkManager=*/true);
  else HandshakeManager::Instance->Begin();
}
