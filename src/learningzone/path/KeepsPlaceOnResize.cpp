#include "learningzone/path/KeepsPlaceOnResize.h"

#include "engine/ui/ScrollView.h"

COMPONENT(KeepsPlaceOnResize)

void KeepsPlaceOnResize::LateUpdate() {
  Ref<ScrollView> view = object->Get<ScrollView>();
  if (width > 0 && width != object->Width()) view->SetHorizontalPosition(place);
  width = object->Width();
  place = view->CanScroll() ? view->Position().x : 1;
}
