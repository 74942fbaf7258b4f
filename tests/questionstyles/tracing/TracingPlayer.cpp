#include "questionstyles/StylePlayer.h"

namespace {

// Drags the arrow where it points, and picks it up again if it stops following.
class TracingPlayer : public StylePlayer {
  bool AnswerWrong() override { return false; }
  void AnswerRight() override {
    for (int strokes = 0; strokes < 60 && IsShown("arrow"); ++strokes) {
      const Ref<SceneObject> arrow = Shown("arrow");
      hand->Press(arrow);
      Vec2 before;
      for (int steps = 0; steps < 100 && std::exchange(before, arrow->Position()) != arrow->Position(); ++steps)
        hand->MoveTo({*arrow, {0, -60}});
      hand->Release();
    }
  }
};
STYLE_PLAYER(TracingPlayer, "tracing", "ftrace")

}  // namespace
