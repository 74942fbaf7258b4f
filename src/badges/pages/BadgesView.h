// The badge page with five headers. Each header shows the badges in progress, the earned ones and the next locked ones.
// New badges are celebrated when their header is opened. The layout is in BadgesRedesignView.xml.
#pragma once

#include <array>
#include <string>
#include <vector>

#include "badges/parts/BadgeCard.h"
#include "badges/parts/BadgeJumpLink.h"
#include "badges/parts/BadgeModalRedesign.h"
#include "badges/parts/BadgesNavbar.h"
#include "engine/audio/AudioSource.h"
#include "engine/objects/Layouts.h"
#include "engine/ui/ScrollView.h"
#include "flow/menu/MainMenuView.h"

class BadgesView : public MainMenuView {
 public:
  static constexpr char inProgressSpriteName[] = "icons/badges/inprogress",
                        achievedSpriteName[] = "icons/badges/achieved", lockedSpriteName[] = "icons/badges/locked",
                        emptySpriteName[] = "icons/badges/empty";
  static constexpr std::array<const char*, 4> spriteNames = {inProgressSpriteName, achievedSpriteName, lockedSpriteName,
                                                             emptySpriteName};
  static constexpr float scrollDuration = 0.5f, timeBetweenBadgeEarnedModals = 1;

  Ref<AudioSource> badgeEarnedAudio;
  Template badgeCardTemplate;
  Ref<BadgeModalRedesign> badgeModal;
  Ref<BadgesNavbar> badgesNavbar;
  Ref<ChoiceModal> noticeModal;
  Ref<SceneObject> loadingPanel;
  // The badges in progress are in rows of their own, with as many columns as lockedBadgesGrid.
  Ref<SceneObject> achievedBadgesGrid, lockedBadgesGrid;
  Ref<SceneObject> inProgressBadgesGrid;  // a hidden template, which is copied for each row
  Ref<Image> headerUnderline;
  std::vector<Ref<BadgeJumpLink>> jumpLinks;  // in the order of BadgeJumpLink::Type
  std::vector<Ref<Image>> titleIcons;         // in the order of spriteNames
  Ref<ScrollView> scrollView;
  Ref<SceneObject> noAchievedBadgesText, noInProgressBadgesText;
  Ref<ToggleGroup> toggleGroup;

  std::vector<Json> jsonBadges;
  std::vector<Badge> recentlyAchievedBadges;  // for the current header
  std::vector<Ref<BadgeCard>> activeBadgeCards;
  std::vector<Ref<SceneObject>> duplicateRows;
  Ref<SceneObject> selectedHeaderButton;
  bool hasRecentlyAchievedBadge = false;  // set when a new badge's tile has disappeared, so the dialogs can start
  bool scrollAnimating = false;
  int currentStreak = 0;  // looked up once for all tiles

  Task<void> OnShow();
  void LoadBadgesForHeader(Ref<SceneObject> headerButton);
  void LoadBadgesForHeaderByCategory(const std::string& category);  // unknown categories open the stars header
  void PopulateBadgesOnPage(Ref<SceneObject> headerButton, BadgeJumpLink::Type sectionToShow);
  void PopulateBadgeGridLayout(const std::vector<Badge>& badges, const Ref<SceneObject>& gridLayout,
                               BadgeCard::State state);
  void ScrollToTarget(const SceneObject& target);
  void SelectJumpLink(Ref<BadgeJumpLink> selectedJumpLink);
  Routine CheckForRecentlyAchievedBadges();
  bool BadgesLoaded() const { return !loadingPanel->ActiveSelf(); }
  void UpdateLoadingPanel(bool isLoaded);

  void Start() override;
  void OnDisable() override;

  FIELDS(badgeEarnedAudio, badgeCardTemplate, badgeModal, badgesNavbar, noticeModal, loadingPanel, achievedBadgesGrid,
         lockedBadgesGrid, inProgressBadgesGrid, headerUnderline, jumpLinks, titleIcons, scrollView,
         noAchievedBadgesText, noInProgressBadgesText, toggleGroup)
  ACTIONS(LoadBadgesForHeader)

 private:
  struct Sections {
    std::vector<Badge> inProgress, earned, locked;
    std::vector<Badge> recentlyAchieved;  // also among those in progress, until they have been celebrated
  };
  int openings = 0;
  Routine celebration;

  size_t Columns() const;
  Json EntryOf(const Badge& badge) const;
  Sections Divide(const Ref<SceneObject>& headerButton) const;
  void Order(Sections& sections) const;
  Ref<BadgeCard> AddCard(SceneObject& parent);
};
