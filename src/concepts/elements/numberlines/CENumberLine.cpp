#include "concepts/elements/numberlines/CENumberLine.h"

#include <numeric>

#include "concepts/scrolling/Fraction.h"
#include "concepts/scrolling/ScrollingConceptManager.h"
#include "core/colours/BrandColor.h"
#include "core/helpers/StringExtensions.h"
#include "engine/values/Decimal.h"

COMPONENT(NumberLineLabel)
COMPONENT(CENumberLine)

void NumberLineLabel::SetPlainText(const std::string& text, bool isFraction, bool isVertical) {
  constexpr float least = 45;
  plainText = text;
  label->SetText(ScrollingConceptManager::FormatAsLatex(text));
  label->SetFontSize(isFraction ? 24 : 30);
  const Vec2 wanted = label->PreferredSize();
  const Vec2 size(std::max(least, wanted.x + 10), isFraction ? std::max(least, wanted.y + 10) : least);
  label->object->SetSize(size);
  label->object->SetRotation(isVertical ? 90 : 0);
  object->SetSize(isVertical ? Vec2(size.y, size.x) : size);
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
  double value = text.contains('/') ? Fraction::GetDecimalFromFraction(text) : Decimal::Parse(text, 0).ToDouble();
  return std::clamp(value, -largest, largest);
}

// Returns 0 if the number has too many digits to fit on the line.
double CENumberLine::ParseTarget(const std::string& text) const {
  if (!record.showFractions)
    return !text.contains('/') && text.size() - std::ranges::count(text, '.') > 7 ? 0 : Read(text);
  Fraction target(text);
  if (record.mixedFractions) target.ToMixed();
  const int largest = std::max({std::abs(target.Integer), std::abs(target.Numerator), target.Denominator});
  return target.HasErrorValue() || largest > 99 ? 0 : Fraction::GetDecimalFromFraction(target);
}

void CENumberLine::ReadRecord() {
  numberOfSteps = record.numberOfSteps > maxLength ? minLength : std::max(record.numberOfSteps, minLength);
  firstValue = Read(record.firstValue);
  step = Rounded(Read(record.step)) == 0 ? 1 : Read(record.step);
  minTarget = ParseTarget(record.minTargetValue);
  maxTarget = ParseTarget(record.maxTargetValue);
  if (!record.showFractions) maxTarget = std::max(minTarget, maxTarget);

  auto denominator = [](const std::string& text) { return std::clamp(Fraction(text).Denominator, 1, 10000); };
  stepDenominator = record.showFractions ? std::lcm(denominator(record.firstValue), denominator(record.step)) : 1;
  auto isExact = [this](double value) { return Rounded(value).Round(decimalPlaces) == Rounded(value); };
  for (decimalPlaces = 0; !isExact(firstValue) || !isExact(step);) decimalPlaces++;
}

// --- Building

std::string CENumberLine::LabelText(int division) const {
  const double value = DivisionToValue(division);
  if (record.showFractions) {
    Fraction fraction(0, int(std::clamp(std::round(value * stepDenominator), -1e9, 1e9)), stepDenominator);
    return record.mixedFractions ? fraction.ToMixed() : fraction.ToString();
  }
  const bool isWhole = Rounded(value) == Rounded(value).Floor();
  return Page().ConceptCultureInfo().FormatNumber(Rounded(value), fmt::format("n{}", isWhole ? 0 : decimalPlaces));
}

bool CENumberLine::NeedsVerticalLabels() const {
  auto isLong = [](const std::string& text) { return text.size() > 2; };
  return !record.showFractions && (isLong(fmt::format("{:g}", step)) || isLong(fmt::format("{:g}", firstValue)) ||
                                   isLong(LabelText(numberOfSteps)));
}

