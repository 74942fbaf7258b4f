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

Ref<SceneObject> BuildScene(const SceneEntry& entry) {
  const Ref<SceneObject> root = Layouts::Build(entry.layout);
  root->SetAnchors({0, 0}, {1, 1});  // fills the canvas
  root->SetOffsetsFromAnchors({});
  return root;
}

SceneLoadResult Switch(const std::string& name) {
  const auto entry = std::ranges::find(sceneList, name, &SceneEntry::name);
  if (entry == sceneList.end()) return {.succeeded = false, .error = "there is no scene called " + name};
  Ref<SceneObject> root;
  try {
    root = BuildScene(*entry);
  } catch (const std::exception& error) {
    return {.succeeded = false, .error = error.what()};
  }

  const Ref<SceneSettings> settings = root->Get<SceneSettings>();
  const float worldUnit = settings ? settings->worldUnit : SceneSettings().worldUnit;
  activeScene = name;
  Input::AllowSecondFinger(false);
  Stage::SetScene(root, worldUnit);
  return {.succeeded = true};
}
}  // namespace

void Scenes::SetList(std::vector<SceneEntry> scenes) { sceneList = std::move(scenes); }
const std::vector<SceneEntry>& Scenes::List() { return sceneList; }

Task<SceneLoadResult> Scenes::Load(std::string name) {
  if (waitingLoad) {
    auto overtaken = std::move(waitingLoad->answer);
    waitingLoad.reset();
    overtaken.Give({.succeeded = false, .error = "another scene was requested"});
  }
  waitingLoad.emplace(std::move(name));
  return ResultOf(waitingLoad->answer);
}

// An unknown scene counts as complete, so that loading it fails immediately instead of waiting.
float Scenes::DownloadProgress(const std::string& name) {
  auto entry = std::ranges::find(sceneList, name, &SceneEntry::name);
  return entry == sceneList.end() ? 1 : SceneDownloadProgress(entry->layout);
}

bool Scenes::IsLoading() { return waitingLoad.has_value() || isSwitching; }
const std::string& Scenes::Active() { return activeScene; }

void Scenes::RunPendingLoad() {
  if (!waitingLoad) return;
  const float arrivedFraction = DownloadProgress(waitingLoad->name);
  if (arrivedFraction < 1) return;

  WaitingLoad load = std::move(*waitingLoad);
  waitingLoad.reset();
  isSwitching = true;  // IsLoading stays true until the listeners below have been called
  const SceneLoadResult result = Switch(load.name);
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

static int DrawingOrderOf(const SceneObject& object) {
  const auto component = object.Get<LastingOrder>();
  return component ? component->order : 0;
}

Ref<SceneObject> InstantiateLasting(const Template& source) {
  const Ref<SceneObject> created = Instantiate(source, &Stage::Lasting());
  if (!created) return {};  // a second copy of a manager destroys itself

  int objectsBelow = 0;
  for (const Ref<SceneObject>& other : Stage::Lasting().Children())
    if (other != created && DrawingOrderOf(*other) <= DrawingOrderOf(*created)) ++objectsBelow;
  created->SetSiblingIndex(objectsBelow);
  return created;
}
