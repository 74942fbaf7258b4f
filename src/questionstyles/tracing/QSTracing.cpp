#include "questionstyles/tracing/QSTracing.h"

#include <algorithm>
#include <iterator>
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

// Some pairs of letters look better closer together or farther apart.
static float ExtraGapInPair(const std::string& letterPair) {
  static const std::map<std::string, float> gaps = {{"ff", -60}, {"il", 10}, {"ll", 10}, {"ch", 10}, {"fl", 15},
                                                    {"yi", 15},  {"in", 10}, {"sn", 15}, {"ni", 15}};
  return GetValue(gaps, letterPair);
}

void QSTracing::LoadQuestion(const Question& question) {
  constexpr int maxLength = 6;
  const std::string& text = TextToTrace(question);
  const std::string word = Chars::Part(text, 0, maxLength);
  const bool isPicture = text.contains('#');
  if (Chars::IsBlank(word) || isPicture) throw std::invalid_argument("nothing to trace");

  const int wordLength = Chars::Length(word);
  scale = 3 - 0.15f * float(wordLength - 1);  // long words get smaller letters

  float wordWidth = 0;
  for (int i = 0; i < wordLength; ++i) {
    const Ref<SceneObject> character = AddCharacter(Chars::Part(word, i, 1));
    const float width = character->Width() + scale;  // with a gap as wide as one pixel of its picture
    if (i > 0) wordWidth += ExtraGapInPair(Chars::Part(word, i - 1, 2));
    character->SetLocalPosition({wordWidth + width / 2, 0});
    wordWidth += width;

    const size_t strokesBefore = letters.size();
    AddStrokes(*character);
    const bool hasStrokes = letters.size() > strokesBefore;
    if (!hasStrokes) Log::Warning("Question {}: \"{}\" has no strokes", question.id, character->name);
  }
  TranslateLocally(*wordLayer, -wordWidth / 2);  // centres the word

  SetUpArrow(wordLength);
  UpdateLetter();  // if no character has strokes, there's nothing to trace, so this marks the answer straight away
}

// A character that has no pictures is shown as text.
Ref<SceneObject> QSTracing::AddCharacter(const std::string& character) {
  const Ref<SceneObject> copy = Duplicate(*letterTemplate, wordLayer.Get());
  const Ref<Image> form = copy->Get<Image>();
  const Ref<SceneObject> guide = copy->Find("Guide");
  copy->name = character;

  const bool hasPictures = Assets::Has(character + "Form");
  if (hasPictures) {
    Util::LoadQuestionSpriteToImage(character + "Form", form);
    Util::LoadQuestionSpriteToImage(character + "Guide", guide->Get<Image>());
    copy->SetSize(form->GetPicture().Size() * scale);
  } else {
    form->SetEnabled(false);
    guide->SetActive(false);
    LoadContent(*copy, character);
  }
  return copy;
}

void QSTracing::AddStrokes(SceneObject& character) {
  constexpr int maxStrokes = 4;
  std::vector<Ref<TracedStroke>> strokes;
  for (int number = 1; number <= maxStrokes; ++number) {
    const std::string pictureName = character.name + "Complete" + std::to_string(number);
    if (!Assets::Has(pictureName)) break;
    const Ref<TracedStroke> stroke = Duplicate(*character.Find("Mask"))->Get<TracedStroke>();
    stroke->object->name = pictureName;
    stroke->form = character.Get<Image>();
    stroke->SetLetter(Util::LoadQuestionImage(pictureName), *wordLayer);
    const bool hasPath = !stroke->positions.empty();
    if (hasPath) strokes.push_back(stroke);
  }

  if (strokes.empty()) return;
  strokes.front()->startOfLetter = true;
  strokes.back()->endOfStroke = true;
  std::ranges::copy(strokes, std::back_inserter(letters));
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
  ListenToPointer(*arrow, PointerKind::Up, this, [this](const PointerEvent&) { AdvanceIfStrokeComplete(); });
}

// --- The finger

void QSTracing::GrabArrow(Vec2 touch) {
  draggable = letterIndex < letters.size() && Distance(touch, arrow->LocalPosition()) < 2 * maxMatchRadius;
  if (draggable) UpdateArrow(touch);
}

