#include "travels/suitcase/Souvenir.h"

#include <algorithm>

#include "engine/objects/Stage.h"
#include "engine/physics/Collider.h"
#include "engine/values/Clock.h"
#include "travels/animations/SouvenirAnimation.h"

COMPONENT(Souvenir)
COMPONENT(SouvenirSlot)

static bool IsOnScreen(Vec2 point) { return Rect{0, 0, Stage::Size().x, Stage::Size().y}.Contains(point); }

void Souvenir::InitialiseInSlot() {
  positionInSuitcase = object->GetInParents<SouvenirSlot>();
  suitcasePosition = object->LocalPosition();
  suitcaseScale = object->Scale();
  souvenirAnimation = object->GetInSubtree<SouvenirAnimation>(/*includeInactive=*/true);
  souvenirAnimation->mySouvenir = this;
  ListenToContacts();
}

// On the table, the souvenir turns upright and plays its animation. One that has bounced off the screen comes back.
void Souvenir::ListenToContacts() {
  souvenirRigidbody->onContactStart.Add(this, [this](const Contact& contact) {
    const bool isTable = contact.other && contact.other->name == "Table";
    if (!isTable || turningUpright.IsRunning()) return;
    turningUpright = Tweens::RotateTo(*object, 0, 0.2f).Then(this, [this] { OnLanded(); });
  });
  souvenirRigidbody->onContactEnd.Add(this, [this](const Contact&) {
    const bool isLost = souvenirRigidbody->IsEnabled() && !IsOnScreen(object->Position());
    if (isLost) MoveToTableCentre();
  });
}

// --- Dragging

void Souvenir::OnPointerDown(const PointerEvent& event) {
  if (souvenirAnimation->isAnimating) return;
  Tweens::StopTweensOf(*object);  // it may be on its way home, or about to play its animation

  isHeld = true;
  dragOffset = object->PositionInWorldUnits() - event.positionInWorldUnits;
  lastPosition = object->PositionInWorldUnits();
  prevTime = Clock::Now();
  souvenirRigidbody->SetEnabled(false);
  souvenirRigidbody->Halt();
  object->SetParent(&*foreground);
  Tweens::ScaleTo(*object, 1, 0.3f);
}

void Souvenir::OnDrag(const PointerEvent& event) {
  if (!isHeld) return;

  // Remember the position in the previous frame, to calculate the speed of a throw. A fast mouse moves the souvenir
  // several times per frame.
  const double timeOfPreviousFrame = Clock::Now() - Clock::DeltaTime();
  const bool isFirstMoveInFrame = timeOfPreviousFrame > prevTime;
  if (isFirstMoveInFrame) lastPosition = object->PositionInWorldUnits();
  prevTime = timeOfPreviousFrame;
  object->SetPositionInWorldUnits(event.positionInWorldUnits + dragOffset);
}

void Souvenir::OnPointerUp(const PointerEvent& event) {
  if (!isHeld) return;
  isHeld = false;
  const SceneObject& slot = *positionInSuitcase->object;
  const bool isOverSlot = slot.IsActive() && slot.LocalRect().Contains(slot.CanvasToLocal(event.position));
  if (isOverSlot) AnimateToSuitcase();
  else Throw();
}

void Souvenir::AnimateToSuitcase() {
  Tweens::StopTweensOf(*object);
  const Vec2 canvasPosition = positionInSuitcase->object->LocalToCanvas().Point(suitcasePosition);
  Tweens::MoveToCanvasPosition(*object, canvasPosition, 0.3f);
  Tweens::ScaleTo(*object, suitcaseScale, 0.3f);
  Tweens::RotateTo(*object, 0, 0.3f).Then(this, [this] { ReturnToSuitcase(); });
}

void Souvenir::Throw() {
  picture->SetMinTouchOpacity(0.1f);  // its transparent parts mustn't block touches on what is behind
  object->SetParent(&*souvenirsOutOfSuitcase);
  souvenirRigidbody->SetEnabled(true);

  const float seconds = float(Clock::Now() - prevTime);
  const Vec2 movement = object->PositionInWorldUnits() - lastPosition;
  if (seconds > 0) souvenirRigidbody->SetVelocity(movement / seconds);
  if (!IsVisible()) MoveToTableCentre();
}

void Souvenir::MoveToTableCentre() {
  souvenirRigidbody->Halt();
  object->SetLocalPosition({});
}

int Souvenir::CountCornersVisibleFrom() const { return int(std::ranges::count_if(object->Corners(), IsOnScreen)); }

// --- On the table

void Souvenir::OnLanded() {
  Tweens::StopTweensOf(*object);
  object->SetScale(1);
  TurnPhysicsOff();
  object->SetParent(&*animationCanvas);
  picture->SetEnabled(false);
  souvenirAnimation->Animate();
}

void Souvenir::AnimationComplete() {
  picture->SetEnabled(true);
  souvenirRigidbody->SetEnabled(false);  // so that it doesn't move until it's thrown again
  TurnPhysicsOn();                       // for that throw
  object->SetParent(&*souvenirsOutOfSuitcase);
}

void Souvenir::TurnPhysicsOn() {
  souvenirRigidbody->body = BodyKind::Dynamic;
  object->Get<Collider>()->SetEnabled(true);
}

void Souvenir::TurnPhysicsOff() {
  souvenirRigidbody->body = BodyKind::Kinematic;
  souvenirRigidbody->Halt();
  object->Get<Collider>()->SetEnabled(false);
}

void Souvenir::ReturnToSuitcase() {
  Tweens::StopTweensOf(*object);
  if (souvenirAnimation->isAnimating) souvenirAnimation->Stop();
  isHeld = false;
  picture->SetMinTouchOpacity(0);  // takes touches anywhere in its slot
  souvenirRigidbody->SetEnabled(false);

  object->SetParent(&*positionInSuitcase->object);
  object->SetLocalPosition(suitcasePosition);
  object->SetScale(suitcaseScale);
  object->SetRotation(0);
}
