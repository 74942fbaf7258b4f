// The templates of SceneObject.h. Don't include this file directly.
#pragma once

template <class T>
T* SceneObject::As(Component* component) {
  if constexpr (std::is_base_of_v<T, Component>) return component;
  else return dynamic_cast<T*>(component);
}

// Get<SceneObject>() returns the object itself, so that fields can refer to objects in the same way as to components.
template <class T>
T* SceneObject::FirstComponentOf(const SceneObject& object) {
  if constexpr (std::is_same_v<T, SceneObject>) {
    return const_cast<SceneObject*>(&object);
  } else {
    for (Component* component : object.components)
      if (T* match = As<T>(component)) return match;
    return nullptr;
  }
}

template <class T>
Ref<T> SceneObject::Get() const {
  return FirstComponentOf<T>(*this);
}

template <class T>
std::vector<Ref<T>> SceneObject::GetAll() const {
  std::vector<Ref<T>> found;
  for (Component* component : components)
    if (T* match = As<T>(component)) found.push_back(match);
  return found;
}

template <class T>
Ref<T> SceneObject::GetInDirectChild() const {
  for (SceneObject* child : children)
    if (T* match = FirstComponentOf<T>(*child)) return match;
  return {};
}

template <class T>
Ref<T> SceneObject::GetInSubtree(bool includeInactive) const {
  if (T* match = FirstComponentOf<T>(*this)) return match;
  for (SceneObject* child : children)
    if (includeInactive || child->active)
      if (Ref<T> match = child->GetInSubtree<T>(includeInactive)) return match;
  return {};
}

template <class T>
void SceneObject::Collect(const SceneObject& object, bool includeInactive, std::vector<Ref<T>>& found) {
  if constexpr (std::is_same_v<T, SceneObject>) {
    found.push_back(const_cast<SceneObject*>(&object));
  } else {
    for (Component* component : object.components)
      if (T* match = As<T>(component)) found.push_back(match);
  }
  for (SceneObject* child : object.children)
    if (includeInactive || child->active) Collect(*child, includeInactive, found);
}

template <class T>
std::vector<Ref<T>> SceneObject::GetAllInSubtree(bool includeInactive) const {
  std::vector<Ref<T>> found;
  Collect(*this, includeInactive, found);
  return found;
}

template <class T>
Ref<T> SceneObject::GetInParents() const {
  for (const SceneObject* object = this; object; object = object->parent)
    if (T* match = FirstComponentOf<T>(*object)) return match;
  return {};
}

template <class T>
Ref<T> SceneObject::GetOutermostInParents() const {
  T* outermost = nullptr;
  for (const SceneObject* object = this; object; object = object->parent)
    if (T* match = FirstComponentOf<T>(*object)) outermost = match;
  return outermost;
}

template <class T>
Ref<T> SceneObject::Add() {
  return dynamic_cast<T*>(Add(ClassInfoOf<T>()).Get());
}

template <class T>
Ref<T> SceneObject::GetOrAdd() {
  Ref<T> present = Get<T>();
  return present ? present : Add<T>();
}

template <class T>
Ref<T> Duplicate(const Ref<T>& original, SceneObject* parent) {
  if (!original) return {};
  if constexpr (std::is_same_v<T, SceneObject>) return Duplicate(*original, parent);
  else return Duplicate(*dynamic_cast<Component&>(*original).object, parent)->template Get<T>();
}
