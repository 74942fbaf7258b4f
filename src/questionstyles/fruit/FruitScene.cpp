#include "questionstyles/fruit/FruitScene.h"

#include <stdexcept>

#include "core/helpers/SceneObjectExtensions.h"
#include "core/helpers/StringExtensions.h"
#include "engine/physics/RigidBody.h"
#include "engine/ui/Layout.h"
#include "engine/values/Random.h"

COMPONENT(DDFruit)
COMPONENT(FruitScene)

namespace orchard {
constexpr float fruitAnimationTime = 0.2f, sceneryAnimationTime = 1, mcAnimationTime = 1.5f;
constexpr float basketDropDistance = 300;
constexpr float leavesBegin = 127;  // half a fruit's height below the lowest fruit on the tree
}  // namespace orchard

void FruitScene::Load(const std::string& field, int numBaskets) {
  const std::vector<std::string> parts = Chars::Split(field, "|");
  const int count = parts.empty() ? 0 : ParseInt(parts[0]);
  if (count < 1) throw std::invalid_argument("there is no fruit");
  if (numBaskets < 1 || numBaskets > int(basketBacks->ChildCount()))
    throw std::invalid_argument("this number of baskets is not possible");
  baskets = numBaskets;
  SetUpBaskets();

  const std::string picture = parts.size() > 1 && parts[1].contains('#') ? Chars::Trim(parts[1]) : "#DDAPPLE";
  for (const Ref<SceneObject>& slot : fruitLayer->Children()) {
    if (FruitCount() < count) AddFruit(*slot, picture);
    else slot->SetActive(false);
  }
}

// The fewer baskets there are, the wider they get, so that the piles stay low enough to count the fruit.
void FruitScene::SetUpBaskets() {
  constexpr float gap = 20;
  const float pitch = basketBacks->Width() / baskets;
  for (const Ref<SceneObject>& parts : {basketBacks, basketFronts}) {
    for (int i = 0; i < int(parts->ChildCount()); ++i) {
      Ref<SceneObject> part = parts->Child(i);
      part->SetActive(i < baskets);
      part->SetWidth(std::min(part->Width(), pitch - gap));
      part->SetAnchoredPosition({(i - (baskets - 1) / 2.f) * pitch, 0});
    }
  }
  LayoutNow(*object);
}

void FruitScene::AddFruit(SceneObject& slot, const std::string& picture) {
  LoadContent(slot, picture);
  Ref<DDFruit> one = slot.Add<DDFruit>();
  one->home = slot.LocalPosition();
  one->onBeginDrag = {this, [this, one] { SetHeldLook(*one, true); }};
  one->onDrop = {this, [this, one] { Drop(*one); }};
  one->onLanded = {this, [this, one] { OnFruitLanded(*one); }};
  fruit.push_back(one);
}

// Starts the fruit in rows, because the physics would throw them apart if they all started at one point.
void FruitScene::PlaceFruitInBasket(int count) {
  constexpr int perRow = 6;
  for (int i = 0; i < std::min(count, FruitCount()); ++i) {
    SceneObject& one = *fruit[i]->object;
    fruit[i]->basket = 0;
    one.SetLocalPosition(BasketOpening(0) + Vec2(i % perRow - perRow / 2.f + 0.4f, i / perRow - 0.6f) * one.Width());
    one.Get<RigidBody>()->SetEnabled(true);
    one.Get<RigidBody>()->AddImpulse({1.5f, 0});
  }
}

int FruitScene::FruitCountIn(int basket) const {
  return int(std::ranges::count_if(fruit, [&](const Ref<DDFruit>& one) { return one->basket == basket; }));
}

Vec2 FruitScene::BasketOpening(int basket) const {
  return basketBacks->Child(basket)->Find("mouth")->ConvertPointTo(*fruitLayer, {});
}

// --- Dragging

void FruitScene::SetHeldLook(DDFruit& one, bool isHeld) {
  one.object->Get<RigidBody>()->SetEnabled(false);
  Tweens::FadeTo(*one.object->Get<Graphic>(), isHeld ? 0.7f : 1, orchard::fruitAnimationTime);
  Tweens::ScaleTo(*one.object, isHeld ? 2.f : 1.f, orchard::fruitAnimationTime);
}

