// The same steps in all three shapes of window, and their pictures side by side.
#pragma once

#include <filesystem>

#include "app/App.h"
#include "shot/ShotHand.h"

using Shoot = std::function<bool(const AppOptions& options, const ShotHand::FileOfPicture& fileOf)>;

// Each shape is a run of the app from its start, in a process of its own and on a copy of the data. False when one of
// them failed.
bool ShootAllSizes(AppOptions options, const std::filesystem::path& scratch, const Shoot& shoot);

// From now on the app stores into this folder, which begins as a copy of its own.
void UseCopyOfData(AppOptions& options, const std::filesystem::path& copy);
