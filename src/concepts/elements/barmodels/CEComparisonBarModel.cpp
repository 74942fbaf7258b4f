// Two or three bars, the longest on top. Labels for the sum or for a whole bar are next to the bars, all others below.
#include "concepts/elements/barmodels/CEBarModel.h"
#include "concepts/scrolling/Kinds.h"
#include "core/helpers/ListQueries.h"

class CEComparisonBarModel : public CEBarModel {
 public:
  std::string Type() const override { return ConceptConstants::elementComparisonBarModel; }

 private:
  static constexpr float maxWidth = 1000, maxWidthWithWholeLabels = 800, barHeight = 70, barPitch = 74;
  static constexpr float sideLabelExtent = 150;  // space taken up by a label next to the bars

  std::vector<Ref<BarModelBar>> bars;
  float wholeValue = 0;

  Rect Build() override;
  void BuildBars();
  std::optional<int> BarIndexForLabel(const Fields& label) const;
  bool IsWhole(const Fields& label) const { return NearlyEqual(label.Number(0), wholeValue); }
};
COMPONENT(CEComparisonBarModel)
ELEMENT_KIND("comparisonBarModel", "concepts/CEComparisonBarModel")

void CEComparisonBarModel::BuildBars() {
  std::vector<Fields> rows;
  for (const std::string& text : record.barData) rows.emplace_back(text, "100,0,0,light purple,,1,0,0");
  rows = ListQuery::OrderBy(rows, [](const Fields& row) { return -row.Number(0); });
  bars.clear();
  wholeValue = 0;
  for (const Fields& row : rows) {
    Ref<BarModelBar> bar = bars.emplace_back(Add<BarModelBar>(barTemplate, row, 4));
    bar->currentValue = std::max(bar->currentValue, BarModel::minValue);
    bar->showing = row.Flag(1);
    bar->SetColorByName(row.texts[3]);
    bar->numberOfParts = std::clamp<float>(row.Number(5), 1, BarModelBar::maxNumberOfParts);
    wholeValue += bar->currentValue;
  }
}

std::optional<int> CEComparisonBarModel::BarIndexForLabel(const Fields& label) const {
  for (int i = std::ssize(bars) - 1; i >= 0 && label.Flag(5) && !IsWhole(label); i--) {
    if (NearlyEqual(label.Number(0), bars[i]->currentValue)) return i;
  }
  return {};
}

// The top left corner of the first bar is at the origin.
Rect CEComparisonBarModel::Build() {
  const std::string standardLabel = "50,0,0,,1,0,0,0";
  if (record.barData.empty()) {
    record.barData = {"100,0,0,light purple,,1,0,0", "50,0,0,green,,1,0,0"};
    if (record.labelData.empty()) record.labelData = {standardLabel};
  }
  BuildBars();
  std::vector<Fields> rows;
  for (const std::string& text : record.labelData) rows.emplace_back(text, standardLabel);
  const float barLabels =
      std::ranges::any_of(rows, [&](auto& row) { return bool(BarIndexForLabel(row)); }) ? sideLabelExtent : 0;
  const float beside =
      barLabels + (std::ranges::any_of(rows, [&](auto& row) { return IsWhole(row); }) ? sideLabelExtent : 0);
  const float length = beside > 0 ? maxWidthWithWholeLabels : maxWidth,
              bottom = -barPitch * (bars.size() - 1) - barHeight;
  auto widthOf = [&](float value) { return std::clamp(length * value / bars[0]->currentValue - 2, 1.f, length); };
  for (size_t i = 0; i < bars.size(); i++) {
    bars[i]->SetSize({widthOf(bars[i]->currentValue), barHeight}, bars[i]->numberOfParts);
    bars[i]->object->SetLocalPosition({0, -barPitch * i - barHeight / 2});
  }

  const bool after = record.wholeLabelsAfterModel;
  const Vec2 outwards(after ? 1 : -1, 0);
  const float edge = after ? length : 0;
  float below = 0;
  for (const Fields& row : rows) {
    Ref<BarModelLabel> label = Add<BarModelLabel>(labelTemplate, row, 3);
    const std::optional<int> bar = BarIndexForLabel(row);
    label->bracket->object->SetActive(row.Flag(4) || !(bar || IsWhole(row)));
    if (IsWhole(row)) {
      const float x = edge + outwards.x * barLabels;
      label->Span({x, 0}, {x, bottom}, outwards);
    } else if (bar) {
      label->Span({edge, -barPitch * *bar}, {edge, -barPitch * *bar - barHeight}, outwards);
    } else {
      // A start point of 0 is the left edge, 1 is the end of the second bar, and 2 is the end of the third.
      const size_t startPoint = std::clamp<float>(row.Number(1), 0, bars.size() - 1);
      const float from = startPoint ? bars[startPoint]->object->Width() + 2 : 0;
      label->Span({from, bottom}, {from + widthOf(label->currentValue), bottom}, {0, -1});
      below = labelExtent;
    }
  }
  return Rect::FromEdges(after ? 0 : -beside, bottom - below, length + (after ? beside : 0), 0);
}
