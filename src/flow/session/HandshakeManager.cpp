#include "flow/session/HandshakeManager.h"

#include "core/BuildSettings.h"
#include "core/Deployment.h"
#include "core/Util.h"
#include "core/content/CommunicateWithS3.h"
#include "data/QuestionDAO.h"
#include "data/StudentDAO.h"
#include "engine/audio/AudioSource.h"
#include "engine/objects/Stage.h"
#include "engine/scenes/HostPage.h"
#include "engine/scenes/Scenes.h"
#include "engine/storage/StoredSettings.h"
#include "engine/tasks/Waits.h"
#include "engine/values/Log.h"
#include "engine/web/WebRequest.h"
#include "flow/AppDelegate.h"
#include "flow/FlowConnections.h"
#include "flow/ProcessDeepLinkManager.h"
#include "flow/overlays/LoadingIndicator.h"
#include "flow/session/FlavourConnections.h"
#include "flow/session/RememberedPupil.h"
#include "localisation/ILocalizationManager.h"
#include "network/ConceptDocuments.h"
#include "network/NetworkManager.h"
#include "state/ExerciseNames.h"
#include "state/SceneParameters.h"
#include "state/UserManager.h"
#include "state/document/CurrentStateManager.h"
#include "state/progress/Days.h"

COMPONENT(HandshakeManager)

Ref<HandshakeManager> HandshakeManager::Instance;

void HandshakeManager::Awake() {
  if (Instance) return Destroy(*object);
  Instance = this;
}

// --- Signing in

static bool IsFlavourBuild() {
  return BuildSettings::Instance->sampleQuestionsBuild || BuildSettings::Instance->previewExtrasBuild;
}

bool HandshakeManager::CanBeControlledByHostPage() {
  return HostPage::Exists() && !Deployment::Get().embeddingPages.empty();
}

Task<void> HandshakeManager::AttemptHandshake() {
  constexpr double maxReplyTime = 5;  // seconds
  SendCallToHostPage("Ready", {{"productId", BuildSettings::Instance->productId}});
  if (CanBeControlledByHostPage()) co_await Seconds(maxReplyTime);
  if (receivedFunctionCallFromWeb) co_return;
  co_await StartWithoutHostPage();
}

Task<void> HandshakeManager::StartWithoutHostPage() {
  if (IsFlavourBuild()) co_return co_await AppHooks::StartFlavour();
  loginAttempted = true;
  co_await AppDelegate::Instance->DetermineLoginStateAsync(/*useDeepLinkManager=*/false);
}

// Leaves a small flavour, because anyone who signs in wants the whole app. Also stores the current time as the time
// when the app was closed. Otherwise, the new sign-in might count as expired.
void HandshakeManager::PrepareSignIn(const std::string& data) {
  latestSignIn = data;
  receivedFunctionCallFromWeb = true;
  hasBegunSignIn = true;
  if (IsFlavourBuild()) AppHooks::LeaveFlavour();
  LoadingIndicator::Instance->Show();
  StoredSettings::SetText("appClosedTimestamp", std::to_string(Days::Now()));
}

Task<void> HandshakeManager::WebLogin(std::string data) {
  const auto user = FromJson<WebLoginResponse>(Json::Parse(data));
  PrepareSignIn(data);
  const bool isParent = user.userType == Constants::UserTypes::Parent;
  if (!isParent) co_return co_await AuthenticateStudent(user);

  // Parents sign in as if they came back from a web page that we had opened.
  AppDelegate::Instance->ssoRequestType = "login";
  ProcessDeepLinkManager::ProcessLink(std::string(Constants::deepLinkParentSsoLogin) +
                                      "?user_id=" + Web::Escape(user.username) +
                                      "&api_token=" + Web::Escape(user.apiToken) + "&auth=login");
  loginAttempted = true;
  AppDelegate::Instance->DetermineLoginStateAsync(/*useDeepLinkManager=*/true);
}

static Task<AuthenticateStudentResponse> AuthenticateWebStudent(HandshakeManager::WebLoginResponse user) {
  const int productId = BuildSettings::Instance->productId;
  NetworkManager& backend = *NetworkManager::Instance;
  if (user.loginToken.empty()) return backend.AuthenticateStudent(user.username, productId, {}, user.apiToken);
  return backend.AuthenticateStudentWithLoginToken(user.loginToken, productId);
}

