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

// Rows such as "mis|mistayk|misteak" only list misspellings.
std::string RightSpelling(const Question& row) {
  const std::string first = row.a.substr(0, row.a.find('|'));
  return first == "mis" ? row.question : first;
}

class MultipleChoicePlayer : public StylePlayer {
  using Option = QSMultipleChoice::MCButton;

  bool IsCorrect(const Option& option) const {
    const bool isSpelling = BuildSettings::Instance->productId == Constants::SPELL;
    if (isSpelling) return option.value == RightSpelling(row);
    const std::string answer = row.a.substr(row.a.rfind('|') + 1);  // without a width, as in "wide|Paris"
    return option.value == answer;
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
  void AnswerRight() override { Choose(/*rightSpelling=*/true); }
  bool AnswerWrong() override {
    Choose(/*rightSpelling=*/false);
    return true;
  }
  bool HasKeyboard() const override { return true; }

  void Choose(bool rightSpelling) {
    const Ref<PickerWheel> wheel = style->GetInSubtree<PickerWheel>();
    const Ref<Text> word = Shown<Text>("word on the wheel", [&](const Text& label) {
      const SceneObject& item = *label.object;
      const bool isWord =
          item.IsInSubtreeOf(*wheel->pickerWheelContent) && !item.IsInSubtreeOf(*wheel->defaultPickerWheelItem);
      const bool isRightSpelling = label.GetText() == row.question;
      return isWord && isRightSpelling == rightSpelling;
    });
    for (int turns = 0; turns < 20 && wheel->currentlySelectedItemText != word; ++turns) TurnTowards(*wheel, *word);
    PressDone();
  }

  void TurnTowards(const PickerWheel& wheel, const Text& word) {
    const Vec2 selected = wheel.currentlySelectedItem->Position();
    const float distanceBelow = selected.y - word.object->Position().y;
    if (ByKeyboard()) {
      hand->PressKey(distanceBelow > 0 ? Key::Down : Key::Up);
    } else {
      hand->Press(selected);
      hand->MoveTo(selected + Vec2(0, distanceBelow));
      hand->Wait(0.3);  // or the wheel would keep spinning
      hand->Release();
    }
    hand->Settle();
  }
};
STYLE_PLAYER(WheelPlayer, "mcpw")

}  // namespace
