// What screens do with objects all the time: fill a panel, move something, do something later.
// Positions are world units of the running scene, unless a function says Local: then canvas units.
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
// Shows a picture ("#cat"), a formula or a text in the panel's own part for it. Gives the panel, or none when it has no
// place for a picture. The picture is the panel's first direct child that is one: it must stand before any decoration.
Ref<SceneObject> LoadContent(SceneObject& panel, const std::string& content);
// With children: each gets its part of "a,b,c".
Ref<SceneObject> LoadContent(SceneObject& parent, const std::string& content, bool hasChildren);

// --- Moving
// As fast as a hand would: short ways take less time.
Tween DONaturalMove(SceneObject& object, Vec2 destination);
Tween DONaturalLocalMove(SceneObject& object, Vec2 destination, float longestTime = 0.5f);

Tween DOTranslate(SceneObject& object, Vec2 offset, float duration);
Tween DOTranslateX(SceneObject& object, float offset, float duration);
Tween DOTranslateY(SceneObject& object, float offset, float duration);
Tween DOLocalTranslate(SceneObject& object, Vec2 offset, float duration);
Tween DOLocalTranslateX(SceneObject& object, float offset, float duration);
Tween DOLocalTranslateY(SceneObject& object, float offset, float duration);

SceneObject& Translate(SceneObject& object, float x = 0, float y = 0);
SceneObject& TranslateLocally(SceneObject& object, float x = 0, float y = 0);

// --- Copies. Duplicate(object, parent) is the engine's.
Ref<SceneObject> Duplicate(const SceneObject& original, Vec2 newPosition);

// --- Events. Second names: use After and ListenToPointer.
// 0 seconds: in the next frame.
inline void OnDelay(Living* owner, double seconds, std::function<void()> action) {
  After(seconds, owner, std::move(action));
}
inline void AddEvent(SceneObject& object, PointerKind kind, Living* owner,
                     std::function<void(const PointerEvent&)> callback) {
  ListenToPointer(object, kind, owner, std::move(callback));
}

// --- Rectangles. The first four are second names: use the object's own.
inline float GetWidth(const SceneObject& object) { return object.Width(); }
inline float GetHeight(const SceneObject& object) { return object.Height(); }
inline void SetWidth(SceneObject& object, float width) { object.SetWidth(width); }
inline void SetHeight(SceneObject& object, float height) { object.SetHeight(height); }
// The rectangle stays where it is.
void SetPivot(SceneObject& object, Vec2 pivot);

// The anchored position of the view's content at which the child is seen.
Vec2 GetSnapToPositionToBringChildIntoView(ScrollView& view, SceneObject& child);

// Of the first direct child that has one.
template <class T>
Ref<T> GetComponentInChildrenOnly(const SceneObject& object) {
  return object.GetInDirectChild<T>();
}

}  // namespace SceneObjectExtensions
