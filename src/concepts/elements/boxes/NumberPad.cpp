#include "concepts/elements/boxes/NumberPad.h"

#include <algorithm>

#include "concepts/elements/boxes/CEFractionInput.h"
#include "concepts/elements/boxes/CETextInput.h"
#include "concepts/scrolling/ScrollingConceptManager.h"
#include "engine/input/Keys.h"
#include "engine/ui/Layout.h"

COMPONENT(INumberPad)
COMPONENT(NumberPad)
COMPONENT(FractionNumberPad)

// --- Position

Rect INumberPad::RectInPadParent(const SceneObject& other) const {
  const Vec2 low = object->Parent()->CanvasToLocal(other.Corners()[0]),
             high = object->Parent()->CanvasToLocal(other.Corners()[2]);
  return Rect::FromEdges(low.x, low.y, high.x, high.y);
}

// The pad stays below the response message and the menu button, because they would cover its keys.
Rect INumberPad::AvailableArea() const {
  const ScrollingConceptManager& page = *ConceptConstants::ConceptManager();
  const Rect view = RectInPadParent(*page.viewport);
  const float top =
      std::min(RectInPadParent(*page.responseArea->object).Bottom(), RectInPadParent(*page.menuButton).Bottom()) -
      margin;
  return Rect::FromEdges(view.Left() + page.menuButton->Width() / 2, view.Bottom() + page.toolbox->Height(),
                         RectInPadParent(*page.scrollbar).Left(), top);
}

void INumberPad::SetX(float x) {
  const Rect room = AvailableArea();
  object->SetLocalPosition({std::min(std::max(x, room.Left() + Width() / 2), room.Right() - Width() / 2), Y()});
}

void INumberPad::SetY(float y) {
  const Rect room = AvailableArea();
  object->SetLocalPosition({X(), std::min(std::max(y, room.Bottom() + Height() / 2), room.Top() - Height() / 2)});
}

// Returns how much of the element's row, question and hint the pad covers. The element itself has by far the greatest
// weight, because it must stay visible.
float INumberPad::CoveragePenalty(const Element& element) const {
  const Rect own = RectInPadParent(*object);
  auto under = [&](const SceneObject& other) {
    if (!other.IsActive()) return 0.f;
    const Rect rect = RectInPadParent(other);
    return std::max(0.f, std::min(own.Right(), rect.Right()) - std::max(own.Left(), rect.Left())) *
           std::max(0.f, std::min(own.Top(), rect.Top()) - std::max(own.Bottom(), rect.Bottom()));
  };
  const Layout& row = *element.object->GetInParents<Layout>();
  std::vector<Ref<Element>> parts = row.object->GetAllInSubtree<Element>();
  if (Ref<Layout> question = row.Question())
    std::ranges::copy(question->object->GetAllInSubtree<Element>(), std::back_inserter(parts));
  const ScrollingConceptManager& page = element.Page();
  float area = 1000 * under(*element.object) + 10 * under(*page.toolbox->hintModal->object);
  for (const Ref<Element>& part : parts) area += under(*part->object);
  return area;
}

void INumberPad::PositionToElement(Element& element) {
  const Rect room = AvailableArea(), box = RectInPadParent(*element.object);
  const Rect row = RectInPadParent(*element.object->GetInParents<Layout>()->object);
  const Vec2 reach(Width() / 2 + margin, Height() / 2 + margin);
  const SceneObject& hint = *element.Page().toolbox->hintModal->object;
  const float foot = hint.IsActive() ? RectInPadParent(hint).Top() : room.Bottom();
  const float level = std::max(box.Centre().y, foot + reach.y), below = row.Bottom() - reach.y;
  const Vec2 places[] = {
      {box.Centre().x, box.Top() + reach.y}, {room.Right() - reach.x, level}, {box.Centre().x, below},
      {room.Right() - reach.x, below},       {room.Left() + reach.x, level},  {room.Left() + reach.x, below},
      {box.Left() - reach.x, level}};
  auto moveTo = [this](Vec2 place) {
    SetX(place.x);
    SetY(place.y);
  };
  moveTo(std::ranges::min(places, {}, [&](Vec2 place) {
    moveTo(place);
    return CoveragePenalty(element);
  }));
  servedElementPosition = element.object->Position();
}

// Once the page has stopped scrolling, moves the pad back to its box, or closes it if the box is off screen. Also moves
// the pad out of the way when a hint opens.
void INumberPad::LateUpdate() {
  if (served) {
    SceneObject& hint = *served->Page().toolbox->hintModal->object;
    if (!std::exchange(isHintOpen, hint.IsActive()) && isHintOpen) {
      LayoutNow(hint);
      if (RectInPadParent(hint).Overlaps(RectInPadParent(*object))) PositionToElement(*served);
    }
  }
  if (!served || served->object->Position() == servedElementPosition) return;
  const ScrollingConceptManager& page = served->Page();
  if (page.IsAutoScrolling() || page.scrollView->IsDragged() || page.scrollView->Velocity().y != 0) return;
  if (RectInPadParent(*page.viewport).Contains(RectInPadParent(*served->object).Centre())) PositionToElement(*served);
  else Hide();
}

