#include "questionstyles/StylePlayer.h"

namespace {

// Drags the arrow where it points, and picks it up again if it stops following.
class TracingPlayer : public StylePlayer {
  bool AnswerWrong() override { return false; }
  void AnswerRight() override {
    for (int strokes = 0; strokes < 60 && IsShown("arrow"); ++strokes) {
      const Ref<SceneObject> arrow = Shown("arrow");
      hand->Press(arrow);
      DragWhileFollowing(arrow);
      hand->Release();
    }
  }

  void DragWhileFollowing(const Ref<SceneObject>& arrow) {
    constexpr int maxSteps = 100;
    bool hasFollowed = true;
    for (int step = 0; step < maxSteps && hasFollowed; ++step) {
      const Vec2 positionBefore = arrow->Position();
      hand->MoveTo({*arrow, {0, -60}});  // where it points
      hasFollowed = arrow->Position() != positionBefore;
    }
  }
};
STYLE_PLAYER(TracingPlayer, "tracing", "ftrace")

}  // namespace
