// Numbers or pictures fall down the screen, and the child pops the right ones.
//
// Question fields: `a` has the right answers, "2|4|6", and `b` the wrong ones. Commas separate the things on one tile.
#pragma once

#include "engine/audio/AudioSource.h"
#include "questionstyles/QuestionStyle.h"
#include "questionstyles/falling/FallingTiles.h"

class QSNPop : public QuestionStyle {
 public:
  std::vector<Ref<SceneObject>> tileLayouts;  // templates for tiles with one thing on them, with two, and so on
  Ref<FallingTiles> fallingTiles;
  Ref<AudioSource> popSound;

  void LoadQuestion(const Question& questionData) override;

  FIELDS(tileLayouts, fallingTiles, popSound)

 private:
  static constexpr float tileDelay = 4.5f;
  int tilesLeft = 0;  // right tiles that are still to be popped

  void Pop(bool isCorrect);
};
