// The base class of buttons, toggles, text fields and drop-downs. They can be disabled, and look different while they
// are pressed.
//
//   pressable="no"                     disabled: ignores presses, and is shown at 40% opacity
//   normalColor, hoverColor, pressedColor, disabledColor    optional colours of the face
//   fade="0.08"                        seconds to change from one look to another: the colour, and how far it has sunk
//   sinkDepth="8"                      how far a part named "face" sinks over the edge below it while pressed
#pragma once

#include <optional>

#include "engine/drawing/graphics/Graphic.h"
#include "engine/input/Pointer.h"
#include "engine/tasks/Task.h"

class Pressable : public Component,
                  public HandlesPointerEnter,
                  public HandlesPointerExit,
                  public HandlesPointerDown,
                  public HandlesPointerUp {
 public:
  bool IsPressable() const { return pressable; }
  void SetPressable(bool on);
  // Returns true if it is pressable, and no Group on its object or above blocks presses.
  bool IsInteractable() const;
  bool IsPressed() const { return isDown && isInside; }

  // A state without a colour uses the normal colour. Without a normal colour, the face keeps its own.
  void SetNormalColor(std::optional<Color> color) { SetColor(normalColor, color); }
  void SetHoverColor(std::optional<Color> color) { SetColor(hoverColor, color); }
  void SetPressedColor(std::optional<Color> color) { SetColor(pressedColor, color); }
  void SetDisabledColor(std::optional<Color> color) { SetColor(disabledColor, color); }

  void Awake() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnPointerEnter(const PointerEvent& event) override;
  void OnPointerExit(const PointerEvent& event) override;
  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent& event) override;

  FIELDS(pressable, face, normalColor, hoverColor, pressedColor, disabledColor, disabledOpacity, fade, sinkDepth)
  ACTIONS(SetPressable)

 protected:
  OptionalRef<SceneObject> face;  // if there is none, the object itself is coloured, and nothing sinks

  virtual std::optional<Color> StateColor() const;
  void UpdateAppearance(bool immediately = false);

 private:
  bool pressable = true;
  std::optional<Color> normalColor, hoverColor, pressedColor, disabledColor;
  float disabledOpacity = 0.4f, sinkDepth = 8;
  float fade = 0.08f;  // how many seconds it takes to change from one look to another

  bool isDown = false, isInside = false;
  bool isDimmed = false;             // by disabledOpacity
  float sunkFraction = 0;            // 0 to 1
  std::optional<Color> colorAtRest;  // the face's own colour, kept if there is no normal colour
  Routine changing;

  void SetColor(std::optional<Color>& member, std::optional<Color> color);
  void SetDisabledLook(bool isDisabled);
  Ref<Graphic> FaceGraphic() const;
  std::optional<Color> ChooseColor(const Ref<Graphic>& faceGraphic);
  void SetSunkFraction(float fraction);
  void ForgetColorIfAtRest();
  Routine Change(std::optional<Color> newColor, float newSunkFraction);
};
