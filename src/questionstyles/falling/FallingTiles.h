// Tiles that fall one after another, again and again, until they are popped.
//
//   Ref<SceneObject> tile = fallingTiles->Add(*tileTemplate, "said", -1, [this] { … });
//   fallingTiles->BeginTileAnimations(3.5f);
//
// They wait above the edge of the masked panel, where nobody sees or taps them.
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

  // A copy of the button, so many world units beside the start point. A touch destroys it.
  // `onPop` may use the style above, which lives as long as this does.
  Ref<SceneObject> Add(const SceneObject& tileTemplate, const std::string& value, int xOffset,
                       std::function<void()> onPop);
  Task<void> BeginTileAnimations(float tileDelay);

  FIELDS(column, startPoint)

 private:
  std::vector<Ref<SceneObject>> tiles;
};
