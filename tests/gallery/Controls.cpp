// The code behind the gallery's page of controls.
#include "questionstyles/parts/AnswerPanel.h"
#include "ui/DraggablePiece.h"
#include "ui/keys/Keypad.h"

// Makes dropped pieces fly back to where they were.
class GalleryPieces : public Component {
 public:
  void Start() override {
    for (const Ref<DraggablePiece>& piece : object->GetAllInSubtree<DraggablePiece>()) {
      piece->onDrop = {this, [piece] { piece->FlyHome(); }};
    }
  }
};
COMPONENT(GalleryPieces)

class GalleryFaces : public Component {
 public:
  Ref<Keypad> keypad;
  void Choose(const std::string& face) { keypad->ShowLayout(face); }
  FIELDS(keypad)
  ACTIONS(Choose)
};
COMPONENT(GalleryFaces)

class GalleryAnswers : public Component {
 public:
  Ref<AnswerPanel> panel;
  void Start() override { panel->Fill("12|{{3/4}}|#star|half past three", {}); }
  FIELDS(panel)
};
COMPONENT(GalleryAnswers)
