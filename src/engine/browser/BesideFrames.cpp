#include "engine/drawing/Renderer.h"

// There are no threads, and std::async would wait for ever for one that can't begin.
const std::launch Renderer::besideFrames = std::launch::deferred;
