#include "concepts/elements/numberlines/CENumberLine.h"

#include <cmath>
#include <numeric>

#include "concepts/scrolling/Fraction.h"
#include "concepts/scrolling/ScrollingConceptManager.h"
#include "core/colours/BrandColor.h"
#include "core/helpers/StringExtensions.h"
#include "engine/values/Decimal.h"

COMPONENT(NumberLineLabel)
COMPONENT(CENumberLine)

void NumberLineLabel::SetPlainText(const std::string& text, bool isFraction, bool isVertical) {
  constexpr float minSide = 45, padding = 10;
  plainText = text;
  label->SetText(ScrollingConceptManager::FormatAsLatex(text));
  label->SetFontSize(isFraction ? 24 : 30);
  const Vec2 textSize = label->PreferredSize();
  Vec2 size(std::max(minSide, textSize.x + padding), minSide);
  if (isFraction) size.y = std::max(minSide, textSize.y + padding);

  label->object->SetSize(size);
  label->object->SetRotation(isVertical ? 90 : 0);
  object->SetSize(isVertical ? Vec2(size.y, size.x) : size);  // a turned label takes up its text's length in height
}

void NumberLineLabel::Show(bool isReadable, bool isSelected, Color colour) {
  label->SetColor(BrandColor::NumberLineBlack.WithAlpha(isReadable));
  bezel->SetColor(colour.WithAlpha(0.15f));
  border->SetColor(colour);
  for (const Ref<Graphic>& part : {bezel, border}) part->object->SetActive(isSelected);
}

// --- The record

double CENumberLine::Read(const std::string& text) const {
  constexpr double largest = 1e12;
  const bool isFraction = text.contains('/');
  const double value = isFraction ? Fraction::GetDecimalFromFraction(text) : Decimal::Parse(text, 0).ToDouble();
  return std::clamp(value, -largest, largest);
}

double CENumberLine::ParseTarget(const std::string& text) const {
  constexpr size_t maxLength = 7;  // with the minus, but without the point
  if (record.showFractions) return ParseFractionTarget(text);
  const size_t length = text.size() - std::ranges::count(text, '.');
  const bool isTooLong = !text.contains('/') && length > maxLength;
  return isTooLong ? 0 : Read(text);
}

double CENumberLine::ParseFractionTarget(const std::string& text) const {
  constexpr int largestUsable = 99;
  Fraction target(text);
  if (record.mixedFractions) target.ToMixed();  // its parts are smaller: 120/7 becomes 17 1/7
  const int largest = std::max({std::abs(target.Integer), std::abs(target.Numerator), target.Denominator});
  const bool isUsable = !target.HasErrorValue() && largest <= largestUsable;
  return isUsable ? Fraction::GetDecimalFromFraction(target) : 0;
}

void CENumberLine::ReadRecord() {
  const bool isLengthValid = record.numberOfSteps >= minLength && record.numberOfSteps <= maxLength;
  numberOfSteps = isLengthValid ? record.numberOfSteps : minLength;
  firstValue = Read(record.firstValue);
  step = Read(record.step);
  if (Rounded(step) == 0) step = 1;  // ValueToDivision divides by it
  minTarget = ParseTarget(record.minTargetValue);
  maxTarget = std::max(minTarget, ParseTarget(record.maxTargetValue));  // the record may only contain a minimum

  auto denominator = [](const std::string& text) { return std::clamp(Fraction(text).Denominator, 1, 10000); };
  stepDenominator = record.showFractions ? std::lcm(denominator(record.firstValue), denominator(record.step)) : 1;
  decimalPlaces = DecimalPlacesNeeded();
}

// Six places are always enough, because Rounded doesn't keep more.
int CENumberLine::DecimalPlacesNeeded() const {
  auto isExact = [](double value, int places) { return Rounded(value).Round(places) == Rounded(value); };
  int places = 0;
  while (!isExact(firstValue, places) || !isExact(step, places)) places++;
  return places;
}

// --- Building

std::string CENumberLine::LabelText(int division) const {
  const double value = DivisionToValue(division);
  if (record.showFractions) {
    const int numerator = std::clamp(std::round(value * stepDenominator), -1e9, 1e9);
    Fraction fraction(0, numerator, stepDenominator);
    return record.mixedFractions ? fraction.ToMixed() : fraction.ToString();
  }
  const bool isWhole = Rounded(value) == Rounded(value).Floor();
  return Page().ConceptCultureInfo().FormatNumber(Rounded(value), fmt::format("n{}", isWhole ? 0 : decimalPlaces));
}

// Returns true if there may be a long label. Those in the middle have as many decimal places as the step.
bool CENumberLine::NeedsVerticalLabels() const {
  constexpr size_t maxHorizontalLength = 2;
  if (record.showFractions) return false;
  auto isLong = [](const std::string& text) { return text.size() > maxHorizontalLength; };
  return isLong(fmt::format("{:g}", step)) || isLong(fmt::format("{:g}", firstValue)) ||
         isLong(LabelText(numberOfSteps));
}

// Returns how many digits a label can have without reaching its neighbour.
static int MaxLengthThatFits(int numberOfSteps) {
  if (numberOfSteps >= 11) return 2;
  if (numberOfSteps >= 6) return 3;
  return 4;
}

