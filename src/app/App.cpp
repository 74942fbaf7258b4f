#include "app/App.h"

#include <chrono>
#include <cstdlib>
#include <thread>

#include "app/Connections.h"
#include "app/Flavours.h"
#include "app/Managers.h"
#include "app/SceneList.h"
#include "core/BuildSettings.h"
#include "core/Deployment.h"
#include "engine/assets/Catalogue.h"
#include "engine/audio/Audio.h"
#include "engine/scenes/Platform.h"
#include "engine/scenes/Siblings.h"
#include "engine/storage/DataFolder.h"
#include "engine/storage/Files.h"
#include "engine/storage/StoredSettings.h"
#include "localisation/ILocalizationManager.h"
#include "state/AudioManager.h"
#include "state/UserManager.h"

static void OpenAssets() {
  if (!Assets::Open(Files::ContentFolder())) throw std::runtime_error("The app can't start without its content.");
}

// Makes sure that only one app uses this data folder. If another one already does, hands the link over to it. An app
// that was just closed no longer accepts links but may still be uploading work, so this waits for up to 5 seconds.
static void EnsureSingleInstance(const std::string& name) {
  constexpr int maxTries = 50;
  constexpr std::chrono::milliseconds pause(100);
  const std::string link = Siblings::TakeLaunchLink();
  bool isLocked = DataFolder::Lock();
  for (int tries = 0; !isLocked; ++tries) {
    const bool isLinkSent = Siblings::SendLinkToRunningApp(DataFolder::Path(), link);
    if (isLinkSent || tries == maxTries)
      throw std::runtime_error(name + " is already open. A second copy would overwrite its work.");
    std::this_thread::sleep_for(pause);
    isLocked = DataFolder::Lock();
  }
  if (!link.empty()) Platform::ThisDevice().launchLink = link;
}

// If the encryption key is missing, returns a path where no folder can be created, because the app mustn't touch any
// stored data then. The first screen says that nothing can be saved.
static std::filesystem::path ChooseDataFolder(const AppOptions& options, const std::string& name) {
  if (Deployment::Get().encryptionKey.empty()) return "/dev/null/" + name;
  return options.dataFolder.empty() ? DataFolder::DefaultPathFor(name) : std::filesystem::path(options.dataFolder);
}

static void ReadBuildSettings(const AppOptions& options, const std::string& name) {
  const std::string settings = name + (options.development ? "-development" : "-release");
  if (!Assets::Has(Assets::Kind::Text, settings)) throw std::runtime_error("There is no product " + options.product);
  *BuildSettings::Instance = BuildSettings::Read(Assets::FilePath(Assets::Kind::Text, settings));
}

static void InitialiseProduct(const AppOptions& options) {
  const std::string name = "kelvra" + options.product;
  setenv("SDL_VIDEO_X11_WMCLASS", name.c_str(), 1);  // the desktop uses this to find the window's icon and name
  OpenAssets();
  ReadBuildSettings(options, name);

  DataFolder::Use(ChooseDataFolder(options, name));
  EnsureSingleInstance(name);
  if (options.window == Window::Kind::Shown) Siblings::Listen(DataFolder::Path());
  StoredSettings::Load();
  if (!options.layoutFolder.empty()) {
    const std::string layoutsOfTests = "tests";  // also those of the gallery, which shows all controls
    Layouts::SetSource(Layouts::SourceFromFolders({options.layoutFolder, layoutsOfTests}));
  }
}

// For developers: opens a scene directly, signed in as the first child on this device or as a guest.
static Task<void> SignInAndOpenScene(std::string name, std::function<void()> onSignedIn) {
  co_await ILocalizationManager::InitializeAsync();
  InstantiateManagers();
  co_await UserManager::DevelopmentInitialisation();
  if (!UserManager::student) {
    // Each guest's token is a single space, which counts as having no account.
    const Student guest = {.username = "Guest", .first_name = "Sam", .api_token = " ", .country_code = "eng"};
    co_await UserManager::InitialiseParentAndStudent({}, guest);
  }
  if (onSignedIn) onSignedIn();
  if (!name.empty()) Scenes::Load(name);
}

static void ApplyTrial(const Trial& trial, AppOptions& options) {
  options.product = trial.product;
  options.firstScene = trial.scene;
  options.dataFolder = Trials::MakeTemporaryDataFolder();
  SceneParameters::given = trial.parameters;
}

static std::vector<SceneEntry> ListScenes(const std::vector<SceneEntry>& moreScenes,
                                          const std::map<std::string, std::string>& layoutOverrides) {
  std::vector<SceneEntry> scenes = ScenesOfThisBuild();
  scenes.insert(scenes.end(), moreScenes.begin(), moreScenes.end());
  for (SceneEntry& scene : scenes) {
    const auto layout = layoutOverrides.find(scene.name);
    if (layout != layoutOverrides.end()) scene.layout = layout->second;
  }
  return scenes;
}

std::unique_ptr<Application> StartApp(const AppOptions& given) {
  AppOptions options = given;
  const bool isTrial = given.trial.has_value();  // an author wants to see one piece of content, such as a lesson
  Trial trial;
  if (isTrial) {
    OpenAssets();
    trial = Trials::Plan(*given.trial);
    ApplyTrial(trial, options);
  }

  InitialiseProduct(options);
  if (isTrial) BuildSettings::Instance->disableWalkthroughs = true;  // they would cover the content
  Audio::SetOn(options.window == Window::Kind::Shown);
  AudioManager::FollowSoundSettings();
  ConnectProgressHooks();
  ConnectScreenHooks();
  Flavours::Apply();

  Scenes::SetList(ListScenes(options.moreScenes, trial.layoutOverrides));
  auto application =
      std::make_unique<Application>(Application::Options{"Kelvra", options.width, options.height, options.window});
  if (options.firstScene == "Splash") Scenes::Load("Splash");
  else SignInAndOpenScene(options.firstScene, options.whenSignedIn);
  return application;
}
