#include "learningzone/path/PathFit.h"

#include "engine/ui/ScrollView.h"

COMPONENT(PathFit)

void PathFit::LateUpdate() {
  Ref<ScrollView> view = object->Get<ScrollView>();
  if (width != object->Width()) {
    FitMessage();
    if (width > 0) view->SetHorizontalPosition(place);
    width = object->Width();
  }
  place = view->CanScroll() ? view->Position().x : 1;
}

void PathFit::FitMessage() {
  const bool isNarrow = object->Width() < narrowBelow;
  const float change = (isNarrow ? narrowMessage : wideMessage) - messageArea->Width();
  speech->SetActive(!isNarrow);
  messageArea->SetWidth(messageArea->Width() + change);
  SceneObject& path = *object->Child(0);
  if (path.Width() > 0) path.SetWidth(path.Width() + roomAfterToday * change);
}
