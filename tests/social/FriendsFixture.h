// Kim, a pupil, on the friends' pages. Her class is in support/backend/people.txt.
#pragma once

#include "badges/BadgeManager.h"
#include "social/FriendsMenuButton.h"
#include "social/MyFriends.h"
#include "social/files/SecretFiles.h"
#include "social/lists/Newsfeed.h"
#include "support/MenuChild.h"

class FriendsFixture : public MenuChild {
 protected:
  Ref<FriendsMenuButton> button;
  Ref<MyFriends> friends;
  Ref<Newsfeed> feed;
  Ref<SecretFiles> files;

  FriendsFixture() { GoOnline(); }
  ~FriendsFixture() { BadgeManager::badges.clear(); }

  static constexpr int kim = 104, kimsClass = 41;

  void Begin(const std::string& product = "maths", int id = kim, int classId = kimsClass) {
    BadgeManager::badges.clear();
    Student child{.id = id, .username = "kim8", .first_name = "Kim", .api_token = fmt::format("token-{}", id)};
    child.class_id = classId;
    child.school_name = "Hill School";
    OpenMenu(product, child);
    button = app->Get<FriendsMenuButton>("friendsMenuButton");
    friends = button->myFriends;
    feed = friends->newsfeed;
    files = friends->secretFiles;
  }
  void OpenFriends() {
    BuildSettings::Instance->enableMyPagesAccess = true;
    button->Refresh();
    TapInDrawer("friendsMenuButton");
    app->Wait(3);
  }
  void AnswerNext(const std::string& operation, const std::string& data) {
    const Json reply = Parse("{'error': false, 'data': " + data + "}");
    backend->server.AnswerNext("POST", "/api/" + operation, {.body = reply.Write()});
  }
  static std::vector<std::string> RowsOf(const Ref<SceneObject>& list) {
    std::vector<std::string> rows;
    for (const Ref<SceneObject>& row : list->Children()) rows.push_back(TextsOn(row));
    return rows;
  }
  // Returns on how many days the child has done what this badge asks for.
  static int DaysOf(const std::string& badge) {
    return State::GetJsonProperty(badge + "DayCountMaths", productSection, 0);
  }
};
