#include "concepts/paged/elements/ACUIJigsaw.h"

#include "concepts/paged/elements/ElementSizes.h"
#include "core/Util.h"
#include "engine/drawing/graphics/Group.h"

COMPONENT(ACUIJigsaw)

void ACUIJigsaw::Awake() {
  dragged = object->Get<DraggablePiece>();
  dragged->onBeginDrag = {this, [this] { parent->object->SetAsLastSibling(); }};
  dragged->onDrag = {this, [this] { ClampToPage(); }};
  dragged->onDrop = {this, [this] {
                       if (Util::Intersects(*object, *parent->object)) parent->OnPieceDropped(*this);
                     }};
}

void ACUIJigsaw::Refresh(bool isStart, bool isEnd, int connectorType, const std::string& text) {
  auto show = [&](Image& part, const std::string& name, bool isPlain) {
    part.SetPicture(Assets::LoadPicture("Jigsaw/" + name + (isPlain ? "" : std::to_string(connectorType))));
    part.SetEnabled(bool(part.GetPicture()));
  };
  show(*leftFill, "leftFill", isStart);
  show(*leftOutline, "leftOutline", isStart);
  show(*connector, "connectorFill", false);
  show(*connectorOutline, "connectorOutline", false);
  show(*rightOutline, "rightOutline", isEnd);
  connector->object->SetActive(!isEnd);
  label->SetText(text);
  label->SetFontSize(paged::pieceFontSize);
  object->SetSize(paged::JigsawPieceSize(label->PreferredSize().x));
}

// Keeps the piece on the page, and within its visible part.
void ACUIJigsaw::ClampToPage() {
  SceneObject& page = *parent->object->Parent();
  const Vec2 size = object->Size() * object->WorldScale();
  Vec2 place = object->Position();
  for (const SceneObject* room : {&page, page.Parent()}) {
    const auto [bottomLeft, topLeft, topRight, bottomRight] = room->Corners();
    place.x = std::max(std::min(place.x, topRight.x - size.x), bottomLeft.x);
    place.y = std::min(std::max(place.y, bottomLeft.y + size.y), topRight.y);
  }
  object->SetPosition(place);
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
  dragged->FlyTo(place, 0.5f);
  Tweens::RotateTo(*object, degrees, 0.5f);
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
