// Souvenirs that leave the screen and come back, as a whole or in part.

#include "engine/drawing/graphics/Group.h"
#include "engine/values/Random.h"
#include "travels/animations/SouvenirAnimation.h"

// The flip-flops walk off the top of the screen, leave footprints, and come back from below.
class FlipFlopsSA : public SouvenirAnimation {
 public:
  Ref<SceneObject> soles, leftSole, rightSole, leftFlipFlop, rightFlipFlop;
  FIELDS(soles, leftSole, rightSole, leftFlipFlop, rightFlipFlop)

  void Plan(Timeline& time) override {
    const float step = leftFlipFlop->Height() + 45;
    const float leftY = leftFlipFlop->LocalPosition().y;
    const float rightY = rightFlipFlop->LocalPosition().y;
    const Heights leftUp = StepsUp(leftY + step / 2, step);
    const Heights rightUp = StepsUp(rightY + step, step);

    // On the way back, the left one is the first to step, so it has to start below the right one.
    Heights leftBack = StepsFromBelow(leftY, step, step);
    const Heights rightBack = StepsFromBelow(rightY, step / 2, step);
    const bool startsTooHigh = leftBack.front() > rightBack.front();
    if (startsTooHigh) leftBack.insert(leftBack.begin(), leftBack.front() - step * leftBack.size());  // far below

    // Both flip-flops come back once the left one has left the screen, so that the feet keep taking turns.
    const float returning = pace * leftUp.size();
    Walk(time, leftFlipFlop, *leftSole, {0, leftUp}, {returning, leftBack});
    Walk(time, rightFlipFlop, *rightSole, {stepSeconds, rightUp}, {returning + stepSeconds, rightBack});
  }

  void ResetParts() override {
    for (const Ref<SceneObject>& print : soles->Children()) Destroy(print);
  }

 private:
  using Heights = std::vector<float>;
  struct Steps {
    float start;  // when the first step begins
    Heights heights;
  };
  static constexpr float pace = 1.6f;             // seconds between two steps of the same foot
  static constexpr float stepSeconds = pace / 2;  // the feet take turns

  // Returns the heights of all steps from `first` until the flip-flop is off screen.
  Heights StepsUp(float first, float step) const {
    Heights heights = {first};
    while (heights.back() < ScreenRect().Top() + step / 2) heights.push_back(heights.back() + step);
    return heights;
  }

  // Returns the heights of all steps from below the screen up to `home`.
  Heights StepsFromBelow(float home, float lastStep, float step) const {
    Heights heights = {home - lastStep, home};
    while (heights.front() > ScreenRect().Bottom() - step / 2) heights.insert(heights.begin(), heights.front() - step);
    return heights;
  }

  void Walk(Timeline& time, Ref<SceneObject> foot, SceneObject& sole, const Steps& up, const Steps& back) {
    for (size_t i = 0; i < up.heights.size(); ++i) {
      Step(time, up.start + pace * i, foot, up.heights[i]);
      LeaveFootprint(time, up.start + pace * (i + 1), sole, up.heights[i]);
    }

    // Off screen, right after the last step, jump from above the top edge to below the bottom edge.
    const float lastStepDone = up.start + pace * (up.heights.size() - 0.5f) + 0.01f;
    const float backFrom = back.heights.front();
    time.At(lastStepDone, [foot, backFrom] { foot->SetLocalPosition({foot->LocalPosition().x, backFrom}); });

    for (size_t i = 1; i < back.heights.size(); ++i) {
      const bool isLastStep = i + 1 == back.heights.size();
      Step(time, back.start + pace * (i - 1), foot, back.heights[i]);
      if (!isLastStep) LeaveFootprint(time, back.start + pace * i, sole, back.heights[i]);
    }
  }

