#include "questionstyles/counting/QSTenFrameBuild.h"

#include "core/helpers/StringExtensions.h"

QUESTION_STYLE(QSTenFrameBuild, {"tenframebuild"})

void QSTenFrameBuild::LoadQuestion(const Question& question) {
  targetCounters = std::clamp(ParseInt(question.a), 1, 20);
  const bool fillAcross = question.c != "down";
  tenframes->SetUp(targetCounters, fillAcross);
  tenframes->onCountChanged = {this, [this] { doneButton->SetInteractable(tenframes->Count() > 0); }};
  tenframes->onCountChanged.Call();

  int setSize = fillAcross ? 5 : 2;  // a whole row or column of a frame
  if (!question.b.empty()) setSize = std::clamp(ParseInt(question.b), 2, 5);
  MakeCounterSet(setSize);
  tenframes->EnableDragFromPileOfSets(*counterSetSource);
  tenframes->EnableDragFromPile(*counterSource);
}

void QSTenFrameBuild::MakeCounterSet(int size) {
  constexpr float margins = 24;
  const float counterWidth = counterSource->Width();
  for (int i = 0; i < size; ++i) {
    const Ref<SceneObject> counter = Duplicate(*counterSource, counterSetSource.Get());
    counter->name = "counter";
    counter->SetLocalPosition({(i - (size - 1) / 2.f) * counterWidth, 0});
  }
  counterSetSource->SetWidth(size * counterWidth + margins);
}
