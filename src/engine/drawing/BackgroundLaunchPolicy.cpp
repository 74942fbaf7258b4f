#include "engine/drawing/Renderer.h"

const std::launch Renderer::backgroundLaunchPolicy = std::launch::async;
