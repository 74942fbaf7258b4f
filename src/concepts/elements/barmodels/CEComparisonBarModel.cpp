// Two or three bars, the longest on top. Labels for the sum or for a whole bar are next to the bars, all others below.
#include "concepts/elements/barmodels/CEBarModel.h"
#include "concepts/scrolling/Kinds.h"
#include "core/helpers/ListQueries.h"

class CEComparisonBarModel : public CEBarModel {
 public:
  std::string Type() const override { return ConceptConstants::elementComparisonBarModel; }

 private:
  static constexpr float maxWidth = 1000, barHeight = 70, barPitch = 74;
  static constexpr float maxWidthWithSideLabels = 800;
  static constexpr float sideLabelExtent = 150;  // space taken up by a label next to the bars
  static constexpr float endGap = 2;             // bars and labels end a little early, so that labels don't touch
  static constexpr char standardBar[] = "100,0,0,light purple,,1,0,0";
  static constexpr char standardLabel[] = "50,0,0,,1,0,0,0";

  std::vector<Ref<BarModelBar>> bars;
  float wholeValue = 0;

  Rect Build() override;
  void BuildBars();
  void ArrangeBars(float maxLength);
  float LengthOf(float value, float maxLength) const;
  float LeftEndOf(const Fields& label) const;  // for a label below the bars
  float BottomOfBars() const { return -barPitch * (bars.size() - 1) - barHeight; }
  void UseStandardData();
  void BuildLabels(const std::vector<Fields>& rows, float maxLength, float barLabelExtent);
  // Each label is for the sum of all bars, for one bar, or below the bars.
  bool IsWhole(const Fields& label) const { return NearlyEqual(label.Number(LabelField::value), wholeValue); }
  std::optional<int> BarIndexForLabel(const Fields& label) const;
  bool IsBelow(const Fields& label) const { return !IsWhole(label) && !BarIndexForLabel(label); }
};
COMPONENT(CEComparisonBarModel)
ELEMENT_KIND("comparisonBarModel", "concepts/CEComparisonBarModel")

void CEComparisonBarModel::BuildBars() {
  std::vector<Fields> rows;
  for (const std::string& text : record.barData) rows.emplace_back(text, standardBar);
  rows = ListQuery::OrderBy(rows, [](const Fields& row) { return -row.Number(BarField::value); });

  bars.clear();
  wholeValue = 0;
  for (const Fields& row : rows) {
    const Ref<BarModelBar> bar = Add<BarModelBar>(barTemplate, row, BarField::customLabel);
    bars.push_back(bar);
    bar->currentValue = std::max(bar->currentValue, BarModel::minValue);
    bar->showing = row.Flag(BarField::isShowing);
    bar->SetColorByName(row.texts[BarField::colour]);
    bar->numberOfParts = std::clamp<float>(row.Number(BarField::partCount), 1, BarModelBar::maxNumberOfParts);
    wholeValue += bar->currentValue;
  }
}

// The first bar is the longest, so the others are drawn in proportion to it.
float CEComparisonBarModel::LengthOf(float value, float maxLength) const {
  return std::clamp(maxLength * value / bars[0]->currentValue - endGap, 1.f, maxLength);
}

// A start point of 0 is the left edge, 1 is the end of the second bar, and 2 is the end of the third.
float CEComparisonBarModel::LeftEndOf(const Fields& label) const {
  const size_t startPoint = std::clamp<float>(label.Number(LabelField::startPoint), 0, bars.size() - 1);
  return startPoint ? bars[startPoint]->object->Width() + endGap : 0;
}

void CEComparisonBarModel::ArrangeBars(float maxLength) {
  for (size_t i = 0; i < bars.size(); i++) {
    bars[i]->SetSize({LengthOf(bars[i]->currentValue, maxLength), barHeight}, bars[i]->numberOfParts);
    bars[i]->object->SetLocalPosition({0, -barPitch * i - barHeight / 2});
  }
}

// Labels don't say which bar they are for, so this looks for the bar with the same value. If there are several, it
// returns the lowest.
std::optional<int> CEComparisonBarModel::BarIndexForLabel(const Fields& label) const {
  const bool isForOneBar = label.Flag(LabelField::isForOneBar) && !IsWhole(label);
  if (!isForOneBar) return {};
  for (int i = std::ssize(bars) - 1; i >= 0; i--) {
    if (NearlyEqual(label.Number(LabelField::value), bars[i]->currentValue)) return i;
  }
  return {};
}

void CEComparisonBarModel::UseStandardData() {
  record.barData = {standardBar, "50,0,0,green,,1,0,0"};
  if (record.labelData.empty()) record.labelData = {standardLabel};
}

// The top left corner of the first bar is at the origin.
Rect CEComparisonBarModel::Build() {
  if (record.barData.empty()) UseStandardData();
  BuildBars();
  std::vector<Fields> labelRows;
  for (const std::string& text : record.labelData) labelRows.emplace_back(text, standardLabel);

  // Labels for one bar are right next to it, and labels for the sum are next to those.
  const bool hasBarLabels = std::ranges::any_of(labelRows, [&](auto& row) { return bool(BarIndexForLabel(row)); });
  const bool hasWholeLabels = std::ranges::any_of(labelRows, [&](auto& row) { return IsWhole(row); });
  const bool hasLabelsBelow = std::ranges::any_of(labelRows, [&](auto& row) { return IsBelow(row); });
  const float barLabelExtent = hasBarLabels ? sideLabelExtent : 0;
  const float sideExtent = barLabelExtent + (hasWholeLabels ? sideLabelExtent : 0);
  const float maxLength = sideExtent > 0 ? maxWidthWithSideLabels : maxWidth;
  ArrangeBars(maxLength);
  BuildLabels(labelRows, maxLength, barLabelExtent);

  const bool areSideLabelsOnRight = record.wholeLabelsAfterModel;
  const float left = areSideLabelsOnRight ? 0 : -sideExtent;
  const float right = maxLength + (areSideLabelsOnRight ? sideExtent : 0);
  const float bottom = BottomOfBars() - (hasLabelsBelow ? labelExtent : 0);
  return Rect::FromEdges(left, bottom, right, 0);
}

void CEComparisonBarModel::BuildLabels(const std::vector<Fields>& rows, float maxLength, float barLabelExtent) {
  const bool areSideLabelsOnRight = record.wholeLabelsAfterModel;
  const Vec2 outwards(areSideLabelsOnRight ? 1 : -1, 0);
  const float edge = areSideLabelsOnRight ? maxLength : 0;
  const float bottom = BottomOfBars();

  for (const Fields& row : rows) {
    const Ref<BarModelLabel> label = Add<BarModelLabel>(labelTemplate, row, LabelField::customLabel);
    label->bracket->object->SetActive(row.Flag(LabelField::hasBracket) || IsBelow(row));
    if (IsBelow(row)) {
      const float left = LeftEndOf(row);
      const float right = left + LengthOf(label->currentValue, maxLength);
      label->Span({left, bottom}, {right, bottom}, {0, -1});
    } else if (const std::optional<int> barIndex = BarIndexForLabel(row)) {  // next to its bar
      const float top = -barPitch * *barIndex;
      label->Span({edge, top}, {edge, top - barHeight}, outwards);
    } else {  // for the sum, next to all bars
      const float x = edge + outwards.x * barLabelExtent;
      label->Span({x, 0}, {x, bottom}, outwards);
    }
  }
}
