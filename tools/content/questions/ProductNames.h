// The products' names in the content files: "maths", "english", "tables" and "spelling".
#pragma once

#include <string>
#include <vector>

#include "tools/content/curriculum/Curriculum.h"

std::string ProductName(CurriculumProduct product);
// Returns the end of the names of the product's databases and tuning documents: "Maths", "English", "Tables" or
// "Spell".
std::string DocumentSuffix(CurriculumProduct product);
CurriculumProduct ProductNamed(const std::string& name);  // throws if it's unknown
// Reads names that are separated by spaces. Throws if one is unknown.
std::vector<CurriculumProduct> ProductsNamed(const std::string& names);
