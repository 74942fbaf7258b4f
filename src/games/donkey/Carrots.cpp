// The bunches of carrots: how they grow, and how the donkey and the rabbit eat them.
#include <numeric>

#include "core/Util.h"
#include "engine/values/Random.h"
#include "games/donkey/HungryDonkey.h"
#include "localisation/Terms.h"

// --- Growing

// Draws how many carrots each bunch has. The first one has a single carrot, so that every number can be reached. If the
// donkey asks for many, another one has five, which saves the child a few trips.
static std::vector<int> DrawBunchSizes(int bunchCount, int targetCarrots) {
  std::optional<int> indexOfFive;
  if (targetCarrots >= 15) indexOfFive = Random::Whole(1, bunchCount);

  std::vector<int> sizes = {1};
  for (int i = 1; i < bunchCount; ++i) sizes.push_back(i == indexOfFive ? 5 : Random::Whole(1, 5));
  return sizes;
}

void HungryDonkey::RemoveBunches() {
  for (Bunch& bunch : bunches) {
    if (bunch.piece) Destroy(bunch.piece->object);
  }
  bunches.assign(plots.size(), {});
}

void HungryDonkey::PlantBunches() {
  RemoveBunches();
  const int plotCount = int(plots.size());
  locations.resize(plots.size());
  std::iota(locations.begin(), locations.end(), 0);
  Random::Shuffle(locations);

  constexpr float growingTime = 2.5f;
  const std::vector<int> bunchSizes = DrawBunchSizes(plotCount, targetCarrots);
  for (int i = 0; i < plotCount; ++i) {
    const int plot = locations[i];
    PlantBunch(plot, bunchSizes[i]);
    SceneObject& bunch = *bunches[plot].piece->object;
    Tweens::MoveLocalYTo(bunch, grownHeight, growingTime);
    Tweens::ScaleTo(bunch, 1, growingTime);
  }
  plantsGrowing->Play();

  rabbitIndex = plotCount;  // MoveRabbit always takes the bunch before this one, so the rabbit starts at the last
  TweenSequence(this).Wait(growingTime).Call(this, [this] {
    carrotsEnabled = true;
    MoveRabbit();
  });
}

void HungryDonkey::PlantBunch(int plot, int carrots) {
  const Ref<SceneObject> bunchTemplate = carrotTemplates->Child(size_t(carrots - 1));
  Ref<SceneObject> bunch = Duplicate(*bunchTemplate, plots[plot].Get());
  bunch->name = "Carrot";
  bunch->SetAsFirstSibling();
  bunch->SetLocalPosition({});
  bunch->SetScale(seedlingScale);

  Ref<DraggablePiece> piece = bunch->Add<DraggablePiece>();
  piece->onBeginDrag = {this, [this, bunch] { bunch->SetParent(soilGroup.Get()); }};  // draws the bunch above all plots
  piece->onDrop = {this, [this, plot] { Drop(plot); }};
  piece->onLanded = {this, [this, plot] { ReturnBunchToPlot(plot); }};
  bunches[plot] = {piece, carrots};
}

void HungryDonkey::SetBunchPicture(int plot, int carrots) {
  bunches[plot].piece->object->Get<Image>()->SetPicture(carrotSprites.at(size_t(carrots - 1)));
}

void HungryDonkey::SinkBunches() {
  for (Bunch& bunch : bunches) {
    if (!bunch.piece) continue;
    Ref<SceneObject> sinking = bunch.piece->object;
    Tweens::StopTweensOf(*sinking);
    Tweens::ScaleTo(*sinking, seedlingScale, sinkingTime);
    Tweens::MoveLocalYTo(*sinking, sunkHeight, sinkingTime).Then(this, [sinking] { Destroy(sinking); });
  }
}

// --- Feeding

// Bunches can't be dragged while they grow, sink or are being eaten.
void HungryDonkey::LateUpdate() {
  for (auto& [piece, carrots] : bunches) {
    if (!piece || piece->IsHeld()) continue;
    const bool canBeDragged = carrotsEnabled && !Tweens::IsTweening(*piece->object);
    piece->SetEnabled(canBeDragged);
  }
}

void HungryDonkey::Drop(int plot) {
  const auto& [piece, carrots] = bunches[plot];
  const bool isAtTrough = Util::Intersects(*trough, *piece->object);
  const bool isTooMuch = troughCarrots + carrots > targetCarrots;
  if (isAtTrough && !isTooMuch) return AcceptCarrot(plot);

  if (isAtTrough) RefuseBunch();
  piece->FlyTo(plots[plot]->ConvertPointTo(*soilGroup, {0, grownHeight}));
}

void HungryDonkey::RefuseBunch() {
  questionLabel->SetText(Terms::eeyoreTooMuch());
  heeHaw->Play();
  eeyoreTooMuch->Play();
  complaint.Stop();
  complaint = TweenSequence(this).Wait(1).Call(this, [this] { SetQuestionText(); });
}

