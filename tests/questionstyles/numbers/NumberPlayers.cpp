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
  struct Missing {
    std::string field;
    int number;
  };

  void AnswerRight() override { Answer(MissingNumbers()); }
  bool AnswerWrong() override {
    std::vector<Missing> numbers = MissingNumbers();
    if (!numbers.empty()) ++numbers.front().number;
    Answer(numbers);
    return true;
  }
  bool HasKeyboard() const override { return true; }

  // In "1 s3/4", the 3 is given. If all numbers start with an "s", none is.
  std::vector<Missing> MissingNumbers() const {
    std::stringstream words(Chars::ReplaceAll(row.a, "/", " "));
    const std::vector<std::string> numbers(std::istream_iterator<std::string>(words), {});
    auto hasMark = [](const std::string& number) { return number.starts_with('s'); };
    const bool areAllMarked = std::ranges::all_of(numbers, hasMark);

    const std::vector<std::string> fields = {"integer", "numerator", "denominator"};
    const size_t firstField = fields.size() - numbers.size();  // a plain fraction has no integer
    std::vector<Missing> missing;
    for (size_t i = 0; i < numbers.size(); ++i) {
      const bool isGiven = hasMark(numbers[i]) && !areAllMarked;
      if (isGiven) continue;
      missing.push_back({fields.at(firstField + i), std::stoi(Chars::ReplaceAll(numbers[i], "s", ""))});
    }
    return missing;
  }

  void Answer(const std::vector<Missing>& numbers) {
    for (const Missing& missing : numbers) Fill(*Shown(missing.field)->Get<QSFractionField>(), missing.number);
    PressDone();
  }
  void Fill(const QSFractionField& field, int number) {
    Select(field);
    DeleteOnKeypad(Chars::Length(field.label->GetText()));
    TypeOnKeypad(std::to_string(number));
  }
  void Select(const QSFractionField& field) {
    for (int presses = 0; presses < 3 && !field.IsSelected(); ++presses) {
      if (ByKeyboard()) hand->PressKey(Key::Tab);
      else Press(*field.object);
    }
  }
};
STYLE_PLAYER(FractionPlayer, "fraction")

}  // namespace
