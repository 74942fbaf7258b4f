#include "questionstyles/tracing/QSTracing.h"

#include <map>
#include <stdexcept>

#include "core/Util.h"
#include "core/colours/BrandColor.h"
#include "core/helpers/CollectionExtensions.h"
#include "core/helpers/SceneObjectExtensions.h"
#include "engine/text/Text.h"
#include "engine/values/Chars.h"
#include "engine/values/Log.h"
#include "localisation/Terms.h"

static const std::string& TextToTrace(const Question& question) {
  return BuildSettings::IsCurrentProduct(Constants::SPELL) ? question.question : question.a;
}

static QuestionTheme FreeTraceTheme(const Question& question) {
  const bool isLetter = Chars::Length(TextToTrace(question)) == 1;
  return ProductTheme(isLetter ? Terms::questionTracingLetter() : Terms::questionTracingWord());
}

QUESTION_STYLE(QSTracing, {"tracing", ProductTheme}, {"ftrace", FreeTraceTheme})

// --- The word

void QSTracing::LoadQuestion(const Question& question) {
  static const std::map<std::string, float> letterPairOffsets = {
      {"ff", -60}, {"il", 10}, {"ll", 10}, {"ch", 10}, {"fl", 15}, {"yi", 15}, {"in", 10}, {"sn", 15}, {"ni", 15}};
  const std::string word = Chars::Part(TextToTrace(question), 0, 6);
  if (Chars::IsBlank(word) || TextToTrace(question).contains('#')) throw std::invalid_argument("nothing to trace");
  const int wordLength = Chars::Length(word);
  scale = 3 - 0.15f * float(wordLength - 1);

  float width = 0;
  for (int i = 0; i < wordLength; ++i) {
    Ref<SceneObject> character = AddCharacter(Chars::Part(word, i, 1));
    if (i > 0) width += GetValue(letterPairOffsets, Chars::Part(word, i - 1, 2));
    character->SetLocalPosition({width + (character->Width() + scale) / 2, 0});
    width += character->Width() + scale;
    const size_t strokesBefore = letters.size();
    AddStrokes(*character);
    if (letters.size() == strokesBefore)
      Log::Warning("Question {}: \"{}\" has no strokes", question.id, character->name);
  }
  TranslateLocally(*wordLayer, -width / 2);
  SetUpArrow(wordLength);
  UpdateLetter();
}

// A character that has no pictures is shown as text.
Ref<SceneObject> QSTracing::AddCharacter(const std::string& character) {
  Ref<SceneObject> copy = Duplicate(*letterTemplate, wordLayer.Get());
  copy->name = character;
  if (Assets::Has(character + "Form")) {
    Util::LoadQuestionSpriteToImage(character + "Form", copy->Get<Image>());
    Util::LoadQuestionSpriteToImage(character + "Guide", copy->Find("Guide")->Get<Image>());
    copy->SetSize(copy->Get<Image>()->GetPicture().Size() * scale);
  } else {
    copy->Get<Image>()->SetEnabled(false);
    copy->Find("Guide")->SetActive(false);
    LoadContent(*copy, character);
  }
  return copy;
}

void QSTracing::AddStrokes(SceneObject& character) {
  const size_t first = letters.size();
  for (int number = 1; number <= 4; ++number) {
    const std::string key = character.name + "Complete" + std::to_string(number);
    if (!Assets::Has(key)) break;
    Ref<TracedStroke> stroke = Duplicate(*character.Find("Mask"))->Get<TracedStroke>();
    stroke->object->name = key;
    stroke->form = character.Get<Image>();
    stroke->SetLetter(Util::LoadQuestionImage(key), *wordLayer);
    if (!stroke->positions.empty()) letters.push_back(stroke);
  }
  if (letters.size() == first) return;
  letters[first]->startOfLetter = true;
  letters.back()->endOfStroke = true;
}

