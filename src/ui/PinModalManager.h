// The adult check: a PIN, or a question that only grown-ups can answer.
//
//   pinModalManager->ShowWithAction({this, [this] { OpenReport(); }}, {this, [this] { TypingOn(); }});
#pragma once

#include "engine/objects/Component.h"
#include "ui/Callback.h"

class PinModalManager : public Component {
 public:
  // `onSuccess` runs after a passed check, `onHide` whenever the check closes.
  // Not built yet: nobody passes.
  void ShowWithAction(Callback<> onSuccess, Callback<> onHide) { onHide.Call(); }
};
