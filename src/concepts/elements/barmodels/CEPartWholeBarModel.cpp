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
  void BuildParts();
  float ArrangeParts();  // returns the length of the bar, which starts at x = 0
  float WidthOf(float value) const { return totalValue > 0 ? value / totalValue * maxWidth : 0; }
  std::pair<float, float> LabelRange(float value, float startPoint) const;
};
COMPONENT(CEPartWholeBarModel)
ELEMENT_KIND("partWholeBarModel", "concepts/CEPartWholeBarModel")

void CEPartWholeBarModel::BuildParts() {
  parts.clear();
  totalValue = 0;
  for (const std::string& text : record.partData) {
    const Fields row(text, "100,0,0,light purple,,0,0");
    const Ref<BarModelPart> part = Add<BarModelPart>(barTemplate, row, BarField::customLabel);
    parts.push_back(part);
    part->currentValue = std::max(part->currentValue, BarModel::minValue);
    part->showing = row.Flag(BarField::isShowing);
    part->SetColorByName(row.texts[BarField::colour]);
    totalValue += part->currentValue;
  }
}

float CEPartWholeBarModel::ArrangeParts() {
  float x = 0;
  for (const Ref<BarModelPart>& part : parts) {
    part->SetSize({WidthOf(part->currentValue), partHeight});
    part->object->SetLocalPosition({x, 0});
    x += part->object->Width() + partPadding;
  }

  // Draws narrow parts last, because their captions overlap the neighbouring parts.
  const auto widestFirst = ListQuery::OrderBy(parts, [](const auto& part) { return -part->currentValue; });
  for (const Ref<BarModelPart>& part : widestFirst) part->object->SetAsLastSibling();
  return std::max(x - partPadding, maxWidth);  // the record may not have any parts
}

// Returns where a stretch of the bar begins and ends, including the gaps inside it. `startPoint` is counted in parts:
// 1.5 is halfway through the second.
std::pair<float, float> CEPartWholeBarModel::LabelRange(float value, float startPoint) const {
  const float length = std::clamp(WidthOf(value), 1.f, maxWidth);
  if (parts.empty()) return {0, length};

  auto widthOfPart = [&](size_t index) { return parts[index]->object->Width(); };
  auto endOfPart = [&](size_t index) { return parts[index]->object->LocalPosition().x + widthOfPart(index); };
  constexpr float beforeEnd = 0.05f;  // keeps the start inside the last part
  startPoint = std::clamp(startPoint, 0.f, parts.size() - beforeEnd);
  size_t index = startPoint;
  const float fractionToItsEnd = index + 1 - startPoint;
  const float from = endOfPart(index) - fractionToItsEnd * widthOfPart(index);

  // `length` doesn't include the gaps, so add one for each part whose end the label passes.
  constexpr float rounding = 1;
  float to = from + length;
  while (index + 1 < parts.size() && to > endOfPart(index) + rounding) {
    to += partPadding;
    index++;
  }
  return {from, to};
}

Rect CEPartWholeBarModel::Build() {
  BuildParts();
  const float barLength = ArrangeParts();
  const float edge = partHeight / 2;

  float extentAbove = 0, extentBelow = 0;
  for (const std::string& text : record.labelData) {
    const Fields row(text, "50,0,0,,0,0");
    const Ref<BarModelLabel> label = Add<BarModelLabel>(labelTemplate, row, LabelField::customLabel);
    const bool isForWholeBar = NearlyEqual(label->currentValue, totalValue);
    if (isForWholeBar) {
      label->Span({0, edge}, {barLength, edge}, {0, 1});
      extentAbove = labelExtent;
    } else {
      const auto [from, to] = LabelRange(label->currentValue, row.Number(LabelField::startPoint));
      label->Span({from, -edge}, {to, -edge}, {0, -1});
      extentBelow = labelExtent;
    }
  }
  return Rect::FromEdges(-partPadding, -edge - extentBelow, barLength + partPadding, edge + extentAbove);
}