// Goes on to the next stroke if this one is complete. If it isn't, anything traced so far stays.
void QSTracing::AdvanceIfStrokeComplete() {
  if (!IsInteractionEnabled() || letterIndex >= letters.size()) return;
  TracedStroke& stroke = *letters[letterIndex];
  stroke.form->SetColor(Color(1, 1, 1, 1));  // it may be green
  if (!stroke.IsTraced()) return;

  stroke.RevealAll();
  ++letterIndex;
  UpdateLetter();
}

// --- The arrow

// Moves the arrow to the start of the stroke. If that's near, the child can go on without lifting the finger.
void QSTracing::UpdateLetter() {
  constexpr float nearEnoughToGoOn = 80;
  const bool isFinished = letterIndex >= letters.size();
  if (isFinished) {
    MarkAnswer(true);
    draggable = false;
    arrow->SetActive(false);
    return;
  }

  TracedStroke& stroke = *letters[letterIndex];
  const Vec2 start = stroke.positions.front();
  draggable = !stroke.startOfLetter && Distance(arrow->LocalPosition(), start) < nearEnoughToGoOn;
  stroke.matches.front() = true;
  arrow->SetLocalPosition(start);
  PointArrowAlongStroke();
}

void QSTracing::UpdateArrow(Vec2 touch) {
  const std::optional<int> closest = TraceNear(touch);
  if (!closest) return;
  TracedStroke& stroke = *letters[letterIndex];
  std::fill_n(stroke.matches.begin(), *closest + 1, true);  // also traces any points that the finger has skipped
  stroke.RevealUpTo(*closest, maxShowRadius);
  arrow->SetLocalPosition(stroke.positions[*closest]);

  if (stroke.IsTraced()) FinishStroke();
  else PointArrowAlongStroke();
}

// Marks points near both the finger and the arrow as traced. Returns the one closest to the finger.
std::optional<int> QSTracing::TraceNear(Vec2 touch) {
  TracedStroke& stroke = *letters[letterIndex];
  std::optional<int> closest;
  float shortestDistance = touchAreaRadius;
  for (int i = 0; i < std::ssize(stroke.positions); ++i) {
    const float distance = Distance(stroke.positions[i], touch);
    const bool isNearFinger = distance < touchAreaRadius;
    const bool isNearArrow = Distance(stroke.positions[i], arrow->LocalPosition()) < maxMatchRadius;
    if (!isNearFinger || !isNearArrow) continue;

    stroke.matches[i] = true;
    if (distance >= shortestDistance) continue;
    shortestDistance = distance;
    closest = i;
  }
  return closest;
}

// Turns the arrow towards the next few points that haven't been traced yet.
void QSTracing::PointArrowAlongStroke() {
  constexpr int pointsAhead = 4;
  const TracedStroke& stroke = *letters[letterIndex];
  if (stroke.IsTraced()) return;
  const int next = stroke.FirstUntracedPoint();
  const int end = std::min(next + pointsAhead, int(stroke.positions.size()));

  Vec2 direction;
  for (int i = next; i < end; ++i) direction += stroke.positions[i] - arrow->LocalPosition();
  const float degreesFromDown = std::atan2(direction.x, -direction.y) * 180 / std::numbers::pi_v<float>;
  arrow->SetRotation(degreesFromDown);
}

// If the character's next stroke begins here, goes straight on to it. Otherwise, the character turns green until the
// finger lifts.
void QSTracing::FinishStroke() {
  TracedStroke& stroke = *letters[letterIndex];
  const Vec2 end = stroke.positions.back();
  const int lastPoint = int(stroke.positions.size()) - 1;
  draggable = false;
  arrow->SetLocalPosition(end);
  stroke.RevealUpTo(lastPoint, maxShowRadius);

  const bool isLastOfCharacter = stroke.endOfStroke;
  const float maxGap = 10 * scale;  // ten pixels of the character's picture
  const bool nextBeginsHere = !isLastOfCharacter && Distance(letters[letterIndex + 1]->positions.front(), end) < maxGap;
  if (nextBeginsHere) return AdvanceIfStrokeComplete();  // as if the finger had lifted
  stroke.form->SetColor(BrandColor::SetSaturation(BrandColor::Green, 0.1f));
}
