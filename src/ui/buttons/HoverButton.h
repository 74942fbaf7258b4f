// A button that sinks while it is pressed and gets a veil while the pointer is over it.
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
  Ref<Row> layout;  // what stands on the face
  Ref<Image> border, fill, hoverOverlay;
  Color borderColor;    // as laid out
  int buttonDepth = 0;  // how far the face stands above the base

  // Called directly, they show a button as held down and as let go.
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
  void ShowPressed(bool pressed);
};
