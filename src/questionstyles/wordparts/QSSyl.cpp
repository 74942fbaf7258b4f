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
  baseWord = Chars::Trim(question.question);
  ReadAcceptedSplits(question);
  ShowWord();

  for (PointerKind kind : {PointerKind::BeginDrag, PointerKind::Drag}) {
    ListenToPointer(*canvas, kind, this, [this](const PointerEvent& event) { DrawStroke(event); });
  }
  ListenToPointer(*canvas, PointerKind::EndDrag, this, [this](const PointerEvent& event) { EndStroke(event); });
  ResetButtonPressed();
}

// Shows the letters with blanks around them, and scales long words down.
void QSSyl::ShowWord() {
  constexpr int maxLengthAtFullSize = 10;
  // Texts show this letter as a non-breaking space, which also takes up room at the end of a line.
  constexpr char blank[] = "\u012B";
  std::string spacedWord = blank;
  for (char32_t letter : Chars::ToCodePoints(baseWord)) spacedWord += Chars::FromCodePoint(letter) + blank;
  wordLabel->SetText(spacedWord);

  const float width = wordLabel->PreferredSize().x;
  wordLabel->object->SetWidth(width);
  canvas->SetWidth(width);

  const int length = std::max(Chars::Length(baseWord), maxLengthAtFullSize);
  const float scaleForLength = float(maxLengthAtFullSize) / float(length);
  const float scaleThatFits = scalingCanvas->Width() / width;
  scalingCanvas->SetScale(std::min(scaleForLength, scaleThatFits));
}

void QSSyl::ReadAcceptedSplits(const Question& question) {
  for (const std::string& splitWord : Chars::Split(question.a, ",")) {
    Split split = Chars::Split(splitWord, "|");
    for (std::string& syllable : split) syllable = Chars::Trim(syllable);
    const bool hasEmptySyllable = std::ranges::count(split, "") > 0;
    const bool makesUpWord = Chars::Join(split, "") == WithoutSpaces(baseWord);
    const bool isUsable = split.size() > 1 && makesUpWord && !hasEmptySyllable;
    if (isUsable) possibleAnswers.push_back(split);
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

// Cuts the word if the stroke was long enough and led downwards.
void QSSyl::EndStroke(const PointerEvent& event) {
  constexpr float minLength = 100, straightDown = -90, tolerance = 55;
  if (!IsInteractionEnabled()) return;
  fading = Tweens::FadeTo(*line->object->Get<Group>(), 0, 1);

  const Vec2 stroke = object->CanvasToLocal(event.position) - object->CanvasToLocal(event.pressPosition);
  const float degrees = std::atan2(stroke.y, stroke.x) * 180 / std::numbers::pi_v<float>;
  const bool leadsDown = degrees > straightDown - tolerance && degrees < straightDown + tolerance;
  if (!leadsDown || stroke.Length() <= minLength) return;

  const Vec2 middle = wordLabel->object->CanvasToLocal(Lerp(event.pressPosition, event.position, 0.5f));
  const int caretIndex = wordLabel->Layout().NearestCaretIndex(middle);
  Cut(caretIndex / 2);  // both sides of a blank mean the same cut
}

// --- Syllables

void QSSyl::Cut(int afterLetters) {
  const int wordLength = Chars::Length(baseWord);
  const bool isInsideWord = afterLetters > 0 && afterLetters < wordLength;
  if (!isInsideWord || selectionIndexes.contains(afterLetters)) return;

  selectionIndexes.insert({afterLetters, wordLength});  // the last syllable ends with the word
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

// Returns the x position of the cut, which goes through the middle of a blank.
float QSSyl::CutPosition(int afterLetters) const {
  const bool isWordEnd = afterLetters == Chars::Length(baseWord);
  if (isWordEnd) return canvas->Width() / 2;
  const int blankIndex = 2 * afterLetters;  // in the label, there's a blank before each letter
  return wordLabel->Layout().Characters().at(blankIndex).box.Centre().x;
}

void QSSyl::SelectionTileAssigner() {
  for (const Ref<Image>& tile : std::exchange(tiles, {})) Destroy(tile->object);
  float left = -canvas->Width() / 2;
  for (int cut : selectionIndexes) {
    const float right = CutPosition(cut);
    AddTile(left, right);
    left = right;
  }
}

void QSSyl::AddTile(float left, float right) {
  using namespace BrandColor;
  static constexpr std::array colours = {SetSaturation(Red, 0.2f), SetSaturation(Yellow, 0.6f),
                                         SetSaturation(Green, 0.2f), SetSaturation(LightBlue, 0.2f),
                                         SetSaturation(Purple, 0.2f)};
  constexpr float gap = 10;
  const Ref<Image> tile = Duplicate(tileTemplate);
  tile->object->name = "Tile" + std::to_string(tiles.size());
  tile->object->SetWidth(right - left - gap);
  tile->object->SetLocalPosition({(left + right) / 2, 0});
  tile->object->SetAsFirstSibling();
  tile->SetColor(colours[tiles.size() % colours.size()]);
  tiles.push_back(tile);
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
  const bool isCorrect = std::ranges::count(possibleAnswers, syllables) > 0;
  if (isCorrect) {
    SetInteractionEnabled(false);
    doneButton->SetInteractable(false);
    resetButton->SetInteractable(false);
    MarkAnswer(true);
    return;
  }

  MarkAnswer(false);
  if (InAssessment()) return;
  ResetAfterWrong(AnswerToCompareWith(syllables));
  answerBox->ShowMistake();
}

// Returns true if both have the same number of syllables, and at least one of them is the same.
static bool ArePartlyEqual(const std::vector<std::string>& first, const std::vector<std::string>& second) {
  if (first.size() != second.size()) return false;
  for (size_t i = 0; i < first.size(); ++i) {
    if (first[i] == second[i]) return true;
  }
  return false;
}

// Returns an accepted split that the child has partly found, or else the first one.
QSSyl::Split QSSyl::AnswerToCompareWith(const Split& syllables) const {
  Split answer = possibleAnswers.front();
  for (const Split& split : possibleAnswers) {
    if (ArePartlyEqual(split, syllables)) answer = split;
  }
  return answer;
}

// Keeps the cuts that are in the right place, if the number of syllables is right. The end of the word always is, so if
// every cut was wrong, one tile stays behind the whole word.
void QSSyl::ResetAfterWrong(const Split& correctSyllables) {
  if (selectionIndexes.size() != correctSyllables.size()) return ResetButtonPressed();
  const std::vector<int> cuts(selectionIndexes.begin(), selectionIndexes.end());
  int correctLength = 0;
  for (size_t i = 0; i < cuts.size(); ++i) {
    const int lengthBeforeCut = Chars::Length(WithoutSpaces(Chars::Part(baseWord, 0, cuts[i])));
    correctLength += Chars::Length(correctSyllables[i]);
    if (lengthBeforeCut != correctLength) selectionIndexes.erase(cuts[i]);
  }
  doneButton->SetInteractable(false);  // until the child cuts again
  SelectionTileAssigner();
}
