#include "questionstyles/numberline/QSNLTap.h"

#include "core/colours/Palette.h"
#include "engine/tasks/Waits.h"
#include "ui/buttons/HoverColours.h"

QUESTION_STYLE(QSNLTap, {"nltap"})

void QSNLTap::LoadQuestion(const Question& question) {
  remaining = ShowNumberLine(question, question.b == "10");
  states.resize(labels->ChildCount());
  for (const Ref<SceneObject>& label : labels->Children()) {
    const int number = label->SiblingIndex();
    label->Add<HoverTextButton>()->SetDefaultColor(Palette::surface);
    label->Get<Button>()->onClick.Add(this, [this, number] { Tap(number); });
    for (PointerKind kind : {PointerKind::Enter, PointerKind::Exit})
      ListenToPointer(*label, kind, this, [this, number](const PointerEvent& event) {
        states[number].isPointedAt = event.kind == PointerKind::Enter;
      });
  }
}

void QSNLTap::Tap(int number) {
  Ref<SceneObject> label = labels->Child(number);
  label->Get<HoverTextButton>()->SetEnabled(false);
  if (!remaining.erase(number)) {
    submitStatus = -1;
    return ShowMistake(number);
  }
  label->Get<Button>()->SetEnabled(false);
  TextOf(*label)->SetColor(Color(0, 1, 0, 1));
  if (remaining.empty()) submitStatus = 1;
}

// The number stays red until the pointer leaves it, but at least for a moment, because a finger lifts straight away.
void QSNLTap::ShowMistake(int number) {
  Ref<SceneObject> label = labels->Child(number);
  TextOf(*label)->SetColor(Color(1, 0, 0, 1));
  states[number].freshMistakes++;
  After(0.6, this, [this, label, number] {
    if (--states[number].freshMistakes > 0) return;
    label->Get<HoverTextButton>()->SetEnabled(true);
    if (!states[number].isPointedAt) TextOf(*label)->SetColor(Palette::surface);
  });
}
