#include "questionstyles/pieces/QSShapeSnap.h"

#include <stdexcept>

#include "core/Util.h"
#include "core/helpers/CollectionExtensions.h"
#include "core/helpers/SceneObjectExtensions.h"
#include "engine/values/Chars.h"
#include "engine/values/Log.h"

QUESTION_STYLE(QSShapeSnap, {"shapesnap"})

namespace ShapeSnap {

struct Shape {
  std::string value;
  Vec2 naturalSize;  // zero for text
};

// Leaves out missing pictures.
static std::vector<Shape> ShapesOf(const Question& question) {
  std::vector<Shape> shapes;
  for (const std::string& value : {question.a, question.b, question.c, question.d}) {
    if (Chars::IsBlank(value)) continue;
    const bool isPicture = value.contains('#');
    if (!isPicture) {
      shapes.push_back({value});
      continue;
    }
    const Picture picture = Util::LoadQuestionImage(Chars::ReplaceAll(value, "#", ""));
    if (picture) shapes.push_back({value, picture.Size()});
    else Log::Warning("Question {}: there is no picture {}", question.id, value);
  }
  return shapes;
}

static Vec2 LargestSize(const std::vector<Shape>& shapes) {
  Vec2 largest;
  for (const Shape& shape : shapes) {
    largest.x = std::max(largest.x, shape.naturalSize.x);
    largest.y = std::max(largest.y, shape.naturalSize.y);
  }
  return largest;
}

// Moves the slot a little, so that the shapes aren't in straight rows.
static void Scatter(SceneObject& slot) {
  constexpr float stepSize = 6;
  const int stepsRight = Random::Whole(-5, 5);
  const int stepsUp = Random::Whole(-10, 10);
  TranslateLocally(slot, stepSize * stepsRight, stepSize * stepsUp);
}

// Scales pictures so that they keep their relative sizes.
static void Show(SceneObject& slot, const Shape& shape, Vec2 largest) {
  slot.SetActive(true);
  LoadContent(slot, shape.value);

  const bool isText = shape.naturalSize == Vec2();
  if (isText) return;
  const float scale = std::min(shape.naturalSize.x / largest.x, shape.naturalSize.y / largest.y);
  slot.SetSize(slot.Size() * scale);
}

}  // namespace ShapeSnap

void QSShapeSnap::LoadQuestion(const Question& question) {
  const std::vector<ShapeSnap::Shape> shapes = ShapeSnap::ShapesOf(question);
  if (shapes.empty()) throw std::invalid_argument("there is no shape");
  const Vec2 largest = ShapeSnap::LargestSize(shapes);
  std::vector<Ref<SceneObject>> slots = tiles->Children();
  Shuffle(slots);
  for (size_t i = 0; i < shapes.size(); ++i) {
    const std::string number = std::to_string(i + 1);
    const Ref<SceneObject> piece = slots.at(2 * i);
    const Ref<SceneObject> shadow = slots.at(2 * i + 1);
    piece->name = "piece" + number;
    shadow->name = "shadow" + number;

    for (const Ref<SceneObject>& slot : {piece, shadow}) {
      ShapeSnap::Scatter(*slot);
      ShapeSnap::Show(*slot, shapes[i], largest);
    }
    MakePiece(*piece, shapes[i].value);
    shadow->Get<Image>()->SetColor(Color(0, 0, 0, 0.3f));
    shadows.push_back({shadow, shapes[i].value});
  }
}

void QSShapeSnap::MakePiece(SceneObject& slot, const std::string& value) {
  Ref<DraggablePiece> piece = slot.Add<DraggablePiece>();
  piece->onDrop = {this, [this, piece, value] { Drop(*piece, value); }};
}

void QSShapeSnap::Drop(DraggablePiece& piece, const std::string& value) {
  Shadow* shadow = ShadowNear(piece);
  const bool fits = shadow && shadow->value == value;
  if (fits) {
    shadow->matched = true;
    piece.SetEnabled(false);
    piece.onLanded = {this, [this, matchedPiece = Ref<DraggablePiece>(&piece)] { OnPieceMatched(*matchedPiece); }};
    piece.FlyTo(*shadow->object);
    return;
  }

  // If the piece is still closer to its home than to the shadow, the child has put it back, which isn't a mistake.
  const Vec2 position = piece.object->LocalPosition();
  const bool isMistake =
      shadow && Distance(*piece.home, position) >= Distance(shadow->object->LocalPosition(), position);
  if (isMistake) MarkAnswer(false);
  piece.FlyHome();
}

// Returns the nearest free shadow within the piece's own width, or null.
QSShapeSnap::Shadow* QSShapeSnap::ShadowNear(const DraggablePiece& piece) {
  Shadow* nearest = nullptr;
  float shortestDistance = piece.object->Width();
  for (Shadow& shadow : shadows) {
    const float distance = Distance(shadow.object->LocalPosition(), piece.object->LocalPosition());
    if (shadow.matched || distance >= shortestDistance) continue;
    nearest = &shadow;
    shortestDistance = distance;
  }
  return nearest;
}

// Called once the piece has reached its shadow.
void QSShapeSnap::OnPieceMatched(DraggablePiece& piece) {
  click->Play();
  piece.object->Get<Image>()->SetOpacity(0.6f);
  if (std::ranges::all_of(shadows, &Shadow::matched)) MarkAnswer(true);
}
