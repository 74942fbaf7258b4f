// The bar that slides up at the foot of a lesson: hint, Reset and Check for the task in view, and between them the
// panel of the task's kind, if it has one. When a section is done it offers Next instead.
#pragma once

#include <map>

#include "concepts/scrolling/Layout.h"
#include "concepts/scrolling/around/HintModal.h"
#include "concepts/scrolling/around/Overlay.h"
#include "engine/drawing/graphics/Image.h"
#include "engine/tasks/Task.h"
#include "engine/tweens/Tween.h"
#include "engine/widgets/Button.h"
#include "ui/Callback.h"

// The value buttons of one kind of element: TOOLBOX_PANEL in Kinds.h. Its template fills the toolbox's `panelArea`,
// 640 × 136, and is made when it is first asked for.
class ToolboxPanel : public Component {
 public:
  virtual void Show(Element& element) {}  // it has just become active
  virtual void ClearFloatingContent() {}  // items that have left their buttons go back
};

class Toolbox : public Overlay {
 public:
  Ref<Button> gradeButton, resetButton, nextButton, hintButton;
  Ref<Image> hintIcon;
  Picture showHint, hideHint;
  Ref<HintModal> hintModal;
  Ref<SceneObject> panelArea;
  Ref<Element> currentElement;
  Ref<Layout> currentLayout;

  // A button without its action is left out.
  void Show(Ref<Element> element, Ref<Layout> layout, Callback<> gradeAction, Callback<> resetAction,
            bool skipAnimation);
  void ShowNextButton(Callback<> nextAction);
  bool IsNextShowing() const { return isActive && nextButton->object->ActiveSelf(); }
  void Hide() override;  // not while it slides in
  void HideNow();        // also then
  void HintPressed();
  void ClearFloatingContent();

  // Of an element's type, shown or not. Empty when it has none.
  Ref<ToolboxPanel> PanelOf(const std::string& type);
  template <class T>
  Ref<T> Panel(const std::string& type) {
    return PanelOf(type)->object->template Get<T>();
  }

  // False from the moment it begins to slide away.
  bool IsActive() const override { return isActive; }
  void SetIsActive(bool on) override;
  void OnDisable() override;

  FIELDS(gradeButton, resetButton, nextButton, hintButton, hintIcon, showHint, hideHint, hintModal, panelArea)
  ACTIONS(HintPressed)

 private:
  bool isActive = false;
  Routine rising;
  Tween slide;
  std::map<std::string, Ref<ToolboxPanel>> panels;

  void HideAllParts();
  void Offer(Button& button, const Callback<>& action);
  void SlideIn(float seconds);
  Routine Rise(float seconds);
};
