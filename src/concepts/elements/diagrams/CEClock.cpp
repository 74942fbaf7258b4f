#include "concepts/elements/diagrams/CEClock.h"

#include "concepts/scrolling/Kinds.h"
#include "concepts/scrolling/ScrollingConceptManager.h"
#include "core/colours/Palette.h"
#include "localisation/Terms.h"

COMPONENT(ClockHandle)
COMPONENT(ClockGrade)
COMPONENT(CEClock)
ELEMENT_KIND("clock", "concepts/CEClock")

static int WrapToDial(int minutes, int periodInMinutes) {
  return (minutes % periodInMinutes + periodInMinutes) % periodInMinutes;
}

// --- The handle

CEClock& ClockHandle::Owner() const { return *object->GetInParents<CEClock>(); }

void ClockHandle::OnPointerDown(const PointerEvent& event) {
  Owner().OnPointerDown(event);
  Owner().SetMinuteHandHeld(true);
  draggedTime = Owner().CurrentValue();
}

// Moves the hand to the minute mark at or just after the finger. Goes the shorter way round, so that the hour changes
// when the hand passes the top.
void ClockHandle::OnDrag(const PointerEvent& event) {
  const Vec2 finger = Owner().dial->CanvasToLocal(event.position);
  const int mark = std::ceil(std::atan2(finger.x, finger.y) * 30 / std::numbers::pi - 1e-3);
  draggedTime += WrapToDial(mark - draggedTime + 30, 60) - 30;
  Owner().SetTime(draggedTime);
}

void ClockHandle::OnPointerUp(const PointerEvent& event) { Owner().SetMinuteHandHeld(false); }

void ClockGrade::Show(bool isCorrect) {
  object->SetActive(true);
  correct->SetActive(isCorrect);
  incorrect->SetActive(!isCorrect);
}

// --- The time

int CEClock::MinuteSnapping() const {
  if (IsStatic()) return 1;
  if (record.numberOfSteps == 0 && record.imageName == ConceptConstants::clockKS1) return 5;
  return std::clamp(record.numberOfSteps, 1, MaxTime());
}

int CEClock::RoundMinutes(int minutes) const {
  const int time = WrapToDial(minutes, MaxTime()), step = MinuteSnapping(), over = time % step;
  return WrapToDial(time - over + (over > step / 2 ? step : 0), MaxTime());
}

void CEClock::SetTime(int minutes) {
  currentValue = RoundMinutes(minutes);
  const int hour = currentValue / 60, minute = currentValue % 60;
  for (const Ref<SceneObject>& turned : {minuteHand->object, handle->object, minuteHighlight})
    turned->SetRotation(-6 * minute);
  hourHand->object->SetRotation(-(currentValue / 2 % 360));
  const bool hasMoved = minute != RoundMinutes(record.startingValue) % 60;
  minuteHandGhost->SetActive(record.showArrow && !IsStatic() && (isMinuteHandHeld || hasMoved));
  if (!HasDigitalReadout()) return;
  const std::pair<Ref<Image>, int> digits[] = {{digitalHour10, hour / 10},
                                               {digitalHour01, hour % 10},
                                               {digitalMinute10, minute / 10},
                                               {digitalMinute01, minute % 10}};
  for (const auto& [image, digit] : digits)
    image->SetPicture(Assets::LoadPicture(fmt::format("Images/Clock/digital{}", digit)));
}

void CEClock::AddMinutes(int minutes) {
  Page().PrioritiseElement(*this);
  ClearPartialGrades();
  SetTime(currentValue + minutes);
}

void CEClock::AdjustHours(int hours) { AddMinutes(60 * hours); }
void CEClock::AdjustMinutes(int steps) { AddMinutes(steps * MinuteSnapping()); }

void CEClock::SetMinuteHandHeld(bool on) {
  isMinuteHandHeld = on;
  ClearPartialGrades();
  minuteHighlight->SetActive(on && IsKS2());
  SetTime(currentValue);
}

// --- Appearance

