#pragma once

#include "Samples.h"

// Checks every row of a product, asks for its clips and pictures, and adds the text "SampleRows/PRODUCT", a list of
// Question records. Throws an error that lists all rows that can't be played, with file and line.
void PackQuestionsOf(PackagePart& part, CurriculumProduct product, const std::vector<CurriculumConcept>& concepts,
                     const std::vector<CurriculumQuestion>& samples);
