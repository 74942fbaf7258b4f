#include "concepts/paged/elements/ACUINumberline.h"

#include "concepts/paged/TagLists.h"
#include "concepts/paged/elements/ElementSizes.h"
#include "core/colours/BrandColor.h"
#include "core/helpers/StringExtensions.h"
#include "engine/assets/Catalogue.h"
#include "engine/ui/Groups.h"

COMPONENT(ACUINumberline)

void ACUINumberline::SetLabel(const std::string& text) {
  static const Pattern fractionPattern(R"((\d*?) *(\d+)/(\d+))");
  const auto match = fractionPattern.Find(text);
  label->SetText(text);
  label->object->SetActive(!match);
  fraction->SetActive(bool(match));
  if (!match) return;

  const std::string whole = (*match)[1];
  fractionIntegerLabel->SetText(whole);
  fractionNumeratorLabel->SetText((*match)[2]);
  fractionDenominatorLabel->SetText((*match)[3]);
  const bool isMixed = !whole.empty();
  if (isMixed) fraction->SetScale(0.8f);
}

std::string ACUINumberline::Number() const { return Chars::Trim(label->GetText()); }

void ACUINumberline::OnPointerDown(const PointerEvent&) { parent->OnNumberTapped(Number()); }

// --- The element

// Returns the label of each cell. If there are ten numbers or more, the rows start at 1, 11, 21 …, as on a hundred
// square, and the cells before `min` are blank.
static std::vector<std::string> LabelsOfRange(int64_t min, int64_t max) {
  constexpr int rowLength = 10, maxCells = 21;
  const bool isHundredSquare = max - min + 1 >= rowLength;
  const int64_t startOfRow = rowLength * int64_t(std::floor((min - 1) / double(rowLength))) + 1;
  const int64_t first = isHundredSquare ? startOfRow : min;
  const int64_t last = std::max(min, std::min(max, first + maxCells - 1));
  std::vector<std::string> labels;
  for (int64_t number = first; number <= last; ++number) labels.push_back(number < min ? "" : std::to_string(number));
  return labels;
}

// `overrideNumbers` can replace the range. "1,,1 1/2|3" means the tiles 1, a blank one and 1 1/2, in three columns.
void ConceptElement::SetRange(int min, int max, const std::string& overrideNumbers) {
  const std::vector<std::string> parts = Chars::Split(overrideNumbers, "|");
  const std::string& listedNumbers = parts.front();
  const bool isRange = Chars::IsBlank(listedNumbers);
  const std::vector<std::string> labels = isRange ? LabelsOfRange(min, max) : Chars::Split(listedNumbers, ",");
  for (const std::string& label : labels) AddTile(label);

  const int64_t numberCount = isRange ? int64_t(max) - min + 1 : int64_t(labels.size());
  const int usualColumns = int(std::clamp<int64_t>(numberCount, 1, 10));
  const int givenColumns = ParseInt(parts.back());  // 0 for a list without "|", such as "1,2"
  const auto grid = object->Get<Grid>();
  grid->SetColumns(givenColumns > 0 ? givenColumns : usualColumns);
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
void ConceptElement::SetPreselectedNumbers(const std::string& list) { preselectedNumbers = UniqueNumbers(list); }

static Color NumberlineColour(const std::string& key) {
  const Color* colour = BrandColor::numberlineColors.Find(key);
  return colour ? *colour : Color();
}

// Each colour has its own pattern, for children who can't tell the colours apart.
static Picture PatternOfColour(const std::string& key) {
  const auto& colours = BrandColor::numberlineColors;
  const auto colour = std::ranges::find(colours, key, &std::pair<std::string, Color>::first);
  if (colour == colours.end()) return {};
  const int number = colour - colours.begin() + 1;
  const std::string name = "pattern" + std::to_string(number);
  return Assets::Has(Assets::Kind::Picture, name) ? Assets::LoadPicture(name) : Picture();
}

void ConceptElement::UpdateNumberColors() {
  for (const Ref<ACUINumberline>& tile : object->GetAllInSubtree<ACUINumberline>(true)) PaintTile(*tile);
}

// A tile that was coloured from the start, and that the child has also found, has both colours.
void ConceptElement::PaintTile(ACUINumberline& tile) const {
  const bool isPreselected = std::ranges::count(preselectedNumbers, tile.Number()) > 0;
  const bool isFound = std::ranges::count(highlightedNumbers, tile.Number()) > 0;
  std::string leftColour, rightColour;
  if (isPreselected || isFound) {
    leftColour = isPreselected ? preselectColor : correctColor;
    rightColour = isFound ? correctColor : preselectColor;
  }
  tile.left->SetColor(NumberlineColour(leftColour));
  tile.right->SetColor(NumberlineColour(rightColour));
  // Tiles that haven't been found yet have the pattern, too.
  tile.pattern->SetPicture(PatternOfColour(isPreselected ? preselectColor : correctColor));
  tile.pattern->SetEnabled(bool(tile.pattern->GetPicture()));
}

void ConceptElement::OnNumberTapped(const std::string& number) {
  const bool isCorrect = std::ranges::count(correctNumbers, number) > 0;
  const bool isFound = std::ranges::count(highlightedNumbers, number) > 0;
  if (!isCorrect) return Answer(/*isCorrect=*/false);
  if (isFound) return;

  highlightedNumbers.push_back(number);
  UpdateNumberColors();
  const bool hasFoundAll = highlightedNumbers.size() == correctNumbers.size();  // only correct ones are highlighted
  if (hasFoundAll) Answer(/*isCorrect=*/true);
}
