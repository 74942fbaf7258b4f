#include <iterator>
#include <sstream>

#include "engine/values/Chars.h"
#include "questionstyles/StylePlayer.h"
#include "questionstyles/numbers/QSFraction.h"

namespace {

class EqnPlayer : public StylePlayer {
  void AnswerRight() override { Answer(Chars::Trim(row.a)); }
  bool AnswerWrong() override {
    Answer(std::stod(row.a) == 1 ? "2" : "1");
    return true;
  }
  bool HasKeyboard() const override { return true; }

  void Answer(const std::string& number) {
    DeleteOnKeypad(Chars::Length(Shown("answerLabel")->Get<Text>()->GetText()));
    TypeOnKeypad(number);
    PressDone();
  }
};
STYLE_PLAYER(EqnPlayer, "eqn", "text")

class FractionPlayer : public StylePlayer {
  void AnswerRight() override { Answer(0); }
  bool AnswerWrong() override {
    Answer(1);
    return true;
  }
  bool HasKeyboard() const override { return true; }

  // Numbers that start with an "s" are given, unless all do. `tooMuch` is added to the first number that's asked for.
  void Answer(int tooMuch) {
    std::stringstream words(Chars::ReplaceAll(row.a, "/", " "));
    const std::vector<std::string> numbers(std::istream_iterator<std::string>(words), {});
    auto isGiven = [](const std::string& number) { return number.starts_with('s'); };
    const std::vector<std::string> fields = {"integer", "numerator", "denominator"};
    for (size_t i = 0; i < numbers.size(); ++i) {
      if (isGiven(numbers[i]) && !std::ranges::all_of(numbers, isGiven)) continue;
      const int number = std::stoi(Chars::ReplaceAll(numbers[i], "s", "")) + std::exchange(tooMuch, 0);
      Fill(*Shown(fields.at(i + 3 - numbers.size()))->Get<QSFractionField>(), number);
    }
    PressDone();
  }

  void Fill(const QSFractionField& field, int number) {
    for (int i = 0; i < 3 && !field.IsSelected(); ++i) ByKeyboard() ? hand->PressKey(Key::Tab) : Press(*field.object);
    DeleteOnKeypad(Chars::Length(field.label->GetText()));
    TypeOnKeypad(std::to_string(number));
  }
};
STYLE_PLAYER(FractionPlayer, "fraction")

}  // namespace
