// Which scenes this build has, and where their layout files stand.
#pragma once

#include <vector>

#include "engine/scenes/Scenes.h"

std::vector<SceneEntry> ScenesOfThisBuild();
