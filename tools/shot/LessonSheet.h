// Puts a whole lesson into one picture: its pages, or its views from top to bottom, two in a row.
#pragma once

#include <filesystem>

#include "shot/ShotHand.h"

void SaveLessonSheet(ShotHand& hand, Application& app, const std::filesystem::path& file);
