#include "social/lists/EventRow.h"

#include "badges/BadgeManager.h"
#include "localisation/Terms.h"
#include "network/NetworkManager.h"
#include "social/MyFriends.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(EventRow)

Task<void> EventRow::LikeEvent() {
  if (!UserManager::student) co_return;
  likeButton->SetPressable(false);
  const auto reply =
      co_await NetworkManager::Instance->LikeEvent(UserManager::student->id, UserManager::student->api_token, eventId);
  if (reply.error) {
    likeButton->SetPressable(true);
    co_return;
  }

  DisableButton();
  const int likes = CurrentStateManager::GetJsonProperty(StateKeys::eventsLiked);
  CurrentStateManager::SetJsonProperty(StateKeys::eventsLiked, likes + 1);
  co_await BadgeManager::UpdateBadgeProgress("KUDOSGIVEN");
}

void EventRow::DisableButton() {
  likeButton->SetPressable(false);
  likesBorder->SetColor(likedOutlineColor);
  likesBackground->SetColor(likedBackgroundColor);
  liked->SetPicture(likedSprite);
}

void EventRow::Party() {
  const std::string picture = "characters/" + Util::LowerString(Util::GetProduct()) + "Happy";
  object->GetInParents<MyFriends>()->partyPopup->ShowPopup({.title = Terms::niceWork(), .icon = picture});
}
