// Three to six tiles go from their start sockets into the row of target sockets: dragged, or by a tap on each.
#pragma once

#include "concepts/elements/tiles/TaskTile.h"
#include "engine/tweens/Tween.h"

class CFOrderingTile;
class CLOrdering;

class OrderingSocket : public Component,
                       public HandlesPointerClick,
                       public HandlesPointerEnter,
                       public HandlesPointerExit {
 public:
  Ref<Graphic> image;
  bool isTarget = false;

  Ref<CFOrderingTile> CurrentTile() const;
  bool Occupied() const;  // a target only by a tile that will not move again
  void Highlight(bool active);

  void OnPointerClick(const PointerEvent& event) override;
  void OnPointerEnter(const PointerEvent& event) override;
  void OnPointerExit(const PointerEvent& event) override;

  FIELDS(image, isTarget)

 private:
  CLOrdering& Ordering() const;
};

class CFOrderingTile : public TaskTile {
 public:
  static constexpr float selectedRotation = 15, rotationDuration = 0.25f;

  Ref<OrderingSocket> startSocket, movingFromSocket;
  int order = 0;  // its right place, from 1
  bool selected = false;
  Tween flight;

  Ref<OrderingSocket> CurrentSocket() const { return object->GetAbove<OrderingSocket>(); }  // none on its way
  bool InPosition() const { return CurrentSocket() && CurrentSocket()->isTarget; }
  bool InCorrectPosition() const { return InPosition() && order == CurrentSocket()->object->SiblingIndex() + 1; }
  bool MarkedCorrect() const { return correctIcon->ActiveSelf(); }
  bool IsFixed() const { return record.lockInPosition || MarkedCorrect(); }

  void LockIn(OrderingSocket& socket);
  void SetSelected(bool on);
  void MoveToTargetSocket(OrderingSocket& socket);
  void Grade();

  void OnPointerEnter(const PointerEvent& event) override;
  void OnPointerExit(const PointerEvent& event) override;

 protected:
  void OnTap() override;
  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;

 private:
  Vec2 dragOffset;
  bool isDragging = false, isHovering = false;
  Tween turn, lift;

  CLOrdering& Ordering() const;
  Ref<OrderingSocket> GetClosestAvailableSocket() const;
  void LeaveSocket();
  void RestIn(OrderingSocket& socket);
  void TurnTo(float degrees);
  void ShowFace();
};

class CLOrdering : public Layout, public HandlesPointerClick {
 public:
  static constexpr int minTiles = 3, maxTiles = 6;

  Ref<SceneObject> startSocketContainer;
  std::vector<Ref<OrderingSocket>> startSockets, targetSockets;  // those in use, once it is prepared
  std::vector<Ref<CFOrderingTile>> tiles;

  void Prepare() override;
  void SetUpProperties() override;
  void Grade() override;
  void Reset() override;
  bool Ungraded() const override { return false; }
  bool AllowReset() const override { return true; }
  void OnPointerClick(const PointerEvent& event) override;

  int NumberOfTiles() const { return std::clamp(record.numberOfTiles, minTiles, maxTiles); }
  bool Interactable() const;  // no tile is on its way
  Ref<CFOrderingTile> SelectedTile() const;
  void UpdateSockets(const Ref<OrderingSocket>& candidate);

  FIELDS(startSocketContainer, startSockets, targetSockets)

 private:
  void SetOrder(CFOrderingTile& tile, int order);
  void LandTiles();
};
