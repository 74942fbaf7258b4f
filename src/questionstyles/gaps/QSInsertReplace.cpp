#include "questionstyles/gaps/QSInsertReplace.h"

#include <algorithm>

#include "questionstyles/gaps/GapText.h"

QUESTION_STYLE(QSInsertReplace, {"insertreplace", ProductTheme})

void QSInsertReplace::LoadQuestion(const Question& question) {
  GapText text(GapText::UnescapeLineBreaks(question.a));
  text.RemoveEmptyGaps(question.id, "|");
  std::vector<std::string> widestFillings;
  for (const std::string& gap : text.gaps) {
    const std::string wrongWord = gap.substr(0, gap.find('|'));
    const std::string rightWord = gap.substr(gap.rfind('|') + 1);
    const std::string widerWord = std::ranges::max(wrongWord, rightWord, {}, GapParagraph::WidthInEms);
    initialValues.push_back(wrongWord);
    spaceValues.push_back(rightWord);
    widestFillings.push_back(GapParagraph::PlaceholderFor(widerWord));
  }

  paragraph->between = text.between;
  paragraph->ChooseFontSize(widestFillings);
  Build(spaceValues);
  for (const Ref<DragTile>& tile : tiles) tile->onTap = nullptr;  // a tap can't tell which word to replace
}

// If the tiles don't fit into one row, puts those for every other gap into a second row.
TileRack::Rows QSInsertReplace::ArrangeInRows(const std::vector<Ref<DragTile>>& shuffled) const {
  if (FitsRack(shuffled)) return {shuffled};
  Rows rows(2);
  for (const Ref<DragTile>& tile : shuffled) {
    const auto gap = std::ranges::find(tiles, tile) - tiles.begin();
    rows[gap % 2].push_back(tile);
  }
  const bool fitsInTwoRows = FitsRack(rows[0]) && FitsRack(rows[1]);
  return fitsInTwoRows ? rows : TileRack::ArrangeInRows(shuffled);
}

std::string QSInsertReplace::Filling(int gap) const {
  Ref<DragTile> tile = TileIn(gap);
  return GapParagraph::PlaceholderFor(tile ? tile->value : initialValues[gap]);
}
