// The bunches of carrots: how they grow, and how the donkey and the rabbit eat them.
#include <numeric>

#include "core/Util.h"
#include "engine/values/Random.h"
#include "games/donkey/HungryDonkey.h"
#include "localisation/Terms.h"

// --- Growing

void HungryDonkey::PlantBunches() {
  constexpr float growingTime = 2.5f;
  for (Carrot& bunch : bunches) {
    if (bunch.piece) Destroy(bunch.piece->object);
  }
  const int count = int(plots.size());
  bunches.assign(plots.size(), {});
  locations.resize(plots.size());
  std::iota(locations.begin(), locations.end(), 0);
  Random::Shuffle(locations);

  // The first bunch has a single carrot, so that every number can be reached.
  const int withFive = targetCarrots >= 15 ? Random::Whole(1, count) : -1;
  for (int i = 0; i < count; ++i) {
    PlantBunch(locations[i], i == 0 ? 1 : i == withFive ? 5 : Random::Whole(1, 5));
    SceneObject& bunch = *bunches[locations[i]].piece->object;
    Tweens::MoveLocalYTo(bunch, grownHeight, growingTime);
    Tweens::ScaleTo(bunch, 1, growingTime);
  }
  plantsGrowing->Play();
  rabbitIndex = count;
  TweenSequence(this).Wait(growingTime).Call(this, [this] {
    carrotsEnabled = true;
    MoveRabbit();
  });
}

void HungryDonkey::PlantBunch(int plot, int carrots) {
  Ref<SceneObject> bunch = Duplicate(*carrotTemplates->Child(size_t(carrots - 1)), plots[plot].Get());
  bunch->name = "Carrot";
  bunch->SetAsFirstSibling();
  bunch->SetLocalPosition({});
  bunch->SetScale(0.2f);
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
  for (Carrot& bunch : bunches) {
    if (!bunch.piece) continue;
    Ref<SceneObject> sinking = bunch.piece->object;
    Tweens::StopTweensOf(*sinking);
    Tweens::ScaleTo(*sinking, 0.2f, 1);
    Tweens::MoveLocalYTo(*sinking, grownHeight - biteDepth, 1).Then(this, [sinking] { Destroy(sinking); });
  }
}

// --- Feeding

// Bunches can't be dragged while they grow, sink or are being eaten.
void HungryDonkey::LateUpdate() {
  for (auto& [piece, carrots] : bunches) {
    if (piece && !piece->IsHeld()) piece->SetEnabled(carrotsEnabled && !Tweens::IsTweening(*piece->object));
  }
}

void HungryDonkey::Drop(int plot) {
  const auto& [piece, carrots] = bunches[plot];
  if (Util::Intersects(*trough, *piece->object)) {
    if (troughCarrots + carrots <= targetCarrots) return AcceptCarrot(plot);
    questionLabel->SetText(Terms::eeyoreTooMuch());
    heeHaw->Play();
    eeyoreTooMuch->Play();
    complaint.Stop();
    complaint = TweenSequence(this).Wait(1).Call(this, [this] { SetQuestionText(); });
  }
  piece->FlyTo(plots[plot]->ConvertPointTo(*soilGroup, {0, grownHeight}));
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
  rabbitMovements.Stop();
  rabbit->SetPicture(rabbitForwards);
  Tweens::MoveLocalTo(*rabbit->object, {}, 0.5f);
  waitingDonkey->SetActive(false);
  chewingDonkey->SetActive(true);
  SceneObject& bunch = *bunches[plot].piece->object;
  bunch.SetParent(chewingDonkey.Get());
  bunch.SetLocalPosition(trough->ConvertPointTo(*chewingDonkey, {0, biteDepth}));

  TweenSequence meal(this);
  for (int left = bunches[plot].carrots - 1; left >= 0; --left)
    meal.Call(this, [=, this] { EatCarrot(plot, left); }).Wait(1);
  meal.Call(this, [this] { FinishEating(); });
}

void HungryDonkey::EatCarrot(int plot, int carrotsLeft) {
  carrotsEating->Play();
  Tweens::PunchRotation(*chewingDonkey, 2, 0.7f);
  Ref<AudioSource> count = numbers.at(size_t(troughCarrots));
  TweenSequence(this).Wait(float(carrotsEating->clip.Length())).Call(this, [count] { count->Play(); });
  troughLabel->SetText(std::to_string(++troughCarrots));
  SetBunchPicture(plot, carrotsLeft > 0 ? carrotsLeft : bunches[plot].carrots);
  if (carrotsLeft == 0) ReturnBunchToPlot(plot);
}

void HungryDonkey::FinishEating() {
  waitingDonkey->SetActive(true);
  chewingDonkey->SetActive(false);
  if (troughCarrots == targetCarrots) return CompleteQuestion(true);
  carrotsEnabled = true;
  MoveRabbit();
}

// --- The rabbit

void HungryDonkey::MoveRabbit() {
  if (!carrotsEnabled) return;
  if (locations.empty()) return CompleteQuestion(false);
  const int count = int(locations.size());
  rabbitIndex = (count + rabbitIndex - 1) % count;
  const int plot = locations[rabbitIndex];

  SceneObject& animal = *rabbit->object;
  animal.SetParent(plots[plot].Get());
  animal.SetAsFirstSibling();
  animal.SetLocalPosition({});
  animal.SetActive(true);
  auto sniff = [this] {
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
  if (bunch->Parent() != plots[plot].Get()) return;  // the child has taken the bunch
  rabbitEatingCarrots->Play();
  const int left = --bunches[plot].carrots;
  if (left == 0) std::erase(locations, plot);
  Tweens::MoveLocalYTo(*bunch, grownHeight - biteDepth, 1).Then(this, [=, this] {
    if (left == 0) return Destroy(bunch);
    SetBunchPicture(plot, left);
    Tweens::MoveLocalYTo(*bunch, grownHeight, 1);
  });
}
