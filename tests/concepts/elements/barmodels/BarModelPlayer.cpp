#include <gtest/gtest.h>

#include "concepts/elements/barmodels/CEBarModel.h"
#include "concepts/scrolling/Fraction.h"
#include "concepts/scrolling/TaskPlayer.h"
#include "concepts/scrolling/around/TBButton.h"
#include "engine/values/Chars.h"

class BarModelPlayer : public TaskPlayer {
  static bool IsRightFor(const BarModel& piece, const TBButton& button) {
    if (!piece.customLabel.empty()) return button.PlainText() == TBButton::WithUnit(piece.customLabel, piece.symbol);
    std::string number = Chars::Split(button.PlainText(), "^")[0];
    std::erase_if(number, [](char letter) { return !std::string_view("0123456789./ ").contains(letter); });
    return float(Fraction::GetDecimalFromFraction(number)) == piece.currentValue;
  }

  // Selects the model and returns the pieces that the child has to fill.
  std::vector<Ref<BarModel>> StartAfresh() {
    Tap({*element->object, element->object->LocalRect().Position() + Vec2(2, 2)});
    Reset();
    std::vector<Ref<BarModel>> pieces = element->object->GetAllInSubtree<BarModel>();
    std::erase_if(pieces, [](const Ref<BarModel>& piece) { return piece->CaptionText() != "?"; });
    return pieces;
  }

  // Returns a point that hits this caption, because the captions of narrow parts overlap.
  static Vec2 UncoveredPointOf(const SceneObject& caption) {
    for (const float x : {0, -36, 36}) {
      const Vec2 point = caption.LocalToCanvas().Point({x, 0});
      const Ref<SceneObject> hit = Input::TopmostObjectAt(point);
      if (hit && hit->IsInSubtreeOf(caption)) return point;
    }
    return caption.Position();
  }

  // Drags a right or a wrong value onto the piece. Returns false if there's no such value.
  bool Fill(const BarModel& piece, bool rightly) {
    for (const Ref<TBButton>& button : page->toolbox->panelArea->GetAllInSubtree<TBButton>()) {
      if (!button->Interactable() || IsRightFor(piece, *button) != rightly) continue;
      app->Drag(button, UncoveredPointOf(*piece.Caption()->object));
      app->Settle();
      return true;
    }
    return false;
  }

  bool AnswerWrong() override {
    const std::vector<Ref<BarModel>> pieces = StartAfresh();
    const bool hasMistake = Fill(*pieces.at(0), /*rightly=*/false);
    if (!hasMistake) return false;

    for (size_t i = 1; i < pieces.size(); i++) {
      bool isFilled = Fill(*pieces[i], /*rightly=*/true);
      if (!isFilled) isFilled = Fill(*pieces[i], /*rightly=*/false);  // the first piece has taken its value
      EXPECT_TRUE(isFilled);
    }
    Check();
    return true;
  }

  void AnswerRight() override {
    for (const Ref<BarModel>& piece : StartAfresh()) {
      const bool isFilled = Fill(*piece, /*rightly=*/true);
      EXPECT_TRUE(isFilled) << "no button has its value";
    }
    Check();
  }
};
TASK_PLAYER(BarModelPlayer, "partWholeBarModel", "comparisonBarModel")
