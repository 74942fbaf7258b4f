// What every scene load goes through: the overlay before it, the clean-up after it.
#pragma once

#include <string>

#include "state/SceneParameters.h"

// Where SceneParameters::LoadScene leads. A load that fails leaves the old scene running.
void LoadSceneCovered(const std::string& sceneName);

// "Login", or "AccessCodeLogin" in builds with access codes.
void LoadLoginScene(SceneParameters::Parameters parameters = {});
