// The achievements of the child and their friends, newest first. The rows are built once, and kept until DestroyRows.
#pragma once

#include <string>

#include "engine/objects/Layouts.h"
#include "engine/ui/ScrollView.h"
#include "social/MyFriendsInitialData.h"
#include "social/lists/EventRow.h"

class Newsfeed : public Component {
 public:
  static constexpr float newsFlashThreshold = 100;  // after scrolling this far, the news counts as read

  Template eventRow;
  Ref<SceneObject> noEventsMessage, content;
  Ref<ScrollView> scrollView;
  Picture liked;

  void PopulateEventsFeed();
  Ref<EventRow> PopulateEventTile(const std::string& tag);
  // Returns the news about a friend as "Ana B has earned …", and about the child as "You have earned …".
  std::string GetNewInfoWithFriendsLastNameInitial(const BackendData::Event& event) const;
  void DestroyRows();

  static std::string DateLabel(const std::string& createdAt);
  // Changes "Ana has earned …" to "You have earned …" for Ana herself.
  static std::string InSecondPerson(std::string sentence, const std::string& firstName, const std::string& language);

  FIELDS(eventRow, noEventsMessage, content, scrollView, liked)
  ACTIONS(PopulateEventsFeed, DestroyRows)

 private:
  float startPosition = 0;

  void AddRows();
  void ScrollToTop();
  void AddRow(const BackendData::Event& event);
  void UpdateNewsFlashBadge();
};
