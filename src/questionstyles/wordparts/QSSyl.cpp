#include "questionstyles/wordparts/QSSyl.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "core/colours/BrandColor.h"
#include "engine/drawing/graphics/Group.h"
#include "engine/values/Chars.h"
#include "engine/values/Log.h"
#include "localisation/Terms.h"

QUESTION_STYLE(QSSyl, {"syl", [](const Question& question) {
                         return ThemeWithQuestionText(Chars::ReplaceAll(Terms::questionSyl(), "%s", question.question));
                       }})

// Syllables don't include spaces: "ice cream" has the syllables "ice" and "cream".
static std::string WithoutSpaces(const std::string& text) { return Chars::ReplaceAll(text, " ", ""); }

void QSSyl::LoadQuestion(const Question& question) {
  constexpr int maxLengthAtFullSize = 10;
  constexpr char blank[] = "\u012B";  // unlike a space, this also takes up room at the end of a line
  baseWord = Chars::Trim(question.question);
  ReadAcceptedSplits(question);

  std::string spaced = blank;
  for (char32_t letter : Chars::ToCodePoints(baseWord)) spaced += Chars::FromCodePoint(letter) + blank;
  wordLabel->SetText(spaced);
  const float width = wordLabel->PreferredSize().x;
  wordLabel->object->SetWidth(width);
  canvas->SetWidth(width);
  const float forLength = float(maxLengthAtFullSize) / float(std::max(Chars::Length(baseWord), maxLengthAtFullSize));
  scalingCanvas->SetScale(std::min(forLength, scalingCanvas->Width() / width));

  for (PointerKind kind : {PointerKind::BeginDrag, PointerKind::Drag})
    ListenToPointer(*canvas, kind, this, [this](const PointerEvent& event) { DrawStroke(event); });
  ListenToPointer(*canvas, PointerKind::EndDrag, this, [this](const PointerEvent& event) { EndStroke(event); });
  ResetButtonPressed();
}

void QSSyl::ReadAcceptedSplits(const Question& question) {
  for (const std::string& written : Chars::Split(question.a, ",")) {
    Split split = Chars::Split(written, "|");
    for (std::string& syllable : split) syllable = Chars::Trim(syllable);
    if (split.size() > 1 && Chars::Join(split, "") == WithoutSpaces(baseWord) && !std::ranges::count(split, ""))
      possibleAnswers.push_back(split);
    else Log::Error("Question {}: leaving out a split, because its syllables don't make up the word", question.id);
  }
  if (possibleAnswers.empty()) throw std::invalid_argument("the word has no syllables");
}

// --- Strokes

void QSSyl::DrawStroke(const PointerEvent& event) {
  if (!IsInteractionEnabled()) return;
  fading.Stop();
  line->object->Get<Group>()->SetOpacity(1);
  line->SetPoints({line->object->CanvasToLocal(event.pressPosition), line->object->CanvasToLocal(event.position)});
}

void QSSyl::EndStroke(const PointerEvent& event) {
  constexpr float shortest = 100;
  if (!IsInteractionEnabled()) return;
  fading = Tweens::FadeTo(*line->object->Get<Group>(), 0, 1);
  const Vec2 way = object->CanvasToLocal(event.position) - object->CanvasToLocal(event.pressPosition);
  const float angle = std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>;
  if (angle <= -145 || angle >= -35 || way.Length() <= shortest) return;
  const Vec2 middle = wordLabel->object->CanvasToLocal(Lerp(event.pressPosition, event.position, 0.5f));
  Cut(wordLabel->Layout().NearestCaretIndex(middle) / 2);  // both sides of a blank mean the same cut
}

// --- Syllables

void QSSyl::Cut(int afterLetters) {
  const int end = Chars::Length(baseWord);
  if (afterLetters <= 0 || afterLetters >= end || selectionIndexes.contains(afterLetters)) return;
  selectionIndexes.insert({afterLetters, end});
  SelectionTileAssigner();
  resetButton->SetInteractable(true);
  doneButton->SetInteractable(true);
}

std::vector<std::string> QSSyl::Syllables() const {
  Split syllables;
  int from = 0;
  for (int to : selectionIndexes) {
    syllables.push_back(WithoutSpaces(Chars::Part(baseWord, from, to - from)));
    from = to;
  }
  return syllables;
}

void QSSyl::SelectionTileAssigner() {
  using namespace BrandColor;
  static constexpr std::array colours = {SetSaturation(Red, 0.2f), SetSaturation(Yellow, 0.6f),
                                         SetSaturation(Green, 0.2f), SetSaturation(LightBlue, 0.2f),
                                         SetSaturation(Purple, 0.2f)};
  constexpr float gap = 10;
  for (const Ref<Image>& tile : std::exchange(tiles, {})) Destroy(tile->object);
  float left = -canvas->Width() / 2;
  for (int cut : selectionIndexes) {
    const bool isLast = cut == Chars::Length(baseWord);
    const float right = isLast ? canvas->Width() / 2 : wordLabel->Layout().Characters().at(2 * cut).box.Centre().x;
    Ref<Image> tile = Duplicate(tileTemplate);
    tile->object->name = "Tile" + std::to_string(tiles.size());
    tile->object->SetWidth(right - left - gap);
    tile->object->SetLocalPosition({(left + right) / 2, 0});
    tile->object->SetAsFirstSibling();
    tile->SetColor(colours[tiles.size() % colours.size()]);
    tiles.push_back(tile);
    left = right;
  }
}

void QSSyl::ResetButtonPressed() {
  resetButton->SetInteractable(false);
  doneButton->SetInteractable(false);
  selectionIndexes.clear();
  SelectionTileAssigner();
}

// --- Marking

void QSSyl::DoneButtonPressed() {
  const Split syllables = Syllables();
  if (std::ranges::count(possibleAnswers, syllables)) {
    SetInteractionEnabled(false);
    doneButton->SetInteractable(false);
    resetButton->SetInteractable(false);
    submitStatus = 1;
    return;
  }
  submitStatus = -1;
  if (InAssessment()) return;
  Split correctList = possibleAnswers.front();  // the first split, unless the child has partly found another one
  for (const Split& split : possibleAnswers)
    for (size_t i = 0; i < split.size() && split.size() == syllables.size(); ++i)
      if (split[i] == syllables[i]) correctList = split;
  ResetAfterWrong(correctList);
  answerBox->ShowMistake();
}

// Keeps the cuts that are in the right place, if the number of syllables is right.
void QSSyl::ResetAfterWrong(const Split& correctList) {
  if (selectionIndexes.size() != correctList.size()) return ResetButtonPressed();
  const std::vector<int> cuts(selectionIndexes.begin(), selectionIndexes.end());
  int expected = 0;
  for (size_t i = 0; i < cuts.size(); ++i) {
    expected += Chars::Length(correctList[i]);
    if (Chars::Length(WithoutSpaces(Chars::Part(baseWord, 0, cuts[i]))) != expected) selectionIndexes.erase(cuts[i]);
  }
  doneButton->SetInteractable(false);
  SelectionTileAssigner();
}
