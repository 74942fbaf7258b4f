#include "concepts/scrolling/around/Toolbox.h"

#include <algorithm>

#include "concepts/scrolling/Kinds.h"
#include "concepts/scrolling/ScrollingConceptManager.h"

COMPONENT(Toolbox)
COMPONENT(ToolboxPanel)

static constexpr float toolboxSlideTime = 0.4f;

void Toolbox::Show(Ref<Element> element, Ref<Layout> layout, Callback<> gradeAction, Callback<> resetAction,
                   bool skipAnimation) {
  currentElement = element;
  currentLayout = layout;
  if (!(element && element->UsesToolbox()) && !(layout && layout->IsToolboxTask())) return;
  HideAllParts();
  Offer(*gradeButton, gradeAction);
  Offer(*resetButton, resetAction);
  hintButton->object->SetActive(element && element->HasHint());

  // The faster the page moves, the faster the toolbox slides in.
  float speed = std::abs(ConceptConstants::ConceptManager()->scrollView->Velocity().y);
  if (!isActive) SlideIn(skipAnimation ? 0 : std::clamp(toolboxSlideTime - speed, 0.1f, toolboxSlideTime));
  if (Ref<ToolboxPanel> panel = element ? GetOrCreatePanel(element->Type()) : nullptr) {
    panel->object->SetActive(true);
    panel->Show(*element);
  }
}

void Toolbox::ShowNextButton(Callback<> nextAction) {
  SetActive(false);
  HideAllParts();
  Offer(*nextButton, nextAction);
  SlideIn(toolboxSlideTime);
}

void Toolbox::HideAllParts() {
  for (const Ref<Button>& button : {gradeButton, resetButton, nextButton, hintButton}) button->object->SetActive(false);
  for (const Ref<SceneObject>& panel : panelArea->Children()) panel->SetActive(false);
  hintModal->object->SetActive(false);
  hintIcon->SetPicture(showHint);
}

void Toolbox::Offer(Button& button, const Callback<>& action) {
  button.object->SetActive(bool(action));
  button.onClick.RemoveListenersOf(this);
  // A second tap mustn't check the task again while the toolbox slides away, or after tiles have just gone back.
  button.onClick.Add(this, [this, action] {
    Input::IgnoreSecondTap();
    ClearFloatingContent();
    ConceptConstants::ConceptManager()->HideResponse();
    if (isActive) action.Call();
  });
}

void Toolbox::SlideIn(float seconds) {
  slide.Stop();
  rising.Stop();
  isActive = true;
  object->SetActive(true);
  rising = SlideInWhenReleased(seconds);
}

// Waits until the finger has lifted or is scrolling. If the toolbox slid in under the finger, the child's tap would
// miss its target.
Routine Toolbox::SlideInWhenReleased(float seconds) {
  co_await Until([] { return !Input::IsFingerDown() || ConceptConstants::ConceptManager()->scrollView->IsDragged(); });
  if (seconds > 0) slide = Tweens::MoveAnchoredYTo(*object, 0, seconds);
  else object->SetAnchoredPosition({});
}

// The help menu may close before the toolbox is fully up. When the page opens again, it should be in position.
void Toolbox::OnDisable() {
  slide.Complete();
  if (isActive) object->SetAnchoredPosition({});
}

void Toolbox::Hide() {
  if (!slide.IsRunning() && !rising.IsRunning()) SlideOut();
}

void Toolbox::SlideOut() {
  if (!std::exchange(isActive, false)) return;
  slide.Stop();
  rising.Stop();
  hintModal->object->SetActive(false);
  slide =
      Tweens::MoveAnchoredYTo(*object, -Height(), toolboxSlideTime).Then(this, [this] { object->SetActive(false); });
}

void Toolbox::SetActive(bool on) {
  slide.Stop();
  rising.Stop();
  isActive = on;
  object->SetAnchoredPosition({0, on ? 0 : -Height()});
  object->SetActive(on);
}

void Toolbox::HintPressed() {
  Input::IgnoreSecondTap();
  ClearFloatingContent();
  ConceptConstants::ConceptManager()->HideResponse();
  if (currentElement && currentElement->HasHint() && !hintModal->object->ActiveSelf()) {
    hintModal->LoadContent(currentElement->Hint());
    currentElement->Page().scrollWarning->SetActive(false);  // it would stick out from behind the hint
    // A sentence and the box in it share one hint, so only count it once.
    Element& owner = *currentElement->object->GetOutermostInParents<Element>();
    if (!std::exchange(owner.hintUsed, true)) owner.Page().hintsUsed++;
  } else {
    hintModal->object->SetActive(false);
  }
  hintIcon->SetPicture(hintModal->object->ActiveSelf() ? hideHint : showHint);
}

void Toolbox::ClearFloatingContent() {
  for (const auto& [type, panel] : panels) panel->ClearFloatingContent();
}

Ref<ToolboxPanel> Toolbox::GetOrCreatePanel(const std::string& type) {
  if (auto made = panels.find(type); made != panels.end()) return made->second;
  Template kind = ConceptTemplates::ToolboxPanelTemplate(type);
  if (!kind) return {};
  Ref<ToolboxPanel> panel = panels[type] = Instantiate<ToolboxPanel>(kind, panelArea.Get());
  panel->object->SetActive(false);
  return panel;
}
