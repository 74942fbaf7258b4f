// Common tasks in screens: fill a panel, move an object, do something later.
// Positions are in world units of the current scene, or relative to the parent's pivot if the function's name contains
// "Local".
#pragma once

#include <functional>
#include <string>

#include "engine/input/Pointer.h"
#include "engine/objects/Component.h"
#include "engine/tasks/Waits.h"
#include "engine/tweens/Tween.h"

class ScrollView;

inline namespace SceneObjectExtensions {

// --- Content of questions
// Shows a picture ("#cat"), a formula or plain text in the matching part of the panel. Returns the panel, or null if it
// has no Image for a picture. The picture uses the first direct child with an Image, so put that before any decoration.
// A part that is already shown isn't hidden.
Ref<SceneObject> LoadContent(SceneObject& panel, const std::string& content);
// If `hasChildren` is set, each child gets its part of "a,b,c".
Ref<SceneObject> LoadContent(SceneObject& parent, const std::string& content, bool hasChildren);

// --- Moving
// These move at the speed of a hand, so short distances take less time.
Tween DONaturalMove(SceneObject& object, Vec2 destination);
Tween DONaturalLocalMove(SceneObject& object, Vec2 destination, float maxDuration = 0.5f);

Tween DOTranslate(SceneObject& object, Vec2 offset, float duration);
Tween DOTranslateX(SceneObject& object, float offset, float duration);
Tween DOTranslateY(SceneObject& object, float offset, float duration);
Tween DOLocalTranslate(SceneObject& object, Vec2 offset, float duration);
Tween DOLocalTranslateX(SceneObject& object, float offset, float duration);
Tween DOLocalTranslateY(SceneObject& object, float offset, float duration);

SceneObject& Translate(SceneObject& object, float x = 0, float y = 0);
SceneObject& TranslateLocally(SceneObject& object, float x = 0, float y = 0);

// --- Copies. Duplicate(object, parent) is part of the engine.
Ref<SceneObject> Duplicate(const SceneObject& original, Vec2 newPosition);

// --- Events. These are only aliases: use After and ListenToPointer.
// 0 seconds means in the next frame.
inline void OnDelay(EngineObject* owner, double seconds, std::function<void()> action) {
  After(seconds, owner, std::move(action));
}
inline void AddEvent(SceneObject& object, PointerKind kind, EngineObject* owner,
                     std::function<void(const PointerEvent&)> callback) {
  ListenToPointer(object, kind, owner, std::move(callback));
}

// --- Rectangles. The first four are only aliases: use the object's own functions.
inline float GetWidth(const SceneObject& object) { return object.Width(); }
inline float GetHeight(const SceneObject& object) { return object.Height(); }
inline void SetWidth(SceneObject& object, float width) { object.SetWidth(width); }
inline void SetHeight(SceneObject& object, float height) { object.SetHeight(height); }
// Changes the pivot without moving the rectangle.
void SetPivot(SceneObject& object, Vec2 pivot);

// Returns the anchored position of the view's content that centres the child, as far as the content can scroll.
Vec2 GetSnapToPositionToBringChildIntoView(ScrollView& view, SceneObject& child);

// Returns the component of the first direct child that has one.
template <class T>
Ref<T> GetComponentInChildrenOnly(const SceneObject& object) {
  return object.GetInDirectChild<T>();
}

}  // namespace SceneObjectExtensions