// Fruit dropped among the leaves goes back to the tree, even if a basket is within reach.
void FruitScene::Drop(DDFruit& one) {
  one.basket = -1;
  float shortest = one.object->LocalPosition().y < orchard::leavesBegin ? orchard::basketDropDistance : 0;
  for (int i = 0; i < baskets; ++i) {
    const float distance = Distance(one.object->LocalPosition(), BasketOpening(i));
    if (distance >= shortest) continue;
    shortest = distance;
    one.basket = i;
  }
  SetHeldLook(one, false);
  MoveToBasketOrHome(one);
  onDrop.Call();
}

void FruitScene::MoveToBasketOrHome(DDFruit& one) {
  if (one.basket < 0) {
    Tweens::RotateTo(*one.object, 0, orchard::fruitAnimationTime);
    one.FlyHome();
    return;
  }
  // Pick a random point; otherwise, the fruit would balance on top of each other.
  const float spread = basketBacks->Child(one.basket)->Width() / 2 - one.object->Width();
  one.FlyTo(BasketOpening(one.basket) + Vec2(spread * float(2 * Random::Fraction() - 1), 10));
}

void FruitScene::OnFruitLanded(DDFruit& one) {
  Ref<RigidBody> body = one.object->Get<RigidBody>();
  body->Halt();
  body->SetEnabled(one.basket >= 0);
  onLanded.Call();
}

// --- The second part

void FruitScene::PrepareSecondPart(const Question& question, Callback<bool> onAnswer) {
  secondPart = QTemplate::ReadSecondPart(question);
  mcOptions->object->SetActive(true);
  mcOptions->Fill(question.c, onAnswer);
  mcOptions->object->SetActive(false);
}

// A fruit that is being dragged flies back to where it came from. Fruit on the tree becomes part of it, so that both
// shrink together.
void FruitScene::DisableDragging() {
  for (const Ref<DDFruit>& one : fruit) {
    const bool wasHeld = one->IsHeld();
    one->SetEnabled(false);
    if (wasHeld) SetHeldLook(*one, false);
    if (one->basket < 0) {
      one->home = fruitLayer->ConvertPointTo(*tree, *one->home);
      one->object->SetParent(tree.Get());
    }
    if (wasHeld || one->basket < 0) MoveToBasketOrHome(*one);
  }
}

void FruitScene::ShowSecondPart(const Scenery& scenery) {
  if (std::exchange(isInSecondPart, true)) return;
  DisableDragging();

  Ref<QuestionScreen> screen = ExerciseManager();
  screen->SetQuestionText("");
  screen->questionSpeaker->object->SetActive(false);
  secondPartBanner->SetActive(true);
  LoadContent(*secondPartLabel, secondPart.text);
  screen->SetAudioToRead(secondPart.audioKey);
  // The child hasn't asked for speech, so if the device is offline, don't cover the answers with a dialog.
  if (screen->ShouldQuestionTextAutoRead()) screen->PlayQuestionAudio(false, secondPartSpeaker);

  Tweens::ScaleTo(*tree, scenery.treeScale, orchard::sceneryAnimationTime);
  for (const Ref<SceneObject>& parts : {basketBacks, basketFronts})
    for (const Ref<SceneObject>& part : parts->Children())
      Tweens::ScaleTo(*part, scenery.basketScale, orchard::sceneryAnimationTime);
  DOLocalTranslateY(*ground, scenery.grassRise, orchard::mcAnimationTime);
  mcOptions->object->SetActive(true);
  DOLocalTranslateY(*mcOptions->object, scenery.optionsRise, orchard::mcAnimationTime).Then(this, [this] {
    AttachFruitToBaskets();
  });
}

void FruitScene::AttachFruitToBaskets() {
  for (const Ref<DDFruit>& one : fruit) {
    if (one->basket < 0) continue;
    if (one->IsFlying()) one->object->SetLocalPosition(BasketOpening(one->basket));
    one->StopFlight();
    one->object->Get<RigidBody>()->SetEnabled(false);
    one->object->SetParent(basketBacks->Child(one->basket).Get());
  }
}

void FruitScene::PlaySecondPartAudio() { ExerciseManager()->PlayQuestionAudio(true, secondPartSpeaker); }
