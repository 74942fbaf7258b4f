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

// Returns the number of minutes from a time to a mark on the dial: from -30 to 29.
static int ShorterWay(int time, int mark) { return WrapToDial(mark - time + 30, 60) - 30; }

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
  constexpr double rounding = 1e-3;
  const Vec2 finger = Owner().dial->CanvasToLocal(event.position);
  const float angle = std::atan2(finger.x, finger.y);  // clockwise from the top
  const double minutes = angle * 30 / std::numbers::pi;
  const int mark = std::ceil(minutes - rounding);
  draggedTime += ShorterWay(draggedTime, mark);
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
  const int step = record.numberOfSteps;  // in minutes, despite the field's name
  const bool isForYoungest = record.imageName == ConceptConstants::clockKS1;
  if (step == 0 && isForYoungest) return 5;
  return std::clamp(step, 1, MaxTime());
}

int CEClock::RoundMinutes(int minutes) const {
  const int time = WrapToDial(minutes, MaxTime());
  const int step = MinuteSnapping();
  const int excess = time % step;
  const int roundedDown = time - excess;
  const bool isNearerToNext = excess > step / 2;
  return WrapToDial(isNearerToNext ? roundedDown + step : roundedDown, MaxTime());
}

void CEClock::SetTime(int minutes) {
  constexpr int degreesPerMinute = 6;
  currentValue = RoundMinutes(minutes);
  const int minute = currentValue % 60;
  for (const Ref<SceneObject>& turned : {minuteHand->object, handle->object, minuteHighlight})
    turned->SetRotation(-degreesPerMinute * minute);
  hourHand->object->SetRotation(-(currentValue / 2 % 360));  // moves half a degree per minute

  // The ghost shows where the minute hand started.
  const bool hasMoved = minute != RoundMinutes(record.startingValue) % 60;
  minuteHandGhost->SetActive(record.showArrow && !IsStatic() && (isMinuteHandHeld || hasMoved));
  if (HasDigitalReadout()) UpdateDigitalReadout();
}

void CEClock::UpdateDigitalReadout() {
  const int hour = currentValue / 60;
  const int minute = currentValue % 60;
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
  const int presses = tapsOnButton[minutes].RecordTapAndCountPresses();  // a double tap only counts once
  for (int i = 0; i < presses; i++) SetTime(currentValue + minutes);
}

void CEClock::AdjustHours(int hours) { AddMinutes(60 * hours); }
void CEClock::AdjustMinutes(int steps) { AddMinutes(steps * MinuteSnapping()); }

void CEClock::SetMinuteHandHeld(bool on) {
  isMinuteHandHeld = on;
  ClearPartialGrades();
  minuteHighlight->SetActive(on && IsKS2());
  SetTime(currentValue);  // also shows or hides the ghost
}

// --- Appearance

void CEClock::ClearPartialGrades() {
  for (const Ref<SceneObject>& mark : {hourGrade->object, minuteGrade->object, hourFrameOverlay, minuteFrameOverlay})
    mark->SetActive(false);
  PaintUnmarked();
}

// For the youngest children, each hand has its own colour.
void CEClock::PaintUnmarked() {
  const Color ink = Palette::Current().ink;
  face->SetColor(Palette::surface);
  rim->SetColor(IsKS2() ? ink : Palette::Current().full);
  hourHand->SetColor(IsKS2() ? ink : Palette::error);

  const Color releasedMinuteHand = IsKS2() ? ink : Palette::primary;
  minuteHand->SetColor(isMinuteHandHeld ? Palette::starEdge : releasedMinuteHand);
  handle->knob->SetColor(isMinuteHandHeld ? Palette::star : Palette::primary);
}

static void ArrangeNumerals(const SceneObject& numerals) {
  constexpr float radius = 178;
  for (const Ref<SceneObject>& numeral : numerals.Children()) {
    const int hour = numeral->SiblingIndex() + 1;
    const float angle = hour * std::numbers::pi_v<float> / 6;
    numeral->Get<Text>()->SetText(std::to_string(hour));
    numeral->SetLocalPosition(Vec2(std::sin(angle), std::cos(angle)) * radius);
  }
}

