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

void HintModal::Refresh() {
  for (const Ref<SceneObject>& step : contentArea->Children()) Destroy(step);
  std::vector<std::string> spoken;
  const int first = PageIndex * maxSegmentsPerPage;
  for (int i = first; i < std::min<int>(first + maxSegmentsPerPage, segments.size()); i++) {
    if (segments[i].kind == "image") AddPicture(segments[i].content);
    if (segments[i].kind != "text") continue;
    Duplicate(textStep, contentArea.Get())->SetText(segments[i].content);
    spoken.push_back(segments[i].speech);
  }
  object->SetActive(!segments.empty());
  hintSpeaker->SetContentOrHide(Chars::Join(spoken, ", "));

  navigationRow->SetActive(MaxPageIndex() > 0);
  prevPageButton->SetPressable(PageIndex > 0);
  nextPageButton->SetPressable(PageIndex < MaxPageIndex());
  pageCount->SetText(fmt::format("{} / {}", PageIndex + 1, MaxPageIndex() + 1));
}

Task<void> HintModal::AddPicture(std::string name) {
  Ref<Image> image = Duplicate(pictureStep, contentArea.Get());
  image->object->SetActive(false);
  const Picture picture = co_await Util::LoadConceptImage(name, true);
  if (!image || !picture) co_return;
  image->SetPicture(picture);
  image->object->SetActive(true);
}
