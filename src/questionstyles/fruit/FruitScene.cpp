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
  const int maxBaskets = int(basketBacks->ChildCount());
  if (numBaskets < 1 || numBaskets > maxBaskets) throw std::invalid_argument("this number of baskets is not possible");
  baskets = numBaskets;
  SetUpBaskets();

  const bool hasPicture = parts.size() > 1 && parts[1].contains('#');
  const std::string picture = hasPicture ? Chars::Trim(parts[1]) : "#DDAPPLE";
  for (const Ref<SceneObject>& slot : fruitLayer->Children()) {
    if (FruitCount() < count) AddFruit(*slot, picture);
    else slot->SetActive(false);
  }
}

// The fewer baskets there are, the wider they get, so that the piles stay low enough to count the fruit.
void FruitScene::SetUpBaskets() {
  constexpr float gap = 20;
  const float spacing = basketBacks->Width() / baskets;
  for (const Ref<SceneObject>& layer : {basketBacks, basketFronts}) {
    for (int i = 0; i < int(layer->ChildCount()); ++i) {
      const Ref<SceneObject> basket = layer->Child(i);
      basket->SetActive(i < baskets);
      basket->SetWidth(std::min(basket->Width(), spacing - gap));
      basket->SetAnchoredPosition({(i - (baskets - 1) / 2.f) * spacing, 0});
    }
  }
  LayoutNow(*object);
}

void FruitScene::AddFruit(SceneObject& slot, const std::string& picture) {
  LoadContent(slot, picture);
  const Ref<DDFruit> piece = slot.Add<DDFruit>();
  piece->home = slot.LocalPosition();
  piece->onBeginDrag = {this, [this, piece] { SetHeld(*piece, true); }};
  piece->onDrop = {this, [this, piece] { Drop(*piece); }};
  piece->onLanded = {this, [this, piece] { OnFruitLanded(*piece); }};
  fruit.push_back(piece);
}

void FruitScene::PlaceFruitInBasket(int count) {
  const int countInBasket = std::min(count, FruitCount());
  for (int i = 0; i < countInBasket; ++i) StartInBasket(i);
}

// Starts the fruit in rows, because the physics would throw them apart if they all started at one point.
void FruitScene::StartInBasket(int index) {
  constexpr int perRow = 6;
  const float column = index % perRow - perRow / 2.f + 0.4f;
  const float row = index / perRow - 0.6f;
  const Vec2 offsetInFruitWidths(column, row);

  SceneObject& piece = *fruit[index]->object;
  const Ref<RigidBody> body = piece.Get<RigidBody>();
  fruit[index]->basket = 0;
  piece.SetLocalPosition(BasketOpening(0) + offsetInFruitWidths * piece.Width());
  body->SetEnabled(true);
  body->AddImpulse({1.5f, 0});  // makes the fruit tumble into the basket
}

int FruitScene::FruitCountIn(int basket) const {
  return int(std::ranges::count_if(fruit, [&](const Ref<DDFruit>& piece) { return piece->basket == basket; }));
}

Vec2 FruitScene::BasketOpening(int basket) const {
  return basketBacks->Child(basket)->Find("mouth")->ConvertPointTo(*fruitLayer, {});
}

// --- Dragging

// Even after the child lets go, the fruit doesn't fall until it has flown to its basket.
void FruitScene::SetHeld(DDFruit& piece, bool isHeld) {
  piece.object->Get<RigidBody>()->SetEnabled(false);
  Tweens::FadeTo(*piece.object->Get<Graphic>(), isHeld ? 0.7f : 1, orchard::fruitAnimationTime);
  Tweens::ScaleTo(*piece.object, isHeld ? 2.f : 1.f, orchard::fruitAnimationTime);
}

void FruitScene::Drop(DDFruit& piece) {
  piece.basket = BasketNear(piece.object->LocalPosition());
  SetHeld(piece, false);
  MoveToBasketOrHome(piece);
  onDrop.Call();
}

