// Takes the same steps in all three window shapes, and puts the pictures side by side.
#pragma once

#include <filesystem>

#include "app/App.h"
#include "shot/ShotHand.h"

using Shoot = std::function<bool(const AppOptions& options, const ShotHand::FileOfPicture& fileOf)>;

// Runs the app from its start for each shape, in a separate process and with a copy of the data. Returns false if one
// of the runs fails.
bool ShootAllSizes(AppOptions options, const std::filesystem::path& scratch, const Shoot& shoot);

// Copies the app's data into this folder, and makes the app use the copy from now on.
void UseCopyOfData(AppOptions& options, const std::filesystem::path& copy);
