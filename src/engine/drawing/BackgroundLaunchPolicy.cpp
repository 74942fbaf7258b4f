#include "engine/drawing/PictureTextures.h"

const std::launch PictureTextures::backgroundLaunchPolicy = std::launch::async;
