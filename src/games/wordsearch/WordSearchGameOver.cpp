#include "games/wordsearch/WordSearch.h"
#include "localisation/Terms.h"
#include "state/progress/RecordManager.h"

COMPONENT(WordSearchGameOver)

std::string WordSearchGameOver::ResultSentence() const {
  std::string sentence = Terms::wordSearchGameOver();
  if (starsEarned == 1) sentence = Terms::wordSearchGameOverSingular();
  else if (wordsFound == 1) sentence = Terms::wordSearchGameOverFoundOneWord();
  return Format(sentence, {{"%w", wordsFound}, {"%s", starsEarned}});
}

void WordSearchGameOver::UpdateRecords() {
  const std::string mode = Game()->gameMode;
  RecordManager::UpdateRecord("wordsearchMostStarsEarned" + mode, starsEarned, /*alwaysUpdate=*/false,
                              WordSearch::recordSection);
  RecordManager::UpdateRecord("wordsearchMostWordsFound" + mode, wordsFound, /*alwaysUpdate=*/false,
                              WordSearch::recordSection);
}
