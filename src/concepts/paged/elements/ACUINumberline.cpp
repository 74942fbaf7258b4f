#include "concepts/paged/elements/ACUINumberline.h"

#include "concepts/paged/TagLists.h"
#include "concepts/paged/elements/ElementSizes.h"
#include "core/colours/BrandColor.h"
#include "core/helpers/StringExtensions.h"
#include "engine/assets/Catalogue.h"
#include "engine/ui/Groups.h"

COMPONENT(ACUINumberline)

void ACUINumberline::SetLabel(const std::string& text) {
  static const Pattern written(R"((\d*?) *(\d+)/(\d+))");
  const auto parts = written.Find(text);
  label->SetText(text);
  label->object->SetActive(!parts);
  fraction->SetActive(bool(parts));
  if (!parts) return;
  fractionIntegerLabel->SetText((*parts)[1]);
  fractionNumeratorLabel->SetText((*parts)[2]);
  fractionDenominatorLabel->SetText((*parts)[3]);
  if (!(*parts)[1].empty()) fraction->SetScale(0.8f);
}

std::string ACUINumberline::Number() const { return Chars::Trim(label->GetText()); }

void ACUINumberline::OnPointerDown(const PointerEvent&) { parent->OnNumberTapped(Number()); }

// --- The element

// With ten numbers or more, rows start at 1, 11, 21 …, with blank cells before the first number. The limit is 21 cells.
static std::vector<std::string> LabelsOfRange(int64_t min, int64_t max) {
  const int64_t start = max - min + 1 < 10 ? min : 10 * int64_t(std::floor((min - 1) / 10.0)) + 1;
  std::vector<std::string> labels;
  for (int64_t n = start; n <= std::max(min, std::min(max, start + 20)); ++n)
    labels.push_back(n < min ? "" : std::to_string(n));
  return labels;
}

void ConceptElement::SetRange(int min, int max, const std::string& overrideNumbers) {
  const std::string listed = overrideNumbers.substr(0, overrideNumbers.find('|'));
  const bool isRange = Chars::IsBlank(listed);
  const std::vector<std::string> labels = isRange ? LabelsOfRange(min, max) : Chars::Split(listed, ",");
  for (const std::string& label : labels) AddTile(label);

  const int64_t count = isRange ? int64_t(max) - min + 1 : int64_t(labels.size());
  const int wanted = ParseInt(overrideNumbers.substr(overrideNumbers.rfind('|') + 1));
  const auto grid = object->Get<Grid>();
  grid->SetColumns(wanted > 0 ? wanted : int(std::clamp<int64_t>(count, 1, 10)));
  grid->SetGap({paged::tileGap, paged::tileGap});
}

void ConceptElement::SetTileWidth(float width) { object->Get<Grid>()->SetCellSize({width, paged::tileSide}); }

void ConceptElement::AddTile(const std::string& label) {
  if (label.empty()) return void(SceneObject::Create("Blank", object.Get()));
  const auto tile = Instantiate<ACUINumberline>(tileTemplate, object.Get());
  tile->parent = this;
  tile->SetLabel(label);
}

static std::vector<std::string> UniqueNumbers(const std::string& list) {
  std::vector<std::string> numbers = paged::SplitList(list, ",");
  std::ranges::sort(numbers);
  numbers.erase(std::ranges::unique(numbers).begin(), numbers.end());
  return numbers;
}

void ConceptElement::SetCorrectNumbers(const std::string& list) { correctNumbers = UniqueNumbers(list); }

// Each colour has its own pattern, for children who can't tell the colours apart.
static Picture PatternOfColour(const std::string& key) {
  const auto& colours = BrandColor::numberlineColors;
  const auto found = std::ranges::find(colours, key, &std::pair<std::string, Color>::first);
  const std::string name = "pattern" + std::to_string(found - colours.begin() + 1);
  return found != colours.end() && Assets::Has(Assets::Kind::Picture, name) ? Assets::LoadPicture(name) : Picture();
}

void ConceptElement::UpdateNumberColors(std::optional<std::string> preselect, std::optional<std::string> highlight) {
  if (preselect) preselectedNumbers = UniqueNumbers(*preselect);
  if (highlight) highlightedNumbers = UniqueNumbers(*highlight);
  auto colour = [](const std::string& key) {
    const Color* found = BrandColor::numberlineColors.Find(key);
    return found ? *found : Color();
  };
  for (const Ref<ACUINumberline>& tile : object->GetAllInSubtree<ACUINumberline>(true)) {
    const bool isMarked = std::ranges::count(preselectedNumbers, tile->Number());
    const bool isFound = std::ranges::count(highlightedNumbers, tile->Number());
    tile->left->SetColor(colour(isMarked ? preselectColor : isFound ? correctColor : ""));
    tile->right->SetColor(colour(isFound ? correctColor : isMarked ? preselectColor : ""));
    tile->pattern->SetPicture(PatternOfColour(isMarked ? preselectColor : correctColor));
    tile->pattern->SetEnabled(bool(tile->pattern->GetPicture()));
  }
  if (highlight && highlightedNumbers.size() == correctNumbers.size()) Answer(true);
}

void ConceptElement::OnNumberTapped(const std::string& number) {
  if (!std::ranges::count(correctNumbers, number)) return Answer(false);
  if (std::ranges::count(highlightedNumbers, number)) return;
  UpdateNumberColors({}, Chars::Join(highlightedNumbers, ",") + "," + number);
}
