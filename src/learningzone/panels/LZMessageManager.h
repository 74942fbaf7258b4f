// The daily message in the speech bubble next to today's exercises. It has a button if there's something to look at.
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
  Ref<SceneObject> speech;  // the part that pops up
  Ref<Text> messageText;
  Ref<CTAButton> messageAreaButton;

  Task<void> RefreshMessage();
  Task<std::string> GetMessage();  // returns the first message that applies, and may show the button
  Task<void> GoToRewards();
  void GoToBadges();

  // Splits a string into its alternative wordings, which are on separate lines.
  static std::vector<std::string> GetAllAlternativeMessages(const std::string& text);
  static std::string GetRandomMessage(const std::vector<std::string>& messages);
  static bool WasMessageShownToday(const std::string& messageType);
  static void SetMessageShownToday(const std::string& messageType);

  FIELDS(speech, messageText, messageAreaButton)

 private:
  int popups = 0;  // increases whenever the message changes, so that an older one no longer pops up
  bool isShowingNewBadges = false;

  Task<void> PopupRoutine();
  // These show the button and return the message, or return null if there's no such news.
  std::optional<std::string> AnnounceNews();
  std::optional<std::string> AnnounceNewRewards();
  std::optional<std::string> AnnounceEarnedBadges();
  std::optional<std::string> AnnounceNewBadges();
  void ShowLookNowButton(bool isPlural, std::function<void()> onPress);
  void ShowRewardsButton(bool isPlural);
  void ShowBadgesButton(bool isPlural);
  void RemoveButton();
  RewardsMenuButton& GetRewardsMenuButton() const;
  Button& GetBadgesMenuButton() const;
  void SaveBadgesCheckedTime();
  Task<void> MarkBadgesAsSeen();
  bool AreFriendsUnlocked() const;
};
