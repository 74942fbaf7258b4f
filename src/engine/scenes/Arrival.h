// In a browser, the app starts before all of its content has arrived. A scene begins when what it needs is there.
#pragma once

#include <string>

// From 0 to 1, for the scene with this layout.
float ArrivedShare(const std::string& layout);
