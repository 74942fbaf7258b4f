#include "flow/overlays/MessagePopup.h"

#include "core/Util.h"
#include "engine/values/culture/Culture.h"

COMPONENT(MessagePopup)

Task<void> MessagePopup::Initialise() {
  object->SetActive(false);
  button->onClick.RemoveListenersOf(this);
  button->onClick.Add(this, [this] {
    object->SetActive(false);
    onPress.Call();
  });

  const std::string pictureName = Culture::Invariant().Lower(Util::GetProduct()) + "IconLeft";
  const Picture picture = co_await Assets::LoadPictureAsync(pictureName);
  if (icon) icon->SetPicture(picture);
}

void MessagePopup::DisplayMessage(const std::string& messageText) {
  message->SetText(messageText);
  object->SetActive(true);
}
