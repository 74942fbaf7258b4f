// The child moves three to six tiles from their start sockets to the row of target sockets, by dragging or by tapping.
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
  bool Occupied() const;  // a target only counts as occupied if its tile is fixed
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

  Ref<OrderingSocket> startSocket;
  Ref<OrderingSocket> movingFromSocket;  // where the tile was when it was last selected or deselected
  int order = 0;                         // its correct position, from 1
  bool selected = false;
  Tween flight;

  Ref<OrderingSocket> CurrentSocket() const { return object->GetInParents<OrderingSocket>(); }  // null while moving
  bool InPosition() const { return CurrentSocket() && CurrentSocket()->isTarget; }
  bool InCorrectPosition() const { return InPosition() && order == CurrentSocket()->object->SiblingIndex() + 1; }
  bool MarkedCorrect() const { return correctIcon->ActiveSelf(); }
  bool IsFixed() const { return record.lockInPosition || MarkedCorrect(); }

  void LockIn(OrderingSocket& socket);
  void SetSelected(bool on);
  void MoveToTargetSocket(OrderingSocket& socket);  // or back to its start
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
  void SnapToSocket(OrderingSocket& socket);
  void SendAway(CFOrderingTile& other);
  void RotateTo(float degrees);
  void UpdateLook();
};

class CLOrdering : public Layout, public HandlesPointerClick {
 public:
  static constexpr int minTiles = 3, maxTiles = 6;

  Ref<SceneObject> startSocketContainer;
  std::vector<Ref<OrderingSocket>> startSockets, targetSockets;  // after SetUpFrames, only those in use
  std::vector<Ref<CFOrderingTile>> tiles;

  void SetUpFrames() override;
  void SetUpProperties() override;
  void Grade() override;
  void Reset() override;
  bool Ungraded() const override { return false; }
  bool AllowReset() const override { return true; }
  void OnPointerClick(const PointerEvent& event) override;

  int NumberOfTiles() const { return std::clamp(record.numberOfTiles, minTiles, maxTiles); }
  bool Interactable() const;  // false while a tile is moving
  Ref<CFOrderingTile> SelectedTile() const;
  void UpdateSockets(const Ref<OrderingSocket>& candidate);  // highlights only this socket, or if it's null, none

  FIELDS(startSocketContainer, startSockets, targetSockets)

 private:
  float TileWidth() const;
  void KeepUsedSockets(std::vector<Ref<OrderingSocket>>& sockets, float width);
  void ShuffleStartSockets();
  void SetOrder(CFOrderingTile& tile, int order);
  void CompleteTileFlights();
};
