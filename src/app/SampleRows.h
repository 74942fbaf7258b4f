// The rows of content/questions/samples: what each style can do, for developers and tests. No child is asked them.
#pragma once

#include <string>
#include <vector>

#include "data/records/Question.h"

// From the catalogue that is open. Products are called as in AppOptions: maths, english, tables, spell.
namespace SampleRows {

inline const std::vector<std::string> products = {"maths", "english", "tables", "spell"};

std::vector<Question> Load(const std::string& product);
std::vector<Question> Load(const std::string& product, const std::string& code);

}  // namespace SampleRows
