// Lies over a word of the glossary, and shows or hides what it means. At most one on the page is on.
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
  void ShowOn(bool on);  // leaves the pop-up alone

  FIELDS(background, touchArea)
  ACTIONS(Toggle)

 private:
  bool isOn = false;
};