bool CENumberLine::IsLabelVertical(const std::string& text) const {
  if (!NeedsVerticalLabels()) return false;
  if (!record.hideLabels) return true;
  // If most labels are hidden, only neighbouring ones can overlap.
  const int n = numberOfSteps, length = text.size() - std::ranges::count(text, ',') - std::ranges::count(text, '-');
  const bool hasNeighbours = StartingPosition() == 2 || n == 2 || StartingPosition() == n - 1;
  return hasNeighbours && (length > 4 || (length == 4 && n >= 6) || (length == 3 && n >= 11));
}

void CENumberLine::BuildLabels() {
  constexpr float endRoom = 64;
  for (const Ref<SceneObject>& old : labels->Children()) Destroy(old);
  labelList.clear();
  float widest = 0;
  labelsHeight = 0;
  for (int k = 1; k <= numberOfSteps; k++) {
    Ref<NumberLineLabel> made = labelList.emplace_back(Instantiate<NumberLineLabel>(label, labels.Get()));
    const std::string text = LabelText(k);
    made->SetPlainText(text, record.showFractions, IsLabelVertical(text));
    widest = std::max(widest, made->object->Width());
    labelsHeight = std::max(labelsHeight, made->object->Height());
  }
  const float spacing = std::max(2.5f, 60.f - 3 * numberOfSteps);
  pitch = std::clamp((Parent()->Width() / std::max(record.scaleX, 1.f) - endRoom) / (numberOfSteps + 1), 1.f,
                     widest + spacing);
  for (int k = 1; k <= numberOfSteps; k++) {
    SceneObject& placed = *labelList[k - 1]->object;
    placed.SetLocalPosition({DivisionToX(k), record.showFractions ? -labelsHeight / 2 : -placed.Height() / 2});
  }
  line->object->SetWidth(pitch * (numberOfSteps + 1));
  const float extra = NeedsVerticalLabels() ? labelsHeight : record.showFractions ? 30 : 0;
  object->SetSize({line->object->Width() + endRoom, DefaultHeight() + extra});
  axis->SetLocalPosition({0, Height() / 2 - HeightAboveLine()});
}

void CENumberLine::BuildDivisions() {
  for (const Ref<SceneObject>& old : steps->Children()) Destroy(old);
  divisions.clear();
  for (int k = 0; k <= numberOfSteps + 1; k++) {
    const bool isEnd = k == 0 || k > numberOfSteps;
    Ref<Graphic> made = Instantiate<Graphic>(isEnd ? endLineDivision : lineDivision, steps.Get());
    made->object->SetLocalPosition({DivisionToX(k), 0});
    made->object->SetRotation(k == 0 ? 180 : 0);
    divisions.push_back(made);
  }
}

void CENumberLine::SetUpProperties() {
  ReadRecord();
  BuildLabels();
  BuildDivisions();
  SetDragEnabled(IsDraggable());
  Reset();
}

bool CENumberLine::IsAlwaysLabelled(int division) const {
  return division == 1 || division == numberOfSteps || division == StartingPosition();
}

void CENumberLine::SetLineAndStepColour(Color colour) {
  line->SetColor(colour);
  for (int k = 0; k < std::ssize(divisions); k++) {
    const bool stays = k == 0 || k > numberOfSteps || IsAlwaysLabelled(k) || 2 * k == numberOfSteps + 1;
    divisions[k]->SetColor(colour.WithAlpha(stays || !record.hideDivisions));
  }
}

void CENumberLine::SetDragEnabled(bool on) {
  if (touchArea) touchArea->Get<PointerEvents>()->SetEnabled(on);
}

// --- The answer

std::optional<int> CENumberLine::DivisionAtCurrentValue() const {
  for (int k = 0; k <= numberOfSteps; k++) {
    if (Rounded(DivisionToValue(k)) == Rounded(currentValue)) return k;
  }
  return {};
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
  if (Rounded(minTarget) <= answer && answer <= Rounded(maxTarget)) Page().MarkCorrect(*this);
  else Page().MarkIncorrect(*this);
}
