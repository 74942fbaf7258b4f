// Lets a keyboard do what a finger does: the arrow keys or Tab move a ring from one thing that can be tapped to another,
// Return or Space taps it. For all below its object that nothing covers.
//
//   <object component="QSOrdering TapByKeys">
#pragma once

#include <vector>

#include "engine/objects/Component.h"

class TapByKeys : public Component {
 public:
  Ref<SceneObject> Chosen() const { return chosen; }

  void Update() override;
  void LateUpdate() override;  // the ring follows, and a tap comes after everybody else has seen the key

 private:
  Ref<SceneObject> chosen, ring;

  std::vector<Ref<SceneObject>> Targets() const;  // as they are read
  void ChooseNext(int step);
  void ChooseTowards(Vec2 direction);
  void Choose(const Ref<SceneObject>& target);
};
