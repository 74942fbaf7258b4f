// One piece of a jigsaw. It stays where it is dropped, unless that is on its row: then the row judges it.
#pragma once

#include "concepts/paged/elements/ConceptElement.h"
#include "engine/drawing/graphics/Image.h"
#include "engine/text/Text.h"
#include "ui/DraggedPiece.h"

class ACUIJigsaw : public Component {
 public:
  Ref<ConceptElement> parent;
  Ref<Image> connector, connectorOutline, leftFill, leftOutline, rightOutline;
  Ref<Text> label;
  std::vector<Ref<Graphic>> images, outlines;
  Vec2 startPosition;
  float startRotation = 0;
  bool correct = true;  // no decoy

  // The row's ends have no socket, and no tab.
  void Refresh(bool isStart, bool isEnd, int connectorType, const std::string& text);
  void MoveToStart();  // at once
  void FlyBack() { Fly(startPosition, startRotation); }
  void Place(float x);  // in the row, for good
  void FadeAway();

  void Awake() override;

  FIELDS(connector, connectorOutline, leftFill, leftOutline, rightOutline, label, images, outlines)

 private:
  Ref<DraggedPiece> dragged;

  void KeepInReach();
  void Fly(Vec2 place, float degrees);
};
