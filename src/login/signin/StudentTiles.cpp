#include "login/signin/StudentTiles.h"

#include <algorithm>

#include "core/BuildSettings.h"
#include "core/Util.h"
#include "core/helpers/StringExtensions.h"
#include "data/StudentDAO.h"
#include "engine/storage/StoredSettings.h"
#include "engine/tasks/ScopedFlag.h"
#include "engine/text/TextMarks.h"
#include "engine/ui/Layout.h"
#include "engine/values/culture/Culture.h"
#include "flow/AppDelegate.h"
#include "flow/overlays/LoadingIndicator.h"
#include "flow/session/RememberedPupil.h"
#include "localisation/Format.h"
#include "localisation/ILocalizationManager.h"
#include "localisation/Terms.h"
#include "login/Guest.h"
#include "login/parts/AvatarMessageManager.h"
#include "login/signin/OfflineLogin.h"
#include "login/signin/WebSignUp.h"
#include "login/signup/SignUpManager.h"
#include "network/NetworkManager.h"
#include "state/Family.h"
#include "state/SceneParameters.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(StudentTiles)

void StudentTiles::Awake() {
  const Ref<Button> addButton = addAChildTile->GetInSubtree<Button>(true);
  addButton->onClick.Add(this, [this] { parentalGate->ShowWithAction({this, [this] { CreateNewStudent(); }}); });
  studentTilesView->onVisibility.Add(this, [this](float visibility) {
    AvatarMessageManager::UpdateForView(*studentTilesView, visibility, AvatarMessageManager::Type::WelcomeBack);
  });
}

// --- The grid

// Adds the username to tiles with the same first name. A child who used the app at home before their class did may
// have two accounts in the family, and needs to know which tile has their work.
static void AddUsernamesToDuplicates(const std::vector<Ref<Button>>& tiles, const std::vector<Student>& students) {
  auto nameOf = [](const Student& child) { return Culture::Invariant().Lower(child.first_name.value_or("")); };
  for (size_t i = 0; i < students.size(); ++i) {
    const bool isUnique = std::ranges::count(students, nameOf(students[i]), nameOf) < 2;
    if (isUnique) continue;
    const Ref<Text> label = tiles[i]->object->GetInSubtree<Text>(true);
    label->SetText(fmt::format("{}\n<size=28>{}</size>", label->GetText(), EscapeMarks(students[i].username)));
  }
}

// Gives each tile an animal, so that children who can't read yet find their own. Animals go by the order of the IDs, so
// a new brother or sister, who has the highest ID, doesn't change anybody's animal.
static void AssignAnimalPictures(const std::vector<Ref<Button>>& tiles, const std::vector<Student>& students) {
  for (size_t i = 0; i < students.size(); ++i) {
    const auto older = std::ranges::count_if(students, [&](const Student& child) { return child.id < students[i].id; });
    const std::string key = fmt::format("children/{}", older % StudentTiles::maxChildren + 1);
    tiles[i]->object->Find("face/animal")->Get<Image>()->SetPicture(Assets::LoadPicture(key));
  }
}

void StudentTiles::PopulateStudentTiles(const Parent& parent, const std::vector<Student>& students) {
  familyId = parent.family_id;
  SceneObject& grid = *tilesContent->object;
  addAChildTile->SetParent(grid.Parent());  // keeps it when the old tiles are destroyed
  studentTiles.clear();
  shownStudentIds.clear();
  for (const auto& tile : grid.Children()) Destroy(tile);

  for (const Student& student : students) AddTile(parent, student);
  AddUsernamesToDuplicates(studentTiles, students);
  AssignAnimalPictures(studentTiles, students);
  SetAddChildTileVisible(students.size() < maxChildren);
  FitCells();

  if (registerStudent) registerStudent->parent = parent;  // that form refuses the names of this family's children
}

void StudentTiles::AddTile(const Parent& parent, const Student& student) {
  const Ref<SceneObject> tile = Instantiate(tileTemplate, tilesContent->object.Get());
  const Ref<Button> button = tile->GetInSubtree<Button>(true);
  button->object->GetInSubtree<Text>(true)->SetText(EscapeMarks(student.first_name.value_or("")));
  const int product = BuildSettings::Instance->productId;
  button->object->Find("face")->Get<UIRoundedRect>()->SetColor(colors.at(product - 1));

  button->onClick.Add(this, [this, parent, student] { StudentTileOnClick(parent, student); });
  if (buttonClick) button->onClick.Add(this, [this] { buttonClick->Play(); });
  studentTiles.push_back(button);
  shownStudentIds.insert(student.id);
}

void StudentTiles::SetAddChildTileVisible(bool shown) {
  addAChildTile->SetActive(shown);
  if (!shown) return;
  addAChildTile->SetParent(tilesContent->object.Get());
  addAChildTile->SetAsLastSibling();
}

