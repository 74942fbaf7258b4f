// Which style plays which type code, and how the screen looks meanwhile. Every style adds its own rows:
//
//   QUESTION_STYLE(QSMultipleChoice,
//                  {"mc", [](const Question&) { return TextTheme(Terms::questionMC()); }},
//                  {"multiplechoice"})
//
// It also registers the component, and the layout file of the same name: QSMultipleChoice.xml. Codes are
// those of Question::StyleCode. Multiple choice plays every code that nobody has.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/BuildSettings.h"
#include "data/records/Question.h"
#include "engine/objects/Layouts.h"
#include "engine/values/Color.h"

// What a style changes on the screen around it. As it stands: grey text on white, and the question's own text.
struct QuestionTheme {
  int productId = -1;               // white text on this product's colour, and a pale sheet under the answers
  std::optional<std::string> text;  // in place of the question's; in spelling, a text in `b` goes before both
  bool whiteText = false;           // bold and white on whatever background there is
  std::optional<Color> textColor, background;
  float rightInset = 0;  // room to the right of the question text
};
inline QuestionTheme ProductTheme(std::optional<std::string> text) {
  return {.productId = BuildSettings::Instance->productId, .text = std::move(text)};
}
inline QuestionTheme ProductTheme(const Question&) { return ProductTheme(std::optional<std::string>()); }
inline QuestionTheme TextTheme(std::string text) { return {.text = std::move(text)}; }

struct StyleRow {
  std::string code;
  QuestionTheme (*theme)(const Question& question) = [](const Question&) { return QuestionTheme(); };
  // Another layout file than the style's own, or none:
  //   .layoutFor = [](int productId) { return productId % 2 == 0 ? "QSSortingEnglish" : nullptr; }
  const char* (*layoutFor)(int productId) = nullptr;
  Template layout = {};  // filled by the table

  StyleRow ForThisProduct() const;  // as the table gives it out
};

namespace StyleTable {

bool Add(const std::string& style, std::vector<StyleRow> rows);
bool Has(const std::string& code);
StyleRow Find(const std::string& code);
std::vector<StyleRow> All();  // by code

}  // namespace StyleTable

#define QUESTION_STYLE(Style, ...) \
  COMPONENT(Style)                 \
  [[maybe_unused]] static const bool inStyleTable##Style = StyleTable::Add(#Style, {__VA_ARGS__});
