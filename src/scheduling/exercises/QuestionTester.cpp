#include "core/helpers/StringExtensions.h"
#include "data/QuestionDAO.h"
#include "scheduling/QuestionScheduler.h"
#include "scheduling/exercises/ExerciseBuilders.h"

Task<void> QuestionScheduler::LoadQuestionTesterForm() {
  questionTester->SetActive(true);
  std::vector<DropDownOption> options = {{.text = "Question Style"}};
  for (const std::string& type : co_await QuestionDAO::Instance->GetAllQuestionTypes()) {
    options.push_back({.text = type});
  }
  questionType->SetOptions(options);
  questionType->SetChosen(0);
  for (const Ref<TextField>& field : {conceptId, countryCode, questionNumber}) {
    field->onChange.Add(this, [this](const std::string&) { ValidateInputs(); });
  }
  questionType->onChange.Add(this, [this](int) { ValidateInputs(); });
}

// Shows what looks wrong, but doesn't disable the start button.
Task<void> QuestionScheduler::ValidateInputs() {
  const std::string country = countryCode->GetText();
  const std::string typedConceptId = conceptId->GetText();
  std::string error;
  const bool isDefaultCountry = country.empty() || country == "eng" || country == "1";
  if (!isDefaultCountry) {
    const int countryId = co_await ExerciseBuilders::CountryIdOrDefault(country);
    const bool isUnknown = countryId == ExerciseBuilders::defaultCountryId;
    if (isUnknown) error = "Invalid country code.";
  }
  if (typedConceptId.empty()) {
    if (!questionNumber->GetText().empty()) error = "No concept given.";
  } else {
    const int number = co_await QuestionDAO::Instance->GetConceptNumberFromConceptId(ParseInt(typedConceptId));
    if (number == 0) error = "Invalid concept id.";
  }
  errorLog->SetText(error);
}

Task<std::vector<Question>> QuestionScheduler::TesterQuestions() {
  const bool hasType = questionType->Chosen() > 0;
  const std::string type = hasType ? questionType->ChosenText() : "";
  co_return co_await QuestionSchedulerManager::GetTestQuestions(conceptId->GetText(), countryCode->GetText(),
                                                                questionIds->GetText(), questionNumber->GetText(), type,
                                                                showExplanation->IsOn());
}
