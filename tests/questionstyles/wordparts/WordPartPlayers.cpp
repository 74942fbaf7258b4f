#include "engine/values/Chars.h"
#include "questionstyles/StylePlayer.h"
#include "ui/PickerWheel.h"

namespace {

class AffixPlayer : public StylePlayer {
  void AnswerRight() override {
    const std::string affix = Chars::Split(row.a, "|").at(0);
    if (!Shown("wordLabel")->Get<Text>()->GetText().contains(">" + affix + "<")) Press("row/" + affix);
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
    for (int i = 0; i < std::ssize(wheels); ++i) Turn(*wheels[i], Chars::Part(row.question, i, 1));
    Press("doneButton");
    for (size_t left = wheels.size() + 1; left > 0 && style; --left) hand->Wait(0.5);
  }
  // Turns a wheel to a wrong letter that it doesn't show yet. At first, all wheels show the same letter.
  bool AnswerWrong() override {
    const std::vector<Ref<PickerWheel>> wheels = AllShown<PickerWheel>();
    for (int i = 0; i < std::ssize(wheels); ++i)
      for (const Ref<Text>& label : wheels[i]->pickerWheelContent->GetAllInSubtree<Text>()) {
        const std::string letter = label->GetText();
        if (letter == Chars::Part(row.question, i, 1) || letter == wheels[i]->currentlySelectedItemText->GetText())
          continue;
        Turn(*wheels[i], letter);
        Press("doneButton");
        return true;
      }
    return false;
  }

  // Lets the finger rest before it lifts, or the wheel would keep spinning.
  void Turn(const PickerWheel& wheel, const std::string& letter) {
    const Ref<Text> label = Shown<Text>("letter " + letter, [&](const Text& text) {
      return text.object->IsInSubtreeOf(*wheel.pickerWheelContent) && text.GetText() == letter;
    });
    for (int turns = 0; turns < 10 && wheel.currentlySelectedItemText->GetText() != letter; ++turns) {
      const Vec2 band = wheel.selectedArea->object->Position();
      hand->Press(band);
      hand->MoveTo(band + Vec2(0, band.y - label->object->Position().y));
      hand->Wait(0.15);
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
    int letters = 0;
    for (size_t i = 0; i + 1 < syllables.size(); ++i) Cut(letters += Chars::Length(Chars::Trim(syllables[i])));
    Press("doneButton");
  }
  // Cuts after every letter, which is always wrong, because no word has that many syllables.
  bool AnswerWrong() override {
    for (int letters = 1; letters < Chars::Length(row.question); ++letters) Cut(letters);
    Press("doneButton");
    return true;
  }

  void Cut(int afterLetters) {
    const Ref<SceneObject> word = Shown("wordLabel");
    const float x = word->Get<Text>()->Layout().Characters().at(2 * afterLetters).box.Centre().x;
    hand->Drag(word->LocalToCanvas().Point({x, 160}), word->LocalToCanvas().Point({x, -160}));
  }
};
STYLE_PLAYER(SyllablesPlayer, "syl")

}  // namespace
