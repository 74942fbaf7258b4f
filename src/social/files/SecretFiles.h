// Shows a closed folder for the child, and one for each friend. The folders are created once, and kept until
// DestroyFolders.
#pragma once

#include <vector>

#include "engine/objects/Layouts.h"
#include "engine/text/Text.h"
#include "engine/ui/ScrollView.h"
#include "engine/widgets/Button.h"
#include "social/MyFriendsInitialData.h"

class FolderElement;

class SecretFiles : public Component {
 public:
  static constexpr float folderScaleFactor = 0.3f;

  Ref<Button> overlay;      // behind an open folder
  Template folderTemplate;  // a slot with the folder in it; the slot always stays in the grid
  Template recordsTemplate, badgesTemplate, badgesRedesignTemplate, petTemplate;
  Ref<Text> noSecretFilesMessage;  // shown and hidden together with its parent
  Ref<ScrollView> scrollView;
  Ref<SceneObject> content, enlargedFolderContainer;
  std::vector<Ref<FolderElement>> folderElements;

  void CreateFolders();
  const std::vector<BackendData::LeaderboardData>& FilterLeaderboardData() const;
  void DestroyFolders();
  // While a folder is open, the list ignores taps and drags. Each call removes the overlay's actions.
  void SetFolderListLocked(bool isLocked);

  void Awake() override;

  FIELDS(overlay, folderTemplate, recordsTemplate, badgesTemplate, badgesRedesignTemplate, noSecretFilesMessage,
         scrollView, content, enlargedFolderContainer)
  ACTIONS(CreateFolders, DestroyFolders)

 private:
  void AddFolder(const BackendData::LeaderboardData& row);
};
