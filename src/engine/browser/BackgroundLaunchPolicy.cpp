#include "engine/drawing/PictureTextures.h"

// Renders a large drawing at the moment it's needed, because there are no threads here. With std::launch::async, we
// would wait forever for one to start.
const std::launch PictureTextures::backgroundLaunchPolicy = std::launch::deferred;