  static void Step(Timeline& time, float from, Ref<SceneObject> foot, float y) {
    time.At(from, [foot] { foot->SetAsLastSibling(); });
    const float middle = from + stepSeconds / 2;
    const float end = from + stepSeconds;
    time.Y(from, end, *foot, y, Ease::Linear);
    time.Scale(from, middle, *foot, 1.2f, Ease::OutSine);
    time.Scale(middle, end, *foot, 1, Ease::InSine);
  }

  void LeaveFootprint(Timeline& time, float at, SceneObject& sole, float y) {
    Ref<SceneObject> print = Duplicate(sole, &*soles);
    print->SetActive(false);
    print->SetLocalPosition({sole.LocalPosition().x, y});
    time.At(at, [print] {
      print->SetActive(true);
      Tweens::FadeTo(*print->Get<Image>(), 0, 3);
    });
  }
};
COMPONENT(FlipFlopsSA)

// The bus drives off to the bottom left, and fades in again where it started.
class LondonBusSA : public SouvenirAnimation {
 public:
  Ref<AudioSource> busAudio;
  Ref<Image> bus;
  Ref<SceneObject> exhaust;
  FIELDS(busAudio, bus, exhaust)

  void Plan(Timeline& time) override {
    constexpr float leftPerUnitDown = 2.5f;
    constexpr float secondsPerUnit = 0.0012f;
    const float distanceDown = bus->object->Height() - ScreenRect().Bottom();
    const Vec2 destination(-leftPerUnitDown * distanceDown, -distanceDown);
    const float arrival = secondsPerUnit * destination.Length();
    exhaust->SetActive(true);
    busAudio->Play();
    time.Move(0, arrival, *bus->object, destination, Ease::Linear);

    time.At(arrival, [this] {
      bus->SetOpacity(0);
      ResetParts();
      exhaust->SetActive(false);
      busAudio->Stop();
    });
    time.Fade(arrival, arrival + 0.3f, *bus, 1);
  }

  void ResetParts() override { bus->object->SetLocalPosition({}); }
};
COMPONENT(LondonBusSA)

// The ship sails off to the right, and fades in again where it started.
class VikingShipSA : public SouvenirAnimation {
 public:
  Ref<Image> ship;
  Ref<SceneObject> waves;
  FIELDS(ship, waves)

  void Plan(Timeline& time) override {
    const float distance = ship->object->Width() + ScreenRect().Right();
    Anchor();
    waves->SetActive(true);
    time.X(0, 4, *ship->object, distance, Ease::InSine);
    time.X(0, 4, *waves, wavesStartPosition.x + distance, Ease::InSine);
    time.Add(0, Tweens::MoveLocalYTo(*ship->object, 30, 0.5f).With(Ease::InOutSine).Loop(8, /*pingPong=*/true));

    time.At(4.5f, [this] {
      ship->SetOpacity(0);
      Anchor();
      waves->SetActive(false);
    });
    time.Fade(4.5f, 5, *ship, 1);
  }

 private:
  static constexpr Vec2 wavesStartPosition{-92, -142};
  void Anchor() {
    ship->object->SetLocalPosition({});
    waves->SetLocalPosition(wavesStartPosition);
  }
};
COMPONENT(VikingShipSA)

// The present contains a snowman, a Christmas tree or a penguin.
class PresentSA : public SouvenirAnimation {
 public:
  Ref<Image> present;
  Ref<Group> snowman, christmasTree, penguin;
  Ref<SceneObject> snowmanTop, snowmanLeftArm, snowmanRightArm, penguinFront, penguinSide, penguinSlide;
  std::vector<Ref<Graphic>> christmasTreeLights;
  Ref<AudioSource> snowmanAudio, christmasTreeAudio;
  FIELDS(present, snowman, christmasTree, penguin, snowmanTop, snowmanLeftArm, snowmanRightArm, penguinFront,
         penguinSide, penguinSlide, christmasTreeLights, snowmanAudio, christmasTreeAudio)

