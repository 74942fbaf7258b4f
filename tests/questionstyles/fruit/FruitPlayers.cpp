#include "core/helpers/StringExtensions.h"
#include "engine/objects/Stage.h"
#include "questionstyles/AnswerPanelPlayer.h"
#include "questionstyles/fruit/FruitScene.h"

namespace {

class FruitPlayer : public AnswerPanelPlayer {
 protected:
  // Takes surplus fruit back to the tree, then brings what's missing.
  void Fill(const std::vector<int>& counts) {
    for (int basket = 0; basket < std::ssize(counts); ++basket) {
      for (int tries = 0; tries < 40 && std::ssize(In(basket)) > counts[basket]; ++tries) {
        hand->Wait(1);  // until the fruit has stopped moving
        Move(*In(basket).back(), {*Shown("tree"), {0, 520}});
      }
    }
    for (int basket = 0; basket < std::ssize(counts); ++basket)
      for (int left = counts[basket] - int(In(basket).size()); left > 0; --left)
        Move(*In(-1).at(0), Shown("basket" + std::to_string(basket) + "/mouth"));
  }
  // Closes the notice that appears if the child is offline and has no clip to read the second part aloud.
  void CloseNotice() {
    hand->Settle();
    const Ref<SceneObject> button = Stage::Scene().Find("Questions/choiceModal/modal/buttons/primaryButton");
    if (button && button->IsActive()) Press(*button);
  }
  std::string RightAnswer() const { return row.c.substr(0, row.c.find('|')); }

 private:
  std::vector<Ref<DDFruit>> In(int basket) const {
    std::vector<Ref<DDFruit>> fruit = AllShown<DDFruit>();
    std::erase_if(fruit, [&](const Ref<DDFruit>& one) { return one->basket != basket; });
    return fruit;
  }
  void Move(const DDFruit& one, const Hand::Target& to) {
    hand->Drag(one.object->Position(), to);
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
    if (!AreAnswersShown()) Share(0);
    CloseNotice();
    Choose(RightAnswer());
  }
  bool AnswerWrong() override {
    Share(1);
    return true;
  }
  void Share(int unfairBy) {
    const int baskets = std::clamp(ParseInt(row.a), 1, 5);
    std::vector<int> counts(baskets, ParseInt(row.b.substr(0, row.b.find('|'))) / baskets);
    counts.at(0) += unfairBy;
    counts.at(1) -= unfairBy;
    Fill(counts);
    PressDone();
  }
};
STYLE_PLAYER(SharingPlayer, "dm")

}  // namespace
