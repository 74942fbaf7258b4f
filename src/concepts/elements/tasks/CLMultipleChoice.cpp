#include "concepts/elements/tasks/CLMultipleChoice.h"

#include <algorithm>

#include "concepts/scrolling/Kinds.h"
#include "concepts/scrolling/ScrollingConceptManager.h"
#include "core/colours/BrandColor.h"
#include "engine/values/Random.h"

COMPONENT(CFMultipleChoice)
COMPONENT(CLMultipleChoice)
LAYOUT_KIND("multipleChoice2", "concepts/CLMultipleChoice")
LAYOUT_KIND("multipleChoice3", "concepts/CLMultipleChoice")
LAYOUT_KIND("multipleChoice4", "concepts/CLMultipleChoice")
LAYOUT_KIND("multipleChoice5", "concepts/CLMultipleChoice")
LAYOUT_KIND("multipleChoice6", "concepts/CLMultipleChoice")

void CFMultipleChoice::OnPointerClick(const PointerEvent& event) {
  answered = true;
  SetEnabled(false);

  const Color tint = BrandColor::SetSaturation(record.correct ? BrandColor::Green : BrandColor::Red, 0.4f);
  border->SetColor(tint);
  fill->SetColor(tint);
  object->SetOffsetsFromAnchors(pressedOffsets);
  fill->object->SetOffsetsFromAnchors(pressedFillOffsets);
  const Ref<SceneObject> mark = record.correct ? correctIcon : incorrectIcon;
  mark->SetActive(true);
  mark->SetAsLastSibling();

  object->GetInParents<CLMultipleChoice>()->OnOptionTapped(record.correct);
}

static void ShowOptions(SceneObject& row, int count) {
  row.SetActive(count > 0);
  for (const Ref<SceneObject>& option : row.Children()) option->SetActive(option->SiblingIndex() < count);
}

void CLMultipleChoice::SetUpFrames() {
  SetHeight(record.height);
  const bool fitsInOneRow = OptionCount() <= 3;
  const int upperCount = fitsInOneRow ? OptionCount() : (OptionCount() + 1) / 2;
  ShowOptions(*upperRow, upperCount);
  ShowOptions(*lowerRow, OptionCount() - upperCount);

  options = object->GetAllInSubtree<CFMultipleChoice>();
  if (record.shuffled) Random::Shuffle(options);
  frames.assign(options.begin(), options.end());
}

// The colours follow the order on screen. In the record's order, they would give the right option away.
void CLMultipleChoice::SetUpProperties() {
  using namespace BrandColor;
  const Color colours[] = {LightBlue, Yellow, Green, Purple, Orange, DarkBlue};
  const auto optionsOnScreen = object->GetAllInSubtree<CFMultipleChoice>();
  for (size_t i = 0; i < optionsOnScreen.size(); i++) {
    optionsOnScreen[i]->border->SetColor(colours[i]);
    optionsOnScreen[i]->DisableElementInput();
  }
}

void CLMultipleChoice::OnOptionTapped(bool isCorrect) {
  if (!isCorrect) return Page().MarkIncorrect(*this);
  auto isMissing = [](const Ref<CFMultipleChoice>& option) { return option->record.correct && !option->answered; };
  const bool isIncomplete = record.requireAllCorrect && std::ranges::any_of(options, isMissing);
  if (isIncomplete) return;
  Page().MarkCorrect(*this);
  for (const Ref<CFMultipleChoice>& option : options) option->SetEnabled(false);
}
