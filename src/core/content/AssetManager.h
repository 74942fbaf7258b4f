// Keeps the media of the exercise that is played and of the concept page that is shown, so that a question has its
// pictures and its speech at once. Everything is found by its exact name.
#pragma once

#include <string>
#include <vector>

#include "engine/audio/Clip.h"
#include "engine/drawing/pictures/Picture.h"
#include "engine/tasks/Task.h"

namespace AssetManager {

// --- Pictures of questions. Before the first question all of the exercise, by the names of Util::GetImagesInQuestion.
void SetQuestionSprites(std::vector<std::string> spritesToLoad);
Picture GetQuestionSprite(const std::string& key);
bool IsQuestionSpriteLoaded(const std::string& key);
void LoadOnDemandQuestionSprite(const std::string& key);  // one that is needed after all
void ReleaseQuestionSprites();                            // what is still on the screen stays there

// --- Speech of questions
void SetQuestionAudio(std::vector<Clip> audio);
Clip GetQuestionAudio(const std::string& key);
bool IsQuestionAudioLoaded(const std::string& key);
Task<void> LoadOnDemandQuestionAudio(std::vector<std::string> keys);  // one by one: each can be used at once
inline Task<void> LoadOnDemandQuestionAudio(std::string key) { return LoadOnDemandQuestionAudio(std::vector{key}); }
void ReleaseQuestionAudio();

// --- Pictures of the scrolling concept page: packaged, in the data folder's CEI, or in the bucket
Task<void> SetConceptSprites(std::vector<std::string> spritesToLoad);
Picture GetConceptSprite(const std::string& key);
void ReleaseConceptSprites();

}  // namespace AssetManager
