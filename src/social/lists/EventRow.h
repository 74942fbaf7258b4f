// A piece of news. Friends' news can be liked once. The child's own news shows the number of likes.
#pragma once

#include "engine/drawing/graphics/UIRoundedRect.h"
#include "engine/tasks/Task.h"
#include "engine/text/Text.h"
#include "engine/widgets/Button.h"

class EventRow : public Component {
 public:
  Ref<UIRoundedRect> eventBackground, eventIconBackground, likesBorder;
  Ref<Image> eventIconImage, liked, likesBackground;
  Ref<Text> eventInfo, eventDate, likesNumberText;
  Ref<Button> likeButton;
  Ref<SceneObject> likesNumber, party;
  Color likedBackgroundColor, likedOutlineColor;
  Picture likedSprite;
  int eventId = 0;

  Task<void> LikeEvent();
  void DisableButton();  // shows the news as liked
  void Party();

  FIELDS(eventBackground, eventIconBackground, likesBorder, eventIconImage, liked, likesBackground, eventInfo,
         eventDate, likesNumberText, likeButton, likesNumber, party, likedBackgroundColor, likedOutlineColor,
         likedSprite)
  ACTIONS(LikeEvent, Party)
};
