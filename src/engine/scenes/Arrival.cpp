#include "engine/scenes/Arrival.h"

float ArrivedShare(const std::string&) { return 1; }
Arrival ArrivalOfSound(const std::string&) { return Arrival::Here; }
Arrival ArrivalOfTexts(const std::string&) { return Arrival::Here; }
bool IsCoveredByPage() { return false; }
