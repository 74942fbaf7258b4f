// A child on their travels in the English product, in the real app with release settings.
#pragma once

#include <list>

#include "login/LoginTest.h"
#include "rewards/SpendStars.h"
#include "travels/MyTravelsScene.h"
#include "travels/TravelRecord.h"

class TravellingChild : public LoginTest {
 protected:
  // `members` go into the English section of the child's state, and "countryCode" into the universal one.
  void Begin(const std::string& members) {
    app.reset();
    app.emplace(AppOptions{.product = "english",
                           .dataFolder = folders.emplace_back().path,
                           .firstScene = "MyTravels",
                           .whenSignedIn = [members] {
                             for (const auto& [name, value] : Json::Parse("{" + members + "}").Members()) {
                               if (name == "countryCode") State::SetJsonProperty(name, value, "universal");
                               else State::SetJsonProperty(name, value, "english");
                             }
                           }});
    for (int i = 0; i < 100 && Scenes::Active() != "MyTravels"; ++i) app->Wait(0.1);
    app->Wait(2);
  }
  static constexpr int64_t firstVisitToUK = 1709681400;  // on 5 March 2024, half an hour before midnight
  void BeginInUK(int stars, const std::string& members = "") {
    const std::string otherMembers = members.empty() ? "" : "," + members;
    Begin(fmt::format(R"("points": {}, "currentCountry": "UK",
                         "countriesVisited": {{"UK": {{"date": {}, "pinColour": "red"}}}} {})",
                      stars, firstVisitToUK, otherMembers));
  }

  Ref<MyTravelsScene> Scene() { return Stage::Scene().GetInSubtree<MyTravelsScene>(); }
  static Json Stored(const std::string& name) { return State::GetJsonProperty(name, "english"); }
  bool IsShown(const std::string& name) { return app->Find(name)->IsActive(); }
  // Returns "" if no message is open.
  std::string Message() { return Scene()->okPopup->object->IsActive() ? Scene()->okPopup->messageText->GetText() : ""; }
  void Ok() {
    app->Tap(Scene()->okPopup->okButton);
    app->Wait(0.5);
  }
  void Yes() { app->Tap(Scene()->yesOrNoPopup->yesButton); }
  void FlyTo(const std::string& country) {
    Tap("mapCountries/" + country);
    Yes();
    app->Wait(8);
  }

 private:
  std::list<TemporaryFolder> folders;

 protected:
  ~TravellingChild() { app.reset(); }  // closes the app before its folder is deleted
};
