#include "core/Constants.h"
#include "engine/values/Chars.h"
#include "engine/values/culture/Culture.h"
#include "questionstyles/StylePlayer.h"
#include "questionstyles/choice/QSMultipleChoice.h"
#include "ui/PickerWheel.h"

namespace {

class TrueFalsePlayer : public StylePlayer {
  bool IsTrue() const { return Culture::Invariant().Lower(Chars::Trim(row.a)) == "true"; }
  void AnswerRight() override { Press(IsTrue() ? "trueButton" : "falseButton"); }
  bool AnswerWrong() override {
    Press(IsTrue() ? "falseButton" : "trueButton");
    return true;
  }
  bool HasKeyboard() const override { return true; }
};
STYLE_PLAYER(TrueFalsePlayer, "tf", "t/f")

std::string RightSpelling(const Question& row) {
  const std::string first = row.a.substr(0, row.a.find('|'));
  return first == "mis" ? row.question : first;
}

class MultipleChoicePlayer : public StylePlayer {
  using Option = QSMultipleChoice::MCButton;

  bool IsCorrect(const Option& option) const {
    const bool isSpelling = BuildSettings::Instance->productId == Constants::SPELL;
    return option.value == (isSpelling ? RightSpelling(row) : row.a.substr(row.a.rfind('|') + 1));
  }
  void AnswerRight() override {
    Press(*Shown<Option>("right option", [&](const Option& option) { return IsCorrect(option); })->object);
  }
  bool AnswerWrong() override {
    Press(*Shown<Option>("wrong option", [&](const Option& option) { return !IsCorrect(option); })->object);
    return true;
  }
  bool HasKeyboard() const override { return true; }
};
STYLE_PLAYER(MultipleChoicePlayer, "multiplechoice", "mc")

class WheelPlayer : public StylePlayer {
  void AnswerRight() override { Choose(true); }
  bool AnswerWrong() override {
    Choose(false);
    return true;
  }
  bool HasKeyboard() const override { return true; }

  void Choose(bool right) {
    const Ref<PickerWheel> wheel = style->GetInSubtree<PickerWheel>();
    const Ref<Text> word = Shown<Text>("word on the wheel", [&](const Text& label) {
      const SceneObject& item = *label.object;
      return item.IsInSubtreeOf(*wheel->pickerWheelContent) && !item.IsInSubtreeOf(*wheel->defaultPickerWheelItem) &&
             (label.GetText() == row.question) == right;
    });
    for (int turns = 0; turns < 20 && wheel->currentlySelectedItemText != word; ++turns) TurnTowards(*wheel, *word);
    PressDone();
  }

  // Lets the finger rest before it lifts, or the wheel would keep spinning.
  void TurnTowards(const PickerWheel& wheel, const Text& word) {
    const Vec2 band = wheel.currentlySelectedItem->Position();
    const float below = band.y - word.object->Position().y;
    if (ByKeyboard()) {
      hand->PressKey(below > 0 ? Key::Down : Key::Up);
    } else {
      hand->Press(band);
      hand->MoveTo(band + Vec2(0, below));
      hand->Wait(0.3);
      hand->Release();
    }
    hand->Settle();
  }
};
STYLE_PLAYER(WheelPlayer, "mcpw")

}  // namespace
