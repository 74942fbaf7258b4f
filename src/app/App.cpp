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

// Makes sure that this product is only open once. If it's already open, hands the link over to the open app. An app
// that was just closed no longer accepts links but may still be uploading work, so this waits for up to 5 seconds.
static void EnsureSingleInstance(const std::string& name) {
  const std::string link = Siblings::TakeLaunchLink();
  for (int tries = 0; !DataFolder::Lock(); ++tries) {
    if (Siblings::SendLinkToRunningApp(DataFolder::Path(), link) || tries == 50)
      throw std::runtime_error(name + " is already open. A second copy would overwrite its work.");
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
  }
  if (!link.empty()) Platform::ThisDevice().launchLink = link;
}

// If the encryption key is missing, returns a path where no folder can be created, because the app mustn't touch any
// stored data then. The first screen says that nothing can be saved.
static std::filesystem::path ChooseDataFolder(const AppOptions& options, const std::string& name) {
  if (Deployment::Get().encryptionKey.empty()) return "/dev/null/" + name;
  return options.dataFolder.empty() ? DataFolder::DefaultPathFor(name) : std::filesystem::path(options.dataFolder);
}

static void InitialiseProduct(const AppOptions& options) {
  const std::string name = "kelvra" + options.product;
  setenv("SDL_VIDEO_X11_WMCLASS", name.c_str(), 1);  // the desktop uses this to find the window's icon and name
  OpenAssets();
  const std::string settings = name + (options.development ? "-development" : "-release");
  if (!Assets::Has(Assets::Kind::Text, settings)) throw std::runtime_error("There is no product " + options.product);
  *BuildSettings::Instance = BuildSettings::Read(Assets::FilePath(Assets::Kind::Text, settings));
  DataFolder::Use(ChooseDataFolder(options, name));
  EnsureSingleInstance(name);
  if (options.window == Window::Kind::Shown) Siblings::Listen(DataFolder::Path());
  StoredSettings::Load();
  if (!options.layoutFolder.empty()) Layouts::SetSource(Layouts::SourceFromFolders({options.layoutFolder, "tests"}));
}

// For developers: opens a scene directly, signed in as the first child on this device or as a guest.
static Task<void> SignInAndOpenScene(std::string name, std::function<void()> onSignedIn) {
  co_await ILocalizationManager::InitializeAsync();
  InstantiateManagers();
  co_await UserManager::DevelopmentInitialisation();
  if (!UserManager::student) {
    const Student guest = {.username = "Guest", .first_name = "Sam", .api_token = " ", .country_code = "eng"};
    co_await UserManager::InitialiseParentAndStudent({}, guest);
  }
  if (onSignedIn) onSignedIn();
  if (!name.empty()) Scenes::Load(name);
}

static AppOptions ApplyTrial(AppOptions options, std::map<std::string, std::string>& layoutOverrides) {
  OpenAssets();
  Trial trial = Trials::Plan(*options.trial);
  layoutOverrides = trial.layoutOverrides;
  options.product = trial.product;
  options.firstScene = trial.scene;
  options.dataFolder = Trials::MakeTemporaryDataFolder();
  SceneParameters::LoadScene("", trial.parameters);
  return options;
}

std::unique_ptr<Application> StartApp(const AppOptions& given) {
  std::map<std::string, std::string> standIns;
  const AppOptions options = given.trial ? ApplyTrial(given, standIns) : given;
  InitialiseProduct(options);
  if (given.trial) BuildSettings::Instance->disableWalkthroughs = true;  // they would cover the content
  Audio::SetOn(options.window == Window::Kind::Shown);
  AudioManager::FollowSoundSettings();
  ConnectProgressHooks();
  ConnectScreenHooks();
  Flavours::Apply();

  std::vector<SceneEntry> scenes = ScenesOfThisBuild();
  scenes.insert(scenes.end(), options.moreScenes.begin(), options.moreScenes.end());
  for (SceneEntry& scene : scenes)
    if (standIns.contains(scene.name)) scene.layout = standIns[scene.name];
  Scenes::SetList(scenes);
  auto application =
      std::make_unique<Application>(Application::Options{"Kelvra", options.width, options.height, options.window});
  if (options.firstScene == "Splash") Scenes::Load("Splash");
  else SignInAndOpenScene(options.firstScene, options.whenSignedIn);
  return application;
}