// Also adds the stars that a child has earned on the web page, if they have just signed up there. These children
// haven't chosen a curriculum yet, so they have no country.
static void OpenMainMenuAfterWebLogin(int signupStars) {
  const std::string country = CurrentStateManager::GetJsonProperty(StateKeys::countryCode);
  const bool hasJustSignedUp = country.empty() && signupStars != 0;
  if (!hasJustSignedUp) {
    SceneParameters::LoadScene("MainMenu");
    AppHooks::ShowColouredOverlay();
    return;
  }
  const bool hasStars = CurrentStateManager::GetJsonProperty(StateKeys::totalStarsOfAllProducts) != 0;
  if (!hasStars) CurrentStateManager::AddStars(signupStars);
  SceneParameters::LoadScene("MainMenu", {.navigatingFrom = "WebSignUp"});
}

Task<void> HandshakeManager::AuthenticateStudent(WebLoginResponse data) {
  const std::string signIn = latestSignIn;
  AuthenticateStudentResponse reply;
  try {
    reply = co_await AuthenticateWebStudent(data);
  } catch (const JsonError&) {
    // an invalid reply counts as a failed sign-in
  }
  const bool isOutdated = signIn != latestSignIn;  // the page has signed in somebody else since
  if (isOutdated) co_return;

  loginAttempted = true;
  const bool isAccepted = !reply.error && reply.data && reply.data->authenticated && reply.data->student;
  if (!isAccepted) {
    Log::Warning("NOT LOGGED ERROR");
    co_await AppDelegate::Instance->DetermineLoginStateAsync(/*useDeepLinkManager=*/false);
    // If the login form was already open, no scene load hides the overlay.
    const bool isLoginFormOpen = !UserManager::student && !SceneParameters::sceneLoading;
    if (isLoginFormOpen) LoadingIndicator::Instance->Hide();
    co_return;
  }

  Student student = *reply.data->student;
  StudentDAO::Instance->InsertOrUpdateStudent(student, /*updateJsonProperties=*/true);
  co_await UserManager::InitialiseParentAndStudent(reply.data->parent, student);
  RememberedPupil::Store(student);
  co_await ILocalizationManager::SetLocaleForCurrentUserAsync();
  co_await Until([] { return !SceneParameters::sceneLoading; });  // otherwise, the main menu would never open
  OpenMainMenuAfterWebLogin(student.signup_stars.value_or(0));
}

// Signs the user in as if they had switched here from another of our apps.
void HandshakeManager::SwitchAppWebLogin(const std::string& data) {
  const auto user = FromJson<WebLoginResponse>(Json::Parse(data));
  PrepareSignIn(data);

  const bool isParent = user.userType == Constants::UserTypes::Parent;
  const std::string nameParameter = isParent ? "user_id" : "username";
  const std::string userType = isParent ? "parent" : "student";
  ProcessDeepLinkManager::ProcessLink(std::string(Constants::deepLinkSwitchApp) + "?" + nameParameter + "=" +
                                      Web::Escape(user.username) + "&api_token=" + Web::Escape(user.apiToken) +
                                      "&user_type=" + userType);
  loginAttempted = true;
  AppDelegate::Instance->DetermineLoginStateAsync(/*useDeepLinkManager=*/true);
}

Task<void> HandshakeManager::SwitchUser(std::string data) {
  FromJson<WebLoginResponse>(Json::Parse(data));  // throws before anybody is signed out
  receivedFunctionCallFromWeb = true;
  latestSignIn = data;
  co_await AppDelegate::Instance->UpdateStudentInDatabaseAndOnServerAsync();
  const bool isOutdated = data != latestSignIn;
  if (isOutdated) co_return;

  AppDelegate::Instance->NullCurrentUser(/*nullParent=*/true);
  co_await WebLogin(data);
}

Task<void> HandshakeManager::NoLogin() {
  receivedFunctionCallFromWeb = true;
  LoadingIndicator::Instance->Show();
  co_await StartWithoutHostPage();
  if (!SceneParameters::sceneLoading) LoadingIndicator::Instance->Hide();  // otherwise, the scene load hides it
}

void HandshakeManager::ClassCode() {
  receivedFunctionCallFromWeb = true;
  loginAttempted = true;
  if (IsFlavourBuild()) AppHooks::LeaveFlavour();
  ProcessDeepLinkManager::ProcessLink(Constants::deepLinkClassCode);
  AppDelegate::Instance->DetermineLoginStateAsync(/*useDeepLinkManager=*/true);
}

// --- Questions and lessons

// Checks an ID that comes from the web page, because product IDs are used as indices.
static bool IsValidProductId(int productId) { return productId >= Constants::MATHS && productId <= Constants::SPELL; }

