// Shipped questions of the running product on the question screen, by their ids: "1076001,1076002".
#pragma once

#include <filesystem>

#include "shot/ShotHand.h"

void OpenQuestions(ShotHand& hand, const std::string& ids);  // one after the other, as an exercise
void SaveQuestionSheet(ShotHand& hand, Application& app, const std::string& ids, const std::filesystem::path& file);
