// Makes the tuning documents that depend on the curriculum. The others are written by hand in content/tuning.
#pragma once

#include <filesystem>
#include <map>
#include <string>

#include "Curriculum.h"

// Returns the documents by file name. `questions` is the folder that the curriculum comes from.
std::map<std::string, std::string> MakeTuningDocuments(const std::filesystem::path& questions,
                                                       CurriculumProduct product,
                                                       const std::vector<CurriculumConcept>& concepts);
