#include "concepts/scrolling/around/TBButton.h"

#include "concepts/scrolling/Fraction.h"
#include "concepts/scrolling/ScrollingConceptManager.h"
#include "engine/values/Chars.h"
#include "engine/values/Pattern.h"

COMPONENT(TBButton)
COMPONENT(TBItem)

namespace ValueButtons {

constexpr float appearTime = 0.2f, flightTime = 0.4f, pale = 0.5f;

Ref<Element> Focused() {
  Ref<ScrollingConceptManager> page = ConceptConstants::ConceptManager();
  return page ? page->focusedElement : nullptr;
}

// Fractions on a number line have smaller letters.
float UsualFontSize() {
  const Ref<Element> element = Focused();
  const bool isFractionNumberLine = element && element->record.showFractions;
  return isFractionNumberLine ? 24 : 30;
}

// Longer values need smaller letters to fit on the button.
float FontSizeForLengthOf(const std::string& text) {
  const std::string visible = Chars::ReplaceAll(Chars::ReplaceAll(text, "<sup>", ""), "</sup>", "");
  const int length = Chars::Length(visible);
  if (length < 4) return 36;
  if (length < 7) return 28;
  return 20;
}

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
  Appear(OpacityGroup().Opacity(), object->Scale().x);  // a counter that a tap takes away is still hidden
  Tweens::ScaleTo(*object, 0, flightTime);
  Tweens::MoveToCanvasPosition(*object, endPos, flightTime);
  Tweens::FadeTo(OpacityGroup(), 0, flightTime).Then(this, [this] { Hide(); });
}

void TBItem::Insert(Vec2 endPos, Callback<> action) {
  using ValueButtons::flightTime;
  // If the item is still fading out after its last flight, stops that.
  Tweens::StopTweensOf(OpacityGroup());
  OpacityGroup().SetOpacity(1);
  object->SetScale(1);
  object->SetActive(true);

  auto hideUnlessFlying = [this] {
    if (!Tweens::IsTweening(*object)) Hide();
  };
  auto arrive = [this, action, hideUnlessFlying] {
    action.Call();
    Tweens::FadeTo(OpacityGroup(), 0, flightTime).Then(this, hideUnlessFlying);
  };
  Tweens::MoveToCanvasPosition(*object, endPos, flightTime).Then(this, arrive);
}

void TBItem::Hide() {
  followMouse = false;
  Tweens::StopInSubtree(*object);
  OpacityGroup().SetOpacity(1);
  object->SetScale(1);
  object->SetActive(false);
}

void TBItem::Update() {
  constexpr float rounding = 0.1f;
  if (!followMouse) return;
  const Vec2 pointer = Input::PointerPosition();
  const bool hasPointerMoved = Distance(object->Position(), pointer) > rounding;
  if (hasPointerMoved) object->SetPosition(pointer);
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
  RenderText(ValueButtons::UsualFontSize());
}

std::string TBButton::WithUnit(const std::string& value, const std::string& symbol) {
  static const Pattern letter(R"(\p{L})");
  auto isSymbol = [](char32_t code) { return ConceptConstants::acceptedSymbols.Contains(Chars::FromCodePoint(code)); };
  const bool isFraction = value.contains('/');
  const bool hasUnit = letter.IsFoundIn(value) || std::ranges::any_of(Chars::ToCodePoints(value), isSymbol);
  if (isFraction || hasUnit) return value;

  const bool followsValue = symbol == "%" || symbol == "¢" || letter.IsFoundIn(symbol);
  return followsValue ? value + symbol : symbol + value;
}

void TBButton::SetButtonText(const std::string& value) {
  const Ref<Element> model = ValueButtons::Focused();
  const bool isFraction = value.contains('/');
  const bool isInvalid = isFraction && Fraction(value).HasErrorValue();
  if (!model || isInvalid) return;

  plainText = WithUnit(value, model->Symbol());
  showFraction = isFraction;
  RenderText(isFraction ? ValueButtons::UsualFontSize() : ValueButtons::FontSizeForLengthOf(plainText));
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
  if (!selected) return;
  selected = false;
  item->Hide();
  RestoreLook();
}

void TBButton::OnPointerClick(const PointerEvent& event) {
  const Ref<Element> element = ValueButtons::Focused();
  if (!interactable || isDragging || !element) return;
  element->Page().scrollView->Stop();
  element->Page().HideResponse();

  // A quick second tap may be a mistake, so it doesn't count until a third one follows, which then counts twice.
  const int presses = taps.RecordTapAndCountPresses();
  for (int i = 0; i < presses && interactable; i++) {  // the first press may disable the button
    if (hasItem) {
      item->object->SetPosition(event.position);
      element->OnValueTapped(*this);
    } else {
      onPress.Call();
    }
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
  item->Show(/*scaleAnimation=*/true);
}

void TBButton::OnDrag(const PointerEvent& event) {
  if (isDragging && hasItem) item->object->SetPosition(event.position);
}

void TBButton::OnEndDrag(const PointerEvent& event) {
  if (!isDragging) return;
  isDragging = false;
  RestoreLook();
  if (!hasItem) {
    // If the finger slips on a button, that's still a tap.
    if (event.hit && event.hit->IsInSubtreeOf(*object)) OnPointerClick(event);
    return;
  }

  const Ref<Element> element = ValueButtons::Focused();
  if (element && interactable) element->OnValueDropped(*this, event);
  else item->Remove(object->Position());
}

void TBButton::OnDisable() {
  const bool isBeingDestroyed = !item || !look || !edge;
  if (isBeingDestroyed) return;
  Deselect();
  if (!isDragging) return;
  isDragging = false;
  item->Hide();
  RestoreLook();
}
