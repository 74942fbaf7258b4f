// A layout with an element in its template. The element stays hidden until a record asks for it.
#pragma once

#include "concepts/scrolling/Layout.h"

class BuiltInElementLayout : public Layout {
 public:
  Ref<Element> CreateElement(const CDElement& element, Frame& frame) override {
    if (element.type != Own().Type() || Own().object->ActiveSelf()) return Layout::CreateElement(element, frame);
    Own().object->SetActive(true);
    return &Own();
  }
  void Grade() override { Own().Grade(); }
  void Reset() override { Own().Reset(); }

 protected:
  virtual Element& Own() const = 0;
};
