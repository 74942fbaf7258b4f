#include "questionstyles/tiles/QSAdd.h"

#include "core/colours/BrandColor.h"
#include "core/helpers/StringExtensions.h"
#include "engine/text/Text.h"
#include "engine/values/Pattern.h"
#include "localisation/Terms.h"

static QuestionTheme ThemeOfQSAdd(const Question& question) {
  static const std::pair<const char*, std::string (*)()> terms[] = {
      {"apos|", Terms::questionAddApos}, {"ed|", Terms::questionAddEd},   {"er|", Terms::questionAddEr},
      {"est|", Terms::questionAddEst},   {"ing|", Terms::questionAddIng}, {"pl|", Terms::questionAddPl}};
  std::string text = Terms::questionAdd();
  for (const auto& [mark, term] : terms) {
    if (!question.a.contains(mark)) continue;
    text = term();
    break;
  }
  return ProductTheme(Format(text, question.question));
}
QUESTION_STYLE(QSAdd, {"add", ThemeOfQSAdd})

// Makes tiles for the old word, three random letters, and each letter of the new word that isn't at the same position
// in the old word.
void QSAdd::LoadQuestion(const Question& question) {
  const Letters word = SplitIntoLetters(question.question);
  const Letters wordWithoutSpaces = SplitIntoLetters(Chars::ReplaceAll(question.question, " ", ""));
  answer = SplitIntoLetters(Pattern(R"(^.*\|)").Replace(question.a, ""));

  Letters letters = wordWithoutSpaces;
  AddRandomLetters(letters);
  for (size_t i = 0; i < answer.size(); ++i)
    if (i >= wordWithoutSpaces.size() || wordWithoutSpaces[i] != answer[i]) letters.push_back(answer[i]);
  MakeTilesAndSpaces(letters, int(std::max(word.size(), answer.size())));
  PlaceLetters(word);
}

void QSAdd::PlaceLetters(const Letters& word) {
  for (size_t i = 0; i < word.size(); ++i) {
    auto fits = [&](const Ref<DragTile>& tile) { return tile->IsAtHome() && tile->value == word[i]; };
    auto tile = std::ranges::find_if(tiles, fits);
    if (tile == tiles.end()) continue;  // the space character in "do not" has no tile
    (*tile)->index = int(i);
    (*tile)->object->SetPosition(spaces[i]->Position());
    (*tile)->object->GetInSubtree<Text>()->SetColor(BrandColor::Black);
    UpdateShadow(**tile);
  }
}
