#include "questionstyles/tiles/QSAnat.h"

#include "core/helpers/SceneObjectExtensions.h"
#include "localisation/Terms.h"

QUESTION_STYLE(QSAnat, {"anat", [](const Question&) { return ProductTheme(Terms::questionAnat()); }},
               {"anatwe", [](const Question&) { return ProductTheme(Terms::questionAnatWE()); }})

void QSAnat::LoadQuestion(const Question& question) {
  answer = SplitIntoLetters(question.question);
  Letters letters = answer;
  const bool hasExtraLetters = question.StyleCode() != "anat";
  if (hasExtraLetters) AddRandomLetters(letters);
  MakeTilesAndSpaces(letters, int(answer.size()));

  const bool isOneRow = tiles.size() <= maxTilesInOneRow;
  if (isOneRow) TranslateLocally(*topOffset, 0, -120);
}
