// For developers: simulates a whole placement. They type the score and rating of each round, and see how the age
// changes. This replaces the signed-in child's placement, but never their learning age.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "data/records/AssessmentData.h"
#include "engine/objects/Layouts.h"
#include "engine/widgets/TextField.h"
#include "ui/buttons/CTAButton.h"

class IterationInput : public Component {
 public:
  Ref<TextField> iterationScoreInput, confidenceInput;
  FIELDS(iterationScoreInput, confidenceInput)
};

class IterationResult : public Component {
 public:
  Ref<Text> iterationScore, nextIterationAge, questions;
  FIELDS(iterationScore, nextIterationAge, questions)
};

class BaselineSimulator : public Component {
 public:
  Ref<CTAButton> continueButton, recordButton, resetButton;
  Ref<SceneObject> startResultRow, endResultRow, iterationsContainer;
  Ref<TextField> chronologicalAgeInput, confidenceInput;
  Ref<Text> initialQuestionsLabel, startAgeLabel, totalIterationsLabel, finalAgeLabel;
  Template iterationInputTemplate, iterationResultTemplate;
  std::vector<Ref<IterationInput>> iterationInputs;

  void Start() override { Reset(); }
  void Reset();
  void ContinuePressed() { ProgressAssessment(); }
  void RecordResults();
  void Exit();

  FIELDS(continueButton, recordButton, resetButton, startResultRow, endResultRow, iterationsContainer,
         chronologicalAgeInput, confidenceInput, initialQuestionsLabel, startAgeLabel, totalIterationsLabel,
         finalAgeLabel, iterationInputTemplate, iterationResultTemplate)
  ACTIONS(Reset, ContinuePressed, RecordResults, Exit)

 private:
  using Record = std::shared_ptr<AssessmentData>;
  std::vector<std::string> results;
  int totalIterations = 0;

  Task<void> ProgressAssessment();
  Task<void> Begin();
  Task<void> CompleteIteration();
  Task<void> SimulateRound(Record record, Decimal score, int rating);
  Task<void> AddSimulatedAnswers(Record record);
  Task<std::string> FormatNextConceptIds(Decimal startAge, Record record);
  Task<void> ShowFinalAge(Record record, Decimal score);
  Task<Decimal> ProjectFinalAge(Record record, Decimal score);
  void AddInputRow();
};
