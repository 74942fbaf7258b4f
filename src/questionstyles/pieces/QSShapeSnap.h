// Up to four pictures, which the child drags onto their shadows.
//
// Question fields: `a` to `d` are the pictures, "#cat", or short text.
#pragma once

#include "engine/audio/AudioSource.h"
#include "questionstyles/QuestionStyle.h"
#include "ui/DraggablePiece.h"

class QSShapeSnap : public QuestionStyle {
 public:
  struct Shadow {
    Ref<SceneObject> object;
    std::string value;
    bool matched = false;
  };

  Ref<AudioSource> click;
  Ref<SceneObject> tiles;  // its eight children become pieces and shadows

  void LoadQuestion(const Question& questionData) override;

  FIELDS(click, tiles)

 private:
  std::vector<Shadow> shadows;

  void MakePiece(SceneObject& slot, const std::string& value);
  void Drop(DraggablePiece& piece, const std::string& value);
  Shadow* ShadowNear(const DraggablePiece& piece);
  void OnPieceMatched(DraggablePiece& piece);
};
