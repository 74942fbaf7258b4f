#include "questionstyles/tiles/QSAdd.h"

#include "core/colours/BrandColor.h"
#include "core/helpers/StringExtensions.h"
#include "engine/text/Text.h"
#include "engine/values/Pattern.h"
#include "localisation/Terms.h"

// The prompt depends on the kind of change, which is the code in field `a`: "ed|jumped".
static QuestionTheme ThemeOfQSAdd(const Question& question) {
  static const std::pair<const char*, std::string (*)()> prompts[] = {
      {"apos|", Terms::questionAddApos}, {"ed|", Terms::questionAddEd},   {"er|", Terms::questionAddEr},
      {"est|", Terms::questionAddEst},   {"ing|", Terms::questionAddIng}, {"pl|", Terms::questionAddPl}};
  for (const auto& [code, prompt] : prompts) {
    if (question.a.contains(code)) return ProductTheme(Format(prompt(), question.question));
  }
  return ProductTheme(Format(Terms::questionAdd(), question.question));
}
QUESTION_STYLE(QSAdd, {"add", ThemeOfQSAdd})

// Makes tiles for the old word, three random letters, and each letter of the new word that isn't at the same position
// in the old word, not counting spaces.
void QSAdd::LoadQuestion(const Question& question) {
  const Letters oldWord = SplitIntoLetters(question.question);
  const Letters oldLetters = SplitIntoLetters(Chars::ReplaceAll(question.question, " ", ""));
  answer = SplitIntoLetters(Pattern(R"(^.*\|)").Replace(question.a, ""));

  Letters letters = oldLetters;
  AddRandomLetters(letters);
  for (size_t i = 0; i < answer.size(); ++i) {
    const bool isUnchanged = i < oldLetters.size() && oldLetters[i] == answer[i];
    if (!isUnchanged) letters.push_back(answer[i]);
  }
  const size_t spaceCount = std::max(oldWord.size(), answer.size());
  MakeTilesAndSpaces(letters, int(spaceCount));
  PlaceLetters(oldWord);
}

void QSAdd::PlaceLetters(const Letters& word) {
  for (size_t i = 0; i < word.size(); ++i) {
    auto fits = [&](const Ref<DragTile>& tile) { return tile->IsAtHome() && tile->value == word[i]; };
    const auto found = std::ranges::find_if(tiles, fits);
    if (found == tiles.end()) continue;  // the space character in "do not" has no tile
    DragTile& tile = **found;
    tile.index = int(i);
    tile.object->SetPosition(spaces[i]->Position());
    tile.object->GetInSubtree<Text>()->SetColor(BrandColor::Black);
    UpdateShadow(tile);
  }
}
