// For authors: one piece of content on its real screen, such as `--style clock`. Nobody signs in: a guest plays, in a
// data folder that is gone afterwards. Another kind of trial is one new file:
//
//   static Trial LessonTrial(const TrialRequest& request) {
//     return {.product = "maths", .scene = "ConceptExplanation", .parameters = {.conceptId = 9001}};
//   }
//   TRIAL("lesson", LessonTrial)     // --lesson NAME
#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "state/SceneParameters.h"

struct TrialRequest {
  std::string option, name;  // "style", "clock"
  std::string product;       // empty: whichever has it
  int sample = 1;            // the one to begin with
};

struct Trial {
  std::string product;  // as in AppOptions
  std::string scene;
  SceneParameters::Parameters parameters;
  std::map<std::string, std::string> standIns = {};  // scenes that get another layout
};

namespace Trials {

// Runs before the app has started, with only the catalogue open. Throws when there is no such content.
using Planner = Trial (*)(const TrialRequest& request);

bool Add(const std::string& option, Planner plan);
std::vector<std::string> Options();
Trial Plan(const TrialRequest& request);

// A new one that links the spoken clips. It is removed when the program ends.
std::filesystem::path MakeDataFolder();

}  // namespace Trials

#define TRIAL(option, plan) [[maybe_unused]] static const bool plan##IsATrial = Trials::Add(option, plan);
