// Shows a tile for each child in the family. Tapping a tile signs the child in. An extra tile adds a brother or sister.
#pragma once

#include <array>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "data/records/Parent.h"
#include "data/records/Student.h"
#include "engine/audio/AudioSource.h"
#include "engine/objects/Layouts.h"
#include "engine/tasks/Task.h"
#include "engine/ui/Groups.h"
#include "engine/ui/View.h"
#include "login/school/RegisterStudent.h"
#include "network/operations/BackendRecords.h"
#include "ui/adultcheck/ParentalGate.h"
#include "ui/dialogs/ChoiceModal.h"

class StudentTiles : public Component {
 public:
  static constexpr size_t maxChildren = 6;  // in a family

  OptionalRef<AudioSource> buttonClick;
  Ref<ChoiceModal> choiceModal;
  Ref<SceneObject> addAChildTile;
  Template tileTemplate;  // its first child is the button
  Ref<Grid> tilesContent;
  Ref<ParentalGate> parentalGate;
  OptionalRef<RegisterStudent> registerStudent;
  Ref<View> parentLoginView, studentTilesView;
  std::vector<Ref<Button>> studentTiles;
  std::array<Color, 4> colors = {Color::Hex(0x99EBFF), Color::Hex(0xB089D8), Color::Hex(0x37DC7A),
                                 Color::Hex(0xFFAF66)};  // in the order of the products
  int32_t familyId = 0;
  bool Loading = false;  // while a child is being signed in or the family is loaded again

  void PopulateStudentTiles(const Parent& parent, const std::vector<Student>& students);
  void StudentTileOnClick(const std::optional<Parent>& parent, const Student& student);
  void ShowLastOfflineWorkPopup(const std::optional<Parent>& parent, const Student& student);
  Task<void> ProceedWithLogin(std::optional<Parent> parent, Student student);
  void BackButtonOnClick();  // asks before signing the parent out
  void ShowParentLoginView();
  Task<void> CreateNewStudent();

  void Awake() override;

  FIELDS(buttonClick, choiceModal, addAChildTile, tileTemplate, tilesContent, parentalGate, registerStudent,
         parentLoginView, studentTilesView)
  ACTIONS(BackButtonOnClick)

 private:
  std::set<int32_t> shownStudentIds;

  Task<AuthenticateStudentResponse> Authenticate(Student student);
  Task<void> SignIn(std::optional<Parent> parent, Student student);
  Task<std::string> CountryOfSiblings();
  Task<void> RefreshTiles();
  void AddTile(const Parent& parent, const Student& student);
  void SetAddChildTileVisible(bool shown);
  void FitCells();
  void SignFamilyOut();
  void ShowSessionExpired();
  void OpenMainMenu(std::optional<int32_t> signUpStars);
};
