// The app's scenes. Load returns immediately, and the old scene keeps running until the new one replaces it. Then the
// order is: Awake of the new scene, `loaded`, `onActiveSceneChanged`, the code that awaits the load, Start.
//
//   <scene worldUnit="100"> … </scene>
#pragma once

#include <string>
#include <vector>

#include "engine/objects/Component.h"
#include "engine/objects/Event.h"
#include "engine/objects/Layouts.h"
#include "engine/tasks/Task.h"

struct SceneEntry {
  std::string name;    // "Questions"
  std::string layout;  // "exercise/Questions"
};

struct SceneLoadResult {
  bool succeeded = false;  // if false, the old scene stays
  std::string error;
};

// The component on the root of every scene file.
class SceneSettings : public Component {
 public:
  float worldUnit = 100;  // canvas units per world unit
  FIELDS(worldUnit)
};

namespace Scenes {

void SetList(std::vector<SceneEntry> scenes);
const std::vector<SceneEntry>& List();

// Only one load can be pending. A new load makes the pending one fail.
Task<SceneLoadResult> Load(std::string name);
bool IsLoading();
// Returns how much of the scene's content is on the device, from 0 to 1. Only in a browser can some of it be missing,
// and Load waits for it.
float DownloadProgress(const std::string& name);

const std::string& Active();       // the running scene's name
extern Event<std::string> loaded;  // after Awake of the new scene
extern Event<std::string> onActiveSceneChanged;

void RunPendingLoad();  // for the frame loop: switches to the scene that Load asked for
void Reset();           // when the app ends

}  // namespace Scenes

// Creates an object that survives scene changes and is drawn above the scene. Objects with a higher `order` in their
// layout file are drawn above the others.
Ref<SceneObject> InstantiateLasting(const Template& source);

class LastingOrder : public Component {
 public:
  int order = 0;
  FIELDS(order)
};
