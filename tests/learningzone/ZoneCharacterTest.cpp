// Tests the product's character next to the path.
#include "ZoneFixture.h"
#include "flow/overlays/ProductLogo.h"
#include "learningzone/panels/LZMessageManager.h"

namespace {

class ZoneCharacter : public ZoneFixture {
 protected:
  Ref<ProductLogo> character;

  ZoneCharacter() {
    SignIn("maths", R"({"assessmentDone":true,"kelvraAge":"7.2","badgesLastChecked":"2026-01-01 00:00:00"})");
    CurrentStateManager::SetJsonProperty("walkthroughsCompleted", Json::Object({{"learningZone", true}}), "universal");
    SetWork({{1}, {1, 0}, {3}, {7, 1}, {0}, {1, 3}});
    Open(6);
    character = zone->learningPath->messageArea->object->GetInSubtree<ProductLogo>();
  }
};

}  // namespace

TEST_F(ZoneCharacter, TalksWhenItsBubbleShowsAMessage) {
  EXPECT_FALSE(character->isTalking);
  zone->learningPath->messageArea->object->Get<LZMessageManager>()->RefreshMessage();
  app.Wait(1);
  EXPECT_TRUE(character->isTalking);
  EXPECT_NE(character->face->GetPicture(), character->_default);
  for (bool shown : {false, true})
    zone->learningPath->messageArea->object->SetActive(shown);  // the zone does this when it's redrawn
  EXPECT_TRUE(character->isTalking);
  app.Wait(1.1);
  EXPECT_FALSE(character->isTalking);
  EXPECT_EQ(character->face->GetPicture(), character->_default);
}

using ZoneOfABeginner = ZoneFixture;

TEST_F(ZoneOfABeginner, ScrollsToTheCharacterBeforeItSaysItsMessage) {
  SignIn("maths", R"({"assessmentDone":true,"kelvraAge":"6.1"})");
  Open(0);
  int framesInView = 0;
  for (int frame = 0; frame < 480; ++frame) {
    app.Frame();
    const bool isTalking = zone->learningPath->messageArea->object->GetInSubtree<ProductLogo>(true)->isTalking;
    framesInView += isTalking && zone->learningPath->messageArea->object->IsActive() &&
                    zone->learningPath->messageArea->Opacity() >= 0.5f;
  }
  EXPECT_NEAR(framesInView, 120, 5);
}

TEST_F(ZoneCharacter, TalksAsLongAsTheMessageIsReadAloud) {
  const double length = zone->buttonClick->clip.Length();
  ASSERT_GT(length, 0.02);
  zone->buttonClick->Play();
  ProductLogo::AnimateTalkingWith(zone->buttonClick);
  app.Wait(length / 2);
  EXPECT_TRUE(character->isTalking);
  app.Wait(length);
  EXPECT_FALSE(character->isTalking);
}

TEST_F(ZoneCharacter, IsOnlyHurtByTapsOnItself) {
  const Vec2 place = character->object->CanvasCentre();
  app.TapAt(place);
  EXPECT_TRUE(character->isHurt);
  app.Wait(6.5);
  EXPECT_FALSE(character->isHurt);

  zone->okPopup->ShowPopup({.title = "Hello", .message = "There"});
  app.Wait(1);
  app.TapAt(place);
  EXPECT_FALSE(character->isHurt);
  zone->okPopup->ClosePopup();
  app.Wait(1);

  const float before = zone->learningPath->scrollView->Position().x;
  app.Drag(place, place + Vec2(300, 0));
  EXPECT_FALSE(character->isHurt);
  EXPECT_LT(zone->learningPath->scrollView->Position().x, before);
}

TEST_F(ZoneCharacter, LooksAtTheFinger) {
  const Vec2 places[] = {{100, 900}, {100, 100}, {1900, 100}};
  for (const Vec2 place : places) {
    SCOPED_TRACE(place.x + place.y);
    app.TapAt(place);
    character->ShowPupils(true);
    app.Frame();
    for (const Ref<SceneObject>& eye : character->pupils) {
      const Vec2 gaze = eye->Child(0)->CanvasCentre() - eye->CanvasCentre(), way = place - eye->CanvasCentre();
      EXPECT_NEAR(gaze.x / gaze.Length(), way.x / way.Length(), 0.01);
      EXPECT_NEAR(gaze.y / gaze.Length(), way.y / way.Length(), 0.01);
    }
  }
}