// Returns the nearest basket within reach. Fruit dropped among the leaves goes back to the tree, even if a basket is
// within reach.
int FruitScene::BasketNear(Vec2 position) const {
  int nearest = DDFruit::onTree;
  const bool isAmongLeaves = position.y >= orchard::leavesBegin;
  if (isAmongLeaves) return nearest;
  float shortestDistance = orchard::basketDropDistance;
  for (int i = 0; i < baskets; ++i) {
    const float distance = Distance(position, BasketOpening(i));
    if (distance >= shortestDistance) continue;
    shortestDistance = distance;
    nearest = i;
  }
  return nearest;
}

void FruitScene::MoveToBasketOrHome(DDFruit& piece) {
  if (piece.IsOnTree()) {
    Tweens::RotateTo(*piece.object, 0, orchard::fruitAnimationTime);
    piece.FlyHome();
    return;
  }
  // Pick a random point; otherwise, the fruit would balance on top of each other.
  const float spread = basketBacks->Child(piece.basket)->Width() / 2 - piece.object->Width();
  const float randomFraction = float(2 * Random::Fraction() - 1);  // from -1 to 1
  piece.FlyTo(BasketOpening(piece.basket) + Vec2(spread * randomFraction, 10));
}

void FruitScene::OnFruitLanded(DDFruit& piece) {
  const Ref<RigidBody> body = piece.object->Get<RigidBody>();
  body->Halt();
  body->SetEnabled(!piece.IsOnTree());
  onLanded.Call();
}

// --- The second part

void FruitScene::PrepareSecondPart(const Question& question, Callback<bool> onAnswer) {
  secondPart = QTemplate::ReadSecondPart(question);
  mcOptions->Fill(question.c, onAnswer);
}

// A fruit that is being dragged flies back to where it came from. Fruit on the tree becomes part of it, so that both
// shrink together.
void FruitScene::DisableDragging() {
  for (const Ref<DDFruit>& piece : fruit) {
    const bool wasHeld = piece->IsHeld();
    piece->SetEnabled(false);
    if (wasHeld) SetHeld(*piece, false);
    if (piece->IsOnTree()) AttachToTree(*piece);
    if (wasHeld || piece->IsOnTree()) MoveToBasketOrHome(*piece);
  }
}

void FruitScene::AttachToTree(DDFruit& piece) {
  piece.home = fruitLayer->ConvertPointTo(*tree, *piece.home);
  piece.object->SetParent(tree.Get());
}

void FruitScene::ShowSecondPart(const Scenery& scenery) {
  if (isInSecondPart) return;
  isInSecondPart = true;
  DisableDragging();
  AskSecondPart();
  MakeRoomForAnswers(scenery);
}

// Shows the prompt in a banner, which replaces the question text.
void FruitScene::AskSecondPart() {
  secondPartBanner->SetActive(true);
  LoadContent(*secondPartLabel, secondPart.text);
  QTemplate::ReplaceFirstPart(*ExerciseManager(), secondPart, secondPartSpeaker);
}

// Shrinks the tree and the baskets. The ground and the answers rise from below.
void FruitScene::MakeRoomForAnswers(const Scenery& scenery) {
  Tweens::ScaleTo(*tree, scenery.treeScale, orchard::sceneryAnimationTime);
  for (const Ref<SceneObject>& layer : {basketBacks, basketFronts}) {
    for (const Ref<SceneObject>& basket : layer->Children()) {
      Tweens::ScaleTo(*basket, scenery.basketScale, orchard::sceneryAnimationTime);
    }
  }
  DOLocalTranslateY(*ground, scenery.grassRise, orchard::mcAnimationTime);
  mcOptions->object->SetActive(true);
  // Fruit may still be falling into its basket, so only attach it at the end.
  DOLocalTranslateY(*mcOptions->object, scenery.optionsRise, orchard::mcAnimationTime).Then(this, [this] {
    AttachFruitToBaskets();
  });
}

void FruitScene::AttachFruitToBaskets() {
  for (const Ref<DDFruit>& piece : fruit) {
    if (piece->IsOnTree()) continue;
    if (piece->IsFlying()) piece->object->SetLocalPosition(BasketOpening(piece->basket));
    piece->StopFlight();
    piece->object->Get<RigidBody>()->SetEnabled(false);
    piece->object->SetParent(basketBacks->Child(piece->basket).Get());
  }
}

void FruitScene::PlaySecondPartAudio() {
  ExerciseManager()->PlayQuestionAudio(/*showOfflinePopupIfRequired=*/true, secondPartSpeaker);
}
