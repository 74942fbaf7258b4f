// A button that sinks when pressed, and gets an overlay while the pointer is over it.
#pragma once

#include "engine/drawing/graphics/Image.h"
#include "engine/ui/Groups.h"
#include "engine/widgets/Button.h"

class HoverButton : public Component,
                    public HandlesPointerDown,
                    public HandlesPointerEnter,
                    public HandlesPointerExit,
                    public HandlesPointerUp {
 public:
  Ref<Button> button;
  Ref<Row> layout;  // the content of the face
  Ref<Image> border, fill, hoverOverlay;
  Color borderColor;    // from the layout
  int buttonDepth = 0;  // how far the face is above the base

  // Call these directly to show the button pressed or released.
  void ButtonDown();
  void ButtonUp();

  void Awake() override;
  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerEnter(const PointerEvent& event) override;
  void OnPointerExit(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent& event) override;

  FIELDS(button, layout, border, fill, hoverOverlay)
  ACTIONS(ButtonDown, ButtonUp)

 private:
  void SetPressed(bool pressed);
};
