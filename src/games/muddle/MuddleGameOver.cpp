#include "games/muddle/Muddle.h"
#include "localisation/Terms.h"
#include "state/UserManager.h"
#include "state/progress/RecordManager.h"

COMPONENT(MuddleGameOver)

std::string MuddleGameOver::ResultSentence() const {
  const auto phrase = [](int count, const std::string& singular, const std::string& plural) {
    return count == 1 ? singular : Format(plural, count);
  };
  const std::string words = phrase(wordsFound, Terms::labelFoundXWordsSingular(), Terms::labelFoundXWords());
  const std::string score = phrase(points, Terms::labelEarnedXPointsSingular(), Terms::labelEarnedXPoints());
  const std::string stars = phrase(starsEarned, Terms::labelCollectedXStarsSingular(), Terms::labelCollectedXStars());
  return Terms::labelYou() + " " + words + ", " + score + ", " + Terms::labelAnd() + " " + stars;
}

void MuddleGameOver::SetBoardCompleteDisplay() {
  titleText->SetText(FormatWithName(Terms::labelWellDoneX(), UserManager::NameInPraise()));
  resultsText->SetText(Terms::messageFoundAllWordsOnBoard());
  continueButtonText->SetText(Terms::buttonStartNewBoard());
  quitButtonText->SetText(Terms::buttonEndGameAndCollectStars());
}

void MuddleGameOver::UpdateRecords() {
  const std::string mode = Game()->gameMode;
  RecordManager::UpdateRecord("muddleHighestPoints" + mode, points, /*alwaysUpdate=*/false, Muddle::recordSection);
  RecordManager::UpdateRecord("muddleMostWordsFound" + mode, wordsFound, /*alwaysUpdate=*/false, Muddle::recordSection);
  RecordManager::UpdateRecord("muddleMostStarsEarned" + mode, starsEarned, /*alwaysUpdate=*/false,
                              Muddle::recordSection);
}