// Removes all marks, and gives the clock its usual colours. For the youngest children, each hand has its own colour.
void CEClock::ClearPartialGrades() {
  const Color ink = Palette::Current().ink;
  for (const Ref<SceneObject>& mark : {hourGrade->object, minuteGrade->object, hourFrameOverlay, minuteFrameOverlay})
    mark->SetActive(false);
  face->SetColor(Palette::surface);
  rim->SetColor(IsKS2() ? ink : Palette::Current().full);
  hourHand->SetColor(IsKS2() ? ink : Palette::error);
  minuteHand->SetColor(isMinuteHandHeld ? Palette::starEdge : IsKS2() ? ink : Palette::primary);
  handle->knob->SetColor(isMinuteHandHeld ? Palette::star : Palette::primary);
}

void CEClock::SetUpProperties() {
  constexpr float radius = 178;
  for (const Ref<SceneObject>& numeral : numerals->Children()) {
    const int hour = numeral->SiblingIndex() + 1;
    const float angle = hour * std::numbers::pi_v<float> / 6;
    numeral->Get<Text>()->SetText(std::to_string(hour));
    numeral->SetLocalPosition(Vec2(std::sin(angle), std::cos(angle)) * radius);
  }
  marks->SetPicture(IsKS2() ? marksKS2 : marksKS1);
  handle->object->SetActive(!IsStatic());
  digitalFrame->SetActive(HasDigitalReadout());
  hourButtonFrame->SetActive(record.showNumericalValues && !IsStatic());
  minuteButtonFrame->SetActive(record.numberOfSteps > 0 && !IsStatic());
  rightHandFrame->object->SetActive(HasDigitalReadout() || hourButtonFrame->ActiveSelf() ||
                                    minuteButtonFrame->ActiveSelf());
  for (const Ref<Text>& label : {addMinuteLabel, subtractMinuteLabel})
    label->SetText(record.numberOfSteps == 5 ? Terms::labelClockFiveMin() : Terms::labelClockOneMin());
  SizeClockAndRow();
  RefreshDisplay();
}

// A clock can only be smaller than its template if the child doesn't have to set it.
void CEClock::SizeClockAndRow() {
  constexpr float scaleMultiplier = 0.8f;
  const float full = dial->Width();
  if (IsStatic()) {
    const float least = std::min(scaleMultiplier * std::min(Parent()->Width(), Parent()->Height()), full / 2);
    object->SetSize({std::max(Width(), least), std::max(Height(), least)});
    analogueClock->SetScale(std::min({Width() / full, Height() / full, 1.f}));
  } else {
    object->SetSize({full, full});
    if (Ref<Layout> layout = Parent()->Parent()) layout->SetHeight(std::max(layout->Height(), full));
  }
  if (!rightHandFrame->object->ActiveSelf()) analogueClock->SetLocalPosition({});
}

void CEClock::RefreshDisplay() {
  currentValue = record.startingValue;
  SetMinuteHandHeld(false);
  minuteHandGhost->SetRotation(minuteHand->object->Rotation());
}

// --- The check

void CEClock::Reset() {
  if (!markedCorrect) RefreshDisplay();
}

void CEClock::Grade() {
  if (Ungraded() || markedCorrect) return;
  const int target = RoundMinutes(record.finalValue);
  const bool minutesAgree = currentValue % 60 == target % 60, hoursAgree = currentValue / 60 == target / 60;
  ClearPartialGrades();
  if (minutesAgree) minuteHand->SetColor(Palette::success);
  if (hoursAgree) hourHand->SetColor(Palette::success);
  // A hand is only marked right on its own if there are buttons that move the other hand separately.
  const bool minuteIsRight = minutesAgree && (hoursAgree || hourButtonFrame->ActiveSelf());
  const bool hourIsRight = hoursAgree && (minutesAgree || minuteButtonFrame->ActiveSelf());
  minuteGrade->Show(minuteIsRight);
  hourGrade->Show(hourIsRight);
  minuteFrameOverlay->SetActive(minuteIsRight);
  hourFrameOverlay->SetActive(hourIsRight);
  if (currentValue != target) return Page().MarkIncorrect(*this);

  rim->SetColor(Palette::play);
  handle->knob->SetColor(Palette::success);
  handle->SetEnabled(false);
  minuteHandGhost->SetActive(false);
  rightHandFrame->interactable = false;
  Page().MarkCorrect(*this);
}
