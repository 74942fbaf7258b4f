// A panel that floats over a lesson: the toolbox, a number pad.
#pragma once

#include "engine/objects/Component.h"

class Overlay : public Component {
 public:
  virtual bool IsActive() const { return object->ActiveSelf(); }
  virtual void SetActive(bool on) { object->SetActive(on); }
  virtual void Hide() { SetActive(false); }
  virtual float Height() const { return object->Height(); }
  float Width() const { return object->Width(); }
  float X() const { return object->LocalPosition().x; }
  float Y() const { return object->LocalPosition().y; }
  // These keep the pivot inside the parent.
  virtual void SetX(float x);
  virtual void SetY(float y);
};
