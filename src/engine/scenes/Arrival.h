// In a browser, the app starts before all of its content has arrived. A scene begins when what it needs is there.
#pragma once

#include <string>

// From 0 to 1, for the scene with this layout. Whoever reads its content before it is loaded waits for 1.
float ArrivedShare(const std::string& layout);

// Songs come when they are asked for. Asking again, every frame, tells when one is here. Asking after a failure tries
// it anew.
enum class SoundArrival { OnItsWay, Here, Failed };
SoundArrival ArrivalOfSound(const std::string& key);

// The page still shows its own picture over the app, until a finger would find something to press.
bool IsCoveredByPage();
