#include "core/Constants.h"
#include "core/helpers/SceneObjectExtensions.h"
#include "core/helpers/StringExtensions.h"
#include "engine/values/Pattern.h"
#include "exercise/ExerciseManager.h"
#include "exercise/help/ExampleAreaResizer.h"
#include "exercise/help/ExampleKind.h"

// The example is usually part of the question's text: "#clock_7_20 What time is it?". In spelling, that's the word to
// write, so the example has its own field.
static const std::string& TextWithExample(const Question& question) {
  return BuildSettings::IsCurrentProduct(Constants::SPELL) ? question.d : question.question;
}

// If a question has several examples, only the first of these kinds is used.
ExampleKind ExampleKindOf(const Question& question) {
  const std::string& text = TextWithExample(question);
  const bool isComprehension = question.show_hide == 1 && BuildSettings::IsCurrentProduct(Constants::ENGLISH);
  if (isComprehension) return ExampleKind::Story;

  const bool isSlider = question.StyleCode() == "sliding";  // there, the "#" names the scale below the slider
  if (text.contains('#') && !isSlider) return ExampleKind::Picture;
  if (text.contains("§")) return ExampleKind::Text;

  const bool isSpelling = BuildSettings::IsCurrentProduct(Constants::SPELL);
  const bool hasSound = text.contains('@') || (isSpelling && !text.empty());
  return hasSound ? ExampleKind::Sound : ExampleKind::None;
}

// A question without an example gets no frame.
Task<void> ExerciseManager::LoadExampleContent() {
  ResetExampleFrame();
  const std::string text = TextWithExample(questionData);
  switch (ExampleKindOf(questionData)) {
    case ExampleKind::Story: co_await ShowExampleStory(); break;
    case ExampleKind::Picture: ShowExamplePicture(text); break;
    case ExampleKind::Text: ShowExampleText(text); break;
    case ExampleKind::Sound: ShowExampleSpeaker(); break;
    case ExampleKind::None: exampleFrameCanvas->SetActive(false); break;
  }
  answersArea->MakeRoomForExample();
  SetUpExampleHandles();
}

Task<void> ExerciseManager::ShowExampleStory() {
  exampleFrameCanvas->SetActive(false);  // until there is a story to show
  exampleStory->object->SetActive(true);
  if (InAssessment()) co_return;  // the placement test has no questions about stories
  const bool hasStory = co_await exampleStory->LoadConcept(questionData.concept_id, /*isComprehension=*/true);
  if (hasStory) exampleFrameCanvas->SetActive(true);
}

// Shows the last picture: "#cat #dog How many animals are there?" → "#dog".
void ExerciseManager::ShowExamplePicture(const std::string& content) {
  const std::string withoutMarks = Chars::ReplaceAll(content, "§", "") + " ";  // the pattern needs a space at the end
  const std::string lastPicture = Pattern(".*(#.+?) .*").Replace(withoutMarks, "$1");
  examplePicture->SetActive(true);
  LoadContent(*examplePicture, lastPicture);
}

// "Find the verb. §The cat sleeps.§" → "The cat sleeps."
void ExerciseManager::ShowExampleText(const std::string& content) {
  const std::string text = Pattern(".*§(.*)§.*").Replace(content, "$1");
  exampleText->SetActive(true);
  LoadContent(*exampleText, text);
}

void ExerciseManager::ShowExampleSpeaker() {
  const Ref<Button> button = exampleSpeaker->object->Get<Button>();
  button->object->SetActive(true);
  button->onClick.RemoveAllListeners();
  button->onClick.Add(this, [this] { PlayExampleContentAudio(); });
}

void ExerciseManager::SetUpExampleHandles() {
  const bool isShown = exampleFrameCanvas->ActiveSelf();
  const bool isSound = exampleSpeaker->object->ActiveSelf();
  const bool canGrow = !isSound;
  exampleResizer->object->SetActive(canGrow);
  exampleDragger->object->SetActive(canGrow);
  if (isShown && canGrow) {
    exampleResizer->ShowToolTip(ExampleAreaResizer::GetToolTipLocalization(/*makeBigger=*/true),
                                /*isNewExample=*/true);
  }
}

void ExerciseManager::ResetExampleFrame() {
  exampleStory->Clear();
  exampleFrameCanvas->SetActive(false);  // ends a drag of its handles
  Tweens::StopTweensOf(*exampleFrame);
  exampleFrame->SetLocalPosition(exampleFramePosition->LocalPosition());
  exampleFrame->SetScale(exampleFramePosition->Scale());
  exampleFrameCanvas->SetActive(true);
  exampleResizer->ResetResizeImage();
  for (const Ref<SceneObject>& part : {exampleSpeaker->object, exampleStory->object, examplePicture, exampleText})
    part->SetActive(false);
  for (const Ref<SceneObject>& text : exampleText->Children()) text->SetActive(false);
}
