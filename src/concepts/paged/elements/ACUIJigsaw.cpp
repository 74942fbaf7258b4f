#include "concepts/paged/elements/ACUIJigsaw.h"

#include "concepts/paged/elements/ElementSizes.h"
#include "core/Util.h"
#include "engine/drawing/graphics/Group.h"

COMPONENT(ACUIJigsaw)

void ACUIJigsaw::Awake() {
  dragged = object->Get<DraggablePiece>();
  dragged->onBeginDrag = {this, [this] { parent->object->SetAsLastSibling(); }};
  dragged->onDrag = {this, [this] { ClampToPage(); }};
  auto dropOnRow = [this] {
    const bool isOnRow = Util::Intersects(*object, *parent->object);
    if (isOnRow) parent->OnPieceDropped(*this);
  };
  dragged->onDrop = {this, dropOnRow};
}

void ACUIJigsaw::Refresh(const Look& look, const std::string& text) {
  // Plain edges are the same for all types of connectors.
  auto show = [&](Image& image, const std::string& name, bool isPlain) {
    const std::string type = isPlain ? "" : std::to_string(look.connectorType);
    image.SetPicture(Assets::LoadPicture("Jigsaw/" + name + type));
    image.SetEnabled(bool(image.GetPicture()));
  };
  show(*leftFill, "leftFill", look.isStart);
  show(*leftOutline, "leftOutline", look.isStart);
  show(*connector, "connectorFill", /*isPlain=*/false);
  show(*connectorOutline, "connectorOutline", /*isPlain=*/false);
  show(*rightOutline, "rightOutline", look.isEnd);
  connector->object->SetActive(!look.isEnd);

  label->SetText(text);
  label->SetFontSize(paged::pieceFontSize);
  object->SetSize(paged::JigsawPieceSize(label->PreferredSize().x));
}

// Keeps the piece on the page, and within its visible part. A piece's position is its top left corner.
void ACUIJigsaw::ClampToPage() {
  const SceneObject* page = parent->object->Parent();
  const SceneObject* view = page->Parent();
  const Vec2 size = object->Size() * object->CanvasScale();
  Vec2 position = object->Position();
  for (const SceneObject* area : {page, view}) {
    const auto [bottomLeft, topLeft, topRight, bottomRight] = area->Corners();
    position.x = std::max(std::min(position.x, topRight.x - size.x), bottomLeft.x);
    position.y = std::min(std::max(position.y, bottomLeft.y + size.y), topRight.y);
  }
  object->SetPosition(position);
}

void ACUIJigsaw::MoveToStart() {
  const auto group = object->Get<Group>();
  Tweens::StopTweensOf(*object);
  Tweens::StopTweensOf(*group);

  group->SetOpacity(1);
  object->SetActive(true);
  object->SetLocalPosition(startPosition);
  object->SetRotation(startRotation);
  dragged->SetEnabled(true);
}

void ACUIJigsaw::Fly(Vec2 place, float degrees) {
  constexpr float flightTime = 0.5f;
  dragged->FlyTo(place, flightTime);
  Tweens::RotateTo(*object, degrees, flightTime);
}

void ACUIJigsaw::Place(float x) {
  Fly({x, 0}, 0);
  dragged->SetEnabled(false);
}

void ACUIJigsaw::FadeOut() {
  const auto group = object->Get<Group>();
  dragged->SetEnabled(false);
  Tweens::FadeTo(*group, 0, 0.2f).Then(this, [this] { object->SetActive(false); });
}
