#include "concepts/elements/placevalue/TCETable.h"
#include "concepts/scrolling/TaskPlayer.h"

class PlaceValuePlayer : public TaskPlayer {
  const std::vector<Ref<TableColumn>>& Columns() { return element->object->Get<TCETable>()->columns; }

  bool AnswerWrong() override {
    const CDElement& record = element->record;
    const bool startsRight = std::ranges::count(record.finalValues, record.startingValue) > 0;
    if (startsRight) return false;
    Check();
    return true;
  }

  void AnswerRight() override {
    Reset();
    for (const Ref<TableColumn>& column : Columns()) {
      auto digitOf = [&](int number) { return number / column->itemValue % 10; };
      const int missing = digitOf(element->record.finalValues.at(0)) - digitOf(element->record.startingValue);
      const Ref<TBButton> addButton = page->toolbox->Panel<TBBase10>(element->Type())->GetButton(column->columnIndex);
      for (int i = 0; i < missing; i++) Tap(addButton);
      for (int i = 0; i > missing; i--) Tap(column);  // each tap takes one away
    }
    Check();
  }
};
TASK_PLAYER(PlaceValuePlayer, "base10", "placeValue")
