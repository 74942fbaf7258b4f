// Small components that layout files connect to buttons.
#pragma once

#include "engine/objects/Component.h"
#include "engine/objects/Event.h"

// Shows its object if it's hidden, and hides it if it's shown.
class Toggler : public Component {
 public:
  void Toggle() { object->SetActive(!object->ActiveSelf()); }

  ACTIONS(Toggle)
};

// Holds actions that Invoke runs: <object component="EventWrapper" wrappedEvent="friends.Show"/>
class EventWrapper : public Component {
 public:
  Event<> wrappedEvent;
  void Invoke() { wrappedEvent.Call(); }
  FIELDS(wrappedEvent)
  ACTIONS(Invoke)
};
