// Shows the running product's questions on the question screen, by ID: "1076001,1076002".
#pragma once

#include <filesystem>

#include "shot/ShotHand.h"

void OpenQuestions(ShotHand& hand, const std::string& ids);  // one after another, as in an exercise
void SaveQuestionSheet(ShotHand& hand, Application& app, const std::string& ids, const std::filesystem::path& file);
