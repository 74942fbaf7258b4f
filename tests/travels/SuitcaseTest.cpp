#include "core/BuildSettings.h"
#include "travels/TravellingChild.h"
#include "travels/animations/SouvenirAnimation.h"

namespace {

class Souvenirs : public TravellingChild {
 protected:
  void OpenWithAllSouvenirs() {
    BeginInUK(0);  // this also opens the catalogue
    Json purchases = Json::Object();
    for (const SouvenirInformation& data : Travels::World::Load().souvenirs) purchases.Set(data.key, 1);
    BeginInUK(0, R"("souvenirsPurchased": )" + purchases.Write());
    Tap("suitcaseIcon");
  }
  // Turns to the suitcase's page with this souvenir, and returns its place there.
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
    for (float y = 0; y > -140; y -= 20) {
      for (const float x : {0, -30, 30}) {
        const Vec2 point = souvenir.object->LocalToCanvas().Point({x, y});
        if (Input::TopmostObjectAt(point) == souvenir.object) return point;
      }
    }
    return {};
  }
  // Drops the souvenir above the table, and waits until it has landed.
  void Drop(Ref<Souvenir> souvenir) {
    app->Press(Grip(*souvenir));
    app->MoveTo(Vec2(960, 260));
    app->Wait(0.4);
    app->Release();
    auto isFalling = [&] { return souvenir->souvenirRigidbody->IsEnabled() && !IsAnimated(souvenir); };
    for (int frame = 0; frame < 300 && isFalling(); ++frame) app->Frame();
  }
  static bool IsAnimated(Ref<Souvenir> souvenir) { return souvenir->souvenirAnimation->isAnimating; }
  static bool IsInSuitcase(Ref<Souvenir> souvenir) {
    const SceneObject& object = *souvenir->object;
    const bool isInPlace = object.Parent() == &*souvenir->positionInSuitcase->object;
    const bool isSmallAndUpright = object.Scale().x < 1 && object.Rotation() == 0;
    return isInPlace && isSmallAndUpright && souvenir->picture->IsEnabled() && !IsAnimated(souvenir);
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
  EXPECT_EQ(StarBalance(), 10);
  EXPECT_FALSE(Scene()->suitcase->IsSouvenirAvailableForPurchaseForCountryKey("UK"));
  app->Wait(1);
  EXPECT_TRUE(IsShown("bus/Souvenir"));
}

TEST_F(Souvenirs, AllPlayTheirAnimationsOnTheTableAndCanBeThrownAgain) {
  constexpr float forEver = -1, varies = -2;  // in place of a length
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
  OpenWithAllSouvenirs();
  for (const SouvenirInformation& data : Travels::World::Load().souvenirs) {
    SCOPED_TRACE(data.key);
    const Ref<Souvenir> souvenir = TurnTo(data.key)->GetInSubtree<Souvenir>();
    Drop(souvenir);

    const float expectedLength = seconds.at(data.key);
    const bool hasEnd = expectedLength != forEver;
    const float timeout = hasEnd ? 20 : 2;
    float length = 0;
    for (; IsAnimated(souvenir) && length < timeout; length += 0.1f) app->Wait(0.1);
    EXPECT_EQ(IsAnimated(souvenir), !hasEnd);
    if (hasEnd) {
      if (expectedLength == varies) EXPECT_GT(length, 1);
      else EXPECT_NEAR(length, expectedLength, 0.15);
      EXPECT_NE(Grip(*souvenir), Vec2()) << "the souvenir must be on the table, where it can be picked up";
    }
    souvenir->ReturnToSuitcase();
  }
}

TEST_F(Souvenirs, EndInTheSamePlaceIfTheirAnimationIsInterrupted) {
  OpenWithAllSouvenirs();
  for (const char* key : {"flipFlops", "harp", "bus", "reindeer", "egg", "tower", "skyscraper", "dolls"}) {
    SCOPED_TRACE(key);
    const Ref<Souvenir> souvenir = TurnTo(key)->GetInSubtree<Souvenir>();
    auto animatedParts = [&] {
      return souvenir->souvenirAnimation->object->GetAllInSubtree<Image>(/*includeInactive=*/true);
    };
    std::vector<std::pair<Ref<SceneObject>, Transform>> partsAtRest;
    for (const Ref<Image>& part : animatedParts()) partsAtRest.push_back({part->object, part->object->LocalToCanvas()});

    Drop(souvenir);
    app->Wait(0.5);
    ASSERT_TRUE(IsAnimated(souvenir));
    Tap("suitcase/panel/closeButton");
    Tap("suitcaseIcon");
    app->Wait(6);

    EXPECT_TRUE(IsInSuitcase(souvenir));
    EXPECT_EQ(animatedParts().size(), partsAtRest.size());
    for (const auto& [part, atRest] : partsAtRest)
      EXPECT_LT(Distance(part->LocalToCanvas().Point({50, 50}), atRest.Point({50, 50})), 0.5f) << part->name;
  }
}

TEST_F(Souvenirs, GlideBackToTheSuitcaseUnlessCaught) {
  OpenWithAllSouvenirs();
  const Ref<Souvenir> drum = TurnTo("drum")->GetInSubtree<Souvenir>();
  const Vec2 placeInSuitcase = Grip(*drum);
  const Vec2 midAir = {300, 800};
  app->Tap(placeInSuitcase);  // lifts the drum for a moment, so that it glides back
  app->Wait(0.1);
  EXPECT_FALSE(IsInSuitcase(drum));

  app->Press(placeInSuitcase);  // catches it
  app->MoveTo(midAir);
  app->Wait(0.5);
  EXPECT_LT(Distance(drum->object->Position(), midAir), 60);
  app->MoveTo(placeInSuitcase);
  app->Release();
  app->Wait(0.5);
  EXPECT_TRUE(IsInSuitcase(drum));
}

TEST_F(Souvenirs, NeverLeaveTheRoomWhenThrown) {
  OpenWithAllSouvenirs();
  const Ref<Souvenir> drum = TurnTo("drum")->GetInSubtree<Souvenir>();
  const Vec2 upAndFarToTheLeft = {-5000, 3000};
  app->Throw(Grip(*drum), upAndFarToTheLeft);
  for (int i = 0; i < 100 && !IsAnimated(drum); ++i) app->Wait(0.1);
  EXPECT_TRUE(IsAnimated(drum)) << "it must land on the table";
  EXPECT_LT(drum->object->Position().x, 900);
  EXPECT_TRUE(drum->IsVisible());
}

TEST_F(Souvenirs, FlyAsFastAsTheHandWhateverTheMousesEventRate) {
  OpenWithAllSouvenirs();
  const Ref<Souvenir> drum = TurnTo("drum")->GetInSubtree<Souvenir>();
  auto throwDrum = [&](int eventsPerFrame) {
    const Vec2 movePerFrame = {-50, 20};
    Vec2 mouse = Grip(*drum);
    app->Press(mouse);
    for (int frame = 0; frame < 5; ++frame) {
      for (int event = 0; event < eventsPerFrame; ++event) {
        mouse += movePerFrame / float(eventsPerFrame);
        Input::ReportPointerMoved(0, mouse);
      }
      app->Frame();
    }
    Input::ReportPointerReleased(0, mouse);
    const Vec2 velocity = drum->souvenirRigidbody->Velocity();

    drum->ReturnToSuitcase();
    app->Frame();
    return velocity;
  };
  const Vec2 slowMouse = throwDrum(/*eventsPerFrame=*/1);
  const Vec2 fastMouse = throwDrum(/*eventsPerFrame=*/5);
  EXPECT_LT(Distance(slowMouse, fastMouse), slowMouse.Length() / 100);
}

}  // namespace
