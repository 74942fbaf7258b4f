#include "concepts/elements/boxes/NumberPad.h"

#include <algorithm>
#include <limits>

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
  const Vec2 bottomLeft = object->Parent()->CanvasToLocal(other.Corners()[0]);
  const Vec2 topRight = object->Parent()->CanvasToLocal(other.Corners()[2]);
  return Rect::FromEdges(bottomLeft.x, bottomLeft.y, topRight.x, topRight.y);
}

// The pad stays below the response message and the menu button, because they would cover its keys.
Rect INumberPad::AvailableArea() const {
  const ScrollingConceptManager& page = *ConceptConstants::ConceptManager();
  const Rect view = RectInPadParent(*page.viewport);
  const float responseBottom = RectInPadParent(*page.responseArea->object).Bottom();
  const float menuButtonBottom = RectInPadParent(*page.menuButton).Bottom();

  const float leftMargin = page.menuButton->Width() / 2;
  const float left = view.Left() + leftMargin;
  const float right = RectInPadParent(*page.scrollbar).Left();
  const float bottom = view.Bottom() + page.toolbox->Height();
  const float top = std::min(responseBottom, menuButtonBottom) - margin;
  return Rect::FromEdges(left, bottom, right, top);
}

// Unlike std::clamp, allows `lowest` to be above `highest`, because the pad may be larger than its area.
static float ClampToArea(float position, float lowest, float highest) {
  return std::min(std::max(position, lowest), highest);
}

void INumberPad::SetX(float x) {
  const Rect area = AvailableArea();
  const float lowest = area.Left() + Width() / 2;
  const float highest = area.Right() - Width() / 2;
  object->SetLocalPosition({ClampToArea(x, lowest, highest), Y()});
}

void INumberPad::SetY(float y) {
  const Rect area = AvailableArea();
  const float lowest = area.Bottom() + Height() / 2;
  const float highest = area.Top() - Height() / 2;
  object->SetLocalPosition({X(), ClampToArea(y, lowest, highest)});
}

void INumberPad::MoveTo(Vec2 localPosition) {
  SetX(localPosition.x);
  SetY(localPosition.y);
}

static float OverlapArea(const Rect& a, const Rect& b) {
  const float width = std::min(a.Right(), b.Right()) - std::max(a.Left(), b.Left());
  const float height = std::min(a.Top(), b.Top()) - std::max(a.Bottom(), b.Bottom());
  return std::max(0.f, width) * std::max(0.f, height);
}

// Returns how much of the element's row, question and hint the pad covers. The element itself has by far the greatest
// weight, because it must stay visible.
float INumberPad::CoveragePenalty(const Element& element) const {
  constexpr float elementWeight = 1000, hintWeight = 10;
  const Rect padRect = RectInPadParent(*object);
  auto coveredAreaOf = [&](const SceneObject& other) {
    return other.IsActive() ? OverlapArea(padRect, RectInPadParent(other)) : 0;
  };
  const Layout& row = *element.object->GetInParents<Layout>();
  std::vector<Ref<Element>> neighbours = row.object->GetAllInSubtree<Element>();
  if (const Ref<Layout> question = row.Question())
    std::ranges::copy(question->object->GetAllInSubtree<Element>(), std::back_inserter(neighbours));

  const SceneObject& hint = *element.Page().toolbox->hintModal->object;
  float penalty = elementWeight * coveredAreaOf(*element.object) + hintWeight * coveredAreaOf(hint);
  for (const Ref<Element>& neighbour : neighbours) penalty += coveredAreaOf(*neighbour->object);
  return penalty;
}

// Returns the positions to try. If some of them cover equally little, the first one wins.
std::array<Vec2, 7> INumberPad::PositionsAround(const Element& element) const {
  const Rect area = AvailableArea();
  const Rect box = RectInPadParent(*element.object);
  const Rect row = RectInPadParent(*element.object->GetInParents<Layout>()->object);
  const SceneObject& hint = *element.Page().toolbox->hintModal->object;
  const float lowestEdge = hint.IsActive() ? RectInPadParent(hint).Top() : area.Bottom();

  const Vec2 reach(Width() / 2 + margin, Height() / 2 + margin);  // from the pad's centre to what's next to it
  const float atLeftEdge = area.Left() + reach.x;
  const float atRightEdge = area.Right() - reach.x;
  const float levelWithBox = std::max(box.Centre().y, lowestEdge + reach.y);
  const float belowRow = row.Bottom() - reach.y;
  const Vec2 aboveBox(box.Centre().x, box.Top() + reach.y);
  const Vec2 leftOfBox(box.Left() - reach.x, levelWithBox);
  return {aboveBox,
          {atRightEdge, levelWithBox},
          {box.Centre().x, belowRow},
          {atRightEdge, belowRow},
          {atLeftEdge, levelWithBox},
          {atLeftEdge, belowRow},
          leftOfBox};
}

// Measures each position with the pad there, because MoveTo keeps the pad inside its area.
void INumberPad::PositionToElement(Element& element) {
  const std::array<Vec2, 7> candidates = PositionsAround(element);
  Vec2 best = candidates[0];
  float leastPenalty = std::numeric_limits<float>::max();
  for (Vec2 candidate : candidates) {
    MoveTo(candidate);
    const float penalty = CoveragePenalty(element);
    if (penalty < leastPenalty) {
      leastPenalty = penalty;
      best = candidate;
    }
  }
  MoveTo(best);
  servedElementPosition = element.object->Position();
}

