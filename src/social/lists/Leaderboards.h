// Ranks the child and their friends in four tables. Children with equal values share a place, in random order.
#pragma once

#include <string>
#include <vector>

#include "engine/drawing/graphics/UIRoundedRect.h"
#include "engine/objects/Layouts.h"
#include "engine/text/Text.h"
#include "engine/ui/ScrollView.h"
#include "engine/widgets/Button.h"
#include "social/MyFriendsInitialData.h"

class LeaderboardRow : public Component {
 public:
  Ref<Text> numberText, studentName, data;
  Ref<Image> numberImage, dataImage;
  Ref<SceneObject> ownRowHighlight;  // highlights the child's own row

  FIELDS(numberText, studentName, data, numberImage, dataImage, ownRowHighlight)
};

class Leaderboards : public Component {
 public:
  using Rows = std::vector<BackendData::LeaderboardData>;

  Ref<ScrollView> scrollView;
  Ref<SceneObject> scrollViewGradient, leaderboardContent;
  std::string boldFont, semiBoldFont;
  Ref<Image> dataTypeIcon, periodTypeIcon, pagesBackground;
  Ref<Text> messageText;
  Template leaderboardRowTemplate;
  Ref<UIRoundedRect> leaderboardBorder, pagesBorder;
  Picture allTime, bronzeMedal, goldMedal, period, silverMedal, star, streak;
  // Stars of the last seven days, stars of all time, current streak, longest streak.
  std::vector<Ref<Button>> tabButtons;
  std::vector<Ref<SceneObject>> selectors;
  std::vector<Ref<Text>> tabLabels;

  void TabButtonOnClick(int tabIndex);
  const Rows& FilterLeaderboardData() const;
  void DestroyRows();

  void LateUpdate() override;

  FIELDS(scrollView, scrollViewGradient, leaderboardContent, boldFont, semiBoldFont, dataTypeIcon, periodTypeIcon,
         pagesBackground, messageText, leaderboardRowTemplate, leaderboardBorder, pagesBorder, allTime, bronzeMedal,
         goldMedal, period, silverMedal, star, streak, tabButtons, selectors, tabLabels)
  ACTIONS(TabButtonOnClick)

 private:
  void UpdateInfoSection(size_t tabIndex);
  void UpdateColors(size_t tabIndex);
  void CreateLeaderboardRows(size_t tabIndex);
  Ref<LeaderboardRow> AddRow(const BackendData::LeaderboardData& child) const;
  void ShowRank(LeaderboardRow& row, size_t index) const;
};
