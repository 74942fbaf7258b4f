// The badges that a friend has earned, in two versions that look like the two badge pages.
#pragma once

#include <string>
#include <vector>

#include "badges/Badge.h"
#include "badges/parts/BadgesNavbar.h"
#include "badges/parts/BadgesSubheadings.h"
#include "engine/objects/Layouts.h"
#include "engine/ui/ScrollView.h"
#include "engine/values/Json.h"

class FriendsBadges : public Component {
 public:
  Ref<ScrollView> scrollView;
  Ref<SceneObject> noBadgesText;
  std::vector<Json> studentBadges;

  FIELDS(scrollView, noBadgesText)

 protected:
  void ReadStudentBadges();
  std::vector<Badge> EarnedBadges() const;  // returns them sorted by type, then by the value required
  void ResetListView(bool isEmpty);
};

class SecretFilesBadges : public FriendsBadges {
 public:
  Template badgeCardTemplate;
  Ref<BadgesNavbar> badgesNavbar;

  void ShowBadges();
  void LoadBadgesForHeader(Ref<SceneObject> headerButton);

  FIELDS(badgeCardTemplate, badgesNavbar)
  ACTIONS(LoadBadgesForHeader)
};

class SecretFilesBadgesTab : public FriendsBadges {
 public:
  Ref<BadgesSubheadings> badgesSubheadings;
  Ref<SceneObject> badgeTemplate;  // the first child of the grid
  Ref<SceneObject> grid;

  void ShowBadges();
  void LoadBadgesForCategory(const std::string& category);

  FIELDS(badgesSubheadings, badgeTemplate, grid)

 private:
  void AddBadge(const Badge& badge);
};
