#include "engine/objects/Event.h"

#include "engine/objects/Component.h"

ListenerId NextListenerId() {
  static ListenerId last = 0;
  return ++last;
}

static void ShowHideOrPlay(SceneObject& object, LayoutAction::Verb verb) {
  using Verb = LayoutAction::Verb;
  if (verb == Verb::Play) {
    if (auto playable = object.Get<Playable>()) playable->Play();
    return;
  }

  const auto view = object.Get<Showable>();
  bool show = verb == Verb::Show;
  if (verb == Verb::Toggle) show = view ? !view->IsShown() : !object.ActiveSelf();
  if (view) view->SetShown(show);
  else object.SetActive(show);
}

// The event's value is only passed on if the action needs an argument, and the layout file has none.
static void RunComponentAction(Component& component, const ActionInfo& action,
                               const std::optional<ActionArgument>& ownArgument, const ActionArgument* eventValue) {
  if (ownArgument) action.callWithArgument(component, *ownArgument);
  else if (action.call) action.call(component);
  else if (eventValue) action.callWithArgument(component, *eventValue);
  else throw ValueError("the action needs an argument");
}

void LayoutAction::Run(const ActionArgument* eventValue) const {
  const bool isForObject = verb != Verb::None;
  if (isForObject && object) ShowHideOrPlay(*object, verb);
  if (!isForObject && component) RunComponentAction(*component, *operation, argument, eventValue);
}

// Returns null if the component or object that the action is for has been destroyed.
static const EngineObject* TargetOf(const LayoutAction& action) {
  if (action.component) return action.component.Get();
  return action.object.Get();
}

// Iterates over a copy, because an action may change the list.
void EventBase::RunLayoutActions(const ActionArgument* eventValue) const {
  for (const LayoutAction& action : std::vector(layoutActions)) {
    const EngineObject* target = TargetOf(action);
    if (target) CallAndLogErrors(*target, [&] { action.Run(eventValue); });
  }
}
