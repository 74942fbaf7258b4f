#pragma once

#include <string>

#include "engine/values/Color.h"

// Returns the colour for all tiles of a question. It's random, unless a tile has a picture, which needs a pale grey.
Color ChooseTileColour(const std::string& contents);
