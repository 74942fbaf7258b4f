// A value in a panel of the toolbox. What a tap or a drop does is the matter of the focused element:
// Element::ValueTapped, ValueLifted and ValueDropped.
//
//   <use template="concepts/TBButton" buttonIndex="2">
//     <part path="look/face/picture" active="yes" picture="…"/>
//     <part path="item/picture" active="yes" picture="…"/>
//   </use>
#pragma once

#include "engine/drawing/graphics/Group.h"
#include "engine/drawing/graphics/Image.h"
#include "engine/input/Pointer.h"
#include "engine/text/formulas/FormulaText.h"
#include "engine/tweens/Tween.h"
#include "ui/Callback.h"

// The copy of a button that follows the finger or flies to its place. It is hidden at rest. Places are on the canvas.
class TBItem : public Component {
 public:
  Ref<FormulaText> text;
  Ref<Image> picture;
  bool followMouse = false;

  void Show(bool scaleAnimation);
  void Remove(Vec2 endPos);                     // shrinks and fades on its way
  void Insert(Vec2 endPos, Callback<> action);  // fades when it has arrived and the action has run
  void Hide();                                  // at once; the action of an Insert under way is not run

  void Update() override;

  FIELDS(text, picture)

 private:
  Group& Fading() const { return *object->Get<Group>(); }
  void Appear(float opacity, float scale);
};

class TBButton : public Component,
                 public HandlesPointerClick,
                 public HandlesBeginDrag,
                 public HandlesDrag,
                 public HandlesEndDrag {
 public:
  Ref<Group> look;
  Ref<Graphic> edge, face;
  Ref<FormulaText> text;
  Ref<Image> picture;
  Ref<TBItem> item;
  bool hasItem = true;  // without one it is a plain button
  int buttonIndex = 0;
  bool selected = false, showFraction = false, isDragging = false;
  Event<> onPress;  // a tap while it is interactable

  bool Interactable() const { return interactable; }
  void SetInteractable(bool on);
  const std::string& PlainText() const { return plainText; }
  void SetPlainText(const std::string& value);
  // With the unit of the focused bar model. What has a "/" and is no fraction changes nothing.
  void SetButtonText(const std::string& value);
  // "5cm" or "£5". Fractions and what has a unit already stay as they are.
  static std::string WithUnit(const std::string& value, const std::string& symbol);

  // A selected one is pale, and its item waits at the finger for the next tap.
  void Select();
  void Deselect();

  void OnPointerClick(const PointerEvent& event) override;
  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;
  void OnDisable() override;

  FIELDS(look, edge, face, text, picture, item, hasItem, buttonIndex, onPress)

 private:
  bool interactable = true;
  std::string plainText;
  double lastTap = -1;
  int quickTaps = 0;

  void RenderText(float size);
  int TapsThatCount();
};
