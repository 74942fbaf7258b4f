// A friend's folder. When tapped, it flies to the middle and opens. Its three tabs are created when first chosen.
#pragma once

#include <string>

#include "engine/drawing/graphics/Group.h"
#include "engine/drawing/graphics/UIRoundedRect.h"
#include "engine/tweens/Tween.h"
#include "social/files/SecretFiles.h"

class FolderElement : public Component {
 public:
  struct Colors {
    Color front, back, name, stamp;
  };

  Ref<Group> folderFrontCanvasGroup;
  Ref<SceneObject> folderBody, folderFront, folderBodyContentsContainer, tabContentsContainer;
  Ref<Image> folderBorder, topSecret;
  Ref<UIRoundedRect> folderFrontTab;
  Ref<Button> badgesTabButton, petTabButton, recordsTabButton;
  // The chosen tab and its border are in front of the page, the others behind it.
  Ref<SceneObject> tabsContainer, activeTabBorderContainer, activeTabContainer;
  Ref<SceneObject> badgesTabBorder, petTabBorder, recordsTabBorder;
  Ref<Text> petTabText, studentName, studentNameInFolder;

  Ref<SecretFiles> secretFiles;
  int folderUserId = 0;
  Ref<SceneObject> badgesContainer, badgesContainerRedesign, recordsContainer, petTabContainer;
  Tween mySequence;
  Ref<SceneObject> positionInScrollView;

  void Label(const std::string& name, const Colors& colors);
  const BackendData::LeaderboardData* Row() const;  // null if newer data doesn't include the friend

  void EnlargeFolder();
  void ShrinkFolder();
  void BadgesOnClick();
  void RecordsOnClick();
  void PetOnClick();
  void TabSelected(const std::string& type);  // "badges", "records" or "pet"
  void SetDropShadowVisibility(bool visible);

  void Awake() override;

  FIELDS(folderFrontCanvasGroup, folderBody, folderFront, folderBodyContentsContainer, tabContentsContainer,
         folderBorder, topSecret, folderFrontTab, badgesTabButton, petTabButton, recordsTabButton, tabsContainer,
         activeTabBorderContainer, activeTabContainer, badgesTabBorder, petTabBorder, recordsTabBorder, petTabText,
         studentName, studentNameInFolder)
  ACTIONS(EnlargeFolder, ShrinkFolder, BadgesOnClick, RecordsOnClick, PetOnClick)

 private:
  bool isClosing = false;

  void SetContentsVisible(bool shown);
  void ReturnToGrid();
  SceneObject& GetOrCreateTab(Ref<SceneObject>& view, const Template& source);
  void SetTabChosen(Button& tab, SceneObject& border, bool isChosen);
};
