// Covers a word that's in the glossary, and shows or hides its definition. At most one toggle on the page is on.
#pragma once

#include "concepts/scrolling/GlossaryData.h"
#include "engine/drawing/graphics/Graphic.h"

class GlossaryToggle : public Component {
 public:
  GlossaryData::GlossaryTerm term;
  Ref<Graphic> background;
  Ref<SceneObject> touchArea;

  bool IsOn() const { return isOn; }
  void Toggle();
  void SetOn(bool on);  // doesn't change the pop-up

  FIELDS(background, touchArea)
  ACTIONS(Toggle)

 private:
  bool isOn = false;
};