static int CellsPerRow(float availableWidth, float cellWidth, float gap) {
  int count = 0;
  for (float width = cellWidth; width < availableWidth; width += gap + cellWidth) ++count;
  return count;
}

// Three tiles share the whole width. More than three keep their normal width and move closer together, so that four fit
// into a row in any window. If there's a second row, all tiles are shorter, so that only a very wide window needs
// scrolling.
void StudentTiles::FitCells() {
  const size_t tileCount = tilesContent->object->ChildCount();
  const bool hasSecondRow = tileCount > 4;
  const Vec2 cellSize = {250, hasSecondRow ? 306.f : 350.f};
  const Vec2 gap = tileCount > 3 ? Vec2(70, 26) : Vec2(100, 70);

  const int cellsPerRow = CellsPerRow(tilesContent->object->Parent()->Size().x, cellSize.x, gap.x);
  const bool shareWidth = tileCount == 3 && cellsPerRow > 3;  // if six cells fit, three become twice as large
  tilesContent->SetCellSize(shareWidth ? cellSize * (cellsPerRow / 3.f) : cellSize);
  tilesContent->SetGap(gap);
  LayoutNow(*tilesContent->object);
}

// --- Signing a child in

static ScopedLoadingOverlay ShowLearningZoneOverlay() {
  return ScopedLoadingOverlay({}, /*isModal=*/false, LoadingIndicator::GetDefaultLearningZoneLoadingMessages(),
                              LoadingIndicator::GetRandomReadyToGoLoadingMessage());
}

void StudentTiles::StudentTileOnClick(const std::optional<Parent>& parent, const Student& student) {
  if (!Loading) SignIn(parent, student);
}

// Tries again if the first request fails, for example because the Wi-Fi has only just come back. Otherwise, the child
// would be asked for their parent's password.
Task<AuthenticateStudentResponse> StudentTiles::Authenticate(Student student) {
  ScopedFlag busy(this, Loading);
  NetworkManager& backend = *NetworkManager::Instance;
  const int productId = BuildSettings::Instance->productId;
  const auto reply = co_await backend.AuthenticateStudent(student.username, productId, {}, student.api_token);
  const bool isWorthAnotherTry = reply.error && backend.internetIsAvailable;
  if (!isWorthAnotherTry) co_return reply;
  co_return co_await backend.AuthenticateStudent(student.username, productId, {}, student.api_token);
}

Task<void> StudentTiles::SignIn(std::optional<Parent> parent, Student student) {
  const ScopedLoadingOverlay cover = ShowLearningZoneOverlay();
  if (BuildSettings::Instance->forceLocalLogin) co_return ShowLastOfflineWorkPopup(parent, student);

  auto reply = co_await Authenticate(student);
  const bool isRefused = !reply.error && reply.data && !reply.data->authenticated;
  if (isRefused) {
    // The child may have been deleted or given a new username in another app. Load the family again to find out.
    co_await RefreshTiles();
    const bool isStillInFamily = shownStudentIds.contains(student.id);
    if (!isStillInFamily) co_return;
    reply = co_await Authenticate(StudentDAO::Instance->GetStudentFromId(student.id).value_or(student));
  }

  const bool isOffline = reply.error && !NetworkManager::Instance->internetIsAvailable;
  if (isOffline) co_return ShowLastOfflineWorkPopup(parent, student);
  const bool isAccepted = !reply.error && reply.data && reply.data->authenticated && reply.data->student;
  if (!isAccepted) co_return ShowSessionExpired();
  if (SceneParameters::sceneLoading) co_return;  // see ProceedWithLogin

  Student child = *reply.data->student;
  StudentDAO::Instance->InsertOrUpdateStudent(child, /*updateJsonProperties=*/true);
  co_await ProceedWithLogin(reply.data->parent, child);
}

void StudentTiles::ShowSessionExpired() {
  choiceModal->ShowPopup({.title = Terms::titleSessionExpired(),
                          .message = Terms::messageReenterParentEmailAndPassword(),
                          .primaryButtonOnClick = {this, [this] { ShowParentLoginView(); }}});
}

void StudentTiles::ShowLastOfflineWorkPopup(const std::optional<Parent>& parent, const Student& student) {
  auto proceed = [this, parent, student] {
    UserManager::signedInOffline = true;
    ProceedWithLogin(parent, WithStoredClassId(student));
  };
  ConfirmOfflineLogin(*choiceModal, student, {this, proceed});
}

Task<void> StudentTiles::ProceedWithLogin(std::optional<Parent> parent, Student student) {
  // The login scene may be loading again, because the laptop was closed during the request. The main menu couldn't load
  // then, and this child would be signed in behind the tiles.
  if (Loading || SceneParameters::sceneLoading) co_return;

  const ScopedLoadingOverlay cover = ShowLearningZoneOverlay();
  ScopedFlag busy(this, Loading);
  co_await UserManager::InitialiseParentAndStudent(parent, student);
  co_await ILocalizationManager::SetLocaleForCurrentUserAsync();
  RememberedPupil::ClearSignUpAnswers();
  OpenMainMenu(student.signup_stars);
}

