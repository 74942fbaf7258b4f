#include "core/BuildSettings.h"
#include "travels/TravellingChild.h"
#include "travels/animations/SouvenirAnimation.h"

namespace {

class Souvenirs : public TravellingChild {
 protected:
  void OpenWithAll() {
    Json all = Json::Object();
    BeginInUK(0);  // this also opens the catalogue
    for (const SouvenirInformation& data : Travels::World::Load().souvenirs) all.Set(data.key, 1);
    BeginInUK(0, R"("souvenirsPurchased": )" + all.Write());
    Tap("suitcaseIcon");
  }
  Ref<SceneObject> TurnTo(const std::string& key) {
    Ref<Suitcase> suitcase = Scene()->suitcase;
    for (const Ref<SceneObject>& page : suitcase->pages->Children()) {
      if (!page->Find(key)) continue;
      while (suitcase->currentPage < page->SiblingIndex()) app->Tap(suitcase->pageRight);
      while (suitcase->currentPage > page->SiblingIndex()) app->Tap(suitcase->pageLeft);
      return page->Find(key);
    }
    return {};
  }
  // Returns a point where the souvenir isn't transparent.
  static Vec2 Grip(const Souvenir& souvenir) {
    for (float y = 0; y > -140; y -= 20)
      for (float x : {0, -30, 30})
        if (Vec2 at = souvenir.object->LocalToCanvas().Point({x, y}); Input::TopmostObjectAt(at) == souvenir.object)
          return at;
    return {};
  }
  // Drops the souvenir, and waits until it has landed.
  void Drop(Ref<Souvenir> souvenir, float x = 960) {
    app->Press(Grip(*souvenir));
    app->MoveTo(Vec2(x, 260));
    app->Wait(0.4);
    app->Release();
    for (int i = 0; i < 300 && souvenir->souvenirRigidbody->IsEnabled() && !IsAlive(souvenir); ++i) app->Frame();
  }
  static bool IsAlive(Ref<Souvenir> souvenir) { return souvenir->souvenirAnimation->isAnimating; }
  static bool IsHome(Ref<Souvenir> souvenir) {
    return souvenir->object->Parent() == &*souvenir->positionInSuitcase && souvenir->picture->IsEnabled() &&
           souvenir->object->Scale().x < 1 && souvenir->object->Rotation() == 0 && !IsAlive(souvenir);
  }
};

TEST_F(Souvenirs, AreSoldOnlyInTheirCountryAndOnlyOnce) {
  BeginInUK(9);
  Tap("suitcaseIcon");
  app->Tap(TurnTo("harp")->Find("Blank"));
  EXPECT_EQ(Message(), "You can only buy this souvenir in one place: Ireland. Fly there first!");
  Ok();
  Tap("bus/Blank");
  EXPECT_TRUE(Message().starts_with("This costs 10 stars."));
  Ok();

  State::SetJsonProperty("points", 20, "english");
  Tap("bus/Blank");
  Yes();
  app->Wait(0.5);
  Tap("bus/Blank");  // the souvenir is paid for, but hasn't appeared yet
  EXPECT_FALSE(Scene()->yesOrNoPopup->object->IsActive());
  EXPECT_EQ(Travels::Stars(), 10);
  EXPECT_FALSE(Scene()->suitcase->IsSouvenirAvailableForPurchaseForCountryKey("UK"));
  app->Wait(1);
  EXPECT_TRUE(IsShown("bus/Souvenir"));
}

TEST_F(Souvenirs, AllPlayTheirAnimationsOnTheTableAndCanBeThrownAgain) {
  constexpr float forEver = -1, varies = -2;
  const std::map<std::string, float> seconds = {
      {"mapleSyrup", 3.8},  {"statue", 3.5},        {"sombrero", 2.4},   {"skeleton", varies},  {"sloth", 4.4},
      {"drum", 4},          {"cow", 2.7},           {"llama", forEver},  {"flipFlops", varies}, {"giantHead", 2.3},
      {"mate", 3.2},        {"puffin", 2.6},        {"harp", 6},         {"bus", varies},       {"vikingShip", 5},
      {"reindeer", 3.5},    {"toyFigure", forEver}, {"dalaHorse", 4},    {"kuksa", 6.5},        {"present", varies},
      {"snowGlobe", 16},    {"beret", 0},           {"nutcracker", 4},   {"figurine", 3.5},     {"egg", 6.5},
      {"rooster", forEver}, {"castanets", 2},       {"tower", 1.6},      {"lamps", 8},          {"camel", 1.45},
      {"udu", 6},           {"giraffe", 3.2},       {"dancer", forEver}, {"lemur", 2.8},        {"amulet", 4.2},
      {"cedar", 1},         {"skyscraper", 1.1},    {"dolls", 5.4},      {"elephant", 2.4},     {"teapot", 8},
      {"buddha", 3.2},      {"bonsai", 2.8},        {"luckyCat", 2.7},   {"koala", 2.8},        {"kiwi", 2.4},
      {"candyCane", 0}};
  OpenWithAll();
  for (const SouvenirInformation& data : Travels::World::Load().souvenirs) {
    SCOPED_TRACE(data.key);
    Ref<Souvenir> souvenir = TurnTo(data.key)->GetInSubtree<Souvenir>();
    Drop(souvenir);
    const float expected = seconds.at(data.key), longest = expected == forEver ? 2 : 20;
    float lasted = 0;
    for (; IsAlive(souvenir) && lasted < longest; lasted += 0.1f) app->Wait(0.1);
    if (expected == varies) EXPECT_GT(lasted, 1);
    else if (expected != forEver) EXPECT_NEAR(lasted, expected, 0.15);
    EXPECT_EQ(IsAlive(souvenir), expected == forEver);
    if (expected != forEver)
      EXPECT_NE(Grip(*souvenir), Vec2()) << "the souvenir must be on the table, where it can be picked up";
    souvenir->ReturnToSuitcase();
  }
}

TEST_F(Souvenirs, EndInTheSamePlaceIfTheirAnimationIsInterrupted) {
  OpenWithAll();
  for (const char* key : {"flipFlops", "harp", "bus", "reindeer", "egg", "tower", "skyscraper", "dolls"}) {
    SCOPED_TRACE(key);
    Ref<Souvenir> souvenir = TurnTo(key)->GetInSubtree<Souvenir>();
    std::vector<std::pair<Ref<SceneObject>, Transform>> atRest;
    for (const Ref<Image>& part : souvenir->souvenirAnimation->object->GetAllInSubtree<Image>(true))
      atRest.push_back({part->object, part->object->LocalToCanvas()});
    Drop(souvenir);
    app->Wait(0.5);
    ASSERT_TRUE(IsAlive(souvenir));
    Tap("suitcase/panel/closeButton");
    Tap("suitcaseIcon");
    app->Wait(6);
    EXPECT_TRUE(IsHome(souvenir));
    EXPECT_EQ(souvenir->souvenirAnimation->object->GetAllInSubtree<Image>(true).size(), atRest.size());
    for (const auto& [part, place] : atRest)
      EXPECT_LT(Distance(part->LocalToCanvas().Point({50, 50}), place.Point({50, 50})), 0.5f) << part->name;
  }
}

TEST_F(Souvenirs, GlideBackUnlessCaughtAndNeverLeaveTheRoom) {
  OpenWithAll();
  Ref<Souvenir> drum = TurnTo("drum")->GetInSubtree<Souvenir>();
  const Vec2 home = Grip(*drum);
  app->Tap(home);
  app->Wait(0.1);
  app->Press(home);
  app->MoveTo(Vec2(300, 800));
  app->Wait(0.5);
  EXPECT_LT(Distance(drum->object->Position(), {300, 800}), 60);
  app->MoveTo(home);
  app->Release();
  app->Wait(0.5);
  EXPECT_TRUE(IsHome(drum));

  app->Throw(home, {-5000, 3000});
  for (int i = 0; i < 100 && !IsAlive(drum); ++i) app->Wait(0.1);
  EXPECT_TRUE(IsAlive(drum));
  EXPECT_LT(drum->object->Position().x, 900);
  EXPECT_TRUE(drum->IsVisible());
}

TEST_F(Souvenirs, FlyAsFastAsTheHandWhateverTheMousesEventRate) {
  OpenWithAll();
  Ref<Souvenir> drum = TurnTo("drum")->GetInSubtree<Souvenir>();
  std::vector<Vec2> speeds;
  for (int movesInAFrame : {1, 5}) {
    Vec2 finger = Grip(*drum);
    app->Press(finger);
    for (int frame = 0; frame < 5; ++frame) {
      for (int i = 0; i < movesInAFrame; ++i)
        Input::ReportPointerMoved(0, finger += Vec2(-50, 20) / float(movesInAFrame));
      app->Frame();
    }
    Input::ReportPointerReleased(0, finger);
    speeds.push_back(drum->souvenirRigidbody->Velocity());
    drum->ReturnToSuitcase();
    app->Frame();
  }
  EXPECT_LT(Distance(speeds[0], speeds[1]), speeds[0].Length() / 100);
}

}  // namespace
