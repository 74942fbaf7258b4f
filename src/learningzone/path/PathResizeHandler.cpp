#include "learningzone/path/PathResizeHandler.h"

#include "engine/ui/ScrollView.h"

COMPONENT(PathResizeHandler)

void PathResizeHandler::LateUpdate() {
  const Ref<ScrollView> view = object->Get<ScrollView>();
  const bool isResized = width > 0 && width != object->Width();
  if (isResized) {
    view->SetHorizontalPosition(scrollPosition);
    view->onChange.Call(view->Position());  // the position may be the same, but another part of the path is visible now
  }
  width = object->Width();
  scrollPosition = view->CanScroll() ? view->Position().x : 1;
}
