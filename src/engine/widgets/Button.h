// A button. It can be pressed wherever a graphic on its object or below it catches touches.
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

  // Acts as if the button had been pressed, even if it is disabled.
  void Press() { onClick.Call(); }
  void OnPointerClick(const PointerEvent& event) override;

  FIELDS(onClick)
  ACTIONS(Press)
};
