#include "concepts/scrolling/Kinds.h"
#include "concepts/scrolling/Layout.h"

// A story with a sum in it, with a border in the product's colour.
class CLWordProblem : public Layout {
 public:
  void SetUpFrames() override {
    Layout::SetUpFrames();
    if (record.isHalfWidth) object->SetWidth(object->Width() / 2);
  }
};
COMPONENT(CLWordProblem)
LAYOUT_KIND("wordProblem", "concepts/CLWordProblem")
