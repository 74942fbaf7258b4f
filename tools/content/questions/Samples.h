// The rows in content/questions/samples: they show what each style can do, and stand in no child's database.
#pragma once

#include <map>

#include "tools/content/LineReader.h"
#include "tools/content/curriculum/Curriculum.h"

using SamplesByProduct = std::map<CurriculumProduct, std::vector<CurriculumQuestion>>;

// In the order in which they are written. Throws with file and line.
SamplesByProduct ReadSamples(const SourceLines& lines);
