// The daily message in the speech bubble beside today's exercises, with a button where there is something to see.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/tasks/Task.h"
#include "engine/text/Text.h"
#include "rewards/menu/RewardsMenuButton.h"
#include "ui/buttons/CTAButton.h"

class LZMessageManager : public Component {
 public:
  Ref<SceneObject> speech;  // what pops in
  Ref<Text> messageText;
  Ref<CTAButton> messageAreaButton;

  Task<void> RefreshMessage();
  Task<std::string> GetMessage();  // the first that applies; it may show the button
  Task<void> GoToRewards();
  void GoToBadges();

  // A text may hold several wordings, one a line.
  static std::vector<std::string> GetAllAlternativeMessages(const std::string& text);
  static std::string GetRandomMessage(const std::vector<std::string>& messages);
  static bool WasMessageShownToday(const std::string& messageType);
  static void SetMessageShownToday(const std::string& messageType);

  FIELDS(speech, messageText, messageAreaButton)

 private:
  int popups = 0;
  bool tellsOfNewBadges = false;

  Task<void> PopupRoutine();
  std::optional<std::string> TellOfNews();
  void ShowButton(bool isPlural, std::function<void()> onPress);
  void ShowRewardsButton(bool isPlural);
  void ShowBadgesButton(bool isPlural);
  RewardsMenuButton& RewardsInMenu() const;
  Button& BadgesInMenu() const;
  void NoteBadgesChecked();
  Task<void> BadgesSeen();
  bool FriendsAreUnlocked() const;
};
