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
                            [](const auto& blank) { return blank->IsEnabled(); });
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
    for (const std::string& number : Chars::Split(row.a, ",")) {
      if (IsShown("label" + number)) Press("label" + number);
    }
  }
  bool AnswerWrong() override {
    const std::vector<std::string> answers = Chars::Split(row.a, ",");
    for (const Ref<SceneObject>& label : Shown("labels")->Children()) {
      const bool isAnswer = std::ranges::count(answers, label->GetInSubtree<Text>()->GetText()) > 0;
      if (isAnswer) continue;
      Press(*label);
      return true;
    }
    return false;
  }
};
STYLE_PLAYER(NumberTapPlayer, "nltap")

class NeighboursPlayer : public StylePlayer {
  bool HasKeyboard() const override { return true; }
  void AnswerRight() override { Lay(Number() - 1, Number() + 1); }
  bool AnswerWrong() override {
    Lay(Number() + 1, Number() - 1);
    return true;
  }

  int64_t Number() const { return ParseInt(row.a); }
  void Lay(int64_t before, int64_t after) {
    for (const Ref<DragTile>& tile : AllShown<DragTile>()) {
      if (!tile->IsAtHome()) Move(*tile);
    }
    for (int64_t neighbour : {before, after}) {
      const std::string text = std::to_string(neighbour);
      Move(*Shown<DragTile>(text, [&](const DragTile& tile) { return tile.value == text; }));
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
  void Lay(const std::vector<Ref<DraggablePiece>>& pieces) {
    for (const Ref<DraggablePiece>& piece : pieces) {
      const Vec2 endOfRow = {Shown("row2")->Width(), 0};
      hand->Drag({*piece->object, {20, 0}}, {*Shown("row2"), endOfRow});
      hand->Settle();
    }
    Press("doneButton");
  }
};
STYLE_PLAYER(CutLinePlayer, "nlsectioning")

class SlidingPlayer : public StylePlayer {
  bool HasKeyboard() const override { return true; }
  void AnswerRight() override { SlideTo(RightStep()); }
  bool AnswerWrong() override {
    for (float fraction : {0.f, 0.5f, 1.f}) {
      const float step = StepAt(fraction);
      const bool isMistake = step != RightStep() && step != GetSlider()->Value();  // Done needs a change
      if (!isMistake) continue;
      SlideTo(step);
      return true;
    }
    return false;
  }

  Ref<Slider> GetSlider() const { return Shown("slider")->Get<Slider>(); }
  float StepAt(float fraction) const { return std::round(std::clamp(fraction, 0.f, 1.f) * GetSlider()->Maximum()); }
  // Rows count the positions from 1 to 11 if the question has a scale such as "#0TO10", and otherwise from 0 to 12.
  float RightStep() const {
    const float position = ParseFloat(row.b);
    const bool hasNumberScale = Pattern("#[0-9]+TO").IsFoundIn(row.question);
    return StepAt(hasNumberScale ? (position - 1) / 10 : position / 12);
  }

  void SlideTo(float step) {
    const Ref<Slider> slider = GetSlider();
    if (ByKeyboard()) SlideWithArrows(*slider, step);
    else hand->Drag(slider->handle, slider->PositionOfValue(step));
    hand->Wait(0.3);
    PressDone();
  }
  void SlideWithArrows(const Slider& slider, float step) {
    for (int presses = 0; presses < 12 && slider.Value() != step; ++presses) {
      hand->Wait(0.3);
      hand->PressKey(slider.Value() < step ? Key::Right : Key::Left);
    }
  }
};
STYLE_PLAYER(SlidingPlayer, "sliding")

}  // namespace
