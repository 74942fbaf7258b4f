// In a browser, the app starts before all of its content has arrived. A scene begins when what it needs is there.
#pragma once

#include <string>

// From 0 to 1, for the scene with this layout. Whoever reads its content before it is loaded waits for 1.
float ArrivedShare(const std::string& layout);

// Songs, and texts in other languages, come when they are asked for. Asking again, every frame, tells when they are
// here. Asking after a failure tries it anew.
enum class Arrival { OnItsWay, Here, Failed };
Arrival ArrivalOfSound(const std::string& key);
Arrival ArrivalOfTexts(const std::string& key);

// The page still shows its own picture over the app, until a finger would find something to press.
bool IsCoveredByPage();
