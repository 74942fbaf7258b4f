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
    if (Shown("resetButton")->Get<CTAButton>()->Interactable()) Press("resetButton");
    for (auto [piece, count] : {std::pair("Hundreds", number / 100), {"Tens", number / 10 % 10}, {"Ones", number % 10}})
      for (int i = 0; i < count; ++i) hand->Drag(Shown(piece), Shown("platform"));
    hand->Settle();
    PressDone();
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
    std::string plate = "plate2";
    for (const Ref<DraggablePiece>& counter : AllShown<DraggablePiece>()) {
      hand->Drag(counter, Shown(row.b == "combine" ? "plate1" : std::exchange(plate, "plate3")));
      hand->Settle();
    }
    hand->Wait(row.d == "skipmc" ? 0.6 : 1.6);
  }

  // Returns the right answer, such as "1 + 4 = 5". If the child had to split the counters, the left plate now holds
  // some of them. If the child had to combine them, it holds the pale marks that show where counters used to be.
  std::string Sum() const {
    const Ref<SceneObject> plate = Shown("plate2");
    const auto things = Shown("counterGroup")->Children();
    const int all = int(things.size()) / 2, left = int(std::ranges::count_if(things, [&](const Ref<SceneObject>& one) {
                                              return plate->LocalRect().Contains(one->ConvertPointTo(*plate, {}));
                                            }));
    return fmt::format("{} + {} = {}", left, all - left, all);
  }
};
STYLE_PLAYER(PartWholePlayer, "partwhole")

class TenFramePlayer : public AnswerPanelPlayer {
  void AnswerRight() override {
    if (!AreAnswersShown()) Show(Target());
    if (HasCountingQuestion()) Choose(std::to_string(Target()));
  }
  bool AnswerWrong() override {
    Show(HasCountingQuestion() ? Target() : WrongCount());
    return !HasCountingQuestion() || ChooseOtherThan(std::to_string(Target()));
  }

  bool IsBuilding() const { return row.StyleCode() == "tenframebuild"; }
  bool HasCountingQuestion() const { return !IsBuilding() && row.d != "skipmc"; }
  int Target() const { return std::clamp(ParseInt(row.a), IsBuilding() ? 1 : 0, 20); }

  // Returns a wrong number that differs from the current one, because Done is disabled until something has changed.
  int WrongCount() const {
    const int shown = int(AllShown<DraggablePiece>().size()), less = Target() - 1;
    return less < (IsBuilding() ? 1 : 0) || less == shown ? Target() + 1 : less;
  }

  void Show(int count) {
    const int shown = int(AllShown<DraggablePiece>().size());
    for (int i = shown; i < count; ++i) hand->Drag(Shown("counterSource"), Shown("frame0"));
    for (int i = shown; i > count; --i) hand->Drag(AllShown<DraggablePiece>().back(), Shown("counterSource"));
    hand->Settle();
    PressDone();
  }
};
STYLE_PLAYER(TenFramePlayer, "tenframe", "tenframebuild")

}  // namespace
