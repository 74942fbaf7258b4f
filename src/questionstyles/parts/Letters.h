// The letters of a word that the child puts together.
#pragma once

#include <string>
#include <vector>

std::vector<std::string> SplitIntoLetters(const std::string& word);
// Adds three random letters as distractors.
void AddRandomLetters(std::vector<std::string>& letters);
