#include "engine/scenes/Arrival.h"

float ArrivedShare(const std::string&) { return 1; }
SoundArrival ArrivalOfSound(const std::string&) { return SoundArrival::Here; }
bool IsCoveredByPage() { return false; }
