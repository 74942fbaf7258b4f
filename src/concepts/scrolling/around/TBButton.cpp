#include "concepts/scrolling/around/TBButton.h"

#include "concepts/scrolling/Fraction.h"
#include "concepts/scrolling/ScrollingConceptManager.h"
#include "engine/values/Chars.h"
#include "engine/values/Clock.h"
#include "engine/values/Pattern.h"

COMPONENT(TBButton)
COMPONENT(TBItem)

namespace ValueButtons {

constexpr float appearTime = 0.2f, flightTime = 0.4f, pale = 0.5f;

Ref<Element> Focused() {
  Ref<ScrollingConceptManager> page = ConceptConstants::ConceptManager();
  return page ? page->focusedElement : nullptr;
}

float PlainSize() { return Focused() && Focused()->record.showFractions ? 24 : 30; }

}  // namespace ValueButtons

// --- The item

void TBItem::Appear(float opacity, float scale) {
  Tweens::StopInSubtree(*object);
  OpacityGroup().SetOpacity(opacity);
  object->SetScale(scale);
  object->SetActive(true);
}

void TBItem::Show(bool scaleAnimation) {
  Appear(0, scaleAnimation ? 0 : 1);
  if (scaleAnimation) Tweens::ScaleTo(*object, 1, ValueButtons::appearTime);
  Tweens::FadeTo(OpacityGroup(), 1, ValueButtons::appearTime);
}

void TBItem::Remove(Vec2 endPos) {
  using ValueButtons::flightTime;
  followMouse = false;
  Appear(OpacityGroup().Opacity(), object->Scale().x);
  Tweens::ScaleTo(*object, 0, flightTime);
  Tweens::MoveToCanvasPosition(*object, endPos, flightTime);
  Tweens::FadeTo(OpacityGroup(), 0, flightTime).Then(this, [this] { Hide(); });
}

void TBItem::Insert(Vec2 endPos, Callback<> action) {
  using ValueButtons::flightTime;
  // The item may still be flying after the last tap. That flight still runs its action, but mustn't fade out the item
  // during the new one.
  Tweens::StopTweensOf(OpacityGroup());
  OpacityGroup().SetOpacity(1);
  object->SetScale(1);
  object->SetActive(true);
  Tweens::MoveToCanvasPosition(*object, endPos, flightTime).Then(this, [this, action] {
    action.Call();
    Tweens::FadeTo(OpacityGroup(), 0, flightTime).Then(this, [this] {
      if (!Tweens::IsTweening(*object)) Hide();
    });
  });
}

void TBItem::Hide() {
  followMouse = false;
  Tweens::StopInSubtree(*object);
  OpacityGroup().SetOpacity(1);
  object->SetScale(1);
  object->SetActive(false);
}

void TBItem::Update() {
  if (followMouse && Distance(object->Position(), Input::PointerPosition()) > 0.1f)
    object->SetPosition(Input::PointerPosition());
}

// --- The button

void TBButton::SetInteractable(bool on) {
  interactable = on;
  look->SetOpacity(on ? 1 : ValueButtons::pale);
  edge->SetEnabled(on);
}

void TBButton::RenderText(float size) {
  for (const Ref<FormulaText>& shown : {text, item->text}) {
    shown->SetText(ScrollingConceptManager::FormatAsLatex(plainText));
    shown->SetFontSize(size);
  }
}

void TBButton::SetPlainText(const std::string& value) {
  plainText = value;
  RenderText(ValueButtons::PlainSize());
}

std::string TBButton::WithUnit(const std::string& value, const std::string& symbol) {
  static const Pattern letter(R"(\p{L})");
  auto isSymbol = [](char32_t code) { return ConceptConstants::acceptedSymbols.Contains(Chars::FromCodePoint(code)); };
  if (value.contains('/') || letter.IsFoundIn(value) || std::ranges::any_of(Chars::ToCodePoints(value), isSymbol))
    return value;
  return symbol == "%" || symbol == "¢" || letter.IsFoundIn(symbol) ? value + symbol : symbol + value;
}

void TBButton::SetButtonText(const std::string& value) {
  Ref<Element> model = ValueButtons::Focused();
  if (!model || (value.contains('/') && Fraction(value).HasErrorValue())) return;
  plainText = WithUnit(value, model->Symbol());
  showFraction = value.contains('/');
  int length = Chars::Length(Chars::ReplaceAll(Chars::ReplaceAll(plainText, "<sup>", ""), "</sup>", ""));
  RenderText(showFraction ? ValueButtons::PlainSize() : length < 4 ? 36 : length < 7 ? 28 : 20);
  object->SetActive(true);
}

void TBButton::Select() {
  selected = true;
  look->SetOpacity(ValueButtons::pale);
  item->Hide();
  item->object->SetPosition(Input::PointerPosition());
  item->object->SetActive(true);
  item->followMouse = true;
}

void TBButton::Deselect() {
  if (!std::exchange(selected, false)) return;
  item->Hide();
  SetInteractable(interactable);
}

// Many children tap twice when they mean to tap once, so a quick second tap doesn't count at first. If a third one
// follows, the child is counting quickly, and both of them count.
int TBButton::RecordTapAndCountPresses() {
  constexpr double pauseInTwo = 0.25, pauseBetweenTwos = 0.4;
  const double pause = Clock::Now() - std::exchange(lastTapTime, Clock::Now());
  quickTaps = pause < (quickTaps > 1 ? pauseBetweenTwos : pauseInTwo) ? quickTaps + 1 : 1;
  return quickTaps == 2 ? 0 : quickTaps == 3 ? 2 : 1;
}

void TBButton::OnPointerClick(const PointerEvent& event) {
  Ref<Element> element = ValueButtons::Focused();
  if (!interactable || isDragging || !element) return;
  element->Page().scrollView->Stop();
  element->Page().HideResponse();
  for (int taps = RecordTapAndCountPresses(); taps > 0 && interactable; taps--) {
    if (hasItem) item->object->SetPosition(event.position);
    hasItem ? element->OnValueTapped(*this) : onPress.Call();
  }
}

void TBButton::OnBeginDrag(const PointerEvent& event) {
  Ref<Element> element = ValueButtons::Focused();
  if (!interactable || !element) return;
  element->Page().scrollView->Stop();
  element->Page().HideResponse();
  isDragging = element->TryBeginValueDrag(*this);
  if (!isDragging || !hasItem) return;
  item->object->SetPosition(event.position);
  item->Show(true);
}

void TBButton::OnDrag(const PointerEvent& event) {
  if (isDragging && hasItem) item->object->SetPosition(event.position);
}

void TBButton::OnEndDrag(const PointerEvent& event) {
  if (!std::exchange(isDragging, false)) return;
  SetInteractable(interactable);
  Ref<Element> element = ValueButtons::Focused();
  if (!hasItem) {
    // If the finger slips on a button, that's still a tap.
    if (event.hit && event.hit->IsInSubtreeOf(*object)) OnPointerClick(event);
  } else if (element && interactable) {
    element->OnValueDropped(*this, event);
  } else {
    item->Remove(object->Position());
  }
}

void TBButton::OnDisable() {
  if (!item || !look || !edge) return;
  Deselect();
  if (!std::exchange(isDragging, false)) return;
  item->Hide();
  SetInteractable(interactable);
}
