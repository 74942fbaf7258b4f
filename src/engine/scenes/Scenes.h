// The app's scenes. A load returns at once and the old scene runs on until the new one takes its place:
// Awake of the new scene, then `loaded`, then `activeChanged`, then whoever awaits the load, then Start.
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
  bool succeeded = false;  // otherwise the old scene stays
  std::string error;
};

// On the root of every scene file.
class SceneSettings : public Component {
 public:
  float worldUnit = 100;  // canvas units of one world unit
  FIELDS(worldUnit)
};

namespace Scenes {

void SetList(std::vector<SceneEntry> scenes);
const std::vector<SceneEntry>& List();

// One load at a time; of several that wait, the last one wins and the others fail.
Task<SceneLoadResult> Load(std::string name);
bool IsLoading();
// How much of its content is on the device, from 0 to 1. Less than all only in a browser, where a load waits for it.
float Arrived(const std::string& name);

const std::string& Active();       // the running scene's name
extern Event<std::string> loaded;  // after Awake of the new scene
extern Event<std::string> activeChanged;

void TakeOver();  // the frame loop's part: a load that was asked for takes place
void Reset();     // the app ends

}  // namespace Scenes

// Makes an object that survives scene changes and stands above the scene. Those with a higher `order`
// in their layout file are drawn over the others.
Ref<SceneObject> InstantiateLasting(const Template& source);

class LastingOrder : public Component {
 public:
  int order = 0;
  FIELDS(order)
};
