// Numbers or pictures fall down the screen, and the child pops the right ones.
//
// Texts: `a` the right answers, "2|4|6"; `b` the wrong ones. A comma parts the things on one tile.
#pragma once

#include "engine/audio/AudioSource.h"
#include "questionstyles/QuestionStyle.h"
#include "questionstyles/falling/FallingTiles.h"

class QSNPop : public QuestionStyle {
 public:
  std::vector<Ref<SceneObject>> tileLayouts;  // for one part, two parts …
  Ref<FallingTiles> fallingTiles;
  Ref<AudioSource> popSound;

  void LoadQuestion(const Question& questionData) override;

  FIELDS(tileLayouts, fallingTiles, popSound)

 private:
  static constexpr float tileDelay = 4.5f;
  int tilesLeft = 0;  // right ones

  void Pop(bool isRight);
};
