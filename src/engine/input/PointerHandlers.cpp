#include "engine/input/PointerHandlers.h"

#include <algorithm>

#include "engine/objects/Guard.h"
#include "engine/objects/Layouts.h"

COMPONENT(PointerEvents)
ATTRIBUTE(enter, "PointerEvents")
ATTRIBUTE(exit, "PointerEvents")
ATTRIBUTE(down, "PointerEvents")
ATTRIBUTE(up, "PointerEvents")
ATTRIBUTE(click, "PointerEvents")
ATTRIBUTE(beginDrag, "PointerEvents")
ATTRIBUTE(drag, "PointerEvents")
ATTRIBUTE(endDrag, "PointerEvents")

Event<const PointerEvent&>& PointerEvents::Of(PointerKind kind) {
  switch (kind) {
    case PointerKind::Enter: return onEnter;
    case PointerKind::Exit: return onExit;
    case PointerKind::Down: return onDown;
    case PointerKind::Up: return onUp;
    case PointerKind::Click: return onClick;
    case PointerKind::BeginDrag: return onBeginDrag;
    case PointerKind::Drag: return onDrag;
    case PointerKind::EndDrag: break;
  }
  return onEndDrag;
}

ListenerId ListenToPointer(SceneObject& object, PointerKind kind, EngineObject* owner,
                           std::function<void(const PointerEvent&)> listener) {
  return object.GetOrAdd<PointerEvents>()->Of(kind).Add(owner, std::move(listener));
}

// Returns whether the component handles this kind of event, and sends it the event unless `event` is null.
template <class Interface>
static bool Deliver(Component& component, const PointerEvent* event,
                    void (Interface::*operation)(const PointerEvent&)) {
  auto* handler = dynamic_cast<Interface*>(&component);
  if (handler && event) (handler->*operation)(*event);
  return handler;
}

static bool Deliver(Component& component, PointerKind kind, const PointerEvent* event) {
  if (auto* events = dynamic_cast<PointerEvents*>(&component)) {
    const bool hasListener = !events->Of(kind).Empty();
    if (hasListener && event) events->Of(kind).Call(*event);
    return hasListener;
  }
  switch (kind) {
    case PointerKind::Enter: return Deliver(component, event, &HandlesPointerEnter::OnPointerEnter);
    case PointerKind::Exit: return Deliver(component, event, &HandlesPointerExit::OnPointerExit);
    case PointerKind::Down: return Deliver(component, event, &HandlesPointerDown::OnPointerDown);
    case PointerKind::Up: return Deliver(component, event, &HandlesPointerUp::OnPointerUp);
    case PointerKind::Click: return Deliver(component, event, &HandlesPointerClick::OnPointerClick);
    case PointerKind::BeginDrag: return Deliver(component, event, &HandlesBeginDrag::OnBeginDrag);
    case PointerKind::Drag: return Deliver(component, event, &HandlesDrag::OnDrag);
    case PointerKind::EndDrag: return Deliver(component, event, &HandlesEndDrag::OnEndDrag);
  }
  return false;
}

bool PointerHandlers::HandlesAny(Component& component, Kinds kinds) {
  return std::ranges::any_of(kinds, [&](PointerKind kind) { return Deliver(component, kind, /*event=*/nullptr); });
}

Ref<SceneObject> PointerHandlers::FindUpwards(const Ref<SceneObject>& start, Kinds kinds) {
  for (SceneObject* object = start.Get(); object; object = object->Parent()) {
    for (Component* component : object->Components())
      if (component->IsActiveAndEnabled() && HandlesAny(*component, kinds)) return object;
  }
  return {};
}

void PointerHandlers::Call(const PointerEvent& event) {
  for (const Ref<Component>& component : event.handler->GetAll<Component>()) {
    if (component && component->IsActiveAndEnabled())
      CallAndLogErrors(*component, [&] { Deliver(*component, event.kind, &event); });
  }
}
