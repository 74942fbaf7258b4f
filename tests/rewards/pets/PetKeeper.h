// A child in their pet's room or the panda's hall, in the real app with release settings.
#pragma once

#include "core/helpers/SceneObjectExtensions.h"
#include "login/LoginTest.h"
#include "rewards/pets/room/PetScene.h"

class PetKeeper : public LoginTest {
 protected:
  ~PetKeeper() { app.reset(); }  // closes the app before its folder is deleted

  // `members` go into the product's section of the child's state.
  void Begin(const std::string& members, const std::string& product = "maths") {
    app.reset();
    sceneName = product == "maths" ? "Pet" : "Panda";
    app.emplace(
        AppOptions{.product = product, .dataFolder = folder.path, .firstScene = sceneName, .whenSignedIn = [members] {
                     for (const auto& [name, value] : Json::Parse("{" + members + "}").Members())
                       State::SetJsonProperty(name, value, productSection);
                   }});
    for (int i = 0; i < 100 && Scenes::Active() != sceneName; ++i) app->Wait(0.1);
    app->Wait(2);
    app->EmptyScenesExcept({sceneName});
  }
  void BeginWith(const std::string& pet, const std::vector<std::string>& owned, const std::string& members = "") {
    Json purchases = Json::Object();
    for (const std::string& key : owned) purchases.Set(key, true);
    const std::string otherMembers = members.empty() ? "" : "," + members;
    Begin(fmt::format(R"("pet": "{}", "accessoriesPurchased": {} {})", pet, purchases.Write(), otherMembers));
  }
  // Ends the app as a device may do, so that anything it saves while closing is lost.
  void KillApp() {
    constexpr auto withSubfolders = std::filesystem::copy_options::recursive;
    const TemporaryFolder backup;
    std::filesystem::copy(folder.path, backup.path, withSubfolders);
    app.reset();
    std::filesystem::remove_all(folder.path);
    std::filesystem::copy(backup.path, folder.path, withSubfolders);
  }
  // Opens the app again. The child's state is as it was stored.
  void Reopen(const std::string& product = "maths") { Begin("", product); }
  void LeaveAndComeBack() {
    Tap("exitButton");
    WaitForLoad();
    ASSERT_EQ(Scenes::Active(), "MainMenu");
    SceneParameters::LoadScene(sceneName);
    WaitForLoad();
  }

  Ref<PetScene> Room() { return Stage::Scene().GetInSubtree<PetScene>(); }
  static Json Stored(const std::string& name) { return State::GetJsonProperty(name, productSection); }
  static Json Worn(const std::string& key) { return Stored("accessoryIsOnScreen")[key]; }
  Ref<PetAccessoryView> Thing(const std::string& name) {
    for (const Ref<PetAccessoryView>& view : Stage::Scene().GetAllInSubtree<PetAccessoryView>(true))
      if (view->data.name == name) return view;
    return {};
  }
  // Returns true if the thing is lying or falling in the room.
  bool IsLoose(const std::string& name) { return Thing(name)->object->Parent() == &*Room()->foreground; }
  bool IsRobotComplete() { return Room()->currentPet->Has("All"); }

  // Scrolls to the thing in its list, and returns a point where a finger can catch it.
  Vec2 Grip(const std::string& name) {
    const Ref<PetAccessoryView> view = Thing(name);
    if (view->inList)
      view->listScrollView->content->SetAnchoredPosition(
          GetSnapToPositionToBringChildIntoView(*view->listScrollView, *view->positionInList));
    app->Frame();

    // Its middle may be transparent or covered, so look further and further away from it.
    for (float distance = 0; distance < 200; distance += 8) {
      for (const Vec2 direction : {Vec2(0, 1), Vec2(1, 0), Vec2(0, -1), Vec2(-1, 0)}) {
        const Vec2 position = view->object->Position() + direction * distance;
        const Ref<SceneObject> touched = Input::TopmostObjectAt(position);
        if (touched && touched->IsInSubtreeOf(*view->object)) return position;
      }
    }
    ADD_FAILURE() << name << " cannot be touched";
    return {};
  }
  void Touch(const std::string& name) {
    app->TapAt(Grip(name));
    app->Wait(0.6);
  }
  void ConfirmPurchase() {
    app->Tap(Room()->buyAccessoryPopup->primaryButton);
    app->Wait(0.6);
  }
  void Buy(const std::string& name) {
    Touch(name);
    ConfirmPurchase();
  }
  void CarryAndLetGo(const std::string& name, Vec2 to) {
    const Vec2 grip = Grip(name);
    app->Press(grip);
    app->MoveTo(to + grip - Thing(name)->object->Position());
    app->Wait(0.4);
    app->Release();
  }
  void Carry(const std::string& name, Vec2 to) {
    CarryAndLetGo(name, to);
    app->Wait(0.8);
  }
  // Carries the thing to its place on the pet or in the room, or to this offset from there.
  void PutOn(const std::string& name, Vec2 offset = {}) {
    Carry(name, Thing(name)->positionInScene->Position() + offset);
  }
  // The finger slides a little during the tap, which mustn't count as carrying the thing.
  void TapWithSlidingFinger(const std::string& name) { Carry(name, Thing(name)->object->Position() + Vec2(12, 0)); }

  const Vec2 midAir = {1450, 500};

 private:
  std::string sceneName;
  TemporaryFolder folder;
};
