#include "engine/scenes/Scenes.h"

#include <algorithm>
#include <optional>

#include "engine/input/Pointer.h"
#include "engine/objects/Stage.h"
#include "engine/scenes/DownloadState.h"
#include "engine/values/Log.h"

COMPONENT(SceneSettings)
ELEMENT(scene, "SceneSettings")
COMPONENT(LastingOrder)
ATTRIBUTE(order, "LastingOrder")

Event<std::string> Scenes::loaded, Scenes::onActiveSceneChanged;

namespace {
struct WaitingLoad {
  std::string name;
  Answer<SceneLoadResult> answer;
};

std::vector<SceneEntry> sceneList;
std::string activeScene;
std::optional<WaitingLoad> waitingLoad;
bool isSwitching = false;

Task<SceneLoadResult> ResultOf(Answer<SceneLoadResult> answer) { co_return co_await answer; }

SceneLoadResult Switch(const std::string& name) {
  auto entry = std::ranges::find(sceneList, name, &SceneEntry::name);
  if (entry == sceneList.end()) return {false, "there is no scene called " + name};
  Ref<SceneObject> root;
  try {
    root = Layouts::Build(entry->layout);
  } catch (const std::exception& error) {
    return {false, error.what()};
  }
  root->SetAnchors({0, 0}, {1, 1});
  root->SetOffsetsFromAnchors({});
  auto settings = root->Get<SceneSettings>();
  activeScene = name;
  Input::AllowSecondFinger(false);
  Stage::SetScene(root, settings ? settings->worldUnit : 100);
  return {true, ""};
}
}  // namespace

void Scenes::SetList(std::vector<SceneEntry> scenes) { sceneList = std::move(scenes); }
const std::vector<SceneEntry>& Scenes::List() { return sceneList; }

Task<SceneLoadResult> Scenes::Load(std::string name) {
  if (waitingLoad) {
    auto overtaken = std::move(waitingLoad->answer);
    waitingLoad.reset();
    overtaken.Give({false, "another scene was requested"});
  }
  waitingLoad.emplace(std::move(name));
  return ResultOf(waitingLoad->answer);
}

// An unknown scene counts as complete, so that loading it fails immediately instead of waiting.
float Scenes::Arrived(const std::string& name) {
  auto entry = std::ranges::find(sceneList, name, &SceneEntry::name);
  return entry == sceneList.end() ? 1 : SceneDownloadProgress(entry->layout);
}

bool Scenes::IsLoading() { return waitingLoad.has_value() || isSwitching; }
const std::string& Scenes::Active() { return activeScene; }

void Scenes::RunPendingLoad() {
  if (!waitingLoad || Arrived(waitingLoad->name) < 1) return;
  WaitingLoad load = std::move(*waitingLoad);
  waitingLoad.reset();
  isSwitching = true;
  SceneLoadResult result = Switch(load.name);
  if (result.succeeded) {
    loaded.Call(load.name);
    onActiveSceneChanged.Call(load.name);
  } else {
    Log::Error("The scene {} can't be loaded: {}", load.name, result.error);
  }
  isSwitching = false;
  load.answer.Give(result);
}

void Scenes::Reset() {
  waitingLoad.reset();
  activeScene.clear();
  loaded.RemoveAllListeners();
  onActiveSceneChanged.RemoveAllListeners();
}

Ref<SceneObject> InstantiateLasting(const Template& source) {
  Ref<SceneObject> made = Instantiate(source, &Stage::Lasting());
  auto orderOf = [](const Ref<SceneObject>& object) {
    auto order = object->Get<LastingOrder>();
    return order ? order->order : 0;
  };
  if (!made) return {};  // a second copy of a manager destroys itself
  int place = 0;
  for (const Ref<SceneObject>& other : Stage::Lasting().Children())
    if (other != made && orderOf(other) <= orderOf(made)) ++place;
  made->SetSiblingIndex(place);
  return made;
}
