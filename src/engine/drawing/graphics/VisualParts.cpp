#include "engine/drawing/graphics/VisualParts.h"

#include "engine/animation/YAxisRotation.h"

VisualParts VisualParts::Of(const SceneObject& object) {
  VisualParts parts;
  for (Component* component : object.Components()) {
    auto* visual = dynamic_cast<Visual*>(component);
    if (!visual || !visual->IsEnabled()) continue;
    switch (visual->GetRole()) {
      case Visual::Role::Graphic: parts.graphics.push_back(static_cast<Graphic*>(visual)); break;
      case Visual::Role::Effect: parts.effects.push_back(static_cast<Effect*>(visual)); break;
      case Visual::Role::Group: parts.group = static_cast<Group*>(visual); break;
      case Visual::Role::Turn: parts.turn = static_cast<YAxisRotation*>(visual); break;
      case Visual::Role::Mask:
        if (static_cast<Mask*>(visual)->mask) parts.mask = static_cast<Mask*>(visual);
        break;
    }
  }
  return parts;
}

Transform VisualParts::TransformOf(const SceneObject& object, const Transform& parentTransform) const {
  const Transform transform =
      parentTransform * Transform::Of(object.LocalPosition(), object.Rotation(), object.Scale());
  return turn ? transform * turn->ProjectionTransform() : transform;
}