  void Plan(Timeline& time) override {
    const int figure = Random::Whole(0, 3);
    switch (figure) {
      case 0: return AnimateSnowman(time);
      case 1: return AnimateChristmasTree(time);
      default: return AnimatePenguin(time);
    }
  }

  void ResetParts() override {
    penguin->object->SetLocalPosition({});
    penguin->object->SetRotation(0);
    snowmanTop->SetLocalPosition({4, 34.8f});
    snowman->object->SetActive(false);
    christmasTree->object->SetActive(false);
  }

 private:
  // Lets the figure out of the present, and back in after `done` seconds.
  void Unwrap(Timeline& time, Group& figure, float done) {
    figure.SetOpacity(0);
    figure.object->SetScale(0.5f);
    figure.object->SetActive(true);
    time.Fade(0, 1, *present, 0);
    time.Fade(0, 1.2f, figure, 1);
    time.Scale(0, 1.2f, *figure.object, 1);

    time.Fade(done, done + 0.8f, figure, 0);
    time.Scale(done, done + 0.8f, *figure.object, 0.5f);
    time.Fade(done, done + 0.8f, *present, 1);
  }

  void AnimateSnowman(Timeline& time) {
    Unwrap(time, *snowman, 7);
    snowmanAudio->Play();
    const float x = snowmanTop->LocalPosition().x;
    for (int beat = 0; beat < 14; ++beat) {
      const float from = 0.5f * beat;
      const float to = from + 0.5f;
      const bool leansRight = beat % 2 == 0;
      time.X(from, to, *snowmanTop, leansRight ? x + 14 : x - 14, Ease::Linear);
      time.Turn(from, to, *snowmanLeftArm, leansRight ? -135 : -60, Ease::Linear);
      time.Turn(from, to, *snowmanRightArm, leansRight ? 60 : 135, Ease::Linear);
    }
  }

  void AnimateChristmasTree(Timeline& time) {
    static const Color colours[] = {{1, 0, 0, 1}, {0, 1, 0, 1}, {0, 0, 1, 1}, {1, 1, 0, 1}};
    Unwrap(time, *christmasTree, 8);
    christmasTreeAudio->Play();
    for (int change = 0; change < 20; ++change) {
      time.At(0.4f * (change + 1), [=, this] {
        for (size_t i = 0; i < christmasTreeLights.size(); ++i) {
          const size_t colourIndex = (change + i) % std::size(colours);
          christmasTreeLights[i]->SetColor(colours[colourIndex]);
        }
      });
    }
  }

  void AnimatePenguin(Timeline& time) {
    Unwrap(time, *penguin, 3.4f);
    SceneObject& bird = *penguin->object;
    ShowPenguin(penguinFront);

    // Jump up.
    time.At(1.2f, [this] { ShowPenguin(penguinSide); });
    time.X(1.2f, 1.7f, bird, 32, Ease::Linear);
    time.Y(1.2f, 1.7f, bird, 160, Ease::OutSine);
    time.Turn(1.2f, 1.7f, bird, -70, Ease::Linear);

    // Dive.
    time.X(1.7f, 2.2f, bird, 240, Ease::Linear);
    time.Y(1.7f, 1.9f, bird, 96, Ease::InSine);
    time.Turn(1.7f, 1.9f, bird, -135, Ease::InSine);

    // Slide off screen on the belly.
    time.At(1.9f, [this] { ShowPenguin(penguinSlide); });
    time.Turn(1.9f, 2.2f, bird, -90);
    time.Y(1.9f, 2.1f, bird, -30, Ease::OutSine);
    time.X(2.1f, 3.4f, bird, bird.Width() + ScreenRect().Right());
  }

  void ShowPenguin(const Ref<SceneObject>& shown) {
    for (const Ref<SceneObject>& pose : {penguinFront, penguinSide, penguinSlide}) pose->SetActive(pose == shown);
  }
};
COMPONENT(PresentSA)
