// Caches pictures and speech for the current exercise and the current concept page, so that questions can use them
// immediately. Everything is found by its exact name.
#pragma once

#include <string>
#include <vector>

#include "engine/audio/Clip.h"
#include "engine/drawing/pictures/Picture.h"
#include "engine/tasks/Task.h"

namespace AssetManager {

// --- Pictures of questions. Before an exercise starts, set all of its pictures, with names from
// Util::GetImagesInQuestion.
void SetQuestionSprites(std::vector<std::string> spritesToLoad);
Picture GetQuestionSprite(const std::string& key);
bool IsQuestionSpriteLoaded(const std::string& key);
void LoadOnDemandQuestionSprite(const std::string& key);  // for a picture that wasn't set before
void ReleaseQuestionSprites();                            // pictures that are on the screen stay visible

// --- Speech of questions
void SetQuestionAudio(std::vector<Clip> audio);
Clip GetQuestionAudio(const std::string& key);
bool IsQuestionAudioLoaded(const std::string& key);
Task<void> LoadOnDemandQuestionAudio(std::vector<std::string> keys);  // each can be used as soon as it has loaded
inline Task<void> LoadOnDemandQuestionAudio(std::string key) { return LoadOnDemandQuestionAudio(std::vector{key}); }
void ReleaseQuestionAudio();

// --- Pictures of the scrolling concept page. They come from the package, the data folder or the concept bucket.
Task<void> SetConceptSprites(std::vector<std::string> spritesToLoad);
Picture GetConceptSprite(const std::string& key);
void ReleaseConceptSprites();

}  // namespace AssetManager
