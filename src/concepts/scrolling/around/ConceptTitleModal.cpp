#include "concepts/scrolling/around/ConceptTitleModal.h"

COMPONENT(ConceptTitleModal)

// Not built yet: it stays closed.
void ConceptTitleModal::ShowPopup(const std::string& conceptTitle, const std::string& spokenTitle,
                                  Callback<> whenClosed, const Picture& exerciseIcon) {
  whenClosed.Call();
}