void INumberPad::LateUpdate() {
  if (!served) return;
  MakeWayForHint();
  FollowBox();
}

// Moves the pad when a hint opens behind it. After that, the child can drag the pad over the hint.
void INumberPad::MakeWayForHint() {
  SceneObject& hint = *served->Page().toolbox->hintModal->object;
  const bool hasJustOpened = !isHintOpen && hint.IsActive();
  isHintOpen = hint.IsActive();
  if (!hasJustOpened) return;
  LayoutNow(hint);
  const bool coversHint = RectInPadParent(hint).Overlaps(RectInPadParent(*object));
  if (coversHint) PositionToElement(*served);
}

// Once the page has stopped scrolling, moves the pad back to its box, or closes it if the box is off screen.
void INumberPad::FollowBox() {
  const ScrollingConceptManager& page = served->Page();
  const bool hasBoxMoved = served->object->Position() != servedElementPosition;
  const bool isPageMoving =
      page.IsAutoScrolling() || page.scrollView->IsDragged() || page.scrollView->Velocity().y != 0;
  if (!hasBoxMoved || isPageMoving) return;
  const bool isBoxInView = RectInPadParent(*page.viewport).Contains(RectInPadParent(*served->object).Centre());
  if (isBoxInView) PositionToElement(*served);
  else Hide();
}

void INumberPad::OnBeginDrag(const PointerEvent& event) { offset = object->Position() - event.position; }

void INumberPad::OnDrag(const PointerEvent& event) {
  if (event.hit) MoveTo(object->Parent()->CanvasToLocal(event.position + offset));
}

void INumberPad::OpenFor(Element& element) {
  const bool isOpenForIt = IsActive() && served == &element;  // don't move it, as the child may have dragged it
  if (isOpenForIt) return;
  element.Page().numberPad->Hide();
  element.Page().fractionNumberPad->Hide();
  served = &element;
  SetActive(true);

  constexpr float speakerPenalty = 100 * 100;  // the pad may cover a sentence's speaker button
  const float penalty = PlaceForScrollEnd(element);
  const bool leavesTaskVisible = penalty <= speakerPenalty;
  if (leavesTaskVisible) return;
  // In a narrow window, only the space below the question is wide enough, so scroll the question up.
  element.Page().ScrollToQuestionOf(element, Height() + 2 * margin);
  PlaceForScrollEnd(element);
}

// Places the pad for where the page will be once it has stopped gliding, so that the keys don't move while the child is
// typing. It can only be measured with the page there, so this moves the page for a moment.
float INumberPad::PlaceForScrollEnd(Element& element) {
  const ScrollingConceptManager& manager = element.Page();
  const Vec2 currentPosition = manager.page->LocalPosition();
  manager.page->SetLocalPosition(currentPosition + Vec2(0, manager.RemainingScroll()));
  PositionToElement(element);
  const float penalty = CoveragePenalty(element);
  manager.page->SetLocalPosition(currentPosition);
  return penalty;
}

// Checking an incomplete fraction selects its next box, and a second tap would leave that box again.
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
  const Ref<CETextInput> left = std::exchange(input, {});
  if (left) left->Deselect();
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
  const Ref<CEFractionInput> left = std::exchange(input, {});
  if (left) left->Deselect();
  SetActive(false);
}

void FractionNumberPad::KeyPressed(const std::string& value) {
  if (input) input->AppendDigit(value.front());
}

void FractionNumberPad::DeletePressed() {
  if (input) input->DeleteLastDigit();
}

void FractionNumberPad::LeftPressed() {
  if (!input) return;
  const bool toNumerator = input->selectedField == input->denominator && !input->numerator->IsStatic();
  input->Select(toNumerator ? *input->numerator : *input->integer);
}

void FractionNumberPad::RightPressed() {
  if (!input) return;
  const bool toNumerator = input->selectedField == input->integer && !input->numerator->IsStatic();
  input->Select(toNumerator ? *input->numerator : *input->denominator);
}

// --- The keyboard

static std::string DigitKeysPressed() {
  auto wasNotPressed = [](char digit) {
    const Key keypadKey = Key(int(Key::Keypad0) + digit - '0');
    return !Input::WasKeyPressed(Key(digit)) && !Input::WasKeyPressed(keypadKey);
  };
  std::string digits = "1234567890";
  std::erase_if(digits, wasNotPressed);
  return digits;
}

// Looks at the typed characters first, because what a digit key types depends on the keyboard's language.
std::string TypedKeys::Digits(std::string_view signs) {
  std::string pressed = DigitKeysPressed();
  std::string typed = Input::Typed();  // includes repeats from a key that is held down
  std::erase_if(typed, [&](char key) { return !pressed.contains(key) && !signs.contains(key); });

  // A digit key can type a sign: on German and Spanish keyboards, "/" is on the 7.
  const bool hasSign = typed.find_first_of(signs) != typed.npos;
  if (hasSign) return typed;
  // Also count the digit keys that haven't typed their digit. On French keyboards, for example, the 1 types "&".
  std::erase_if(pressed, [&](char digit) { return typed.contains(digit); });
  return typed + pressed;
}

int TypedKeys::ConsumeTabDirection() {
  if (!Input::ConsumeKeyPress(Key::Tab)) return 0;
  return Input::IsShiftHeld() ? -1 : 1;
}
