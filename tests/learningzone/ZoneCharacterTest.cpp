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
    MarkTourAsSeen();
    SetWork({{xADay}, {xADay, historical}, {addedExtra}, {trickyQuestions, xADay}, {historical}, {xADay, addedExtra}});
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

  // The zone does this when it's redrawn.
  zone->learningPath->messageArea->object->SetActive(false);
  zone->learningPath->messageArea->object->SetActive(true);
  EXPECT_TRUE(character->isTalking);

  app.Wait(1.1);
  EXPECT_FALSE(character->isTalking);
  EXPECT_EQ(character->face->GetPicture(), character->_default);
}

using ZoneOfABeginner = ZoneFixture;

TEST_F(ZoneOfABeginner, ScrollsToTheCharacterBeforeItSaysItsMessage) {
  SignIn("maths", R"({"assessmentDone":true,"kelvraAge":"6.1"})");
  Open(0);
  const auto& messageArea = *zone->learningPath->messageArea;
  const auto character = messageArea.object->GetInSubtree<ProductLogo>(true);
  int framesInView = 0;  // in which the child can see the character talking
  for (int frame = 0; frame < 480; ++frame) {
    app.Frame();
    const bool isVisible = messageArea.object->IsActive() && messageArea.Opacity() >= 0.5f;
    if (character->isTalking && isVisible) ++framesInView;
  }
  EXPECT_NEAR(framesInView, 120, 5) << "it talks for two seconds";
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
  const Vec2 centre = character->object->CanvasCentre();
  app.TapAt(centre);
  EXPECT_TRUE(character->isHurt);
  app.Wait(6.5);
  EXPECT_FALSE(character->isHurt);

  zone->okPopup->ShowPopup({.title = "Hello", .message = "There"});
  app.Wait(1);
  app.TapAt(centre);
  EXPECT_FALSE(character->isHurt);
  zone->okPopup->ClosePopup();
  app.Wait(1);

  const float before = zone->learningPath->scrollView->Position().x;
  app.Drag(centre, centre + Vec2(300, 0));
  EXPECT_FALSE(character->isHurt);
  EXPECT_LT(zone->learningPath->scrollView->Position().x, before);
}

TEST_F(ZoneCharacter, LooksAtTheFinger) {
  for (const Vec2 finger : {Vec2(100, 900), Vec2(100, 100), Vec2(1900, 100)}) {
    SCOPED_TRACE(fmt::format("{}, {}", finger.x, finger.y));
    app.TapAt(finger);
    character->ShowPupils(true);
    app.Frame();
    for (const Ref<SceneObject>& eye : character->pupils) {
      const Vec2 gaze = eye->Child(0)->CanvasCentre() - eye->CanvasCentre();
      const Vec2 toFinger = finger - eye->CanvasCentre();
      EXPECT_NEAR(gaze.x / gaze.Length(), toFinger.x / toFinger.Length(), 0.01);
      EXPECT_NEAR(gaze.y / gaze.Length(), toFinger.y / toFinger.Length(), 0.01);
    }
  }
}
