// The tuning documents that follow from the curriculum. The others are written by hand in content/tuning.
#pragma once

#include <map>
#include <string>

#include "Curriculum.h"

// File name to content.
std::map<std::string, std::string> MakeTuningDocuments(CurriculumProduct product,
                                                       const std::vector<CurriculumConcept>& concepts);
