#include "questionstyles/counting/QSTenFrameBuild.h"

#include "core/helpers/StringExtensions.h"

QUESTION_STYLE(QSTenFrameBuild, {"tenframebuild"})

void QSTenFrameBuild::LoadQuestion(const Question& question) {
  targetCounters = std::clamp(ParseInt(question.a), 1, 20);
  const bool fillAcross = question.c != "down";
  tenframes->SetUp(targetCounters, fillAcross);

  tenframes->onCountChanged = {this, [this] { doneButton->SetInteractable(tenframes->Count() > 0); }};
  tenframes->onCountChanged.Call();

  const int counterSetSize = question.b.empty() ? (fillAcross ? 5 : 2) : std::clamp(ParseInt(question.b), 2, 5);
  for (int i = 0; i < counterSetSize; ++i) {
    const float x = (i - (counterSetSize - 1) / 2.f) * counterSource->Width();
    Duplicate(*counterSource, counterSetSource.Get())->SetLocalPosition({x, 0});
  }
  for (const Ref<SceneObject>& member : counterSetSource->Children()) member->name = "counter";
  counterSetSource->SetWidth(counterSetSize * counterSource->Width() + 24);
  tenframes->EnableDragFromPileOfSets(*counterSetSource);
  tenframes->EnableDragFromPile(*counterSource);
}
