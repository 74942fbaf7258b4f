#include "social/files/FolderElement.h"

#include "badges/BadgeManager.h"
#include "core/BuildSettings.h"
#include "core/colours/BrandColor.h"
#include "engine/drawing/graphics/Effects.h"
#include "engine/input/Pointer.h"
#include "engine/objects/Stage.h"
#include "localisation/Terms.h"
#include "social/files/SecretFilesBadges.h"
#include "social/files/SecretFilesPetTab.h"
#include "social/files/SecretFilesRecordTab.h"
#include "state/FeatureFlags.h"

COMPONENT(FolderElement)

// --- Closed

static std::string PetTabLabel() {
  switch (BuildSettings::Instance->productId) {
    case Constants::ENGLISH: return Terms::labelTabPassport();
    case Constants::TABLES: return Terms::labelTabPanda();
    case Constants::SPELL: return Terms::labelTabWizard();
    default: return Terms::labelTabRobot();
  }
}

void FolderElement::Awake() {
  petTabText->SetText(PetTabLabel());
  positionInScrollView = object->Parent();
  SetContentsVisible(false);
}

void FolderElement::Label(const std::string& name, const Colors& colors) {
  studentName->SetText(name);
  studentNameInFolder->SetText(name);
  studentName->SetColor(colors.name);
  // An outline in a contrasting tone keeps the name readable on every cover.
  const Color white(1, 1, 1, 1);
  const Color outline = colors.name == white ? BrandColor::SetShade(colors.back, 0.5f) : white;
  studentName->object->Get<Outline>()->SetColor(outline);

  folderFront->GetInSubtree<Gradient>()->SetKeys({{0.25f, Color(0, 0, 0, 1)}, {1, colors.front}});
  folderBorder->SetColor(colors.back);
  folderFrontTab->SetColor(colors.front);
  for (const Ref<Graphic>& graphic : topSecret->object->GetAllInSubtree<Graphic>()) graphic->SetColor(colors.stamp);
}

const BackendData::LeaderboardData* FolderElement::Row() const {
  return secretFiles->object->GetInParents<MyFriendsInitialData>()->FindRow(folderUserId);
}

void FolderElement::SetContentsVisible(bool shown) {
  folderBodyContentsContainer->SetActive(shown);
  folderBody->SetActive(shown);
  SetDropShadowVisibility(shown);
}

// Skips the shadows in the tabs' contents, because the contents control those themselves.
void FolderElement::SetDropShadowVisibility(bool visible) {
  for (const Ref<Shadow>& shadow : object->GetAllInSubtree<Shadow>(true))
    if (!shadow->object->IsInSubtreeOf(*tabContentsContainer)) shadow->SetEnabled(visible);
}

// --- Opening and closing

// Moves the folder to the middle and opens its cover. ShrinkFolder plays the same animation backwards.
void FolderElement::EnlargeFolder() {
  Input::IgnorePressesFor(0.5);  // the folder flies away from the finger, and a second tap would close it again
  secretFiles->SetFolderListLocked(true);  // also removes the overlay's old action
  secretFiles->overlay->onClick.Add(this, [this] { ShrinkFolder(); });
  object->SetParent(secretFiles->enlargedFolderContainer.Get());
  SetContentsVisible(true);
  recordsTabButton->Press();

  TweenSequence opening(this);
  opening.Append(Tweens::MoveTo(*object, Stage::Find("MasterCanvas")->PositionInWorldUnits(), 1))
      .Join(Tweens::ScaleTo(*object, 1.f, 1))
      .Append(Tweens::RotateAboutYTo(*folderFront, 90, 2))
      .Join(Tweens::MoveLocalTo(*folderFront, {-500, 0}, 2))
      .Join(Tweens::FadeTo(*folderFrontCanvasGroup, 0, 2))
      .Keep()
      .WhenBackAtStart(this, [this] { ReturnToGrid(); });
  mySequence = opening;
  BadgeManager::UpdateOneProgressionPerDayBadge("secretAgent");
}

void FolderElement::ShrinkFolder() {
  if (isClosing) return;
  isClosing = true;
  mySequence.PlayBackwards();
}

void FolderElement::ReturnToGrid() {
  SetContentsVisible(false);
  secretFiles->SetFolderListLocked(false);
  object->SetParent(positionInScrollView.Get());
  object->SetLocalPosition({0, 0});

  mySequence.Stop();
  mySequence = {};
  isClosing = false;
}

// --- The tabs

SceneObject& FolderElement::GetOrCreateTab(Ref<SceneObject>& view, const Template& source) {
  if (!view) view = Instantiate(source, tabContentsContainer.Get());
  return *view;
}

void FolderElement::BadgesOnClick() {
  if (FeatureFlags::BadgesRedesignEnabled()) {
    SceneObject& tab = GetOrCreateTab(badgesContainerRedesign, secretFiles->badgesRedesignTemplate);
    tab.Get<SecretFilesBadges>()->ShowBadges();
  } else {
    SceneObject& tab = GetOrCreateTab(badgesContainer, secretFiles->badgesTemplate);
    tab.Get<SecretFilesBadgesTab>()->ShowBadges();
  }
  TabSelected("badges");
}

void FolderElement::RecordsOnClick() {
  const auto records = GetOrCreateTab(recordsContainer, secretFiles->recordsTemplate).Get<SecretFilesRecordTab>();
  TabSelected("records");
  records->ShowRecords();
}

void FolderElement::PetOnClick() {
  const auto pet = GetOrCreateTab(petTabContainer, secretFiles->petTemplate).Get<SecretFilesPetTab>();
  TabSelected("pet");
  switch (BuildSettings::Instance->productId) {
    case Constants::ENGLISH: return pet->ShowPassport();
    case Constants::TABLES: return pet->ShowPanda();
    case Constants::SPELL: return pet->ShowWizard();
    default: return pet->ShowRobot();
  }
}

void FolderElement::TabSelected(const std::string& type) {
  const bool showsRecords = type == "records";
  const bool showsBadges = type == "badges";
  const bool showsPet = type == "pet";
  const bool isRedesign = FeatureFlags::BadgesRedesignEnabled();
  if (badgesContainerRedesign) badgesContainerRedesign->SetActive(showsBadges && isRedesign);
  if (badgesContainer) badgesContainer->SetActive(showsBadges && !isRedesign);
  if (recordsContainer) recordsContainer->SetActive(showsRecords);
  if (petTabContainer) petTabContainer->SetActive(showsPet);

  SetTabChosen(*recordsTabButton, *recordsTabBorder, showsRecords);
  SetTabChosen(*badgesTabButton, *badgesTabBorder, showsBadges);
  SetTabChosen(*petTabButton, *petTabBorder, showsPet);
}

// Puts the chosen tab in front of the page, and the others behind it.
void FolderElement::SetTabChosen(Button& tab, SceneObject& border, bool isChosen) {
  const Ref<SceneObject>& borderParent = isChosen ? activeTabBorderContainer : tabsContainer;
  const Ref<SceneObject>& tabParent = isChosen ? activeTabContainer : tabsContainer;
  tab.SetPressable(!isChosen);
  border.SetParent(borderParent.Get(), SceneObject::Keep::LocalTransform);
  tab.object->SetParent(tabParent.Get(), SceneObject::Keep::LocalTransform);
  tab.object->SetAsLastSibling();
}
