// The products as the content files call them: "maths", "english", "tables" and "spelling".
#pragma once

#include <string>
#include <vector>

#include "tools/content/curriculum/Curriculum.h"

std::string ProductName(CurriculumProduct product);
// Of names parted by blanks. Throws for an unknown one.
std::vector<CurriculumProduct> ProductsNamed(const std::string& names);