// Adds the stars that the child has earned on the web page, unless they have stars already.
static void AddSignUpStars(int32_t signUpStars) {
  const bool hasStars = CurrentStateManager::GetJsonProperty(StateKeys::totalStarsOfAllProducts) != 0;
  if (!hasStars) CurrentStateManager::AddStars(signUpStars);
}

void StudentTiles::OpenMainMenu(std::optional<int32_t> signUpStars) {
  const bool isNewWebSignUp = !WebSignUp::HasCurriculum() && (signUpStars || !WebSignUp::HasWork());
  if (isNewWebSignUp && signUpStars) AddSignUpStars(*signUpStars);
  SceneParameters::LoadScene("MainMenu", {.navigatingFrom = isNewWebSignUp ? "WebSignUp" : ""});
}

// --- Adding a child

// Returns the family's curriculum, which a new brother or sister will follow too, or an empty string if it isn't known.
Task<std::string> StudentTiles::CountryOfSiblings() {
  std::vector<Student> siblings;
  if (familyId != 0) siblings = StudentDAO::Instance->GetAllStudentsInFamily(familyId);
  if (siblings.empty()) co_return "";

  const auto reply = co_await Authenticate(siblings.back());
  const bool hasDocument = !reply.error && reply.data && reply.data->student && reply.data->student->HasDocument();
  if (!hasDocument) co_return "";
  try {
    co_return Json::Parse(reply.data->student->json)["universal"].Get("countryCode", "");
  } catch (const JsonError&) {
    co_return "";
  }
}

// Loads the family again, because it may have changed on another device.
Task<void> StudentTiles::RefreshTiles() {
  if (!UserManager::parent) co_return;
  const Parent knownParent = *UserManager::parent;
  ScopedFlag busy(this, Loading);
  const auto reply = co_await NetworkManager::Instance->AuthenticateParentWithApiToken(
      std::to_string(knownParent.id), knownParent.api_token, BuildSettings::Instance->productId);
  const bool isAccepted = !reply.error && reply.data && reply.data->authenticated && reply.data->parent;
  if (!isAccepted) co_return;

  const Parent parent = *reply.data->parent;
  UserManager::parent = parent;
  const std::vector<Student> students = Family::Store(parent, reply.data->students);
  PopulateStudentTiles(parent, students);
}

Task<void> StudentTiles::CreateNewStudent() {
  if (Loading) co_return;
  const ScopedLoadingOverlay cover;

  const std::set<int32_t> knownIds = shownStudentIds;
  co_await RefreshTiles();
  // Stop if the refresh turns up a child who was added on another tablet, because the parent may be about to add them
  // again.
  const bool hasUnknownChild = !std::ranges::includes(knownIds, shownStudentIds);
  if (hasUnknownChild) co_return;

  const std::string country = co_await CountryOfSiblings();
  // If a new child's sign-in has just failed, they're still the current child, and the sign-up would skip its
  // questions.
  AppDelegate::Instance->NullCurrentUser(/*nullParent=*/false);
  const Ref<SignUpManager> signUp = SignUpManager::Instance;
  if (country.empty()) co_return signUp->Show(signUp->curriculumSelectionView);
  Guest::Create(country, familyId);
  signUp->Show(signUp->createChildView);
}

// --- Signing the parent out

void StudentTiles::BackButtonOnClick() {
  const std::string product = Util::GetProductNameFromID(Util::thisProduct, CurrentStateManager::UserRegion());
  choiceModal->ShowPopup({.title = Terms::messageWarning(),
                          .message = Format(Terms::messageAreYouSureYouWantToSignOutCompletely(), product),
                          .primaryLabel = FirstToUpper(Terms::labelSignOut()),
                          .secondaryLabel = FirstToUpper(Terms::buttonCancel()),
                          .primaryColour = CTAButton::ColourTheme::White,  // young children press the coloured button
                          .secondaryColour = CTAButton::ColourTheme::Blue,
                          .primaryButtonOnClick = {this, [this] { SignFamilyOut(); }}});
}

// Also forgets the parent. Otherwise, the next child to get started would join this family.
void StudentTiles::SignFamilyOut() {
  StoredSettings::SetText("loginState", "none");
  UserManager::NullParentAndStudent(/*nullParent=*/true);
  ShowParentLoginView();
}

void StudentTiles::ShowParentLoginView() {
  if (registerStudent) registerStudent->parent.reset();  // a pupil who registers next doesn't belong to this family
  studentTilesView->Hide();
  parentLoginView->Show();
}
