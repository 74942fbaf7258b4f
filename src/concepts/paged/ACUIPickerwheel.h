// The list that opens when the child taps a picker wheel. All wheels on the screen share it.
#pragma once

#include "concepts/paged/ACUITooltip.h"
#include "engine/drawing/graphics/Graphic.h"
#include "engine/objects/Layouts.h"

class ConceptElement;

class ACUIPickerwheel : public Component {
 public:
  Ref<ACUITooltip> tooltip;
  Template optionTemplate;
  Ref<SceneObject> optionList;
  Ref<Graphic> border, topArrow, bottomArrow;

  void ShowPickerWheel(const Ref<ConceptElement>& wheel);
  void HidePickerWheel(std::string choice);  // closes the list, with `choice` as the answer
  void Hide();                               // closes the list without an answer
  void ScrollUp() { ScrollBy(1); }
  void ScrollDown() { ScrollBy(-1); }

  FIELDS(tooltip, optionTemplate, optionList, border, topArrow, bottomArrow)
  ACTIONS(Hide, ScrollUp, ScrollDown)

 private:
  Ref<ConceptElement> linkedPickerWheel;

  void AddOption(const std::string& option, size_t number, size_t count);
  void ScrollBy(float rows);
};
