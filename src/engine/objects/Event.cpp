#include "engine/objects/Event.h"

#include "engine/objects/Component.h"
#include "engine/values/Log.h"

ListenerId NextListenerId() {
  static ListenerId last = 0;
  return ++last;
}

void LayoutAction::Run(const ActionArgument* eventValue) const {
  if (verb != Verb::None) {
    if (!object) return;
    if (verb == Verb::Play) {
      if (auto playable = object->Get<Playable>()) playable->Play();
      return;
    }
    bool on = verb == Verb::Show || (verb == Verb::Toggle && !object->ActiveSelf());
    if (auto view = object->Get<Showable>()) view->SetShown(verb == Verb::Toggle ? !view->IsShown() : on);
    else object->SetActive(on);
    return;
  }
  if (!component) return;
  if (argument) operation->callWithArgument(*component, *argument);
  else if (operation->call) operation->call(*component);
  else operation->callWithArgument(*component, eventValue ? *eventValue : ActionArgument());
}

void EventBase::RunLayoutActions(const ActionArgument* eventValue) const {
  for (const LayoutAction& action : std::vector(layoutActions)) {
    const EngineObject* owner =
        action.component ? static_cast<const EngineObject*>(action.component.Get()) : action.object.Get();
    if (owner) CallAndLogErrors(*owner, [&] { action.Run(eventValue); });
  }
}

std::string PathAndClassName(const EngineObject& owner) {
  if (auto* component = dynamic_cast<const Component*>(&owner))
    return (component->object ? component->object->Path() : std::string("a destroyed object")) + " (" +
           std::string(component->Class().name) + ")";
  if (auto* object = dynamic_cast<const SceneObject*>(&owner)) return object->Path();
  return "an unknown owner";
}

void LogError(const EngineObject& owner, const std::exception& error) {
  Log::Error("{}: {}", PathAndClassName(owner), error.what());
}
