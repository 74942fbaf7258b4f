#include "core/helpers/ListQueries.h"
#include "core/helpers/StringExtensions.h"
#include "engine/text/Text.h"
#include "questionstyles/StylePlayer.h"
#include "questionstyles/parts/TileStyle.h"
#include "ui/Slider.h"

namespace {

class MissingNumbersPlayer : public StylePlayer {
  bool HasKeyboard() const override { return true; }
  void AnswerRight() override {
    for (const Ref<Button>& blank : OpenBlanks()) Fill(*blank->object, std::to_string(blank->object->SiblingIndex()));
  }
  bool AnswerWrong() override {
    Fill(*OpenBlanks().at(0)->object, "99");
    return true;
  }

  std::vector<Ref<Button>> OpenBlanks() const {
    return ListQuery::Where(Shown("labels")->GetAllInSubtree<Button>(),
                            [](const auto& one) { return one->IsEnabled(); });
  }
  // By keyboard, there's no need to select the blank, because the first open one is always selected.
  void Fill(const SceneObject& blank, const std::string& digits) {
    if (!ByKeyboard()) Press(blank);
    DeleteOnKeypad(2);
    TypeOnKeypad(digits);
    PressDone("Done");
    hand->Settle();
  }
};
STYLE_PLAYER(MissingNumbersPlayer, "nladd")

class NumberTapPlayer : public StylePlayer {
  void AnswerRight() override {
    for (const std::string& number : Chars::Split(row.a, ","))
      if (IsShown("label" + number)) Press("label" + number);
  }
  bool AnswerWrong() override {
    for (const Ref<SceneObject>& label : Shown("labels")->Children()) {
      if (std::ranges::count(Chars::Split(row.a, ","), label->GetInSubtree<Text>()->GetText())) continue;
      Press(*label);
      return true;
    }
    return false;
  }
};
STYLE_PLAYER(NumberTapPlayer, "nltap")

class NeighboursPlayer : public StylePlayer {
  bool HasKeyboard() const override { return true; }
  void AnswerRight() override { Lay(-1); }
  bool AnswerWrong() override {
    Lay(1);
    return true;
  }

  void Lay(int64_t stepOnTheLeft) {
    for (const Ref<DragTile>& tile : AllShown<DragTile>())
      if (!tile->IsAtHome()) Move(*tile);
    for (int64_t step : {stepOnTheLeft, -stepOnTheLeft}) {
      const std::string number = std::to_string(ParseInt(row.a) + step);
      Move(*Shown<DragTile>(number, [&](const DragTile& tile) { return tile.value == number; }));
    }
  }
  void Move(const DragTile& tile) {
    Press(*tile.object);
    hand->Settle();
  }
};
STYLE_PLAYER(NeighboursPlayer, "nlconsecutive")

class CutLinePlayer : public StylePlayer {
  void AnswerRight() override { Lay(Pieces()); }
  bool AnswerWrong() override {
    std::vector<Ref<DraggablePiece>> pieces = Pieces();
    std::swap(pieces.at(0), pieces.at(1));
    Lay(pieces);
    return true;
  }

  std::vector<Ref<DraggablePiece>> Pieces() const {
    return ListQuery::OrderBy(AllShown<DraggablePiece>(), [](const Ref<DraggablePiece>& piece) {
      return ParseInt(piece->object->GetInSubtree<Text>()->GetText());
    });
  }
  // Drags each piece in turn to the end of the row.
  void Lay(const std::vector<Ref<DraggablePiece>>& pieces) {
    for (const Ref<DraggablePiece>& piece : pieces) {
      hand->Drag({*piece->object, {20, 0}}, {*Shown("row2"), {Shown("row2")->Width(), 0}});
      hand->Settle();
    }
    Press("doneButton");
  }
};
STYLE_PLAYER(CutLinePlayer, "nlsectioning")

class SlidingPlayer : public StylePlayer {
  bool HasKeyboard() const override { return true; }
  void AnswerRight() override { SlideTo(RightPart()); }
  bool AnswerWrong() override {
    for (float part : {0.f, 0.5f, 1.f}) {
      if (StepAt(part) == StepAt(RightPart()) || StepAt(part) == Shown("slider")->Get<Slider>()->Value()) continue;
      SlideTo(part);
      return true;
    }
    return false;
  }

  // Returns the correct position on the bar, from 0 to 1.
  float RightPart() const {
    const float place = ParseFloat(row.b);
    return Pattern("#[0-9]+TO").IsFoundIn(row.question) ? (place - 1) / 10 : place / 12;
  }
  float StepAt(float part) const {
    return std::round(std::clamp(part, 0.f, 1.f) * Shown("slider")->Get<Slider>()->Maximum());
  }
  void SlideTo(float part) {
    const Ref<Slider> slider = Shown("slider")->Get<Slider>();
    const float goal = StepAt(part);
    if (!ByKeyboard()) hand->Drag(slider->handle, slider->PositionOfValue(goal));
    for (int presses = 0; presses < 12 && ByKeyboard() && slider->Value() != goal; ++presses) {
      hand->Wait(0.3);
      hand->PressKey(slider->Value() < goal ? Key::Right : Key::Left);
    }
    hand->Wait(0.3);
    PressDone();
  }
};
STYLE_PLAYER(SlidingPlayer, "sliding")

}  // namespace
