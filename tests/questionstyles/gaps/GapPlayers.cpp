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
    for (const std::string& gap : GapText(row.a).gaps)
      answers.emplace_back(int(answers.size()), Chars::Trim(gap.substr(gap.rfind('|') + 1)));
    return answers;
  }

 private:
  void AnswerRight() override {
    for (const Ref<DragTile>& tile : AllShown<DragTile>())
      if (!tile->IsAtHome()) Move(*tile, Shown("TileBack")->Position());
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
    Answers answers;
    int gap = 0;
    for (const Pattern::Match& match : Pattern(R"( *\{+(.*?)\}+ *| +)").FindAll(" " + row.a + " ")) {
      if (!match[1].empty()) answers.emplace_back(gap, Chars::Trim(Chars::ReplaceAll(match[1], "/", "")));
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
  void AnswerRight() override { Fill(false); }
  bool AnswerWrong() override {
    Fill(true);
    return true;
  }

  void Fill(bool withMistake) {
    const GapText text(Pattern(R"(\{\{([^{}|]*/[^{}|]*)\}\})").Replace(row.a, "«$1»"));
    for (size_t gap = 0; gap < text.gaps.size(); ++gap) {
      const std::string written = Chars::Split(text.gaps[gap], "|").at(withMistake && gap == 0 ? 1 : 0);
      const std::string choice = Pattern("«(.*?)»").Replace(Chars::Trim(written), "{{$1}}");
      Press("Space" + std::to_string(gap));
      auto isIt = [&](const QSPWSent::Space& option) { return option.object->name == "WordOption: " + choice; };
      Press(*Shown<QSPWSent::Space>(choice, isIt)->object);
    }
    Press("doneButton");
  }
};
STYLE_PLAYER(GapChoicesPlayer, "pwsent")

}  // namespace