Task<void> HandshakeManager::ReceiveQuestionData(std::string data) {
  const auto message = FromJson<QuestionDataResponse>(Json::Parse(data));
  receivedFunctionCallFromWeb = true;
  LoadingIndicator::Instance->Show();

  const bool canSwitchProduct = BuildSettings::Instance->previewExtrasBuild;
  if (canSwitchProduct && IsValidProductId(message.productId)) {
    AppHooks::LoadProduct(message.productId);
    BuildSettings::Instance->enableCheatButton = message.enableCheat;
  }

  questionList = co_await QuestionDAO::Instance->GetQuestionsFromIds(message.questionIDs);
  obtainedQuestions = true;
  if (message.autoLoadNextScene) co_await LoadQuestionScene();
}

// Returns how many of the concept's questions to ask, or -1 for all.
static Task<int> MaxQuestionsToAsk(int conceptId, bool allQuestions) {
  constexpr int all = -1, usualCount = 15;
  if (allQuestions) co_return all;
  if (!BuildSettings::IsCurrentProduct(Constants::SPELL)) co_return usualCount;
  const int highestNumber = co_await QuestionDAO::Instance->GetMaximumQuestionNumberFromConceptId(conceptId);
  co_return highestNumber / 4;  // spelling questions are practised a quarter at a time
}

// Returns true if this is the whole app and the lesson belongs to another product. The whole app can't switch products,
// because its next save would overwrite the child's document for the other product.
static bool ShouldIgnoreLessonOf(int productId) {
  return !IsFlavourBuild() && IsValidProductId(productId) && !BuildSettings::IsCurrentProduct(productId);
}

static void ApplySettingsOf(const HandshakeManager::ConceptDataResponse& message) {
  if (IsValidProductId(message.productId)) AppHooks::LoadProduct(message.productId);
  BuildSettings::Instance->enableCheatButton = message.enableCheat;
  BuildSettings::Instance->enableDevConcepts = message.enableDevConcepts;
}

Task<void> HandshakeManager::ReceiveConceptData(std::string data) {
  const auto message = FromJson<ConceptDataResponse>(Json::Parse(data));
  if (ShouldIgnoreLessonOf(message.productId))
    co_return Log::Warning("Ignoring a lesson from the web page, because it belongs to another product");

  receivedFunctionCallFromWeb = true;
  LoadingIndicator::Instance->Show();
  ApplySettingsOf(message);
  conceptId = message.conceptId;
  const int count = co_await MaxQuestionsToAsk(conceptId, message.allQuestions);
  questionList = co_await QuestionDAO::Instance->GetQuestionsFromConceptId(conceptId, 1, count);
  obtainedQuestions = true;

  if (!message.autoLoadNextScene) co_return;
  if (BuildSettings::IsCurrentProduct(Constants::TABLES)) co_await LoadQuestionScene();
  else co_await LoadConceptExplanationScene();
}

// Waits until `questionList` has new questions that can be passed to a scene. Each list only opens one scene.
Task<void> HandshakeManager::WaitForNewQuestions() {
  co_await Until([this] { return obtainedQuestions && !SceneParameters::sceneLoading; });
  obtainedQuestions = false;  // the next scene needs new ones
}

// Called if none of the page's questions exists any more, for example because its link is old.
Task<void> HandshakeManager::ContinueWithoutQuestions() {
  const bool isAppOpen = Scenes::Active() != "Splash";
  // A sign-in opens the app itself, once the backend has replied.
  if (isAppOpen || hasBegunSignIn) LoadingIndicator::Instance->Hide();
  else co_await NoLogin();
}

Task<void> HandshakeManager::LoadQuestionScene() {
  receivedFunctionCallFromWeb = true;
  co_await WaitForNewQuestions();
  if (questionList.empty()) co_return co_await ContinueWithoutQuestions();
  SceneParameters::LoadScene("Questions", {.questions = questionList, .exercise = ExerciseNames::sampleQuestions});
}

// Looks at the packaged lessons first, because they don't need a network.
static Task<bool> IsScrollingLesson(int conceptId) {
  if (Util::ConceptExists("scrolling", conceptId)) co_return true;
  if (Util::ConceptExists("paged", conceptId)) co_return false;
  const std::string key = ConceptDocumentKey(conceptId, /*scrollingConcept=*/true);
  co_return co_await CommunicateWithS3::Exists(Constants::ConceptBucket(), key);
}

Task<void> HandshakeManager::LoadConceptExplanationScene() {
  receivedFunctionCallFromWeb = true;
  co_await WaitForNewQuestions();
  const bool isScrolling = co_await IsScrollingLesson(conceptId);
  const std::string scene = isScrolling ? "ScrollingConceptExplanation" : "ConceptExplanation";
  SceneParameters::LoadScene(
      scene, {.questions = questionList, .conceptId = conceptId, .exercise = ExerciseNames::addedExtra});
}

void HandshakeManager::StopAllAudio() {
  for (auto& source : Stage::Scene().GetAllInSubtree<AudioSource>()) source->Stop();
  AppHooks::StopReadingAloud();
}
