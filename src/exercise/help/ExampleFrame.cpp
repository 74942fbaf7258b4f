#include "concepts/paged/PagedConceptManager.h"
#include "core/Constants.h"
#include "core/helpers/SceneObjectExtensions.h"
#include "core/helpers/StringExtensions.h"
#include "engine/values/Pattern.h"
#include "exercise/ExerciseManager.h"
#include "exercise/help/ExampleAreaResizer.h"

Task<void> ExerciseManager::LoadExampleContent(std::string content, bool isComprehension) {
  ResetExampleFrame();
  auto show = [&](const char* part) {
    exampleFrame->Find(part)->SetActive(true);
    return exampleFrame->Find(part);
  };

  if (isComprehension) {
    exampleFrameCanvas->SetActive(false);  // until there is a story to show
    Ref<PagedConceptManager> story = show("Concept")->Get<PagedConceptManager>();
    if (!InAssessment() && co_await story->LoadConcept(questionData.concept_id, true))
      exampleFrameCanvas->SetActive(true);
  } else if (content.contains('#') && questionData.question_type != "sliding") {
    std::string last = Pattern(".*(#.+?) .*").Replace(Chars::ReplaceAll(content, "§", "") + " ", "$1");
    LoadContent(*show("Bounds/Image"), last);
  } else if (content.contains("§")) {
    LoadContent(*show("Label"), Pattern(".*§(.*)§.*").Replace(content, "$1"));
  } else if (content.contains('@') || (BuildSettings::IsCurrentProduct(Constants::SPELL) && !content.empty())) {
    Ref<Button> button = show("Audio")->Get<Button>();
    button->onClick.RemoveAllListeners();
    button->onClick.Add(this, [this] { PlayExampleContentAudio(); });
  } else {
    exampleFrameCanvas->SetActive(false);
  }
  // If the example is just a sound, there is nothing to enlarge.
  const bool canGrow = !exampleFrame->Find("Audio")->ActiveSelf();
  exampleResizer->object->SetActive(canGrow);
  exampleDragger->object->SetActive(canGrow);
  const float margin = 64, width = exampleFramePosition->Width() * exampleFramePosition->Scale().x;
  SetQuestionRightInset(exampleFrameCanvas->ActiveSelf() ? margin + width : 30);
  if (exampleFrameCanvas->ActiveSelf() && canGrow)
    exampleResizer->ShowToolTip(ExampleAreaResizer::GetToolTipLocalization(true), true);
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

// Sets the distance from the question's text to the right edge.
void ExerciseManager::SetQuestionRightInset(float inset) {
  for (SceneObject* text :
       {questionLabel->object.Get(), fractionQuestionLabel->object.Get(), questionBackground.Get()}) {
    Edges offsets = text->OffsetsFromAnchors();
    offsets.right = inset;
    text->SetOffsetsFromAnchors(offsets);
  }
}
