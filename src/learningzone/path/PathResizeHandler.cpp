#include "learningzone/path/PathResizeHandler.h"

#include "engine/ui/ScrollView.h"

COMPONENT(PathResizeHandler)

void PathResizeHandler::LateUpdate() {
  Ref<ScrollView> view = object->Get<ScrollView>();
  if (width > 0 && width != object->Width()) {
    view->SetHorizontalPosition(place);
    view->onChange.Call(view->Position());  // the position may be the same, but another part of the path is visible now
  }
  width = object->Width();
  place = view->CanScroll() ? view->Position().x : 1;
}
