// A single bar divided into parts. The label for the whole bar is above it, and those for sections of it are below.
#include "concepts/elements/barmodels/CEBarModel.h"
#include "concepts/scrolling/Kinds.h"
#include "core/helpers/ListQueries.h"

class CEPartWholeBarModel : public CEBarModel {
 public:
  std::string Type() const override { return ConceptConstants::elementPartWholeBarModel; }

 private:
  static constexpr float maxWidth = 1000, partPadding = 4, partHeight = 84;

  std::vector<Ref<BarModelPart>> parts;
  float totalValue = 0;

  Rect Build() override;
  float BuildParts();  // returns the length of the bar, which starts at x = 0
  float WidthOf(float value) const { return totalValue > 0 ? value / totalValue * maxWidth : 0; }
  std::pair<float, float> LabelRange(float value, float startPoint) const;
};
COMPONENT(CEPartWholeBarModel)
ELEMENT_KIND("partWholeBarModel", "concepts/CEPartWholeBarModel")

float CEPartWholeBarModel::BuildParts() {
  parts.clear();
  totalValue = 0;
  for (const std::string& text : record.partData) {
    const Fields row(text, "100,0,0,light purple,,0,0");
    Ref<BarModelPart> part = parts.emplace_back(Add<BarModelPart>(barTemplate, row, 4));
    part->currentValue = std::max(part->currentValue, BarModel::minValue);
    part->showing = row.Flag(1);
    part->SetColorByName(row.texts[3]);
    totalValue += part->currentValue;
  }
  float x = 0;
  for (const Ref<BarModelPart>& part : parts) {
    part->SetSize({WidthOf(part->currentValue), partHeight});
    part->object->SetLocalPosition({x, 0});
    x += part->object->Width() + partPadding;
  }
  // Draws narrow parts last, because their captions overlap the neighbouring parts.
  for (const auto& part : ListQuery::OrderBy(parts, [](const auto& one) { return -one->currentValue; }))
    part->object->SetAsLastSibling();
  return std::max(x - partPadding, maxWidth);
}

// Returns where a stretch of the bar begins and ends, including the gaps inside it. `startPoint` is counted in parts:
// 1.5 is halfway through the second.
std::pair<float, float> CEPartWholeBarModel::LabelRange(float value, float startPoint) const {
  float left = std::clamp(WidthOf(value), 1.f, maxWidth);
  if (parts.empty()) return {0, left};
  startPoint = std::clamp(startPoint, 0.f, parts.size() - 0.05f);
  size_t index = startPoint;
  auto endOf = [&](size_t part) { return parts[part]->object->LocalPosition().x + parts[part]->object->Width(); };
  const float from = endOf(index) - (index + 1 - startPoint) * parts[index]->object->Width();
  float to = from + left;
  for (; index + 1 < parts.size() && to > endOf(index) + 1; index++) to += partPadding;
  return {from, to};
}

Rect CEPartWholeBarModel::Build() {
  const float barLength = BuildParts(), edge = partHeight / 2;
  float above = 0, below = 0;
  for (const std::string& text : record.labelData) {
    const Fields row(text, "50,0,0,,0,0");
    Ref<BarModelLabel> label = Add<BarModelLabel>(labelTemplate, row, 3);
    if (NearlyEqual(label->currentValue, totalValue)) {
      label->Span({0, edge}, {barLength, edge}, {0, 1});
      above = labelExtent;
    } else {
      auto [from, to] = LabelRange(label->currentValue, row.Number(1));
      label->Span({from, -edge}, {to, -edge}, {0, -1});
      below = labelExtent;
    }
  }
  return Rect::FromEdges(-partPadding, -edge - below, barLength + partPadding, edge + above);
}