void INumberPad::OnBeginDrag(const PointerEvent& event) { offset = object->Position() - event.position; }

void INumberPad::OnDrag(const PointerEvent& event) {
  if (!event.hit) return;
  const Vec2 place = object->Parent()->CanvasToLocal(event.position + offset);
  SetX(place.x);
  SetY(place.y);
}

void INumberPad::OpenFor(Element& element) {
  const bool isOpenForIt = IsActive() && served == &element;  // don't move it, as the child may have dragged it
  if (isOpenForIt) return;
  element.Page().numberPad->Hide();
  element.Page().fractionNumberPad->Hide();
  served = &element;
  SetActive(true);
  constexpr float speaker = 100 * 100;  // area of a sentence's speaker button, which the pad may cover
  if (PlaceForScrollEnd(element) <= speaker) return;
  // In a narrow window, only the space below the question is wide enough, so scroll the question up.
  element.Page().ScrollToQuestionOf(element, Height() + 2 * margin);
  PlaceForScrollEnd(element);
}

// Places the pad for where the page will be once it has stopped gliding, so that the keys don't move while the child is
// typing. Returns the area that the pad will cover then.
float INumberPad::PlaceForScrollEnd(Element& element) {
  const ScrollingConceptManager& page = element.Page();
  const Vec2 place = page.page->LocalPosition();
  page.page->SetLocalPosition(place + Vec2(0, page.RemainingScroll()));
  PositionToElement(element);
  const float covered = CoveragePenalty(element);
  page.page->SetLocalPosition(place);
  return covered;
}

// Checking an incomplete fraction selects its empty box, and a second tap would leave that box again.
void INumberPad::AnswerPressed() {
  Input::IgnoreSecondTap();
  if (served) served->Grade();
}

void INumberPad::ClosePressed() { Hide(); }

// --- Numbers

void NumberPad::SetActiveTextInput(CETextInput& textInput) {
  OpenFor(textInput);
  input = &textInput;
  decimalPoint->SetText(textInput.DecimalSeparator());
}

void NumberPad::Hide() {
  if (Ref<CETextInput> left = std::exchange(input, {})) left->Deselect();
  SetActive(false);
}

void NumberPad::KeyPressed(const std::string& value) {
  if (input) input->AppendValue(value);
}

void NumberPad::DeletePressed() {
  if (input) input->RemoveValue();
}

// --- Fractions

void FractionNumberPad::SetActiveTextInput(CEFractionInput& fractionInput) {
  OpenFor(fractionInput);
  input = &fractionInput;
}

void FractionNumberPad::Hide() {
  if (Ref<CEFractionInput> left = std::exchange(input, {})) left->Deselect();
  SetActive(false);
}

void FractionNumberPad::KeyPressed(const std::string& value) {
  if (input) input->AppendDigit(value.front());
}

void FractionNumberPad::DeletePressed() {
  if (input) input->DeleteLastDigit();
}

void FractionNumberPad::LeftPressed() {
  if (input) input->Select(input->selectedField == input->denominator ? *input->numerator : *input->integer);
}

void FractionNumberPad::RightPressed() {
  if (!input) return;
  const bool toNumerator = input->selectedField == input->integer && !input->numerator->IsStatic();
  input->Select(toNumerator ? *input->numerator : *input->denominator);
}

// --- The keyboard

// A slow frame can bring several key presses. Their order matters, and so do repeated digits.
std::string TypedKeys::Digits(std::string_view signs) {
  std::string pressed = "1234567890";
  std::erase_if(pressed, [](char digit) {
    return !Input::WasKeyPressed(Key(digit)) && !Input::WasKeyPressed(Key(int(Key::Keypad0) + digit - '0'));
  });
  std::string typed = Input::Typed();  // includes repeats from a key that is held down
  std::erase_if(typed, [&](char key) { return !pressed.contains(key) && !signs.contains(key); });
  // A digit key can type a sign: on German and Spanish keyboards, "/" is on the 7.
  if (typed.find_first_of(signs) != typed.npos) return typed;
  std::erase_if(pressed, [&](char digit) { return typed.contains(digit); });
  return typed + pressed;
}

int TypedKeys::ConsumeTabDirection() {
  if (!Input::ConsumeKeyPress(Key::Tab)) return 0;
  return Input::IsShiftHeld() ? -1 : 1;
}
