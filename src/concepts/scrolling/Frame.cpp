#include "concepts/scrolling/Frame.h"

#include "concepts/scrolling/Layout.h"
#include "concepts/scrolling/around/TextSpeaker.h"

COMPONENT(Frame)

Ref<Layout> Frame::Parent() const { return object->GetInParents<Layout>(); }

Vec2 Frame::GetSizeOfLargestElement(Vec2 least) const {
  Vec2 largest = least;
  for (const Ref<Element>& element : content) {
    const CDElement& given = element->record;
    const int width = given.width > 0 ? given.width : int(element->Width());
    const int height = given.height > 0 ? given.height : int(element->Height());
    largest.x = std::max<float>(largest.x, width);
    largest.y = std::max<float>(largest.y, height);
  }
  return largest;
}

void Frame::DisableElementInput() {
  for (const Ref<Element>& element : object->GetAllInSubtree<Element>(true)) {
    element->Update();  // for the last time, because disabled components aren't updated
    element->RefreshDisplay();
    element->SetEnabled(false);
  }
}

void Frame::PlayTTS() {
  for (const Ref<Element>& element : content) {
    const Ref<TextSpeaker> speaker = element->object->GetInSubtree<TextSpeaker>(true);
    if (!speaker) continue;
    const bool isSilent = !speaker->object->IsActive();  // a text without a visible speaker is never read
    if (!isSilent) speaker->Play();
    return;
  }
}

void Frame::Clear() {
  for (const Ref<Element>& element : std::exchange(content, {})) {
    if (element) Destroy(element->object);
  }
}
