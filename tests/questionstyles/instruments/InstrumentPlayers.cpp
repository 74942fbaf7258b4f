#include <bitset>

#include "core/helpers/StringExtensions.h"
#include "engine/values/Decimal.h"
#include "questionstyles/StylePlayer.h"
#include "questionstyles/instruments/QSScalesItem.h"
#include "questionstyles/parts/AnswerPanel.h"

namespace {

// Plays styles in which the child first uses an instrument, such as a ruler, and then chooses an answer. If the answers
// are already on screen, only chooses one.
class InstrumentPlayer : public StylePlayer {
  virtual void UseInstrument() = 0;

  void AnswerRight() override { Choose(0); }
  bool AnswerWrong() override {
    Choose(1);
    return true;
  }

  // The row's first answer is the right one.
  void Choose(int index) {
    if (AllShown<AnswerPanel>().empty()) UseInstrument();
    hand->Settle();
    const std::string number = Chars::Trim(Chars::Split(row.c, "|").at(index));
    const std::string unit = row.StyleCode() == "measureangle" ? "°" : "";
    Press(*AllShown<AnswerPanel>().at(0)->FindButton(number + unit));
  }
};

class ScalesPlayer : public InstrumentPlayer {
  static constexpr int slotsPerSide = 5;
  using Choice = std::bitset<slotsPerSide>;  // has a bit for each slot

  void UseInstrument() override {
    for (const Ref<QSScalesItem>& weight : AllShown<QSScalesItem>()) {
      hand->Drag(weight, Shown("doneButton"));  // off its pan
      hand->Settle();
    }
    const auto [onLeft, onRight] = FindBalance(WeightsOf(row.a), WeightsOf(row.b));
    PutOn("left", onLeft);
    PutOn("right", onRight);
    PressDone();
  }

  static std::pair<Choice, Choice> FindBalance(const std::vector<Decimal>& left, const std::vector<Decimal>& right) {
    for (unsigned onLeft = 1; onLeft < 1u << left.size(); ++onLeft) {
      for (unsigned onRight = 1; onRight < 1u << right.size(); ++onRight) {
        if (Total(left, onLeft) == Total(right, onRight)) return {onLeft, onRight};
      }
    }
    throw std::runtime_error("the player finds no balance");
  }

  // Returns the weight in each slot. In "scales", all weights on a side are the same.
  std::vector<Decimal> WeightsOf(const std::string& side) const {
    const std::vector<std::string> parts = Chars::Split(side, "|");
    if (row.StyleCode() == "scales") return std::vector(slotsPerSide, Decimal::Parse(parts.at(0), 0));
    std::vector<Decimal> weights;
    for (const std::string& weight : Chars::Split(parts.at(1), ",")) weights.push_back(ParseInt(weight));
    weights.resize(std::min<size_t>(weights.size(), slotsPerSide));
    return weights;
  }

  static Decimal Total(const std::vector<Decimal>& weights, Choice choice) {
    Decimal total;
    for (size_t slot = 0; slot < weights.size(); ++slot) {
      if (choice[slot]) total += weights[slot];
    }
    return total;
  }

  void PutOn(const std::string& side, Choice choice) {
    for (int slot = 0; slot < slotsPerSide; ++slot) {
      if (choice[slot]) hand->Drag(Shown(side + "Items")->Child(slot), Shown(side + "Pan"));
    }
  }
};
STYLE_PLAYER(ScalesPlayer, "scales", "scalesmultiple")

// Holds the protractor above its middle, and puts that onto the angle's corner.
class AnglePlayer : public InstrumentPlayer {
  void UseInstrument() override {
    constexpr float gripHeight = 150;
    const Vec2 aboveCorner = {0, gripHeight * Shown("angle")->Scale().y};  // large angles are mirrored
    hand->Drag({*Shown("Protractor"), {0, gripHeight}}, {*Shown("angle"), aboveCorner});
  }
};
STYLE_PLAYER(AnglePlayer, "measureangle")

class RulerPlayer : public InstrumentPlayer {
  void UseInstrument() override { hand->Drag({*Shown("ruler"), {0, -20}}, Shown("line")); }
};
STYLE_PLAYER(RulerPlayer, "measureruler")

}  // namespace
