#include "core/Constants.h"
#include "core/helpers/SceneObjectExtensions.h"
#include "core/helpers/StringExtensions.h"
#include "engine/values/Pattern.h"
#include "exercise/ExerciseManager.h"
#include "exercise/help/ExampleAreaResizer.h"

// Shows the question's story, picture or text, or a button that plays the example. A question that has none of these
// gets no frame.
Task<void> ExerciseManager::LoadExampleContent(std::string content, bool isComprehension) {
  ResetExampleFrame();
  const bool isSpelling = BuildSettings::IsCurrentProduct(Constants::SPELL);
  const bool isSlider = questionData.question_type == "sliding";  // there, the "#" names the scale below the slider
  const bool hasPicture = content.contains('#') && !isSlider;
  const bool hasText = content.contains("§");
  const bool hasSound = content.contains('@') || (isSpelling && !content.empty());

  if (isComprehension) {
    exampleFrameCanvas->SetActive(false);  // until there is a story to show
    exampleStory->object->SetActive(true);
    if (!InAssessment()) {
      const bool hasStory = co_await exampleStory->LoadConcept(questionData.concept_id, true);
      if (hasStory) exampleFrameCanvas->SetActive(true);
    }
  } else if (hasPicture) {
    // "#cat #dog How many animals are there?" → "#dog". The pattern needs a space after the name.
    const std::string withoutMarks = Chars::ReplaceAll(content, "§", "") + " ";
    const std::string lastPicture = Pattern(".*(#.+?) .*").Replace(withoutMarks, "$1");
    examplePicture->SetActive(true);
    LoadContent(*examplePicture, lastPicture);
  } else if (hasText) {
    // "Find the verb. §The cat sleeps.§" → "The cat sleeps."
    const std::string text = Pattern(".*§(.*)§.*").Replace(content, "$1");
    exampleText->SetActive(true);
    LoadContent(*exampleText, text);
  } else if (hasSound) {
    const Ref<Button> button = exampleSpeaker->object->Get<Button>();
    button->object->SetActive(true);
    button->onClick.RemoveAllListeners();
    button->onClick.Add(this, [this] { PlayExampleContentAudio(); });
  } else {
    exampleFrameCanvas->SetActive(false);
  }

  MakeRoomForExample();
  SetUpExampleHandles();
}

// Ends the question's text before the example.
void ExerciseManager::MakeRoomForExample() {
  constexpr float screenMargin = 64, insetWithoutExample = 30;
  const float exampleWidth = exampleFramePosition->Width() * exampleFramePosition->Scale().x;
  const bool isShown = exampleFrameCanvas->ActiveSelf();
  SetQuestionRightInset(isShown ? screenMargin + exampleWidth : insetWithoutExample);
}

void ExerciseManager::SetUpExampleHandles() {
  const bool isShown = exampleFrameCanvas->ActiveSelf();
  const bool isSound = exampleSpeaker->object->ActiveSelf();
  const bool canGrow = !isSound;
  exampleResizer->object->SetActive(canGrow);
  exampleDragger->object->SetActive(canGrow);
  if (isShown && canGrow) {
    exampleResizer->ShowToolTip(ExampleAreaResizer::GetToolTipLocalization(/*makeBigger=*/true),
                                /*startingWalkthrough=*/true);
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

// Sets the distance from the question's text to the right edge of its area.
void ExerciseManager::SetQuestionRightInset(float inset) {
  for (const Ref<SceneObject>& text : {questionLabel->object, fractionQuestionLabel->object, questionBackground}) {
    Edges offsets = text->OffsetsFromAnchors();
    offsets.right = inset;
    text->SetOffsetsFromAnchors(offsets);
  }
}
