// A value in one of the toolbox's panels. The focused element handles taps and drops: see Element::OnValueTapped,
// TryBeginValueDrag and OnValueDropped.
//
//   <use template="concepts/TBButton" buttonIndex="2">
//     <part path="look/face/picture" active="yes" picture="…"/>
//     <part path="item/picture" active="yes" picture="…"/>
//   </use>
#pragma once

#include "concepts/elements/TapCounter.h"
#include "engine/drawing/graphics/Group.h"
#include "engine/drawing/graphics/Image.h"
#include "engine/input/Pointer.h"
#include "engine/text/formulas/FormulaText.h"
#include "engine/tweens/Tween.h"
#include "ui/Callback.h"

// A copy of the button that follows the finger or flies to its target. Hidden otherwise. Positions are on the canvas.
class TBItem : public Component {
 public:
  Ref<FormulaText> text;
  Ref<Image> picture;
  bool followMouse = false;

  void Show(bool scaleAnimation);
  void Remove(Vec2 endPos);                     // shrinks and fades out on the way
  void Insert(Vec2 endPos, Callback<> action);  // on arrival, runs the action and fades out
  void Hide();                                  // immediately; if an Insert is under way, its action doesn't run

  void Update() override;

  FIELDS(text, picture)

 private:
  Group& OpacityGroup() const { return *object->Get<Group>(); }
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
  bool hasItem = true;  // if false, this is a plain button
  int buttonIndex = 0;
  bool selected = false, showFraction = false, isDragging = false;
  Event<> onPress;  // for plain buttons; only called while interactable

  bool Interactable() const { return interactable; }
  void SetInteractable(bool on);
  const std::string& PlainText() const { return plainText; }
  void SetPlainText(const std::string& value);
  // Adds the unit of the focused bar model. Ignores values with a "/" that aren't fractions.
  void SetButtonText(const std::string& value);
  // Returns the value with its unit, such as "5cm" or "£5". Fractions, and values that already have a unit, don't
  // change.
  static std::string WithUnit(const std::string& value, const std::string& symbol);

  // When selected, the button turns pale, and its item follows the pointer until the next tap.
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
  TapCounter taps;

  void RestoreLook() { SetInteractable(interactable); }  // after the button has been pale
  void RenderText(float size);
};
