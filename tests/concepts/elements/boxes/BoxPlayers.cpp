// Plays tasks with drop-downs, with boxes for numbers and fractions, and with tables.
#include <map>

#include "concepts/elements/boxes/CEDropdown.h"
#include "concepts/elements/boxes/CEFractionInput.h"
#include "concepts/elements/boxes/CETextInput.h"
#include "concepts/elements/tables/CETable.h"
#include "concepts/scrolling/TaskPlayer.h"

class DropdownPlayer : public TaskPlayer {
  bool AnswerWrong() override {
    Pick(element->record.dropdownOptions.at(1));
    return true;
  }
  void AnswerRight() override { Pick(element->record.dropdownOptions.at(0)); }

  void Pick(const std::string& option) {
    Ref<DropDown> list = element->object->GetInSubtree<DropDown>();
    Tap(list);
    for (const Ref<DropDownRow>& row : list->OpenedList()->GetAllInSubtree<DropDownRow>()) {
      const std::string& shown = row->label->GetText();
      if (shown == option || ScrollingConceptManager::FormatAsPlainText(shown) == option) return Tap(row);
    }
  }
};
TASK_PLAYER(DropdownPlayer, "dropdown")

class PadPlayer : public TaskPlayer {
 protected:
  // Besides digits, `keys` can have "-" and ".", "<" to delete, "=" to check and "x" to close the pad.
  void Press(const Overlay& pad, const std::string& keys) {
    static const std::map<char, std::string> namesOfOtherKeys = {
        {'-', "first"}, {'.', "second"}, {'<', "deleteButton"}, {'=', "answerButton"}, {'x', "closeButton"}};
    for (const char key : keys) {
      const std::string name = namesOfOtherKeys.contains(key) ? namesOfOtherKeys.at(key) : std::string{key};
      app->Tap(pad.object->Find("keys/" + name));
    }
    app->Settle();
  }
  static std::string DeleteKeys(size_t count) { return std::string(count, '<'); }
};

class NumberBoxPlayer : public PadPlayer {
  bool AnswerWrong() override {
    Enter(Answer() == "1" ? "2=x" : "1=x");
    return true;
  }
  void AnswerRight() override { Enter(Answer() + "="); }

  std::string Answer() const {
    const CDElement& record = element->record;
    return record.targetValue.empty() ? std::to_string(record.finalValue) : record.targetValue;
  }
  void Enter(const std::string& keys) {
    Ref<CETextInput> box = element->object->GetInSubtree<CETextInput>();
    Tap(box);
    const bool hasFirstValue = !box->markedIncorrect && !box->Shown().contains('?');
    const size_t deletions = hasFirstValue ? box->Shown().size() + 1 : 0;
    Press(*page->numberPad, DeleteKeys(deletions) + keys);
  }
};
TASK_PLAYER(NumberBoxPlayer, "textInput", "textInputInline")

class FractionBoxPlayer : public PadPlayer {
  bool AnswerWrong() override {
    Enter(/*firstNumberIsWrong=*/true);
    Press(*page->fractionNumberPad, "x");
    return true;
  }
  void AnswerRight() override { Enter(/*firstNumberIsWrong=*/false); }

  void Enter(bool firstNumberIsWrong) {
    const CDElement& record = element->record;
    Ref<CEFractionInput> input = element->object->Get<CEFractionInput>();
    const Ref<FractionInputField> fields[] = {input->integer, input->numerator, input->denominator};
    int error = firstNumberIsWrong ? 1 : 0;
    for (size_t i = 0; i < 3; i++) {
      const bool isAsked = record.buttonsActive.at(i) && fields[i]->object->IsActive();
      if (!isAsked) continue;
      Tap(fields[i]);
      const std::string digits = std::to_string(record.tileOptionValues.at(i) + error);
      Press(*page->fractionNumberPad, DeleteKeys(fields[i]->label->GetText().size()) + digits);
      error = 0;
    }
    Press(*page->fractionNumberPad, "=");
  }
};
TASK_PLAYER(FractionBoxPlayer, "fractionInput")

class TablePlayer : public TaskPlayer {
  bool AnswerWrong() override {
    if (!element->record.userCanSelectCells) return PlayerOf(Boxes().at(0))->AnswerWrong();
    for (const Ref<CFTableCell>& cell : Cells()) {
      if (cell->record.correct || cell->record.highlighted) continue;
      Tap(cell);
      Check();
      return true;
    }
    return false;
  }

  void AnswerRight() override {
    if (!element->record.userCanSelectCells) {
      for (const Ref<Element>& box : Boxes()) PlayerOf(box)->AnswerRight();
      return;
    }
    for (const Ref<CFTableCell>& cell : Cells()) {
      if (cell->selectedByUser != cell->record.correct) Tap(cell);
    }
    Check();
  }

  std::vector<Ref<CFTableCell>> Cells() const { return element->object->GetAllInSubtree<CFTableCell>(); }
  std::vector<Ref<Element>> Boxes() const {
    std::vector<Ref<Element>> boxes = element->object->GetAllInSubtree<Element>();
    std::erase_if(boxes, [&](const Ref<Element>& box) { return box == element || !box->IsTask(); });
    return boxes;
  }
  std::unique_ptr<TaskPlayer> PlayerOf(const Ref<Element>& box) const {
    std::unique_ptr<TaskPlayer> player = TaskPlayer::Of(box->Type());
    player->app = app;
    player->tapsTwice = tapsTwice;
    player->page = page;
    player->layout = layout;
    player->element = box;
    return player;
  }
};
TASK_PLAYER(TablePlayer, "table")
