// A clock that the child sets with the minute hand or with buttons. Times are in minutes after 12 o'clock, and cover 12
// hours, or 24 if the clock has a digital readout.
#pragma once

#include <map>

#include "concepts/elements/TapCounter.h"
#include "concepts/scrolling/Element.h"
#include "engine/drawing/graphics/Group.h"
#include "engine/drawing/graphics/Image.h"
#include "engine/text/Text.h"

class CEClock;

// Covers the minute hand, with its pivot at the centre of the dial.
class ClockHandle : public Component, public HandlesPointerDown, public HandlesDrag, public HandlesPointerUp {
 public:
  Ref<Graphic> knob;

  void OnPointerDown(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent& event) override;

  FIELDS(knob)

 private:
  int draggedTime = 0;  // not rounded to the clock's step

  CEClock& Owner() const;
};

// The tick or cross for one of the hands.
class ClockGrade : public Component {
 public:
  Ref<SceneObject> correct, incorrect;

  void Show(bool isCorrect);

  FIELDS(correct, incorrect)
};

class CEClock : public Element {
 public:
  Ref<SceneObject> analogueClock, dial, numerals, minuteHandGhost, minuteHighlight;
  Ref<Graphic> face, rim, hourHand, minuteHand;
  Ref<Image> marks;
  Ref<ClockHandle> handle;
  Ref<Group> rightHandFrame;
  Ref<SceneObject> digitalFrame, hourButtonFrame, minuteButtonFrame, hourFrameOverlay, minuteFrameOverlay;
  Ref<ClockGrade> hourGrade, minuteGrade;
  Ref<Text> addMinuteLabel, subtractMinuteLabel;
  Ref<Image> digitalHour10, digitalHour01, digitalMinute10, digitalMinute01;
  Picture marksKS1, marksKS2;

  std::string Type() const override { return ConceptConstants::elementClock; }
  bool AllowReset() const override { return true; }
  bool AllowHint() const override { return true; }
  bool Ungraded() const override { return record.ungraded || IsStatic(); }

  int CurrentValue() const { return currentValue; }
  int RoundMinutes(int minutes) const;  // wraps around the dial and rounds to the step; halves are rounded down
  void SetTime(int minutes);
  void AdjustHours(int hours);
  void AdjustMinutes(int steps);
  void SetMinuteHandHeld(bool on);

  void SetUpProperties() override;
  void RefreshDisplay() override;
  void Grade() override;
  void Reset() override;

  FIELDS(analogueClock, dial, numerals, minuteHandGhost, minuteHighlight, face, rim, hourHand, minuteHand, marks,
         handle, rightHandFrame, digitalFrame, hourButtonFrame, minuteButtonFrame, hourFrameOverlay, minuteFrameOverlay,
         hourGrade, minuteGrade, addMinuteLabel, subtractMinuteLabel, digitalHour10, digitalHour01, digitalMinute10,
         digitalMinute01, marksKS1, marksKS2)
  ACTIONS(AdjustHours, AdjustMinutes)

 private:
  int currentValue = 0;
  bool isMinuteHandHeld = false;
  std::map<int, TapCounter> tapsOnButton;  // by the minutes that the button adds

  // The clock has two designs: "KS1" for the youngest children, and "KS2" for older ones.
  bool IsKS2() const { return record.imageName == ConceptConstants::clockKS2; }
  // The record has no fields of its own for the clock's controls, so it uses those of other elements.
  bool HasDigitalReadout() const { return record.showDecimalPoint && !IsStatic(); }
  bool HasHourButtons() const { return record.showNumericalValues && !IsStatic(); }
  bool HasMinuteButtons() const { return record.numberOfSteps > 0 && !IsStatic(); }
  int MaxTime() const { return HasDigitalReadout() ? 1440 : 720; }
  int MinuteSnapping() const;  // returns the step to which times are rounded, in minutes
  void AddMinutes(int minutes);
  void UpdateDigitalReadout();
  void ClearPartialGrades();
  void ShowPartialGrades(int target);
  void PaintUnmarked();
  void ShowControls();
  void SizeClockAndRow();
  void SizeStaticClock();
};
