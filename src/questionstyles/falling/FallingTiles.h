// Tiles that fall one after another, again and again, until they are popped.
//
//   Ref<SceneObject> tile = fallingTiles->Add(*tileTemplate, "said", -1, [this] { … });
//   fallingTiles->BeginTileAnimations(3.5f);
//
// Tiles wait above the edge of the masked panel, where they can't be seen or tapped.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/objects/Component.h"
#include "engine/tasks/Task.h"

class FallingTile : public Component {
 public:
  std::string value;
};

class FallingTiles : public Component {
 public:
  Ref<SceneObject> column;  // the tiles' parent
  Ref<SceneObject> startPoint;

  // Adds a copy of the button, `xOffset` world units to the right of the start point. Touching the copy destroys it.
  // `onPop` may use the style that contains this component, because the style lives at least as long.
  Ref<SceneObject> Add(const SceneObject& tileTemplate, const std::string& value, int xOffset,
                       std::function<void()> onPop);
  Task<void> BeginTileAnimations(float tileDelay);

  FIELDS(column, startPoint)

 private:
  std::vector<Ref<SceneObject>> tiles;
};
