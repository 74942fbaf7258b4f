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
  Color tint = BrandColor::SetSaturation(record.correct ? BrandColor::Green : BrandColor::Red, 0.4f);
  border->SetColor(tint);
  fill->SetColor(tint);
  object->SetOffsetsFromAnchors(pressedOffsets);
  fill->object->SetOffsetsFromAnchors(pressedFillOffsets);
  Ref<SceneObject> mark = record.correct ? correctIcon : incorrectIcon;
  mark->SetActive(true);
  mark->SetAsLastSibling();
  object->GetInParents<CLMultipleChoice>()->OnOptionTapped(record.correct);
}

void CLMultipleChoice::SetUpFrames() {
  SetHeight(record.height);
  const int count = Type().back() - '0', above = count < 4 ? count : (count + 1) / 2;
  for (auto [row, places] : {std::pair(upperRow, above), std::pair(lowerRow, count - above)}) {
    row->SetActive(places > 0);
    for (const Ref<SceneObject>& place : row->Children()) place->SetActive(place->SiblingIndex() < places);
  }
  options = object->GetAllInSubtree<CFMultipleChoice>();
  if (record.shuffled) Random::Shuffle(options);
  frames.assign(options.begin(), options.end());
}

// The colours follow the order on screen. In the record's order, they would give the right option away.
void CLMultipleChoice::SetUpProperties() {
  using namespace BrandColor;
  const Color colours[] = {LightBlue, Yellow, Green, Purple, Orange, DarkBlue};
  size_t place = 0;
  for (const Ref<CFMultipleChoice>& option : object->GetAllInSubtree<CFMultipleChoice>()) {
    option->border->SetColor(colours[place++]);
    option->DisableElementInput();
  }
}

void CLMultipleChoice::OnOptionTapped(bool isCorrect) {
  if (!isCorrect) return Page().MarkIncorrect(*this);
  auto isMissing = [](const Ref<CFMultipleChoice>& option) { return option->record.correct && !option->answered; };
  if (record.requireAllCorrect && std::ranges::any_of(options, isMissing)) return;
  Page().MarkCorrect(*this);
  for (const Ref<CFMultipleChoice>& option : options) option->SetEnabled(false);
}
