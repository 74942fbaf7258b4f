#include <fmt/format.h>

#include "core/helpers/StringExtensions.h"
#include "questionstyles/AnswerPanelPlayer.h"
#include "ui/DraggablePiece.h"
#include "ui/buttons/CTAButton.h"

namespace {

class BlocksPlayer : public StylePlayer {
  void AnswerRight() override { Build(ParseInt(row.a)); }
  bool AnswerWrong() override {
    Build(row.a == "1" ? 2 : 1);
    return true;
  }
  void Build(int number) {
    const bool hasBlocks = Shown("resetButton")->Get<CTAButton>()->Interactable();
    if (hasBlocks) Press("resetButton");
    DragToPlatform("Hundreds", number / 100);
    DragToPlatform("Tens", number / 10 % 10);
    DragToPlatform("Ones", number % 10);
    hand->Settle();
    PressDone();
  }
  void DragToPlatform(const std::string& block, int count) {
    for (int i = 0; i < count; ++i) hand->Drag(Shown(block), Shown("platform"));
  }
};
STYLE_PLAYER(BlocksPlayer, "ddpv")

class HiddenCounterPlayer : public AnswerPanelPlayer {
  void AnswerRight() override {
    Cover();
    Choose(row.a);
  }
  bool AnswerWrong() override {
    Cover();
    return ChooseOtherThan(row.a);
  }
  void Cover() {
    if (!AreAnswersShown()) hand->Drag(Shown("sliderTab"), {*Shown("rail"), {1160, 0}});
  }
};
STYLE_PLAYER(HiddenCounterPlayer, "hiddencounter")

class PartWholePlayer : public AnswerPanelPlayer {
  void AnswerRight() override {
    if (!AreAnswersShown()) MoveAll();
    if (row.d != "skipmc") Choose(Sum());
    else if (row.c != "onestage") MoveAll();
  }
  bool AnswerWrong() override {
    if (row.d == "skipmc") return false;
    MoveAll();
    return ChooseOtherThan(Sum());
  }

  // Moves all counters. A split puts one on the left plate and the others on the right.
  void MoveAll() {
    hand->Settle();
    const std::vector<Ref<DraggablePiece>> counters = AllShown<DraggablePiece>();
    for (const Ref<DraggablePiece>& counter : counters) {
      std::string plate = counter == counters.front() ? "plate2" : "plate3";
      if (row.b == "combine") plate = "plate1";
      hand->Drag(counter, Shown(plate));
      hand->Settle();
    }
    hand->Wait(row.d == "skipmc" ? 0.6 : 1.6);
  }

  // Returns the right answer, such as "1 + 4 = 5". If the child had to split the counters, the left plate now holds
  // some of them. If the child had to combine them, it holds the pale marks that show where counters used to be.
  std::string Sum() const {
    const Ref<SceneObject> leftPlate = Shown("plate2");
    const std::vector<Ref<SceneObject>> countersAndMarks = Shown("counterGroup")->Children();
    auto isOnLeftPlate = [&](const Ref<SceneObject>& object) {
      return leftPlate->LocalRect().Contains(object->ConvertPointTo(*leftPlate, {}));
    };
    const int total = int(countersAndMarks.size()) / 2;
    const int left = int(std::ranges::count_if(countersAndMarks, isOnLeftPlate));
    return fmt::format("{} + {} = {}", left, total - left, total);
  }
};
STYLE_PLAYER(PartWholePlayer, "partwhole")

class TenFramePlayer : public AnswerPanelPlayer {
  void AnswerRight() override {
    if (!AreAnswersShown()) Show(Target());
    if (HasCountingQuestion()) Choose(std::to_string(Target()));
  }
  bool AnswerWrong() override {
    if (HasCountingQuestion()) {
      Show(Target());
      return ChooseOtherThan(std::to_string(Target()));
    }
    Show(WrongCount());
    return true;
  }

  bool IsBuilding() const { return row.StyleCode() == "tenframebuild"; }
  bool HasCountingQuestion() const { return !IsBuilding() && row.d != "skipmc"; }
  int MinCount() const { return IsBuilding() ? 1 : 0; }
  int Target() const { return std::clamp(ParseInt(row.a), MinCount(), 20); }
  int ShownCount() const { return int(AllShown<DraggablePiece>().size()); }

  // Returns a wrong number that differs from the current one, because Done is disabled until something has changed.
  int WrongCount() const {
    const int oneLess = Target() - 1;
    const bool isPossible = oneLess >= MinCount() && oneLess != ShownCount();
    return isPossible ? oneLess : Target() + 1;
  }

  void Show(int count) {
    const int countBefore = ShownCount();
    for (int i = countBefore; i < count; ++i) hand->Drag(Shown("counterSource"), Shown("frame0"));
    for (int i = countBefore; i > count; --i) hand->Drag(AllShown<DraggablePiece>().back(), Shown("counterSource"));
    hand->Settle();
    PressDone();
  }
};
STYLE_PLAYER(TenFramePlayer, "tenframe", "tenframebuild")

}  // namespace
