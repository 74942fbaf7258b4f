#include "concepts/paged/PagedChild.h"

#include <gtest/gtest.h>

#include "concepts/paged/elements/ACUINumberline.h"

void PagedChild::Touch(const std::string& name) {
  app.Tap(Element(name)->CanvasCentre());
  app.Settle();
}

void PagedChild::Pick(const std::string& wheel, const std::string& option) {
  app.Tap(Element(wheel));
  app.Settle();
  const std::vector<Ref<Text>> rows = lesson->pickerModal->optionList->GetAllInSubtree<Text>();
  const auto row = std::ranges::find(rows, option, [](const Ref<Text>& text) { return text->GetText(); });
  if (row == rows.end()) {
    ADD_FAILURE() << "the picker does not offer " << option;
    return;
  }
  ScrollPickerTo(*(*row)->object);
  app.Tap(Ref<SceneObject>((*row)->object->Parent()));
  app.Settle();
}

// Taps the picker's arrows until the row is visible.
void PagedChild::ScrollPickerTo(const SceneObject& row) {
  const ACUITooltip& list = *lesson->pickerModal->tooltip;
  const float halfHeight = list.object->Height() / 2 - 8;
  auto heightAboveMiddle = [&] { return list.object->CanvasToLocal(row.CanvasCentre()).y; };
  for (int taps = 0; std::abs(heightAboveMiddle()) > halfHeight && taps < 8; ++taps)
    app.Tap(heightAboveMiddle() > 0 ? list.topArrow : list.bottomArrow);
}

void PagedChild::Link(const std::string& from, const std::string& to) {
  app.Drag(Element(from)->CanvasCentre(), Element(to)->CanvasCentre());
  app.Settle();
}

void PagedChild::TapTile(const std::string& numberline, const std::string& number) {
  for (const Ref<ACUINumberline>& tile : Element(numberline)->GetAllInSubtree<ACUINumberline>()) {
    if (tile->Number() != number) continue;
    app.Tap(tile);
    return app.Settle();
  }
  ADD_FAILURE() << "there is no tile " << number;
}

Ref<ACUIJigsaw> PagedChild::FreePiece(const std::string& jigsaw, const std::string& label) const {
  for (const Ref<ACUIJigsaw>& piece : Element(jigsaw)->GetAllInSubtree<ACUIJigsaw>())
    if (piece->label->GetText() == label && piece->object->Get<DraggablePiece>()->IsEnabled()) return piece;
  throw std::runtime_error("there is no free piece " + label);
}

void PagedChild::Drop(const Ref<ACUIJigsaw>& piece, float x) {
  const Vec2 size = piece->object->Size();
  app.Drag(piece, {*piece->parent->object, {x + size.x / 2, -size.y / 2}});
  app.Settle();
}
