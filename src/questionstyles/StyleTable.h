// Maps each type code to the style that plays it and to the look of the screen. Every style adds its own rows:
//
//   QUESTION_STYLE(QSMultipleChoice,
//                  {"mc", [](const Question&) { return ThemeWithQuestionText(Terms::questionMC()); }},
//                  {"multiplechoice"})
//
// The macro also registers the component, and the layout file of the same name, such as QSMultipleChoice.xml. Codes are
// in lower case, without digits or spaces (see Question::StyleCode). Unknown codes are played as multiple choice.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/BuildSettings.h"
#include "data/records/Question.h"
#include "engine/objects/Layouts.h"
#include "engine/values/Color.h"

// What a style changes on the screen around it. By default, the question's own text is shown in grey on white.
struct QuestionTheme {
  int productId = -1;               // if set: white text on the product's colour, and a pale sheet under the answers
  std::optional<std::string> text;  // replaces the question's text, unless a spelling question has `b`
  bool whiteText = false;           // bold white text on whatever background there is
  std::optional<Color> textColor, background;
  float rightInset = 0;  // room to the right of the question text
};
inline QuestionTheme ProductTheme(std::optional<std::string> text) {
  return {.productId = BuildSettings::Instance->productId, .text = std::move(text)};
}
inline QuestionTheme ProductTheme(const Question&) { return ProductTheme(std::optional<std::string>()); }
inline QuestionTheme ThemeWithQuestionText(std::string text) { return {.text = std::move(text)}; }

struct StyleRow {
  std::string code;
  QuestionTheme (*theme)(const Question& question) = [](const Question&) { return QuestionTheme(); };
  // Returns another layout file for some products, or null to use the style's own:
  //   .layoutFor = [](int productId) { return productId % 2 == 0 ? "QSSortingEnglish" : nullptr; }
  const char* (*layoutFor)(int productId) = nullptr;
  Template layout = {};  // set by the table

  StyleRow ForThisProduct() const;  // returns a copy with the layout file for this product
};

namespace StyleTable {

// Adds the rows of a style. Each style has a static one, so the table is complete when the program has started.
struct Registration {
  Registration(const std::string& style, std::vector<StyleRow> rows);
};
bool Has(const std::string& code);
StyleRow Find(const std::string& code);
std::vector<StyleRow> All();  // sorted by code

}  // namespace StyleTable

#define QUESTION_STYLE(Style, ...) \
  COMPONENT(Style)                 \
  static const StyleTable::Registration inStyleTable##Style(#Style, {__VA_ARGS__});
