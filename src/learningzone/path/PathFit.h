// On the path's scroll view: keeps today's nodes and the last finished one in view, whatever the window's size.
// A narrow window has no room for the character's speech bubble.
#pragma once

#include "engine/objects/Component.h"

class PathFit : public Component {
 public:
  static constexpr float roomAfterToday = 1.8f;  // in widths of the message area

  Ref<SceneObject> messageArea, speech;
  float wideMessage = 0, narrowMessage = 0, narrowBelow = 0;

  void LateUpdate() override;

  FIELDS(messageArea, speech, wideMessage, narrowMessage, narrowBelow)

 private:
  float width = 0, place = 1;

  void FitMessage();
};
