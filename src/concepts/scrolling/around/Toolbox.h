// The bar that slides up at the bottom of a lesson, with Hint, Reset and Check for the task in view. Between them is
// the panel for this kind of task, if there is one. Once a section is done, the bar offers Next instead.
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

// The buttons with which the child solves one kind of task, such as the hops for a number line. Registered with
// TOOLBOX_PANEL: see Kinds.h. The panel's template fills the toolbox's `panelArea`, which is 640 × 136. Each panel is
// created when it's first needed.
class ToolboxPanel : public Component {
 public:
  virtual void Show(Element& element) {}  // called when it has become active
  virtual void ClearFloatingContent() {}  // hides items that are being carried or still flying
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

  // Buttons without an action are hidden.
  void Show(Ref<Element> element, Ref<Layout> layout, Callback<> gradeAction, Callback<> resetAction,
            bool skipAnimation);
  void ShowNextButton(Callback<> nextAction);
  bool IsNextButtonVisible() const { return isActive && nextButton->object->ActiveSelf(); }
  void Hide() override;  // does nothing while the toolbox is sliding in
  void SlideOut();       // hides the toolbox even while it's sliding in
  void HintPressed();
  void CloseOutdatedHint();  // does nothing if the open hint already has the answer
  void ClearFloatingContent();

  // Returns the panel for an element's type, even if it's hidden. Returns null if the type has none.
  Ref<ToolboxPanel> GetOrCreatePanel(const std::string& type);
  template <class T>
  Ref<T> Panel(const std::string& type) {
    return GetOrCreatePanel(type)->object->template Get<T>();
  }

  // False as soon as the toolbox starts to slide away.
  bool IsActive() const override { return isActive; }
  void SetActive(bool on) override;
  void OnDisable() override;

  FIELDS(gradeButton, resetButton, nextButton, hintButton, hintIcon, showHint, hideHint, hintModal, panelArea)
  ACTIONS(HintPressed)

 private:
  bool isActive = false;
  Routine rising;
  Tween slide;
  std::map<std::string, Ref<ToolboxPanel>> panels;

  void HideAllParts();
  void ShowPanelFor(Element& element);
  void Offer(Button& button, const Callback<>& action);
  void SlideIn(float seconds);
  Routine SlideInWhenReleased(float seconds);
};
