// Which scenes this build has. A scene's layout file has its name, in whatever folder.
#pragma once

#include <vector>

#include "engine/scenes/Scenes.h"

std::vector<SceneEntry> ScenesOfThisBuild();
