#include "questionstyles/gaps/QSInsertReplace.h"

#include <algorithm>

#include "questionstyles/gaps/GapText.h"

QUESTION_STYLE(QSInsertReplace, {"insertreplace", ProductTheme})

void QSInsertReplace::LoadQuestion(const Question& question) {
  GapText text(GapText::UnescapeLineBreaks(question.a));
  text.RemoveEmptyGaps(question.id, "|");
  std::vector<std::string> fullest;
  for (const std::string& gap : text.gaps) {
    initialValues.push_back(gap.substr(0, gap.find('|')));
    spaceValues.push_back(gap.substr(gap.rfind('|') + 1));
    fullest.push_back(GapParagraph::PlaceholderFor(
        std::ranges::max(initialValues.back(), spaceValues.back(), {}, GapParagraph::WidthInEms)));
  }
  paragraph->between = text.between;
  paragraph->ChooseFontSize(fullest);
  Build(spaceValues);
  for (const Ref<DragTile>& tile : tiles) tile->onTap = nullptr;
}

// If the tiles don't fit into one row, puts those for every other gap into a second row.
TileRack::Rows QSInsertReplace::ArrangeInRows(const std::vector<Ref<DragTile>>& shuffled) const {
  if (FitsRack(shuffled)) return {shuffled};
  Rows rows(2);
  for (const Ref<DragTile>& tile : shuffled) rows[(std::ranges::find(tiles, tile) - tiles.begin()) % 2].push_back(tile);
  return FitsRack(rows[0]) && FitsRack(rows[1]) ? rows : TileRack::ArrangeInRows(shuffled);
}

std::string QSInsertReplace::Filling(int gap) const {
  Ref<DragTile> tile = TileIn(gap);
  return GapParagraph::PlaceholderFor(tile ? tile->value : initialValues[gap]);
}
