// To measure the app's start from outside, the benchmark starts itself with this option and a data folder.
#pragma once

#include <string>
#include <string_view>

inline constexpr std::string_view firstPictureOption = "--first-picture";

int ShowFirstPicture(const std::string& dataFolder);  // exits straight afterwards, without cleaning up
