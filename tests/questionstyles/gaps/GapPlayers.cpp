#include "core/helpers/StringExtensions.h"
#include "questionstyles/StylePlayer.h"
#include "questionstyles/gaps/GapText.h"
#include "questionstyles/gaps/QSPWSent.h"
#include "questionstyles/parts/TileStyle.h"
#include "ui/keys/Keyboard.h"

namespace {

class RackPlayer : public StylePlayer {
 protected:
  using Answers = std::vector<std::pair<int, std::string>>;  // gap numbers with their words

  virtual Answers Wanted() const {
    Answers answers;
    int number = 0;
    for (const std::string& gap : GapText(row.a).gaps) {
      answers.emplace_back(number, Chars::Trim(gap.substr(gap.rfind('|') + 1)));
      ++number;
    }
    return answers;
  }

 private:
  void AnswerRight() override {
    for (const Ref<DragTile>& tile : AllShown<DragTile>()) {
      if (!tile->IsAtHome()) Move(*tile, Shown("TileBack")->Position());
    }
    for (const auto& [gap, word] : Wanted()) {
      auto fits = [&](const DragTile& tile) { return tile.IsAtHome() && Chars::Trim(tile.value) == word; };
      Move(*Shown<DragTile>("tile " + word, fits), PlaceOfGap(gap));
    }
    Press("doneButton");
  }

  // Puts another word into the first gap.
  bool AnswerWrong() override {
    const auto [gap, word] = Wanted().at(0);
    for (const Ref<DragTile>& tile : AllShown<DragTile>()) {
      if (Chars::Trim(tile->value) == word) continue;
      Move(*tile, PlaceOfGap(gap));
      Press("doneButton");
      return true;
    }
    return false;
  }

  Vec2 PlaceOfGap(int gap) const { return Shown("Space" + std::to_string(gap))->Position(); }
  void Move(const DragTile& tile, Vec2 to) {
    hand->Drag(tile.object->Position(), to);
    hand->Settle();
  }
};
STYLE_PLAYER(RackPlayer, "insert", "insertwe", "insertreplace")

// In this style, the spaces between the words are gaps, too.
class MarksPlayer : public RackPlayer {
  Answers Wanted() const override {
    static const Pattern markOrSpace(R"( *\{+(.*?)\}+ *| +)");
    Answers answers;
    int gap = 0;
    for (const Pattern::Match& match : markOrSpace.FindAll(" " + row.a + " ")) {
      const std::string mark = match[1];
      if (!mark.empty()) answers.emplace_back(gap, Chars::Trim(Chars::ReplaceAll(mark, "/", "")));
      ++gap;
    }
    return answers;
  }
};
STYLE_PLAYER(MarksPlayer, "cursor")

class TypedGapsPlayer : public StylePlayer {
  void AnswerRight() override {
    const std::vector<std::string> answers = GapText(row.a).gaps;
    for (size_t gap = 0; gap < answers.size(); ++gap) {
      if (!ByKeyboard()) Press("Space" + std::to_string(gap));
      AnswerOnKeyboard(answers[gap]);  // Done moves on to the next gap
    }
  }
  bool AnswerWrong() override {
    AnswerOnKeyboard("9");
    return true;
  }
  bool HasKeyboard() const override { return true; }
};
STYLE_PLAYER(TypedGapsPlayer, "inserttype")

class GapChoicesPlayer : public StylePlayer {
  void AnswerRight() override { Fill(/*withMistake=*/false); }
  bool AnswerWrong() override {
    Fill(/*withMistake=*/true);
    return true;
  }

  // A mistake is the second choice for the first gap.
  void Fill(bool withMistake) {
    const std::vector<std::vector<std::string>> choices = ChoicesByGap();
    for (size_t gap = 0; gap < choices.size(); ++gap) {
      const bool isMistake = withMistake && gap == 0;
      const std::string choice = choices[gap].at(isMistake ? 1 : 0);
      Press("Space" + std::to_string(gap));
      auto showsChoice = [&](const QSPWSent::Space& option) { return option.object->name == "WordOption: " + choice; };
      Press(*Shown<QSPWSent::Space>(choice, showsChoice)->object);
    }
    Press("doneButton");
  }

  // Fractions such as {{1/2}} are replaced while the text is split at its braces.
  std::vector<std::vector<std::string>> ChoicesByGap() const {
    static const Pattern fraction(R"(\{\{([^{}|]*/[^{}|]*)\}\})");
    static const Pattern replacedFraction("«(.*?)»");
    std::vector<std::vector<std::string>> choicesByGap;
    for (const std::string& gap : GapText(fraction.Replace(row.a, "«$1»")).gaps) {
      std::vector<std::string>& choices = choicesByGap.emplace_back(Chars::Split(gap, "|"));
      for (std::string& choice : choices) choice = replacedFraction.Replace(Chars::Trim(choice), "{{$1}}");
    }
    return choicesByGap;
  }
};
STYLE_PLAYER(GapChoicesPlayer, "pwsent")

}  // namespace
