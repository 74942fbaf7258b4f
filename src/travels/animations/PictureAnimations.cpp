// Souvenirs that play a picture sequence for a number of rounds, for a fixed time, or until they're put away.
#include "engine/values/Random.h"
#include "travels/animations/SouvenirAnimation.h"

class BonsaiTreeSA : public SouvenirAnimation {
 public:
  void Plan(Timeline& time) override { time.ExtendTo(ClipLength()); }
};
COMPONENT(BonsaiTreeSA)

class DrumSA : public SouvenirAnimation {
 public:
  Ref<AudioSource> drumAudio;
  FIELDS(drumAudio)

  void Plan(Timeline& time) override {
    drumAudio->Play();
    time.ExtendTo(8 * ClipLength());
  }
};
COMPONENT(DrumSA)

class ElephantSA : public SouvenirAnimation {
 public:
  Ref<AudioSource> elephantAudio;
  FIELDS(elephantAudio)

  void Plan(Timeline& time) override {
    elephantAudio->Play();
    time.ExtendTo(ClipLength());
  }
};
COMPONENT(ElephantSA)

class GiraffeSA : public SouvenirAnimation {
 public:
  void Plan(Timeline& time) override { time.ExtendTo(ClipLength()); }
};
COMPONENT(GiraffeSA)

class KiwiSA : public SouvenirAnimation {
 public:
  void Plan(Timeline& time) override { time.ExtendTo(3 * ClipLength()); }
};
COMPONENT(KiwiSA)

class KuksaSA : public SouvenirAnimation {
 public:
  void Plan(Timeline& time) override { time.ExtendTo(6.5f); }
};
COMPONENT(KuksaSA)

class LampsSA : public SouvenirAnimation {
 public:
  void Plan(Timeline& time) override { time.ExtendTo(8); }
};
COMPONENT(LampsSA)

class SnowGlobeSA : public SouvenirAnimation {
 public:
  void Plan(Timeline& time) override { time.ExtendTo(16); }
};
COMPONENT(SnowGlobeSA)

class TeapotSA : public SouvenirAnimation {
 public:
  void Plan(Timeline& time) override { time.ExtendTo(8); }
};
COMPONENT(TeapotSA)

class LuckyCatSA : public SouvenirAnimation {
 public:
  Ref<AudioSource> glassTap;
  FIELDS(glassTap)

  void Plan(Timeline& time) override {
    for (float round : {0.5f, 1.5f, 2.5f}) time.Play(round * ClipLength(), glassTap);
    time.ExtendTo(3 * ClipLength());
  }
};
COMPONENT(LuckyCatSA)

class NutcrackerSA : public SouvenirAnimation {
 public:
  Ref<AudioSource> marchingAudio;
  FIELDS(marchingAudio)

  void Plan(Timeline& time) override {
    marchingAudio->Play();
    time.ExtendTo(ClipLength());
  }
};
COMPONENT(NutcrackerSA)

class SkeletonSA : public SouvenirAnimation {
 public:
  Ref<SceneObject> wavingSkeleton, crumblingSkeleton, armSpinSkeleton;
  FIELDS(wavingSkeleton, crumblingSkeleton, armSpinSkeleton)

  void Plan(Timeline& time) override {
    const int variant = Random::Whole(0, 3);
    Variants()[variant]->SetActive(true);
    time.ExtendTo(ClipLength());
  }

  void ResetParts() override {
    for (const Ref<SceneObject>& variant : Variants()) variant->SetActive(false);
  }

 private:
  std::array<Ref<SceneObject>, 3> Variants() const { return {wavingSkeleton, crumblingSkeleton, armSpinSkeleton}; }
};
COMPONENT(SkeletonSA)

class StatueOfLibertySA : public SouvenirAnimation {
 public:
  Ref<AudioSource> flame;
  FIELDS(flame)

  void Plan(Timeline& time) override {
    time.Play(0.2f, flame);
    time.ExtendTo(3.5f);
  }
};
COMPONENT(StatueOfLibertySA)

// --- These play until the suitcase is closed

class LegoPersonSA : public SouvenirAnimation {
 public:
  void Plan(Timeline&) override {}
};
COMPONENT(LegoPersonSA)

class LlamaSA : public SouvenirAnimation {
 public:
  void Plan(Timeline&) override {}
};
COMPONENT(LlamaSA)

class AmbrithSA : public SouvenirAnimation {
 public:
  void Plan(Timeline&) override {}
};
COMPONENT(AmbrithSA)

class RoosterSA : public SouvenirAnimation {
 public:
  void Plan(Timeline&) override {}
};
COMPONENT(RoosterSA)

// Does nothing, so the souvenir can be picked up again immediately.
class NoAnimationSA : public SouvenirAnimation {
 public:
  void Plan(Timeline&) override {}

  void Animate() override { Stop(); }
  void Stop() override { mySouvenir->AnimationComplete(); }
};
COMPONENT(NoAnimationSA)
