// The start of the app is measured from outside: the benchmark starts itself with this option.
#pragma once

#include <string_view>

inline constexpr std::string_view firstPictureOption = "--first-picture";

int ShowFirstPicture();  // starts the app, draws its first screen, and ends without tidying up

// Memory is measured in a process of its own: in this one, what earlier benchmarks have freed would be used again.
inline constexpr std::string_view memoryOption = "--memory";
int PrintMemoryFigure(std::string_view figure);
