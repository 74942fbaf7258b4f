#include "concepts/scrolling/around/HintModal.h"

#include <fmt/format.h>

#include <algorithm>

#include "core/Util.h"
#include "engine/values/Chars.h"

COMPONENT(HintModal)

void HintModal::LoadContent(std::vector<HintStep> content) {
  segments = std::move(content);
  PageIndex = 0;
  Refresh();
}

void HintModal::ChangePage(int offset) {
  PageIndex = std::clamp(PageIndex + offset, 0, MaxPageIndex());
  Refresh();
}

static std::string SpeechOf(std::span<const HintStep> steps) {
  std::vector<std::string> spokenTexts;
  for (const HintStep& step : steps)
    if (step.kind == "text") spokenTexts.push_back(step.speech);
  return Chars::Join(spokenTexts, ", ");
}

void HintModal::Refresh() {
  const std::span<const HintStep> steps = StepsOfPage();
  ShowSteps(steps);
  object->SetActive(!segments.empty());
  hintSpeaker->SetContentOrHide(SpeechOf(steps));
  UpdateNavigation();
}

std::span<const HintStep> HintModal::StepsOfPage() const {
  const int first = PageIndex * maxSegmentsPerPage;
  const int end = std::min<int>(first + maxSegmentsPerPage, segments.size());
  return std::span(segments).subspan(first, end - first);
}

void HintModal::ShowSteps(std::span<const HintStep> steps) {
  for (const Ref<SceneObject>& oldStep : contentArea->Children()) Destroy(oldStep);
  for (const HintStep& step : steps) {
    if (step.kind == "image") AddPicture(step.content);
    else if (step.kind == "text") Duplicate(textStep, contentArea.Get())->SetText(step.content);
  }
}

void HintModal::UpdateNavigation() {
  navigationRow->SetActive(MaxPageIndex() > 0);
  prevPageButton->SetPressable(PageIndex > 0);
  nextPageButton->SetPressable(PageIndex < MaxPageIndex());
  pageCount->SetText(fmt::format("{} / {}", PageIndex + 1, MaxPageIndex() + 1));
}

Task<void> HintModal::AddPicture(std::string name) {
  Ref<Image> image = Duplicate(pictureStep, contentArea.Get());
  image->object->SetActive(false);
  const Picture picture = co_await Util::LoadConceptImage(name, /*scrollingConcept=*/true);
  const bool wasRemoved = !image;  // for example, because the child has turned the page
  if (wasRemoved || !picture) co_return;
  image->SetPicture(picture);
  image->object->SetActive(true);
}
