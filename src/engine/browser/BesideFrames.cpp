#include "engine/drawing/Renderer.h"

// Does the work when its result is needed, because there are no threads here. With std::launch::async, we would wait
// forever for one to start.
const std::launch Renderer::besideFrames = std::launch::deferred;
