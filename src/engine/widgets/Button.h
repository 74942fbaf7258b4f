// A button. Whatever is drawn on its object or below it can be pressed.
//
//   <button name="okButton" size="992 136" radius="48" click="Close">
//     <shape name="face"> <text …/> </shape>
//   </button>
//   <image component="Button" picture="icons/close" click="Close"/>
#pragma once

#include "engine/widgets/Pressable.h"

class Button : public Pressable, public HandlesPointerClick {
 public:
  Event<> onClick;

  // As if it had been pressed, also when it is off.
  void Press() { onClick.Call(); }
  void OnPointerClick(const PointerEvent& event) override;

  FIELDS(onClick)
  ACTIONS(Press)
};
