#include "games/words/WordSearchWords.h"

COMPONENT(WordSearchWords)

void WordSearchWords::LoadWords() { words = wordgames::LoadWordTable("WordSearchWords"); }