void CEClock::SetUpProperties() {
  ArrangeNumerals(*numerals);
  marks->SetPicture(IsKS2() ? marksKS2 : marksKS1);
  handle->object->SetActive(!IsStatic());
  ShowControls();

  SizeClockAndRow();
  const bool isClockAlone = !rightHandFrame->object->ActiveSelf();
  if (isClockAlone) analogueClock->SetLocalPosition({});
  RefreshDisplay();
}

// Shows the parts next to the clock that the record asks for: the digital readout and the buttons.
void CEClock::ShowControls() {
  digitalFrame->SetActive(HasDigitalReadout());
  hourButtonFrame->SetActive(HasHourButtons());
  minuteButtonFrame->SetActive(HasMinuteButtons());
  rightHandFrame->object->SetActive(HasDigitalReadout() || HasHourButtons() || HasMinuteButtons());

  // There are only labels for steps of one and five minutes.
  const std::string step = record.numberOfSteps == 5 ? Terms::labelClockFiveMin() : Terms::labelClockOneMin();
  for (const Ref<Text>& label : {addMinuteLabel, subtractMinuteLabel}) label->SetText(step);
}

// A clock can only be smaller than its template if the child doesn't have to set it.
void CEClock::SizeClockAndRow() {
  if (IsStatic()) return SizeStaticClock();
  const float fullSize = dial->Width();
  object->SetSize({fullSize, fullSize});
  const Ref<Layout> row = Parent()->Parent();
  if (row) row->SetHeight(std::max(row->Height(), fullSize));
}

void CEClock::SizeStaticClock() {
  constexpr float maxShareOfFrame = 0.8f;
  const float fullSize = dial->Width();
  const float frameSize = std::min(Parent()->Width(), Parent()->Height());
  const float minSize = std::min(maxShareOfFrame * frameSize, fullSize / 2);
  object->SetSize({std::max(Width(), minSize), std::max(Height(), minSize)});
  analogueClock->SetScale(std::min({Width() / fullSize, Height() / fullSize, 1.f}));
}

// Sets the clock back to its starting time.
void CEClock::RefreshDisplay() {
  currentValue = record.startingValue;
  SetMinuteHandHeld(false);  // also turns the hands
  minuteHandGhost->SetRotation(minuteHand->object->Rotation());
}

// --- The check

void CEClock::Reset() {
  if (!markedCorrect) RefreshDisplay();
}

void CEClock::Grade() {
  if (Ungraded() || markedCorrect) return;
  const int target = RoundMinutes(record.finalValue);
  ClearPartialGrades();
  ShowPartialGrades(target);
  if (currentValue != target) return Page().MarkIncorrect(*this);

  rim->SetColor(Palette::play);
  handle->knob->SetColor(Palette::success);
  handle->SetEnabled(false);
  minuteHandGhost->SetActive(false);
  rightHandFrame->interactable = false;
  Page().MarkCorrect(*this);
}

// Turns the hands green that are in the right place. If only one is, it still gets a cross unless there are buttons
// that move the other hand alone, because otherwise, the child has to move both.
void CEClock::ShowPartialGrades(int target) {
  const bool minutesAgree = currentValue % 60 == target % 60;
  const bool hoursAgree = currentValue / 60 == target / 60;
  if (minutesAgree) minuteHand->SetColor(Palette::success);
  if (hoursAgree) hourHand->SetColor(Palette::success);

  const bool minuteIsRight = minutesAgree && (hoursAgree || HasHourButtons());
  const bool hourIsRight = hoursAgree && (minutesAgree || HasMinuteButtons());
  minuteGrade->Show(minuteIsRight);
  hourGrade->Show(hourIsRight);
  minuteFrameOverlay->SetActive(minuteIsRight);
  hourFrameOverlay->SetActive(hourIsRight);
}
