// For authors: shows one piece of content on its real screen, such as `--style clock`. Runs as a guest, with a
// temporary data folder. To add another kind of trial, add a file like this:
//
//   static Trial PlanLessonTrial(const TrialRequest& request) {
//     return {.product = "maths", .scene = "ConceptExplanation", .parameters = {.conceptId = 9001}};
//   }
//   TRIAL("lesson", PlanLessonTrial)     // --lesson NAME
#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "state/SceneParameters.h"

struct TrialRequest {
  std::string option, name;  // "style", "clock"
  std::string product;       // if empty, the first one with this content
  int sample = 1;            // the first sample to show, counting from 1
};

struct Trial {
  std::string product;  // as in AppOptions
  std::string scene;
  SceneParameters::Parameters parameters;
  std::map<std::string, std::string> layoutOverrides =
      {};  // layouts to use instead of a scene's own, by the scene's name
};

namespace Trials {

// Finds the requested content and the scene that shows it. Throws if the content doesn't exist. This runs before the
// app starts, so it can only read the catalogue.
using TrialFactory = Trial (*)(const TrialRequest& request);

bool Add(const std::string& option, TrialFactory plan);
std::vector<std::string> Options();
Trial Plan(const TrialRequest& request);

// Creates a temporary data folder with a link to the speech clips. It's deleted when the program ends.
std::filesystem::path MakeTemporaryDataFolder();

}  // namespace Trials

#define TRIAL(option, plan) [[maybe_unused]] static const bool plan##IsATrial = Trials::Add(option, plan);
