// The older badge page: a list of categories, and the open badges of one of them. Its layout is BadgesView.xml.
#pragma once

#include <deque>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "badges/parts/BadgeModal.h"
#include "badges/parts/BadgesSubheadings.h"
#include "engine/audio/AudioSource.h"
#include "engine/ui/ScrollView.h"
#include "flow/menu/MainMenuView.h"

class BadgesScene : public MainMenuView {
 public:
  Ref<AudioSource> badgeEarnedAudio;
  Ref<BadgeModal> badgeModal;
  Ref<BadgesSubheadings> subHeadings;
  Ref<SceneObject> badgeTemplate;  // the first child of the grid
  Ref<SceneObject> grid;
  Ref<ScrollView> scrollView;
  std::vector<Tween> animationSequences;
  std::set<std::string> cachedRareBadges;

  Task<void> OnShow();
  Task<void> OnLoad() override { return OnShow(); }  // also called after a guest has signed up
  Task<void> LoadBadgesForCategory(std::string category);
  Task<void> AddBadgesInCategoryToGrid(std::string category);
  static void SortBadges(std::vector<Badge>& badges, const std::vector<Json>& jsonBadges);
  void LoadRareBadges();

  void OnDisable() override { StopAnimations(); }

  FIELDS(badgeEarnedAudio, badgeModal, subHeadings, badgeTemplate, grid, scrollView)

 private:
  struct Cell;
  int openings = 0, choices = 0;  // count the openings and chosen categories: after a wait, only the latest continues
  std::deque<std::pair<Badge, Json>> popupsToShow;  // for new badges, one after the other
  Routine showingPopups;

  bool IsRare(const Badge& badge) const { return cachedRareBadges.contains(badge.key); }
  void StopAnimations();
  Cell AddCell(const Badge& badge, const Json& entry);
  void OnCellPressed(const Badge& badge, const Json& entry);
  void ShowState(const Cell& cell, const Badge& badge, const Json& entry);
  void UpdateProgressBar(const Cell& cell, const Badge& badge, const Json& entry);
  void Celebrate(const Cell& cell, const Badge& badge, const Json& entry);
  Routine ShowQueuedPopups();
};
