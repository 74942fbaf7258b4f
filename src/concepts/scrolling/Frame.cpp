#include "concepts/scrolling/Frame.h"

#include "concepts/scrolling/Layout.h"
#include "concepts/scrolling/around/TextSpeaker.h"

COMPONENT(Frame)

Ref<Layout> Frame::Parent() const { return object->GetInParents<Layout>(); }

Vec2 Frame::GetSizeOfLargestElement(Vec2 least) const {
  for (const Ref<Element>& element : content) {
    least.x = std::max<float>(least.x, element->record.width > 0 ? element->record.width : int(element->Width()));
    least.y = std::max<float>(least.y, element->record.height > 0 ? element->record.height : int(element->Height()));
  }
  return least;
}

void Frame::DisableElementInput() {
  for (const Ref<Element>& element : object->GetAllInSubtree<Element>(true)) {
    element->Update();
    element->RefreshDisplay();
    element->SetEnabled(false);
  }
}

void Frame::PlayTTS() {
  for (const Ref<Element>& element : content) {
    Ref<TextSpeaker> speaker = element->object->GetInSubtree<TextSpeaker>(true);
    if (!speaker) continue;
    if (speaker->object->IsActive()) speaker->Play();
    return;
  }
}

void Frame::Clear() {
  for (const Ref<Element>& element : std::exchange(content, {})) {
    if (element) Destroy(element->object);
  }
}
