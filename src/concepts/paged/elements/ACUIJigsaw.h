// A piece of a jigsaw. It stays where it's dropped, unless that's on the jigsaw's row, which checks whether it fits.
#pragma once

#include "concepts/paged/elements/ConceptElement.h"
#include "engine/drawing/graphics/Image.h"
#include "engine/text/Text.h"
#include "ui/DraggablePiece.h"

class ACUIJigsaw : public Component {
 public:
  struct Look {
    bool isStart = false, isEnd = false;  // the first piece in the row has no socket, and the last one has no tab
    int connectorType = 0;                // the shape of the socket and the tab
  };

  Ref<ConceptElement> parent;
  Ref<Image> connector, connectorOutline, leftFill, leftOutline, rightOutline;
  Ref<Text> label;
  std::vector<Ref<Graphic>> images, outlines;
  Vec2 startPosition;
  float startRotation = 0;
  bool correct = true;  // false for decoys

  void Refresh(const Look& look, const std::string& text);
  void MoveToStart();  // without animation
  void FlyBack() { Fly(startPosition, startRotation); }
  void Place(float x);  // puts the piece in the row, where it can't be moved any more
  void FadeOut();

  void Awake() override;

  FIELDS(connector, connectorOutline, leftFill, leftOutline, rightOutline, label, images, outlines)

 private:
  Ref<DraggablePiece> dragged;

  void ClampToPage();
  void Fly(Vec2 place, float degrees);
};
