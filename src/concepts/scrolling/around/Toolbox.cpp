#include "concepts/scrolling/around/Toolbox.h"

#include <algorithm>

#include "concepts/scrolling/Kinds.h"
#include "concepts/scrolling/ScrollingConceptManager.h"

COMPONENT(Toolbox)
COMPONENT(ToolboxPanel)

static constexpr float toolboxSlideTime = 0.4f;

// The faster the page moves, the faster the toolbox slides in.
static float SlideTimeOnMovingPage() {
  const float pageSpeed = std::abs(ConceptConstants::ConceptManager()->scrollView->Velocity().y);
  return std::clamp(toolboxSlideTime - pageSpeed, 0.1f, toolboxSlideTime);
}

void Toolbox::Show(Ref<Element> element, Ref<Layout> layout, Callback<> gradeAction, Callback<> resetAction,
                   bool skipAnimation) {
  currentElement = element;
  currentLayout = layout;

  const bool servesElement = element && element->UsesToolbox();
  const bool servesLayout = layout && layout->IsToolboxTask();
  if (!servesElement && !servesLayout) return;

  HideAllParts();
  Offer(*gradeButton, gradeAction);
  Offer(*resetButton, resetAction);
  hintButton->object->SetActive(element && element->HasHint());
  if (!isActive) SlideIn(skipAnimation ? 0 : SlideTimeOnMovingPage());
  if (element) ShowPanelFor(*element);
}

void Toolbox::ShowPanelFor(Element& element) {
  const Ref<ToolboxPanel> panel = GetOrCreatePanel(element.Type());
  if (!panel) return;
  panel->object->SetActive(true);
  panel->Show(element);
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
  const bool isSlidingIn = slide.IsRunning() || rising.IsRunning();
  if (!isSlidingIn) SlideOut();
}

void Toolbox::SlideOut() {
  if (!isActive) return;
  isActive = false;
  slide.Stop();
  rising.Stop();
  hintModal->object->SetActive(false);

  auto hide = [this] { object->SetActive(false); };
  slide = Tweens::MoveAnchoredYTo(*object, -Height(), toolboxSlideTime).Then(this, hide);
}

void Toolbox::SetActive(bool on) {
  slide.Stop();
  rising.Stop();
  isActive = on;
  object->SetAnchoredPosition({0, on ? 0 : -Height()});
  object->SetActive(on);
}

// A sentence and the box in it share one hint, so this only counts it once.
static void CountHintOf(const Element& element) {
  Element& owner = *element.object->GetOutermostInParents<Element>();
  if (!owner.hintUsed) owner.Page().hintsUsed++;
  owner.hintUsed = true;
}

void Toolbox::HintPressed() {
  Input::IgnoreSecondTap();  // a second tap would undo the first
  ClearFloatingContent();
  ConceptConstants::ConceptManager()->HideResponse();

  const bool opensHint = currentElement && currentElement->HasHint() && !hintModal->object->ActiveSelf();
  if (opensHint) {
    hintModal->LoadContent(currentElement->Hint());
    currentElement->Page().scrollWarning->SetActive(false);  // it would stick out from behind the hint
    CountHintOf(*currentElement);
  } else {
    hintModal->object->SetActive(false);
  }
  hintIcon->SetPicture(hintModal->object->ActiveSelf() ? hideHint : showHint);
}

// The hint only gets the answer when it's opened again, which a child wouldn't do while it's still open.
void Toolbox::CloseOutdatedHint() {
  const bool lacksAnswer = currentElement && currentElement->Hint().size() > hintModal->segments.size();
  if (!lacksAnswer) return;
  hintModal->object->SetActive(false);
  hintIcon->SetPicture(showHint);
}

void Toolbox::ClearFloatingContent() {
  for (const auto& [type, panel] : panels) panel->ClearFloatingContent();
}

Ref<ToolboxPanel> Toolbox::GetOrCreatePanel(const std::string& type) {
  const auto existing = panels.find(type);
  if (existing != panels.end()) return existing->second;

  const Template kind = ConceptTemplates::ToolboxPanelTemplate(type);
  if (!kind) return {};
  const Ref<ToolboxPanel> panel = Instantiate<ToolboxPanel>(kind, panelArea.Get());
  panels[type] = panel;
  panel->object->SetActive(false);
  return panel;
}
