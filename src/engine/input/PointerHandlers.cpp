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

// Passes an event to a component.
using Handler = void (*)(Component& component, const PointerEvent& event);

// Returns null if the component doesn't have this interface.
template <class Interface, void (Interface::*operation)(const PointerEvent&)>
static Handler HandlerIn(Component& component) {
  if (!dynamic_cast<Interface*>(&component)) return nullptr;
  return [](Component& target, const PointerEvent& event) {
    auto& handler = dynamic_cast<Interface&>(target);
    (handler.*operation)(event);
  };
}

// Returns null if the component doesn't handle this kind of event.
static Handler FindHandler(Component& component, PointerKind kind) {
  if (auto* events = dynamic_cast<PointerEvents*>(&component)) {
    if (events->Of(kind).Empty()) return nullptr;
    return [](Component& target, const PointerEvent& event) {
      dynamic_cast<PointerEvents&>(target).Of(event.kind).Call(event);
    };
  }
  switch (kind) {
    case PointerKind::Enter: return HandlerIn<HandlesPointerEnter, &HandlesPointerEnter::OnPointerEnter>(component);
    case PointerKind::Exit: return HandlerIn<HandlesPointerExit, &HandlesPointerExit::OnPointerExit>(component);
    case PointerKind::Down: return HandlerIn<HandlesPointerDown, &HandlesPointerDown::OnPointerDown>(component);
    case PointerKind::Up: return HandlerIn<HandlesPointerUp, &HandlesPointerUp::OnPointerUp>(component);
    case PointerKind::Click: return HandlerIn<HandlesPointerClick, &HandlesPointerClick::OnPointerClick>(component);
    case PointerKind::BeginDrag: return HandlerIn<HandlesBeginDrag, &HandlesBeginDrag::OnBeginDrag>(component);
    case PointerKind::Drag: return HandlerIn<HandlesDrag, &HandlesDrag::OnDrag>(component);
    case PointerKind::EndDrag: return HandlerIn<HandlesEndDrag, &HandlesEndDrag::OnEndDrag>(component);
  }
  return nullptr;
}

bool PointerHandlers::HandlesAny(Component& component, Kinds kinds) {
  return std::ranges::any_of(kinds, [&](PointerKind kind) { return FindHandler(component, kind) != nullptr; });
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
    if (!component || !component->IsActiveAndEnabled()) continue;
    const Handler handler = FindHandler(*component, event.kind);
    if (handler) CallAndLogErrors(*component, [&] { handler(*component, event); });
  }
}
