// The world map: one finger moves it, two fingers or the buttons zoom it. It always covers its parent, the canvas.
#pragma once

#include <optional>
#include <vector>

#include "engine/input/Pointer.h"
#include "engine/objects/Component.h"
#include "engine/tweens/Tween.h"
#include "engine/widgets/Button.h"

class Map : public Component, public HandlesBeginDrag, public HandlesDrag, public HandlesEndDrag {
 public:
  float maxMapScale = 4;
  float fivePercentScale = 20;  // moving two fingers apart by this distance, in world units, zooms by 5%
  Ref<Button> zoomInButton, zoomOutButton;
  float defaultMapScale = 1;  // also the smallest scale
  bool interactionEnabled = true;

  void SetDefaultMapScale();
  // Returns the position nearest to `position` where the map would cover the canvas after growing by `scaleFactor`.
  // Both are world positions.
  Vec2 GetGlobalMapPositionWithinCanvasBounds(Vec2 position, float scaleFactor = 1) const;
  // Returns the map's world position that brings `place` as close to the centre of the canvas as `scale` allows.
  Vec2 PositionCentredOn(Vec2 place, float scale) const;
  void PinchZoom(float touchesDistance);  // zooms by the change since the last zoom
  void Zoom(float scaleFactor);
  void UpdateZoomButtons() { UpdateZoomButtonsForScale(object->Scale().x); }

  void OnEnable() override;
  void OnDisable() override;
  void Start() override { SetDefaultMapScale(); }
  void Update() override;
  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;

  FIELDS(maxMapScale, fivePercentScale, zoomInButton, zoomOutButton)
  ACTIONS(Zoom)

 private:
  struct Touch {
    int finger;
    Vec2 positionInWorldUnits;
  };
  std::vector<Touch> touches;
  std::optional<Vec2> dragOffset;  // not set until the map has moved
  std::optional<float> previousTouchesDistance;
  bool allowMapMoving = true;
  Vec2 screenDimensions;

  SceneObject& Frame() const { return *object->Parent(); }
  float ScaleAfterZoom(float zoomFactor) const;
  Vec2 PositionAtScale(float scale) const;
  void UpdateZoomButtonsForScale(float scale);
  void Pan(const PointerEvent& event);
};
