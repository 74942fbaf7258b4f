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
  ShowInside(false);
}

void FolderElement::Label(const std::string& name, const Colors& colors) {
  studentName->SetText(name);
  studentNameInFolder->SetText(name);
  studentName->SetColor(colors.name);
  // An outline in a contrasting tone keeps the name readable on every cover.
  const Color white(1, 1, 1, 1);
  studentName->object->Get<Outline>()->SetColor(colors.name == white ? BrandColor::SetShade(colors.back, 0.5f) : white);
  folderFront->GetBelow<Gradient>()->SetKeys({{0.25f, Color(0, 0, 0, 1)}, {1, colors.front}});
  folderBorder->SetColor(colors.back);
  folderFrontTab->SetColor(colors.front);
  for (const Ref<Graphic>& part : topSecret->object->GetAllBelow<Graphic>()) part->SetColor(colors.stamp);
}

const BackendData::LeaderboardData* FolderElement::Row() const {
  return secretFiles->object->GetAbove<MyFriendsInitialData>()->FindRow(folderUserId);
}

void FolderElement::ShowInside(bool shown) {
  folderBodyContentsContainer->SetActive(shown);
  folderBody->SetActive(shown);
  SetDropShadowVisibility(shown);
}

// Skips the shadows in the tabs' contents, because the contents control those themselves.
void FolderElement::SetDropShadowVisibility(bool visible) {
  for (const Ref<Shadow>& shadow : object->GetAllBelow<Shadow>(true))
    if (!shadow->object->IsBelow(*tabContentsContainer)) shadow->SetEnabled(visible);
}

// --- Opening and closing

void FolderElement::EnlargeFolder() {
  Input::IgnorePressesFor(0.5);  // the folder flies away from the finger, and a second tap would close it again
  secretFiles->SetFolderOpen(true);
  secretFiles->overlay->onClick.Add(this, [this] { ShrinkFolder(); });
  object->SetParent(secretFiles->enlargedFolderContainer.Get());
  ShowInside(true);
  recordsTabButton->Press();

  TweenSequence opening(this);
  opening.Append(Tweens::MoveTo(*object, Stage::Find("MasterCanvas")->WorldPosition(), 1))
      .Join(Tweens::ScaleTo(*object, 1.f, 1))
      .Append(Tweens::TurnUprightTo(*folderFront, 90, 2))
      .Join(Tweens::MoveLocalTo(*folderFront, {-500, 0}, 2))
      .Join(Tweens::FadeTo(*folderFrontCanvasGroup, 0, 2))
      .Keep()
      .WhenBackAtStart(this, [this] { PutBack(); });
  mySequence = opening;
  BadgeManager::UpdateOneProgressionPerDayBadge("secretAgent");
}

void FolderElement::ShrinkFolder() {
  if (std::exchange(isClosing, true)) return;
  mySequence.PlayBackwards();
}

void FolderElement::PutBack() {
  ShowInside(false);
  recordsTabButton->Press();
  secretFiles->SetFolderOpen(false);
  object->SetParent(positionInScrollView.Get());
  object->SetLocalPosition({0, 0});
  mySequence.Stop();
  mySequence = {};
  isClosing = false;
}

// --- The tabs

SceneObject& FolderElement::TabView(Ref<SceneObject>& view, const Template& source) {
  if (!view) view = Instantiate(source, tabContentsContainer.Get());
  return *view;
}

void FolderElement::BadgesOnClick() {
  if (FeatureFlags::BadgesRedesignEnabled())
    TabView(badgesContainerRedesign, secretFiles->badgesRedesignTemplate).Get<SecretFilesBadges>()->ShowBadges();
  else TabView(badgesContainer, secretFiles->badgesTemplate).Get<SecretFilesBadgesTab>()->ShowBadges();
  TabSelected("badges");
}

void FolderElement::RecordsOnClick() {
  const auto records = TabView(recordsContainer, secretFiles->recordsTemplate).Get<SecretFilesRecordTab>();
  TabSelected("records");
  records->ShowRecords();
}

void FolderElement::PetOnClick() {
  const auto pet = TabView(petTabContainer, secretFiles->petTemplate).Get<SecretFilesPetTab>();
  TabSelected("pet");
  switch (BuildSettings::Instance->productId) {
    case Constants::ENGLISH: return pet->ShowPassport();
    case Constants::TABLES: return pet->ShowPanda();
    case Constants::SPELL: return pet->ShowWizard();
    default: return pet->ShowRobot();
  }
}

void FolderElement::TabSelected(const std::string& type) {
  const bool isRedesign = FeatureFlags::BadgesRedesignEnabled();
  if (badgesContainerRedesign) badgesContainerRedesign->SetActive(type == "badges" && isRedesign);
  if (badgesContainer) badgesContainer->SetActive(type == "badges" && !isRedesign);
  if (recordsContainer) recordsContainer->SetActive(type == "records");
  if (petTabContainer) petTabContainer->SetActive(type == "pet");

  auto place = [this](Button& tab, SceneObject& border, bool isChosen) {
    tab.SetPressable(!isChosen);
    border.SetParent((isChosen ? activeTabBorderContainer : tabsContainer).Get(), SceneObject::Keep::LocalValues);
    tab.object->SetParent((isChosen ? activeTabContainer : tabsContainer).Get(), SceneObject::Keep::LocalValues);
    tab.object->SetAsLastSibling();
  };
  place(*recordsTabButton, *recordsTabBorder, type == "records");
  place(*badgesTabButton, *badgesTabBorder, type == "badges");
  place(*petTabButton, *petTabBorder, type == "pet");
}
