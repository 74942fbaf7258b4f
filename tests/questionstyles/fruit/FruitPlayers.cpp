#include "core/helpers/StringExtensions.h"
#include "engine/objects/Stage.h"
#include "questionstyles/AnswerPanelPlayer.h"
#include "questionstyles/fruit/FruitScene.h"

namespace {

class FruitPlayer : public AnswerPanelPlayer {
 protected:
  // Takes surplus fruit back to the tree, then brings what's missing.
  void Fill(const std::vector<int>& counts) {
    for (int basket = 0; basket < std::ssize(counts); ++basket) EmptyTo(basket, counts[basket]);
    for (int basket = 0; basket < std::ssize(counts); ++basket) FillTo(basket, counts[basket]);
  }
  // Closes the notice that appears if the child is offline and has no clip to read the second part aloud.
  void CloseNotice() {
    hand->Settle();
    const Ref<SceneObject> button = Stage::Scene().Find("Questions/choiceModal/modal/buttons/primaryButton");
    if (button && button->IsActive()) Press(*button);
  }
  std::string RightAnswer() const { return row.c.substr(0, row.c.find('|')); }

 private:
  void EmptyTo(int basket, int count) {
    constexpr int maxTries = 40;
    for (int tries = 0; tries < maxTries && std::ssize(FruitIn(basket)) > count; ++tries) {
      hand->Wait(1);  // until the fruit has stopped moving
      Move(*FruitIn(basket).back(), {*Shown("tree"), {0, 520}});
    }
  }
  void FillTo(int basket, int count) {
    const int missing = count - int(FruitIn(basket).size());
    for (int i = 0; i < missing; ++i) {
      Move(*FruitIn(DDFruit::onTree).at(0), Shown("basket" + std::to_string(basket) + "/mouth"));
    }
  }
  std::vector<Ref<DDFruit>> FruitIn(int basket) const {
    std::vector<Ref<DDFruit>> all = AllShown<DDFruit>();
    std::erase_if(all, [&](const Ref<DDFruit>& fruit) { return fruit->basket != basket; });
    return all;
  }
  void Move(const DDFruit& fruit, const Hand::Target& to) {
    hand->Drag(fruit.object->Position(), to);
    hand->Settle();
  }
};

class PickingPlayer : public FruitPlayer {
  void AnswerRight() override { Pick(ParseInt(row.a)); }
  bool AnswerWrong() override {
    Pick(ParseInt(row.a) + 1);
    return true;
  }
  void Pick(int count) {
    Fill({count});
    PressDone();
  }
};
STYLE_PLAYER(PickingPlayer, "dd")

class AddingPlayer : public FruitPlayer {
  void AnswerRight() override {
    Add();
    Choose(RightAnswer());
  }
  bool AnswerWrong() override {
    Add();
    return ChooseOtherThan(RightAnswer());
  }
  void Add() {
    if (!AreAnswersShown()) Fill({ParseInt(row.a) + ParseInt(row.d)});
    CloseNotice();
  }
};
STYLE_PLAYER(AddingPlayer, "ddmc")

class SharingPlayer : public FruitPlayer {
  void AnswerRight() override {
    if (!AreAnswersShown()) Share(FairShares());
    CloseNotice();
    Choose(RightAnswer());
  }
  bool AnswerWrong() override {
    std::vector<int> shares = FairShares();
    ++shares.at(0);
    --shares.at(1);
    Share(shares);
    return true;
  }
  std::vector<int> FairShares() const {
    const int baskets = std::clamp(ParseInt(row.a), 1, 5);
    const int fruit = ParseInt(row.b.substr(0, row.b.find('|')));
    return std::vector<int>(baskets, fruit / baskets);
  }
  void Share(const std::vector<int>& shares) {
    Fill(shares);
    PressDone();
  }
};
STYLE_PLAYER(SharingPlayer, "dm")

}  // namespace
