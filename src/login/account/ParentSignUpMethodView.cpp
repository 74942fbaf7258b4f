#include "login/account/ParentSignUpMethodView.h"

#include "core/Util.h"
#include "localisation/Terms.h"
#include "login/signin/ParentSignOn.h"
#include "state/SceneParameters.h"

COMPONENT(ParentSignUpMethodView)

void ParentSignUpMethodView::Start() {
  backButton->object->SetActive(SceneParameters::navigatingFrom != "SampleQuestionsB");
  backButton->onClick.Add(this, [this] { ConfirmLeave(); });
}

void ParentSignUpMethodView::ConfirmLeave() {
  choiceModal->ShowPopup({.title = Terms::labelAreYouSure(),
                          .message = Terms::messageAreYouSureYouWantToQuit(),
                          .secondaryLabel = Terms::buttonCancel(),
                          .primaryButtonOnClick = {this, [this] { Leave(); }}});
}

void ParentSignUpMethodView::Leave() {
  if (SceneParameters::navigatingFrom == "LinkParent") {
    return SceneParameters::LoadScene("MainMenu", {.navigatingFrom = "RegisterParent"});
  }
  object->Get<View>()->Hide();
  loginOrGetStartedView->Show();
}

void ParentSignUpMethodView::SignUpWithSsoPressed(const std::string& provider) {
  const std::optional<std::string> address = ParentSignOn::Begin("signup", provider);
  if (address) Util::OpenURL(*address);
}
