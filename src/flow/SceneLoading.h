// Loads scenes behind the loading overlay.
#pragma once

#include <string>

#include "state/SceneParameters.h"

// Called by SceneParameters::LoadScene. If the load fails, the old scene keeps running.
void LoadSceneWithOverlay(const std::string& sceneName);

// Opens "Login", or "AccessCodeLogin" in builds with access codes.
void LoadLoginScene(SceneParameters::Parameters parameters = {});