void QSTracing::SetUpArrow(int wordLength) {
  const float size = 1 - 0.05f * float(wordLength - 1);
  arrow->SetScale(size);
  arrow->SetAsLastSibling();
  maxShowRadius = 7 * scale;
  maxMatchRadius = arrow->Width() / 2 * size;
  touchAreaRadius = arrow->Child(0)->Width() / 2 * size;

  ListenToPointer(*arrow, PointerKind::Down, this,
                  [this](const PointerEvent& event) { GrabArrow(wordLayer->CanvasToLocal(event.position)); });
  ListenToPointer(*arrow, PointerKind::Drag, this, [this](const PointerEvent& event) {
    if (draggable && IsInteractionEnabled()) UpdateArrow(wordLayer->CanvasToLocal(event.position));
  });
  ListenToPointer(*arrow, PointerKind::Up, this, [this](const PointerEvent&) { ReleaseArrow(); });
}

// --- The finger

void QSTracing::GrabArrow(Vec2 touch) {
  draggable = letterIndex < letters.size() && Distance(touch, arrow->LocalPosition()) < 2 * maxMatchRadius;
  if (draggable) UpdateArrow(touch);
}

// Goes on to the next stroke if this one is complete. If it isn't, anything traced so far stays.
void QSTracing::ReleaseArrow() {
  if (!IsInteractionEnabled() || letterIndex >= letters.size()) return;
  TracedStroke& stroke = *letters[letterIndex];
  stroke.form->SetColor(Color(1, 1, 1, 1));
  if (stroke.FirstUntracedPoint() != -1) return;
  stroke.RevealAll();
  ++letterIndex;
  UpdateLetter();
}

// --- The arrow

void QSTracing::UpdateLetter() {
  constexpr float nearEnoughToGoOn = 80;
  if (letterIndex >= letters.size()) {
    submitStatus = 1;
    draggable = false;
    return arrow->SetActive(false);
  }
  TracedStroke& stroke = *letters[letterIndex];
  draggable = !stroke.startOfLetter && Distance(arrow->LocalPosition(), stroke.positions.front()) < nearEnoughToGoOn;
  stroke.matches.front() = true;
  arrow->SetLocalPosition(stroke.positions.front());
  PointArrowAlongStroke();
}

void QSTracing::UpdateArrow(Vec2 touch) {
  TracedStroke& stroke = *letters[letterIndex];
  const int closest = FindClosestPoint(touch);
  if (closest == -1) return;
  std::fill_n(stroke.matches.begin(), closest + 1, true);
  stroke.RevealUpTo(closest, maxShowRadius);
  arrow->SetLocalPosition(stroke.positions[closest]);
  if (stroke.FirstUntracedPoint() == -1) FinishStroke();
  else PointArrowAlongStroke();
}

// Marks points near both the finger and the arrow as traced. Returns the one closest to the finger, or -1 if there's
// none.
int QSTracing::FindClosestPoint(Vec2 touch) {
  TracedStroke& stroke = *letters[letterIndex];
  int closest = -1;
  for (int i = 0; i < std::ssize(stroke.positions); ++i) {
    const float distance = Distance(stroke.positions[i], touch);
    if (distance >= touchAreaRadius || Distance(stroke.positions[i], arrow->LocalPosition()) >= maxMatchRadius)
      continue;
    stroke.matches[i] = true;
    if (closest == -1 || distance < Distance(stroke.positions[closest], touch)) closest = i;
  }
  return closest;
}

// Turns the arrow towards the next few points that haven't been traced yet.
void QSTracing::PointArrowAlongStroke() {
  const TracedStroke& stroke = *letters[letterIndex];
  const int count = int(stroke.positions.size()), next = stroke.FirstUntracedPoint();
  if (next == -1) return;
  Vec2 ahead;
  for (int i = next; i < std::min(next + 4, count); ++i) ahead += stroke.positions[i] - arrow->LocalPosition();
  arrow->SetRotation(std::atan2(ahead.x, -ahead.y) * 180 / std::numbers::pi_v<float>);
}

// If the character's next stroke begins here, goes straight on to it. Otherwise, the character turns green until the
// finger lifts.
void QSTracing::FinishStroke() {
  TracedStroke& stroke = *letters[letterIndex];
  const Vec2 end = stroke.positions.back();
  draggable = false;
  arrow->SetLocalPosition(end);
  stroke.RevealUpTo(int(stroke.positions.size()) - 1, maxShowRadius);
  if (!stroke.endOfStroke && Distance(letters[letterIndex + 1]->positions.front(), end) < 10 * scale)
    return ReleaseArrow();
  stroke.form->SetColor(BrandColor::SetSaturation(BrandColor::Green, 0.1f));
}