void HungryDonkey::ReturnBunchToPlot(int plot) {
  SceneObject& bunch = *bunches[plot].piece->object;
  bunch.SetParent(plots[plot].Get());
  bunch.SetAsFirstSibling();
  bunch.SetLocalPosition({0, grownHeight});
}

void HungryDonkey::AcceptCarrot(int plot) {
  carrotsEnabled = false;
  request.Stop();
  HideRabbit();
  StartMeal(plot);
}

// The donkey eats the bunch, one carrot per second.
void HungryDonkey::StartMeal(int plot) {
  waitingDonkey->SetActive(false);
  chewingDonkey->SetActive(true);
  constexpr float heightAboveTrough = 80;
  SceneObject& bunch = *bunches[plot].piece->object;
  bunch.SetParent(chewingDonkey.Get());
  bunch.SetLocalPosition(trough->ConvertPointTo(*chewingDonkey, {0, heightAboveTrough}));

  TweenSequence meal(this);
  for (int carrotsLeft = bunches[plot].carrots - 1; carrotsLeft >= 0; --carrotsLeft)
    meal.Call(this, [=, this] { EatCarrot(plot, carrotsLeft); }).Wait(1);
  meal.Call(this, [this] { FinishEating(); });
}

void HungryDonkey::EatCarrot(int plot, int carrotsLeft) {
  carrotsEating->Play();
  Tweens::PunchRotation(*chewingDonkey, 2, 0.7f);

  ++troughCarrots;
  troughLabel->SetText(std::to_string(troughCarrots));

  // After the bite, a voice says how many carrots the donkey has had.
  Ref<AudioSource> spokenCount = numbers.at(size_t(troughCarrots - 1));
  TweenSequence(this).Wait(float(carrotsEating->clip.Length())).Call(this, [spokenCount] { spokenCount->Play(); });

  // After the last bite, the whole bunch goes back into the soil, so that the child can use it again.
  const bool isEaten = carrotsLeft == 0;
  SetBunchPicture(plot, isEaten ? bunches[plot].carrots : carrotsLeft);
  if (isEaten) ReturnBunchToPlot(plot);
}

void HungryDonkey::FinishEating() {
  waitingDonkey->SetActive(true);
  chewingDonkey->SetActive(false);
  if (troughCarrots == targetCarrots) return CompleteQuestion(/*questionAnswered=*/true);
  carrotsEnabled = true;
  MoveRabbit();
}

// --- The rabbit

// It goes back into its hole while the donkey eats.
void HungryDonkey::HideRabbit() {
  rabbitMovements.Stop();
  rabbit->SetPicture(rabbitForwards);
  Tweens::MoveLocalTo(*rabbit->object, {}, 0.5f);
}

void HungryDonkey::PutRabbitInHole(int plot) {
  SceneObject& animal = *rabbit->object;
  animal.SetParent(plots[plot].Get());
  animal.SetAsFirstSibling();
  animal.SetLocalPosition({});
  animal.SetActive(true);
}

void HungryDonkey::MoveRabbit() {
  if (!carrotsEnabled) return;
  if (locations.empty()) return CompleteQuestion(/*questionAnswered=*/false);

  const int bunchCount = int(locations.size());
  rabbitIndex = (bunchCount + rabbitIndex - 1) % bunchCount;  // the one before, or else the last
  const int plot = locations[rabbitIndex];
  PutRabbitInHole(plot);

  SceneObject& animal = *rabbit->object;
  const auto sniff = [this] {
    rabbit->SetPicture(rabbitRight);
    rabbitSqueak->Play();
  };
  rabbitMovements = TweenSequence(this)
                        .Wait(3)
                        .Append(Tweens::MoveLocalTo(animal, {-50, 110}, 1))
                        .Call(this, sniff)
                        .Wait(0.5f)
                        .Call(this, [this, plot] { NibbleBunch(plot); })
                        .Append(Tweens::MoveLocalTo(animal, {}, 1))
                        .Call(this, [this] { MoveRabbit(); });
}

void HungryDonkey::NibbleBunch(int plot) {
  rabbit->SetPicture(rabbitForwards);
  Ref<SceneObject> bunch = bunches[plot].piece->object;
  const bool isInSoil = bunch->Parent() == plots[plot].Get();
  if (!isInSoil) return;  // the child has taken the bunch

  rabbitEatingCarrots->Play();
  --bunches[plot].carrots;
  const int carrotsLeft = bunches[plot].carrots;
  if (carrotsLeft == 0) std::erase(locations, plot);  // before the rabbit chooses its next bunch

  Tweens::MoveLocalYTo(*bunch, sunkHeight, sinkingTime).Then(this, [=, this] {
    if (carrotsLeft == 0) return Destroy(bunch);
    SetBunchPicture(plot, carrotsLeft);
    Tweens::MoveLocalYTo(*bunch, grownHeight, sinkingTime);
  });
}
