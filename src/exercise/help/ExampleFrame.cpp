#include "concepts/paged/PagedConceptManager.h"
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
    const Ref<PagedConceptManager> story = ShowExamplePart("Concept")->Get<PagedConceptManager>();
    if (!InAssessment()) {
      const bool hasStory = co_await story->LoadConcept(questionData.concept_id, true);
      if (hasStory) exampleFrameCanvas->SetActive(true);
    }
  } else if (hasPicture) {
    // "#cat #dog How many animals are there?" → "#dog". The pattern needs a space after the name.
    const std::string withoutMarks = Chars::ReplaceAll(content, "§", "") + " ";
    const std::string lastPicture = Pattern(".*(#.+?) .*").Replace(withoutMarks, "$1");
    const Ref<SceneObject> pictureArea = ShowExamplePart("Bounds/Image");
    LoadContent(*pictureArea, lastPicture);
  } else if (hasText) {
    // "Find the verb. §The cat sleeps.§" → "The cat sleeps."
    const std::string text = Pattern(".*§(.*)§.*").Replace(content, "$1");
    const Ref<SceneObject> textArea = ShowExamplePart("Label");
    LoadContent(*textArea, text);
  } else if (hasSound) {
    const Ref<Button> button = ShowExamplePart("Audio")->Get<Button>();
    button->onClick.RemoveAllListeners();
    button->onClick.Add(this, [this] { PlayExampleContentAudio(); });
  } else {
    exampleFrameCanvas->SetActive(false);
  }

  MakeRoomForExample();
  SetUpExampleHandles();
}

Ref<SceneObject> ExerciseManager::ShowExamplePart(const std::string& part) {
  const Ref<SceneObject> shownPart = exampleFrame->Find(part);
  shownPart->SetActive(true);
  return shownPart;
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
  const bool isSound = exampleFrame->Find("Audio")->ActiveSelf();
  const bool canGrow = !isSound;
  exampleResizer->object->SetActive(canGrow);
  exampleDragger->object->SetActive(canGrow);
  if (isShown && canGrow) {
    exampleResizer->ShowToolTip(ExampleAreaResizer::GetToolTipLocalization(/*makeBigger=*/true),
                                /*startingWalkthrough=*/true);
  }
}

void ExerciseManager::ResetExampleFrame() {
  exampleFrame->Find("Concept")->Get<PagedConceptManager>()->Clear();
  exampleFrameCanvas->SetActive(false);  // ends a drag of its handles
  Tweens::StopTweensOf(*exampleFrame);
  exampleFrame->SetLocalPosition(exampleFramePosition->LocalPosition());
  exampleFrame->SetScale(exampleFramePosition->Scale());
  exampleFrameCanvas->SetActive(true);
  exampleResizer->ResetResizeImage();
  for (const char* part : {"Audio", "Concept", "Bounds/Image", "Label"}) exampleFrame->Find(part)->SetActive(false);
  for (const Ref<SceneObject>& text : exampleFrame->Find("Label")->Children()) text->SetActive(false);
}

// Sets the distance from the question's text to the right edge of its area.
void ExerciseManager::SetQuestionRightInset(float inset) {
  for (const Ref<SceneObject>& text : {questionLabel->object, fractionQuestionLabel->object, questionBackground}) {
    Edges offsets = text->OffsetsFromAnchors();
    offsets.right = inset;
    text->SetOffsetsFromAnchors(offsets);
  }
}
