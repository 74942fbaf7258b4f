// The letters of a word that the child puts together.
#pragma once

#include <string>
#include <vector>

std::vector<std::string> SplitIntoLetters(const std::string& word);
// Adds three random letters as distractors.
void AddRandomLetters(std::vector<std::string>& letters);
std::vector<std::string> LoadBadWordsInCapitals();
// Returns true if a bad word can be read somewhere in the letters.
bool SpellsBadWord(const std::string& letters);
