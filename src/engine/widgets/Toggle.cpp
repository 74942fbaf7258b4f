#include "engine/widgets/Toggle.h"

#include "engine/objects/Layouts.h"

COMPONENT(Toggle)
COMPONENT(ToggleGroup)
ELEMENT(toggle, "Toggle", "UIRoundedRect")

void Toggle::Awake() {
  Pressable::Awake();
  if (!group) group = object->GetInParents<ToggleGroup>();
  if (group) group->Join(*this);
  if (mark) mark->SetActive(on);
}

void Toggle::OnPointerClick(const PointerEvent&) {
  if (IsInteractable()) Press();
}

void Toggle::Press() {
  const bool mustStayOn = on && group && !group->allowsSwitchOff;
  if (!mustStayOn) Choose(!on);
}

void Toggle::SetGroup(const Ref<ToggleGroup>& newGroup) {
  if (group) group->Leave(*this);
  group = newGroup;
  if (group) group->Join(*this);
}

void Toggle::Switch(bool value, bool notify) {
  if (on == value) return;
  on = value;
  if (mark) mark->SetActive(on);
  Ref<Toggle> self(this);  // a listener of the other toggles may destroy this one
  if (on && group) group->SwitchOffOthers(*this);
  if (notify && self) onChange.Call(on);
}

void ToggleGroup::Join(Toggle& toggle) {
  std::erase(toggles, nullptr);  // remove destroyed toggles
  const bool isMember = std::ranges::count(toggles, &toggle) > 0;
  if (!isMember) toggles.push_back(&toggle);
  if (toggle.IsOn()) SwitchOffOthers(toggle);
}

void ToggleGroup::Leave(Toggle& toggle) { std::erase(toggles, &toggle); }

// Iterates over a copy, because a listener may add toggles.
void ToggleGroup::SwitchOffOthers(const Toggle& chosen) {
  for (const Ref<Toggle>& toggle : std::vector(toggles))
    if (toggle && toggle != &chosen) toggle->Switch(false, /*notify=*/true);
}
