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

// Removes the argument of "Close(no)" from the text, and returns it.
static std::optional<ActionArgument> TakeArgument(std::string& text, SceneObject& object,
                                                  const LayoutElement& element) {
  const size_t bracket = text.find('(');
  if (bracket == text.npos) return {};
  if (text.back() != ')') element.Fail("a closing bracket is missing in " + text);

  const std::string argument = text.substr(bracket + 1, text.size() - bracket - 2);
  text.resize(bracket);
  if (argument.empty()) return {};
  return argument == "self" ? ActionArgument::Object(&object) : ActionArgument::Literal(argument);
}

// Removes the object's name of "keyboard.Enable" from the text, and returns the object, or null if there's no name.
static SceneObject* TakeNamedObject(std::string& text, SceneObject* searchStart, const LayoutElement& element) {
  const size_t dot = text.find('.');
  if (dot == text.npos) return nullptr;

  const std::string objectName = text.substr(0, dot);
  SceneObject* object = FindNearestByName(searchStart, objectName);
  if (!object) element.Fail("there is no object called " + objectName);
  text = text.substr(dot + 1);
  return object;
}

// Parses an action such as "Press", "Close(no)" or "keyboard.Enable".
LayoutAction LayoutActions::Parse(std::string text, const EventActions& actions) {
  const LayoutElement& element = actions.element;
  // The actions of a <use> belong to its own file, so search for them above the template's own components.
  const bool isTemplateRoot = element.Kind() == "use";
  SceneObject* searchStart = actions.object;
  if (isTemplateRoot && searchStart->Parent()) searchStart = searchStart->Parent();

  LayoutAction result;
  result.argument = TakeArgument(text, *actions.object, element);
  SceneObject* namedObject = TakeNamedObject(text, searchStart, element);
  const std::string& name = text;  // only the action's name is left

  if (namedObject) result.verb = FindVerb(*namedObject, name);
  if (result.verb != LayoutAction::Verb::None) {
    result.object = namedObject;
    return result;
  }

  Component* component = FindComponentWithAction(namedObject ? namedObject : searchStart, name);
  if (!component) element.Fail("no component here or in a parent has the action " + name);
  result.component = component;
  result.operation = FindAction(component->Class(), name);

  if (result.argument && !result.operation->callWithArgument) element.Fail(name + " takes no argument");
  const bool hasArgument = result.argument || actions.event->HasArgument();
  if (!hasArgument && !result.operation->call) element.Fail(name + " needs an argument");
  return result;
}
