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

  void Choose(int answer) {
    if (AllShown<AnswerPanel>().empty()) UseInstrument();
    hand->Settle();
    const std::string unit = row.StyleCode() == "measureangle" ? "°" : "";
    Press(*AllShown<AnswerPanel>().at(0)->FindButton(Chars::Trim(Chars::Split(row.c, "|").at(answer)) + unit));
  }
};

class ScalesPlayer : public InstrumentPlayer {
  void UseInstrument() override {
    for (const Ref<QSScalesItem>& weight : AllShown<QSScalesItem>()) {
      hand->Drag(weight, Shown("doneButton"));
      hand->Settle();
    }
    const std::vector<Decimal> left = WeightsOf(row.a), right = WeightsOf(row.b);
    for (int onLeft = 1; onLeft < 1 << left.size(); ++onLeft) {
      for (int onRight = 1; onRight < 1 << right.size(); ++onRight) {
        if (Total(left, onLeft) != Total(right, onRight)) continue;
        PutOn("left", onLeft);
        PutOn("right", onRight);
        return PressDone();
      }
    }
    throw std::runtime_error("the player finds no balance");
  }

  std::vector<Decimal> WeightsOf(const std::string& side) const {
    const std::vector<std::string> parts = Chars::Split(side, "|");
    if (row.StyleCode() == "scales") return std::vector(5, Decimal::Parse(parts.at(0), 0));
    std::vector<Decimal> weights;
    for (const std::string& weight : Chars::Split(parts.at(1), ",")) weights.push_back(ParseInt(weight));
    weights.resize(std::min<size_t>(weights.size(), 5));
    return weights;
  }

  // `choice` has one bit for each slot.
  static Decimal Total(const std::vector<Decimal>& weights, int choice) {
    Decimal total;
    for (size_t slot = 0; slot < weights.size(); ++slot)
      if (choice >> slot & 1) total += weights[slot];
    return total;
  }

  void PutOn(const std::string& side, int choice) {
    for (int slot = 0; slot < 5; ++slot)
      if (choice >> slot & 1) hand->Drag(Shown(side + "Items")->Child(slot), Shown(side + "Pan"));
  }
};
STYLE_PLAYER(ScalesPlayer, "scales", "scalesmultiple")

class AnglePlayer : public InstrumentPlayer {
  void UseInstrument() override { hand->Drag({*Shown("Protractor"), {0, 150}}, {*Shown("angle"), Above()}); }
  Vec2 Above() const { return {0, 150 * Shown("angle")->Scale().y}; }
};
STYLE_PLAYER(AnglePlayer, "measureangle")

class RulerPlayer : public InstrumentPlayer {
  void UseInstrument() override { hand->Drag({*Shown("ruler"), {0, -20}}, Shown("line")); }
};
STYLE_PLAYER(RulerPlayer, "measureruler")

}  // namespace
