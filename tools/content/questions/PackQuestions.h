#pragma once

#include "Samples.h"

// Checks every row of a product, asks for its clips and pictures, and adds the text "SampleRows/PRODUCT", a list of
// Question records. Throws with file and line of all rows that cannot be played.
void PackQuestionsOf(PackagePart& part, CurriculumProduct product, std::vector<CurriculumConcept> concepts,
                     std::vector<CurriculumQuestion> samples);
