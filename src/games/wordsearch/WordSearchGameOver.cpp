#include "games/wordsearch/WordSearch.h"
#include "localisation/Terms.h"
#include "state/progress/RecordManager.h"

COMPONENT(WordSearchGameOver)

std::string WordSearchGameOver::ResultSentence() const {
  const std::string sentence = starsEarned == 1  ? Terms::wordSearchGameOverSingular()
                               : wordsFound == 1 ? Terms::wordSearchGameOverFoundOneWord()
                                                 : Terms::wordSearchGameOver();
  return Format(sentence, {{"%w", wordsFound}, {"%s", starsEarned}});
}

void WordSearchGameOver::UpdateRecords() {
  RecordManager::UpdateRecord("wordsearchMostStarsEarned" + Game()->gameMode, starsEarned, false, "english");
  RecordManager::UpdateRecord("wordsearchMostWordsFound" + Game()->gameMode, wordsFound, false, "english");
}
