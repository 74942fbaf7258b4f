#include <gtest/gtest.h>

#include "concepts/elements/barmodels/CEBarModel.h"
#include "concepts/scrolling/Fraction.h"
#include "concepts/scrolling/TaskPlayer.h"
#include "concepts/scrolling/around/TBButton.h"
#include "engine/values/Chars.h"

class BarModelPlayer : public TaskPlayer {
  static bool Fits(const TBButton& button, const BarModel& piece) {
    if (!piece.customLabel.empty()) return button.PlainText() == TBButton::WithUnit(piece.customLabel, piece.symbol);
    std::string number = Chars::Split(button.PlainText(), "^")[0];
    std::erase_if(number, [](char letter) { return !std::string_view("0123456789./ ").contains(letter); });
    return float(Fraction::GetDecimalFromFraction(number)) == piece.currentValue;
  }

  std::vector<Ref<BarModel>> Begin() {
    Tap({*element->object, element->object->LocalRect().Position() + Vec2(2, 2)});
    Reset();
    auto open = element->object->GetAllInSubtree<BarModel>();
    std::erase_if(open, [](const Ref<BarModel>& piece) { return piece->CaptionText() != "?"; });
    return open;
  }

  // Returns a point that hits this caption, because the captions of narrow parts overlap.
  static Vec2 FreePlaceOf(const SceneObject& caption) {
    for (float x : {0, -36, 36}) {
      const Vec2 place = caption.LocalToCanvas().Point({x, 0});
      if (Ref<SceneObject> hit = Input::TopmostObjectAt(place); hit && hit->IsInSubtreeOf(caption)) return place;
    }
    return caption.Position();
  }

  bool Fill(const BarModel& piece, bool rightly) {
    for (const Ref<TBButton>& button : page->toolbox->panelArea->GetAllInSubtree<TBButton>()) {
      if (!button->Interactable() || Fits(*button, piece) != rightly) continue;
      app->Drag(button, FreePlaceOf(*piece.Caption()->object));
      app->Settle();
      return true;
    }
    return false;
  }

  bool AnswerWrong() override {
    const auto open = Begin();
    if (!Fill(*open.at(0), false)) return false;
    for (size_t i = 1; i < open.size(); i++) EXPECT_TRUE(Fill(*open[i], true) || Fill(*open[i], false));
    Check();
    return true;
  }

  void AnswerRight() override {
    for (const Ref<BarModel>& piece : Begin()) EXPECT_TRUE(Fill(*piece, true)) << "no button has its value";
    Check();
  }
};
TASK_PLAYER(BarModelPlayer, "partWholeBarModel", "comparisonBarModel")
