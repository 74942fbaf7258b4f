// Reads the rows in content/questions/samples. They show what each style can do, and aren't in the content databases.
#pragma once

#include <map>

#include "tools/content/LineReader.h"
#include "tools/content/curriculum/Curriculum.h"

using SamplesByProduct = std::map<CurriculumProduct, std::vector<CurriculumQuestion>>;

// Returns the rows in the order of the files. Throws an error that lists invalid lines, with file and line.
SamplesByProduct ReadSamples(const SourceLines& lines);
