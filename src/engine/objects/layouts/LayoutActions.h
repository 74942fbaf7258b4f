// Binds the actions in layout files to the events of components, once all objects have been built.
//
//   <button click="Letter(a); Close(no); keyboard.Enable; dialog.Show"/>
#pragma once

#include <string>
#include <vector>

#include "engine/objects/Event.h"
#include "engine/objects/layouts/LayoutFile.h"

class LayoutActions {
 public:
  // Notes the actions from an attribute of `object`. If a <use> gives actions for an event, they replace those in the
  // template.
  void Set(EventBase& event, SceneObject& object, const LayoutElement& element, std::string actions);

  void BindAll();

 private:
  struct EventActions {
    EventBase* event;
    SceneObject* object;
    LayoutElement element;
    std::string text;
  };
  std::vector<EventActions> events;

  static LayoutAction Parse(const std::string& text, const EventActions& actions);
};
