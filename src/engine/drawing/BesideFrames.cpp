#include "engine/drawing/Renderer.h"

const std::launch Renderer::besideFrames = std::launch::async;
