#include "questionstyles/gaps/QSInsert.h"

#include <algorithm>

#include "engine/values/Chars.h"
#include "questionstyles/gaps/GapText.h"

QUESTION_STYLE(QSInsert, {"insert", ProductTheme}, {"insertwe", ProductTheme})

void QSInsert::LoadQuestion(const Question& question) {
  GapText text(Chars::Trim(GapText::UnescapeLineBreaks(question.a)));
  text.RemoveEmptyGaps(question.id);
  answers = text.gaps;
  std::vector<std::string> tileValues = answers;
  for (const std::string& distractor : Chars::Split(question.b, "|")) {
    if (!Chars::IsBlank(distractor)) tileValues.push_back(distractor);
  }

  const std::string widestValue = std::ranges::max(tileValues, {}, GapParagraph::WidthInEms);
  placeholder = GapParagraph::PlaceholderFor(widestValue);
  paragraph->between = text.between;
  paragraph->ChooseFontSize(std::vector(answers.size(), placeholder));
  Build(tileValues);
}
