#include "app/App.h"

#include "core/BuildSettings.h"
#include "engine/assets/Catalogue.h"
#include "engine/audio/Audio.h"
#include "engine/scenes/Scenes.h"
#include "engine/storage/DataFolder.h"
#include "engine/storage/Settings.h"
#include "localisation/ILocalizationManager.h"

std::unique_ptr<Application> StartApp(const AppOptions& options) {
  std::string form = options.development ? "-development" : "-release";
  *BuildSettings::Instance = BuildSettings::Read("content/settings/kelvra" + options.product + form + ".json");
  DataFolder::Use(options.dataFolder.empty() ? DataFolder::OfProduct("kelvra" + options.product) : std::filesystem::path(options.dataFolder));
  Settings::Load();
  Assets::Open("build/content");
  if (!options.layoutFolder.empty()) Assets::UseLayoutFolder(options.layoutFolder);
  if (options.firstScene == "Gallery") Layouts::SetFolder("src");  // it stands outside, with the tests
  ILocalizationManager::InitializeAsync();
  Audio::SetOn(options.window == Window::Kind::Shown);
  Scenes::SetList({{"Splash", "app/Splash"},
                   {"NetworkDiagnostics", "app/NetworkDiagnostics"},
                   {"Gallery", "../tests/gallery/Gallery"}});
  auto application = std::make_unique<Application>(
      Application::Options{"Kelvra", options.width, options.height, options.window});
  Scenes::Load(options.firstScene);
  return application;
}