bool CENumberLine::IsLabelVertical(const std::string& text) const {
  if (!NeedsVerticalLabels()) return false;
  if (!record.hideLabels) return true;

  // At first, only the first, the last and the starting label are visible. They can only overlap if two of them are
  // neighbours.
  const bool hasNeighbours = StartingPosition() == 2 || numberOfSteps == 2 || StartingPosition() == numberOfSteps - 1;
  const int length = text.size() - std::ranges::count(text, ',') - std::ranges::count(text, '-');  // both are narrow
  return hasNeighbours && length > MaxLengthThatFits(numberOfSteps);
}

float CENumberLine::CreateLabels() {
  for (const Ref<SceneObject>& old : labels->Children()) Destroy(old);
  labelList.clear();
  labelsHeight = 0;

  float widest = 0;
  for (int division = 1; division <= numberOfSteps; division++) {
    const Ref<NumberLineLabel> newLabel = Instantiate<NumberLineLabel>(label, labels.Get());
    const std::string text = LabelText(division);
    newLabel->SetPlainText(text, record.showFractions, IsLabelVertical(text));
    labelList.push_back(newLabel);
    widest = std::max(widest, newLabel->object->Width());
    labelsHeight = std::max(labelsHeight, newLabel->object->Height());
  }
  return widest;
}

static constexpr float roomForLineEnds = 64;

void CENumberLine::BuildLabels() {
  const float widest = CreateLabels();
  const float gap = std::max(2.5f, 60.f - 3 * numberOfSteps);  // the more labels, the closer together
  const float maxWidth = Parent()->Width() / std::max(record.scaleX, 1.f);
  const float pitchThatFits = (maxWidth - roomForLineEnds) / (numberOfSteps + 1);
  pitch = std::clamp(pitchThatFits, 1.f, widest + gap);

  for (int division = 1; division <= numberOfSteps; division++) {
    SceneObject& placed = *labelList[division - 1]->object;
    const float height = record.showFractions ? labelsHeight : placed.Height();
    placed.SetLocalPosition({DivisionToX(division), -height / 2});
  }
}

// The size depends on the labels.
void CENumberLine::SizeElement() {
  line->object->SetWidth(pitch * (numberOfSteps + 1));
  float extraHeight = record.showFractions ? 30 : 0;
  if (NeedsVerticalLabels()) extraHeight = labelsHeight;
  object->SetSize({line->object->Width() + roomForLineEnds, DefaultHeight() + extraHeight});
  axis->SetLocalPosition({0, Height() / 2 - HeightAboveLine()});
}

void CENumberLine::BuildDivisions() {
  for (const Ref<SceneObject>& old : steps->Children()) Destroy(old);
  divisions.clear();
  for (int division = 0; division <= numberOfSteps + 1; division++) {
    const bool isLeftEnd = division == 0;
    const bool isRightEnd = division == numberOfSteps + 1;
    const Template& kind = isLeftEnd || isRightEnd ? endLineDivision : lineDivision;
    const Ref<Graphic> mark = Instantiate<Graphic>(kind, steps.Get());
    mark->object->SetLocalPosition({DivisionToX(division), 0});
    mark->object->SetRotation(isLeftEnd ? 180 : 0);
    divisions.push_back(mark);
  }
}

void CENumberLine::SetUpProperties() {
  ReadRecord();
  BuildLabels();
  SizeElement();
  BuildDivisions();
  SetDragEnabled(IsDraggable());
  Reset();
}

bool CENumberLine::IsAlwaysLabelled(int division) const {
  return division == 1 || division == numberOfSteps || division == StartingPosition();
}

void CENumberLine::SetLineAndStepColour(Color colour) {
  line->SetColor(colour);
  for (int division = 0; division < std::ssize(divisions); division++) {
    const bool isEnd = division == 0 || division > numberOfSteps;
    const bool isMiddle = 2 * division == numberOfSteps + 1;
    const bool isVisible = !record.hideDivisions || isEnd || isMiddle || IsAlwaysLabelled(division);
    divisions[division]->SetColor(colour.WithAlpha(isVisible));
  }
}

void CENumberLine::SetDragEnabled(bool on) {
  if (touchArea) touchArea->Get<PointerEvents>()->SetEnabled(on);
}

// --- The answer

std::optional<int> CENumberLine::DivisionAtCurrentValue() const {
  const int nearest = std::lround(ValueToDivision(currentValue));
  const bool isReachable = nearest >= 0 && nearest <= numberOfSteps;  // 0 is the left end of the line
  const bool isExact = Rounded(DivisionToValue(nearest)) == Rounded(currentValue);
  if (!isReachable || !isExact) return {};
  return nearest;
}

void CENumberLine::Reset() {
  hasJustCheckedAnswer = false;
  currentValue = DivisionToValue(StartingPosition());
  UpdateLabels();
}

void CENumberLine::Grade() {
  if (Ungraded() || markedCorrect) return;
  Page().FocusElement(*this);
  hasJustCheckedAnswer = true;
  UpdateLabels();

  const Decimal answer = Rounded(currentValue);
  const bool isCorrect = Rounded(minTarget) <= answer && answer <= Rounded(maxTarget);
  if (isCorrect) Page().MarkCorrect(*this);
  else Page().MarkIncorrect(*this);
}
