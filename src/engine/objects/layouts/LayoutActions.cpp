#include "engine/objects/layouts/LayoutActions.h"

#include <algorithm>
#include <ranges>

#include "engine/objects/ObjectLifecycle.h"

void LayoutActions::Set(EventBase& event, SceneObject& object, const LayoutElement& element, std::string actions) {
  std::erase_if(events, [&](const EventActions& earlier) { return earlier.event == &event; });
  events.push_back({.event = &event, .object = &object, .element = element, .text = std::move(actions)});
}

static std::string Trimmed(std::string_view text) {
  const size_t first = text.find_first_not_of(" \n\t");
  if (first == text.npos) return {};
  const size_t last = text.find_last_not_of(" \n\t");
  return std::string(text.substr(first, last - first + 1));
}

void LayoutActions::BindAll() {
  for (const EventActions& actions : events) {
    for (auto part : std::views::split(actions.text, ';')) {
      const std::string text = Trimmed({part.begin(), part.end()});
      if (!text.empty()) actions.event->Bind(Parse(text, actions));
    }
  }
}

// Searches the object and its descendants, nearest first, then does the same for each ancestor.
static SceneObject* FindNearestByName(SceneObject* start, std::string_view name) {
  for (SceneObject* ancestor = start; ancestor; ancestor = ancestor->Parent()) {
    std::vector<SceneObject*> level = {ancestor};
    while (!level.empty()) {
      const auto found = std::ranges::find(level, name, &SceneObject::name);
      if (found != level.end()) return *found;
      level = ObjectLifecycle::ChildrenOfAll(level);
    }
  }
  return nullptr;
}

// Show, Hide, Toggle and Play work on any object, unless one of its components has an action with that name.
static LayoutAction::Verb FindVerb(const SceneObject& object, const std::string& name) {
  using Verb = LayoutAction::Verb;
  static const std::map<std::string, Verb> verbs = {
      {"Show", Verb::Show}, {"Hide", Verb::Hide}, {"Toggle", Verb::Toggle}, {"Play", Verb::Play}};
  const auto verb = verbs.find(name);
  if (verb == verbs.end()) return Verb::None;

  const bool isComponentAction = std::ranges::any_of(
      object.Components(), [&](const Component* component) { return FindAction(component->Class(), name) != nullptr; });
  return isComponentAction ? Verb::None : verb->second;
}

// Searches the object first, and then its ancestors.
static Component* FindComponentWithAction(SceneObject* start, const std::string& action) {
  for (SceneObject* object = start; object; object = object->Parent()) {
    for (Component* component : object->Components())
      if (FindAction(component->Class(), action)) return component;
  }
  return nullptr;
}

// The parts of "Press", "Close(no)" or "keyboard.Enable".
struct ActionText {
  std::optional<std::string> objectName;
  std::string action;
  std::string argument;  // empty if there is none
};

static ActionText SplitAction(const std::string& text, const LayoutElement& element) {
  ActionText parts;
  const size_t bracket = text.find('(');
  if (bracket != text.npos) {
    if (text.back() != ')') element.Fail("a closing bracket is missing in " + text);
    parts.argument = text.substr(bracket + 1, text.size() - bracket - 2);
  }

  parts.action = text.substr(0, bracket);
  const size_t dot = parts.action.find('.');
  if (dot != text.npos) {
    parts.objectName = parts.action.substr(0, dot);
    parts.action.erase(0, dot + 1);
  }
  return parts;
}

// The actions of a <use> belong to its own file, so the search for them begins above the template's own components.
static SceneObject* SearchStartFor(const LayoutElement& element, SceneObject* object) {
  const bool isTemplateRoot = element.Kind() == "use";
  return isTemplateRoot && object->Parent() ? object->Parent() : object;
}

LayoutAction LayoutActions::Parse(const std::string& text, const EventActions& actions) {
  const LayoutElement& element = actions.element;
  const auto [objectName, name, argument] = SplitAction(text, element);
  LayoutAction result;
  if (argument == "self") result.argument = ActionArgument::Object(actions.object);
  else if (!argument.empty()) result.argument = ActionArgument::Literal(argument);

  SceneObject* target = SearchStartFor(element, actions.object);
  if (objectName) {
    target = FindNearestByName(target, *objectName);
    if (!target) element.Fail("there is no object called " + *objectName);
    result.verb = FindVerb(*target, name);
  }
  if (result.verb != LayoutAction::Verb::None) {
    result.object = target;
    return result;
  }

  Component* component = FindComponentWithAction(target, name);
  if (!component) element.Fail("no component here or in a parent has the action " + name);
  result.component = component;
  result.operation = FindAction(component->Class(), name);

  if (result.argument && !result.operation->callWithArgument) element.Fail(name + " takes no argument");
  const bool hasArgument = result.argument || actions.event->HasArgument();
  if (!hasArgument && !result.operation->call) element.Fail(name + " needs an argument");
  return result;
}
