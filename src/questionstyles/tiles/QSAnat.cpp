#include "questionstyles/tiles/QSAnat.h"

#include "core/helpers/SceneObjectExtensions.h"
#include "localisation/Terms.h"

QUESTION_STYLE(QSAnat, {"anat", [](const Question&) { return ProductTheme(Terms::questionAnat()); }},
               {"anatwe", [](const Question&) { return ProductTheme(Terms::questionAnatWE()); }})

void QSAnat::LoadQuestion(const Question& question) {
  answer = SplitIntoLetters(question.question);
  Letters letters = answer;
  if (question.StyleCode() != "anat") AddRandomLetters(letters);
  MakeTilesAndSpaces(letters, int(answer.size()));
  if (tiles.size() <= 5) TranslateLocally(*topOffset, 0, -120);
}
