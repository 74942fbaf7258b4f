// A picker wheel: a mask over a list of rows, which shows the row named "Selected".
#include "concepts/paged/elements/ConceptElement.h"
#include "concepts/paged/elements/ElementSizes.h"
#include "core/BuildSettings.h"
#include "core/colours/BrandColor.h"
#include "engine/text/Text.h"
#include "engine/ui/Layout.h"
#include "engine/values/Chars.h"
#include "engine/values/Random.h"

Color paged::WheelColour(const std::string& shade) {
  const auto& coloursByProduct = BrandColor::pickerWheelColours;
  auto colours = coloursByProduct.find(BuildSettings::Instance->productId);
  if (colours == coloursByProduct.end()) colours = coloursByProduct.begin();
  return colours->second.at(shade);
}

void ConceptElement::ApplyWheelColours() {
  object->Get<Graphic>()->SetColor(paged::WheelColour("medium"));
  for (const Ref<Graphic>& graphic : object->Find("Mask")->GetAllInSubtree<Graphic>(true)) {
    const bool isBackground = graphic->object->name == "Mask";
    graphic->SetColor(paged::WheelColour(isBackground ? "light" : "dark"));
  }
}

static std::vector<std::string> ShuffledOptions(std::vector<std::string> options,
                                                const std::vector<std::string>& more) {
  options.insert(options.end(), more.begin(), more.end());
  Random::Shuffle(options);
  return options;
}

void ConceptElement::SetOptions(const std::string& right, const std::string& wrong) {
  rightOptions = Chars::Split(right, "|");
  wrongOptions = Chars::Split(wrong, "|");
  const Ref<SceneObject> unanswered = object->Find("Mask/List/Selected");
  bool goesAbove = false;  // alternates, so that the unanswered row ends up in the middle
  for (const std::string& option : ShuffledOptions(rightOptions, wrongOptions)) {
    const Ref<SceneObject> row = Duplicate(*unanswered);
    row->name = "Unselected";
    row->Get<Text>()->SetText(option);
    if (goesAbove) row->SetAsFirstSibling();
    goesAbove = !goesAbove;
  }
}

void ConceptElement::FitWheelToOptions() {
  const std::vector<Ref<Text>> rows = object->GetAllInSubtree<Text>(true);
  float widest = 0;
  for (const Ref<Text>& row : rows) widest = std::max(widest, row->PreferredSize().x);
  object->SetSize(paged::WheelSize(widest, fontSize));
  for (const Ref<Text>& row : rows) row->object->SetHeight(object->Height());
}

void ConceptElement::ScrollToSelectedRow() {
  const Ref<SceneObject> list = object->Find("Mask/List");
  LayoutNow(*list);
  for (const Ref<SceneObject>& row : list->Children()) {
    const bool isSelected = row->name == "Selected";
    if (isSelected) list->SetLocalPosition({list->LocalPosition().x, -row->LocalPosition().y});
  }
}

const std::vector<std::string>& ConceptElement::GetOptions() {
  if (modalOptions.empty()) modalOptions = ShuffledOptions(rightOptions, wrongOptions);
  return modalOptions;
}

std::string ConceptElement::SelectedOption() const {
  const Ref<SceneObject> row = object->Find("Mask/List/Selected");
  return row ? row->Get<Text>()->GetText() : "";
}

void ConceptElement::ScrollTo(const std::string& value) {
  if (value.empty()) return;
  for (const Ref<Text>& row : object->GetAllInSubtree<Text>(true)) {
    const bool isSelected = row->GetText() == value;
    row->object->name = isSelected ? "Selected" : "Unselected";
  }
  ScrollToSelectedRow();
}

void ConceptElement::Choose(const std::string& option) {
  ScrollTo(option);
  if (std::ranges::count(rightOptions, option)) Answer(/*isCorrect=*/true);
  else if (std::ranges::count(wrongOptions, option)) Answer(/*isCorrect=*/false);
}
