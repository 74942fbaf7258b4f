// Loads the sample questions in content/questions/samples, which show what each style can do. They're for developers
// and tests, not for children.
#pragma once

#include <string>
#include <vector>

#include "data/records/Question.h"

// Call these after opening the catalogue. Products have the same names as in AppOptions: maths, english, tables, spell.
namespace SampleRows {

inline const std::vector<std::string> products = {"maths", "english", "tables", "spell"};

std::vector<Question> Load(const std::string& product);
std::vector<Question> Load(const std::string& product, const std::string& code);

}  // namespace SampleRows
