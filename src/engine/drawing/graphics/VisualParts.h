// The enabled components of one object that decide how it's drawn, and where it can be touched.
#pragma once

#include <vector>

#include "engine/drawing/graphics/Graphic.h"
#include "engine/drawing/graphics/Group.h"

class YAxisRotation;

struct VisualParts {
  std::vector<Graphic*> graphics;
  std::vector<Effect*> effects;
  Group* group = nullptr;
  Mask* mask = nullptr;
  YAxisRotation* turn = nullptr;

  static VisualParts Of(const SceneObject& object);

  // Returns the object's transform, given that of its parent.
  Transform TransformOf(const SceneObject& object, const Transform& parentTransform) const;
};
