#include "questionstyles/numberline/QSNLTap.h"

#include "core/colours/Palette.h"
#include "engine/tasks/Waits.h"
#include "ui/buttons/HoverColours.h"

QUESTION_STYLE(QSNLTap, {"nltap"})

void QSNLTap::LoadQuestion(const Question& question) {
  const bool wantsShortLine = question.b == "10";
  remaining = ShowNumberLine(question, wantsShortLine);
  states.resize(labels->ChildCount());
  for (const Ref<SceneObject>& label : labels->Children()) {
    const int number = label->SiblingIndex();
    label->Add<HoverTextButton>()->SetDefaultColor(Palette::surface);
    label->Get<Button>()->onClick.Add(this, [this, number] { Tap(number); });
    ListenToPointer(*label, PointerKind::Enter, this,
                    [this, number](const PointerEvent&) { states[number].isPointedAt = true; });
    ListenToPointer(*label, PointerKind::Exit, this,
                    [this, number](const PointerEvent&) { states[number].isPointedAt = false; });
  }
}

void QSNLTap::Tap(int number) {
  const Ref<SceneObject> label = labels->Child(number);
  label->Get<HoverTextButton>()->SetEnabled(false);  // after a mistake, ShowMistake switches it on again
  const bool isCorrect = remaining.erase(number) > 0;
  if (!isCorrect) {
    MarkAnswer(false);
    ShowMistake(number);
    return;
  }

  label->Get<Button>()->SetEnabled(false);
  TextOf(*label)->SetColor(Color(0, 1, 0, 1));
  if (remaining.empty()) MarkAnswer(true);
}

// The number stays red until the pointer leaves it, but at least for a moment, because a finger lifts straight away.
void QSNLTap::ShowMistake(int number) {
  const Ref<SceneObject> label = labels->Child(number);
  TextOf(*label)->SetColor(Color(1, 0, 0, 1));
  ++states[number].freshMistakes;
  After(0.6, this, [this, label, number] {
    LabelState& state = states[number];
    --state.freshMistakes;
    if (state.freshMistakes > 0) return;
    label->Get<HoverTextButton>()->SetEnabled(true);
    if (!state.isPointedAt) TextOf(*label)->SetColor(Palette::surface);
  });
}
