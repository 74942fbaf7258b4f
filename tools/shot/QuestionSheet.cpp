#include "shot/QuestionSheet.h"

#include <sstream>

#include "core/BuildSettings.h"
#include "data/QuestionDAO.h"
#include "shot/ViewSheet.h"
#include "state/ExerciseNames.h"
#include "state/SceneParameters.h"
#include "support/Finish.h"

static std::vector<Question> FindQuestions(ShotHand& hand, const std::string& ids) {
  hand.Wait(2);  // until the guest is signed in
  std::vector<Question> questions;
  std::stringstream list(ids);
  for (std::string id; std::getline(list, id, ',');) {
    const std::vector<Question> found = Finish(QuestionDAO::Instance->GetQuestionsFromIds({std::atoll(id.c_str())}));
    if (found.empty()) throw std::runtime_error("this product has no question " + id);
    questions.push_back(found[0]);
  }
  return questions;
}

static void Ask(ShotHand& hand, const std::vector<Question>& questions) {
  BuildSettings::Instance->disableWalkthroughs = true;  // the walkthroughs would cover the question
  SceneParameters::LoadScene("Questions", {.questions = questions, .exercise = ExerciseNames::questionTester});
  hand.Wait(4);
}

void OpenQuestions(ShotHand& hand, const std::string& ids) { Ask(hand, FindQuestions(hand, ids)); }

void SaveQuestionSheet(ShotHand& hand, Application& app, const std::string& ids, const std::filesystem::path& file) {
  ViewSheet sheet(app, file);
  for (const Question& question : FindQuestions(hand, ids)) {
    Ask(hand, {question});
    sheet.Add(std::to_string(question.id));
  }
  sheet.Save();
}
