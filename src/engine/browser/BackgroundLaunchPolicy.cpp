#include "engine/drawing/Renderer.h"

// Renders a large drawing at the moment it's needed, because there are no threads here. With std::launch::async, we
// would wait forever for one to start.
const std::launch Renderer::backgroundLaunchPolicy = std::launch::deferred;
