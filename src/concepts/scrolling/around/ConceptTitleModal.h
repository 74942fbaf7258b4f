// Greets the child with the lesson's title when the page stands.
#pragma once

#include "ui/dialogs/ChoiceModal.h"

class ConceptTitleModal : public ChoiceModal {
 public:
  using ChoiceModal::ShowPopup;
  // `whenClosed` runs on every way of closing it. An exercise of another kind has no icon.
  void ShowPopup(const std::string& conceptTitle, const std::string& spokenTitle, Callback<> whenClosed,
                 const Picture& exerciseIcon);
};
