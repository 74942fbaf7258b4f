#include "social/files/SecretFiles.h"

#include <utility>

#include "core/Util.h"
#include "core/colours/BrandColor.h"
#include "engine/assets/Catalogue.h"
#include "engine/ui/Layout.h"
#include "localisation/Terms.h"
#include "social/files/FolderElement.h"

COMPONENT(SecretFiles)

static FolderElement::Colors FolderColors(size_t index) {
  using namespace BrandColor;
  constexpr Color white(1, 1, 1, 1);
  constexpr auto at = SetSaturation;  // at(Red, 0.4f) is red at 40 % of its saturation
  // The columns are the front, the back, the name and the stamp.
  constexpr FolderElement::Colors colors[] = {{at(Red, 0.4f), Red, white, ErrorRed},
                                              {at(LightBlue, 0.4f), at(LightBlue, 0.6f), white, EmergencyBlack},
                                              {at(DarkBlue, 0.6f), DarkBlue, white, EmergencyBlack},
                                              {at(Yellow, 0.6f), Yellow, Grey, ErrorRed},
                                              {at(Green, 0.6f), Green, Grey, ErrorRed},
                                              {at(Red, 0.2f), at(Red, 0.4f), Grey, ErrorRed},
                                              {at(Orange, 0.6f), Orange, white, ErrorRed},
                                              {at(Purple, 0.6f), Purple, white, ErrorRed},
                                              {at(DarkBlue, 0.4f), at(DarkBlue, 0.6f), Grey, ErrorRed},
                                              {at(Purple, 0.4f), at(Purple, 0.6f), white, ErrorRed},
                                              {at(Yellow, 0.4f), at(Yellow, 0.8f), Grey, ErrorRed},
                                              {at(Orange, 0.4f), at(Orange, 0.6f), Grey, ErrorRed},
                                              {at(Red, 0.4f), Red, Grey, ErrorRed}};
  return colors[index % std::size(colors)];
}

void SecretFiles::Awake() { noSecretFilesMessage->SetText(Terms::labelLoadingSecretFiles()); }

const std::vector<BackendData::LeaderboardData>& SecretFiles::FilterLeaderboardData() const {
  return object->GetInParents<MyFriendsInitialData>()->RowsFor(
      &MyFriendsInitialData::AreaSettings::secretfiles_unlocked);
}

void SecretFiles::CreateFolders() {
  const std::string product = Util::GetProductNameFromID(Util::thisProduct, Constants::Region::UK);
  petTemplate = Assets::LoadTemplate("social/PetContainer" + product);

  const std::vector<BackendData::LeaderboardData>& rows = FilterLeaderboardData();
  const bool isAlone = rows.size() < 2;  // one row is the child's own
  noSecretFilesMessage->SetText(Friends::EmptyListMessage(Terms::labelNoSecretFiles()));
  noSecretFilesMessage->object->Parent()->SetActive(isAlone);

  const bool hasFolders = content->ChildCount() > 0;
  if (!isAlone && !hasFolders) {
    for (const BackendData::LeaderboardData& row : rows) AddFolder(row);
  }
  LayoutNow(*content);
  scrollView->SetVerticalPosition(1);
}

void SecretFiles::AddFolder(const BackendData::LeaderboardData& row) {
  const Ref<SceneObject> slot = Instantiate(folderTemplate, content.Get());
  const bool isOwn = Friends::IsCurrentStudent(row.id);
  if (isOwn) slot->SetAsFirstSibling();

  const Ref<FolderElement> folder = slot->GetInSubtree<FolderElement>(true);
  const std::string name = isOwn ? Terms::myFriendsMe() : Friends::ShortName(row);
  folder->secretFiles = this;
  folder->folderUserId = row.id;
  folder->object->SetScale(folderScaleFactor);
  folder->Label(name, FolderColors(folderElements.size()));
  folderElements.push_back(folder);
}

void SecretFiles::DestroyFolders() {
  for (const Ref<FolderElement>& folder : std::exchange(folderElements, {})) Destroy(folder->object);
  for (const Ref<SceneObject>& slot : content->Children()) Destroy(slot);
  SetFolderListLocked(false);
}

void SecretFiles::SetFolderListLocked(bool isLocked) {
  for (const Ref<FolderElement>& folder : folderElements) folder->folderFront->Get<Button>()->SetPressable(!isLocked);
  scrollView->Stop();
  scrollView->vertical = !isLocked;
  overlay->onClick.RemoveAllListeners();
  overlay->object->SetActive(isLocked);
}
