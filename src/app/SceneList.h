// Lists the scenes in this build. A scene's layout file has the same name as the scene, and can be in any folder.
#pragma once

#include <vector>

#include "engine/scenes/Scenes.h"

std::vector<SceneEntry> ScenesOfThisBuild();
