#include "engine/scenes/Arrival.h"

float ArrivedShare(const std::string&) { return 1; }
