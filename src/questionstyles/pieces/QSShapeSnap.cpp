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

static std::vector<Shape> ShapesOf(const Question& question) {
  std::vector<Shape> shapes;
  for (const std::string& value : {question.a, question.b, question.c, question.d}) {
    if (Chars::IsBlank(value)) continue;
    if (!value.contains('#')) shapes.push_back({value});
    else if (Picture picture = Util::LoadQuestionImage(Chars::ReplaceAll(value, "#", "")))
      shapes.push_back({value, picture.Size()});
    else Log::Warning("Question {}: there is no picture {}", question.id, value);
  }
  return shapes;
}

// Scales pictures so that they keep their relative sizes.
static void Show(SceneObject& slot, const Shape& shape, Vec2 largest) {
  slot.SetActive(true);
  TranslateLocally(slot, 6.f * Random::Whole(-5, 5), 6.f * Random::Whole(-10, 10));
  LoadContent(slot, shape.value);
  if (shape.naturalSize == Vec2()) return;
  slot.SetSize(slot.Size() * std::min(shape.naturalSize.x / largest.x, shape.naturalSize.y / largest.y));
}

}  // namespace ShapeSnap

void QSShapeSnap::LoadQuestion(const Question& question) {
  const std::vector<ShapeSnap::Shape> shapes = ShapeSnap::ShapesOf(question);
  if (shapes.empty()) throw std::invalid_argument("there is no shape");
  Vec2 largest;
  for (const auto& [value, size] : shapes) largest = {std::max(largest.x, size.x), std::max(largest.y, size.y)};

  std::vector<Ref<SceneObject>> slots = tiles->Children();
  Shuffle(slots);
  for (size_t i = 0; i < shapes.size(); ++i) {
    Ref<SceneObject> piece = slots.at(2 * i), shadow = slots.at(2 * i + 1);
    piece->name = "piece" + std::to_string(i + 1);
    shadow->name = "shadow" + std::to_string(i + 1);
    ShapeSnap::Show(*piece, shapes[i], largest);
    ShapeSnap::Show(*shadow, shapes[i], largest);
    MakePiece(*piece, shapes[i].value);
    shadow->Get<Image>()->SetColor(Color(0, 0, 0, 0.3f));
    shadows.push_back({shadow, shapes[i].value});
  }
}

void QSShapeSnap::MakePiece(SceneObject& slot, const std::string& value) {
  Ref<DraggablePiece> piece = slot.Add<DraggablePiece>();
  piece->onDrop = {this, [this, piece, value] { Drop(*piece, value); }};
  piece->onLanded = {this, [this, piece] { OnPieceLanded(*piece); }};
}

// Compares the piece with the nearest free shadow within the piece's own width. If the piece is still closer to its
// home than to that shadow, dropping it isn't a mistake.
void QSShapeSnap::Drop(DraggablePiece& piece, const std::string& value) {
  Shadow* nearest = nullptr;
  float shortest = piece.object->Width();
  for (Shadow& shadow : shadows) {
    const float distance = Distance(shadow.object->LocalPosition(), piece.object->LocalPosition());
    if (shadow.matched || distance >= shortest) continue;
    nearest = &shadow;
    shortest = distance;
  }
  if (!nearest || nearest->value != value) {
    const bool isPutBack = Distance(*piece.home, piece.object->LocalPosition()) < shortest;
    if (nearest && !isPutBack) submitStatus = -1;
    piece.FlyHome();
    return;
  }
  nearest->matched = true;
  piece.SetEnabled(false);
  piece.FlyTo(*nearest->object);
}

void QSShapeSnap::OnPieceLanded(DraggablePiece& piece) {
  if (piece.IsEnabled()) return;  // pieces on a shadow are disabled, so this one has flown home
  click->Play();
  piece.object->Get<Image>()->SetOpacity(0.6f);
  if (std::ranges::all_of(shadows, &Shadow::matched)) submitStatus = 1;
}
