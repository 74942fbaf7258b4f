// A signed-in child with stars to spend, in the real app.
#pragma once

#include "engine/objects/Stage.h"
#include "engine/values/Random.h"
#include "login/LoginTest.h"
#include "support/Finish.h"

class RewardWorld : public LoginTest {
 protected:
  void Begin(const std::string& product, const std::string& members) {
    Random::Seed(5);
    Open(product);
    Finish(
        UserManager::InitialiseParentAndStudent({}, Student{.id = 101, .username = "sam7", .api_token = "token-101"}));
    Finish(State::InitializeCurrentState());
    Set(members);
  }
  void Enter(const std::string& scene) {
    SceneParameters::LoadScene(scene);
    WaitForLoad();
  }
  static void Set(const std::string& members) {
    for (const auto& [name, value] : Json::Parse(members).Members())
      State::SetJsonProperty(name, value, productSection);
  }
  static Json Stored(const char* name) { return State::GetJsonProperty(name, productSection); }
  static int Points() { return Stored("points").As(0); }
  void Answer(const std::string& dialog) { Tap(dialog + "/modal/buttons/primaryButton"); }
  std::string MessageOf(const std::string& dialog) { return TextOf(dialog + "/modal/messages/messageText"); }
};
