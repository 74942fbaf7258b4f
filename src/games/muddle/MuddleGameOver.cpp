#include "games/muddle/Muddle.h"
#include "localisation/Terms.h"
#include "state/UserManager.h"
#include "state/progress/RecordManager.h"

COMPONENT(MuddleGameOver)

std::string MuddleGameOver::ResultSentence() const {
  auto phrase = [](int count, const std::string& one, const std::string& many) {
    return count == 1 ? one : Format(many, count);
  };
  return Terms::labelYou() + " " + phrase(wordsFound, Terms::labelFoundXWordsSingular(), Terms::labelFoundXWords()) +
         ", " + phrase(points, Terms::labelEarnedXPointsSingular(), Terms::labelEarnedXPoints()) + ", " +
         Terms::labelAnd() + " " +
         phrase(starsEarned, Terms::labelCollectedXStarsSingular(), Terms::labelCollectedXStars());
}

void MuddleGameOver::SetBoardCompleteDisplay() {
  titleText->SetText(FormatWithName(Terms::labelWellDoneX(), UserManager::NameInPraise()));
  resultsText->SetText(Terms::messageFoundAllWordsOnBoard());
  continueButtonText->SetText(Terms::buttonStartNewBoard());
  quitButtonText->SetText(Terms::buttonEndGameAndCollectStars());
}

void MuddleGameOver::UpdateRecords() {
  const std::string mode = Game()->gameMode;
  RecordManager::UpdateRecord("muddleHighestPoints" + mode, points, false, "spell");
  RecordManager::UpdateRecord("muddleMostWordsFound" + mode, wordsFound, false, "spell");
  RecordManager::UpdateRecord("muddleMostStarsEarned" + mode, starsEarned, false, "spell");
}
