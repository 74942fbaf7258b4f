#include "engine/values/Chars.h"
#include "questionstyles/StylePlayer.h"
#include "ui/PickerWheel.h"

namespace {

class AffixPlayer : public StylePlayer {
  void AnswerRight() override {
    const std::string affix = Chars::Split(row.a, "|").at(0);
    const std::string word = Shown("wordLabel")->Get<Text>()->GetText();
    const bool isJoined = word.contains(">" + affix + "<");  // it's in colour: "help<color=…>ful</color>"
    if (!isJoined) Press("row/" + affix);
    Press("doneButton");
    hand->Wait(1.1);
  }
  bool AnswerWrong() override {
    Press("row/" + Chars::Split(row.a, "|").at(1));
    Press("doneButton");
    return true;
  }
};
STYLE_PLAYER(AffixPlayer, "prefix", "suffix")

class LetterWheelsPlayer : public StylePlayer {
  void AnswerRight() override {
    const std::vector<Ref<PickerWheel>> wheels = AllShown<PickerWheel>();
    for (int i = 0; i < std::ssize(wheels); ++i) Turn(*wheels[i], RightLetter(i));
    Press("doneButton");
    for (size_t waits = 0; waits <= wheels.size() && style; ++waits) hand->Wait(0.5);  // the wheels bounce in turn
  }
  // Turns a wheel to a wrong letter that it doesn't show yet. At first, all wheels show the same letter.
  bool AnswerWrong() override {
    const std::vector<Ref<PickerWheel>> wheels = AllShown<PickerWheel>();
    for (int i = 0; i < std::ssize(wheels); ++i) {
      const std::string shownLetter = wheels[i]->currentlySelectedItemText->GetText();
      for (const Ref<Text>& label : wheels[i]->pickerWheelContent->GetAllInSubtree<Text>()) {
        const std::string letter = label->GetText();
        if (letter == RightLetter(i) || letter == shownLetter) continue;
        Turn(*wheels[i], letter);
        Press("doneButton");
        return true;
      }
    }
    return false;
  }

  std::string RightLetter(int wheel) const { return Chars::Part(row.question, wheel, 1); }

  void Turn(const PickerWheel& wheel, const std::string& letter) {
    const Ref<Text> label = Shown<Text>("letter " + letter, [&](const Text& text) {
      return text.object->IsInSubtreeOf(*wheel.pickerWheelContent) && text.GetText() == letter;
    });
    for (int turns = 0; turns < 10 && wheel.currentlySelectedItemText->GetText() != letter; ++turns) {
      const Vec2 selected = wheel.selectedArea->object->Position();
      const float distanceBelow = selected.y - label->object->Position().y;
      hand->Press(selected);
      hand->MoveTo(selected + Vec2(0, distanceBelow));
      hand->Wait(0.15);  // or the wheel would keep spinning
      hand->Release();
      hand->Settle();
    }
  }
};
STYLE_PLAYER(LetterWheelsPlayer, "anapw", "anapwwe")

class SyllablesPlayer : public StylePlayer {
  void AnswerRight() override {
    Press("resetButton");
    std::vector<std::string> syllables = Chars::Split(Chars::Split(row.a, ",").at(0), "|");
    syllables.pop_back();  // there's no cut after the last
    int letters = 0;
    for (const std::string& syllable : syllables) {
      letters += Chars::Length(Chars::Trim(syllable));
      Cut(letters);
    }
    Press("doneButton");
  }
  // Cuts after every letter, which is always wrong, because no word has that many syllables.
  bool AnswerWrong() override {
    for (int letters = 1; letters < Chars::Length(row.question); ++letters) Cut(letters);
    Press("doneButton");
    return true;
  }

  // The label has a space before and after each letter, and the child cuts through a space.
  void Cut(int afterLetters) {
    const Ref<SceneObject> word = Shown("wordLabel");
    const float x = word->Get<Text>()->Layout().Characters().at(2 * afterLetters).box.Centre().x;
    hand->Drag(word->LocalToCanvas().Point({x, 160}), word->LocalToCanvas().Point({x, -160}));
  }
};
STYLE_PLAYER(SyllablesPlayer, "syl")

}  // namespace
