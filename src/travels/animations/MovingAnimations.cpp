// Souvenirs with a few moving parts.
#include "engine/values/Random.h"
#include "travels/animations/SouvenirAnimation.h"

static void FloatNote(Travels::Timeline& time, float from, Image& note, Vec2 destination) {
  time.Move(from, from + 2, *note.object, destination, Ease::Linear);
  time.Scale(from, from + 2, *note.object, 1, Ease::Linear);
  time.Fade(from, from + 2, note, 0, Ease::InCubic);
}

static void ResetNotes(const std::vector<Ref<Image>>& notes) {
  for (const Ref<Image>& note : notes) {
    note->object->SetLocalPosition({});
    note->object->SetScale(0.1f);
    note->SetOpacity(1);
  }
}

class BarranquillaCowSA : public SouvenirAnimation {
 public:
  Ref<SceneObject> head;
  FIELDS(head)

  void Plan(Timeline& time) override {
    constexpr Vec2 headStartPos(0, 33);
    head->SetRotation(0);
    head->SetLocalPosition(headStartPos);
    time.Y(0, 0.6f, *head, 140);
    time.TurnThrough(0.6f, 2.1f, *head, 360, Ease::Linear);
    time.Y(2.1f, 2.7f, *head, headStartPos.y);
  }
};
COMPONENT(BarranquillaCowSA)

class BuddhaSA : public SouvenirAnimation {
 public:
  Ref<SceneObject> head, hand;
  FIELDS(head, hand)

  void Plan(Timeline& time) override {
    hand->SetRotation(-29);
    time.Turn(0, 0.4f, *hand, 15, Ease::InSine);
    time.Turn(0, 0.4f, *head, -15, Ease::InSine);
    time.Swing(0.4f, *hand, -75, 4, 0.6f);
    time.Swing(0.4f, *head, 15, 4, 0.6f);
    time.Turn(2.8f, 3.1f, *hand, -29);
    time.Turn(2.8f, 3.2f, *head, 0);
  }
};
COMPONENT(BuddhaSA)

class CamelSA : public SouvenirAnimation {
 public:
  Ref<SceneObject> leftEar, rightEar, tail;
  FIELDS(leftEar, rightEar, tail)

  void Plan(Timeline& time) override {
    for (const Ref<SceneObject>& part : {leftEar, rightEar, tail}) part->SetRotation(0);
    for (auto [ear, side] : {std::pair(leftEar, 1.f), std::pair(rightEar, -1.f)}) {
      time.Turn(0, 0.1f, *ear, -10 * side, Ease::Linear);
      time.Swing(0.1f, *ear, 20 * side, 5, 0.25f);
      time.Turn(1.35f, 1.45f, *ear, 0, Ease::Linear);
    }
    time.Swing(0.1f, *tail, 25, 4, 0.3f);
  }
};
COMPONENT(CamelSA)

class CastanetsSA : public SouvenirAnimation {
 public:
  Ref<AudioSource> castanetAudio;
  Ref<SceneObject> frontCastanet;
  FIELDS(castanetAudio, frontCastanet)

  void Plan(Timeline& time) override {
    time.Turn(0, 0.6f, *frontCastanet, 35);
    time.Add(0.6f, Tweens::RotateTo(*frontCastanet, 40, 0.2f).With(Ease::Linear).Loop(4));
    for (float clack : {0.8f, 1.f, 1.2f, 1.4f}) time.Play(clack, castanetAudio);
    time.Turn(1.4f, 2, *frontCastanet, -18, Ease::InQuad);
  }
};
COMPONENT(CastanetsSA)

class CedarTreeSA : public SouvenirAnimation {
 public:
  Ref<SceneObject> tree;
  FIELDS(tree)

  void Plan(Timeline& time) override {
    tree->SetScale(0);
    time.Scale(0, 1, *tree, 1);
  }
};
COMPONENT(CedarTreeSA)

class DalaHorseSA : public SouvenirAnimation {
 public:
  Ref<Image> layerOne, layerTwo, layerThree;
  Color layerOneColourOne, layerOneColourTwo, layerOneColourThree, layerOneColourFour;
  Color layerTwoColourOne, layerTwoColourTwo, layerTwoColourThree, layerTwoColourFour;
  Color layerThreeColourOne, layerThreeColourTwo, layerThreeColourThree, layerThreeColourFour;
  FIELDS(layerOne, layerTwo, layerThree, layerOneColourOne, layerOneColourTwo, layerOneColourThree, layerOneColourFour,
         layerTwoColourOne, layerTwoColourTwo, layerTwoColourThree, layerTwoColourFour, layerThreeColourOne,
         layerThreeColourTwo, layerThreeColourThree, layerThreeColourFour)

  void Plan(Timeline& time) override {
    Repaint(time, *layerOne, {layerOneColourOne, layerOneColourTwo, layerOneColourThree, layerOneColourFour});
    Repaint(time, *layerTwo, {layerTwoColourOne, layerTwoColourTwo, layerTwoColourThree, layerTwoColourFour});
    Repaint(time, *layerThree, {layerThreeColourOne, layerThreeColourTwo, layerThreeColourThree, layerThreeColourFour});
    time.ExtendTo(4);
  }

 private:
  static void Repaint(Timeline& time, Image& layer, std::array<Color, 4> colours) {
    layer.SetColor(colours[0]);
    for (int second = 0; second < 4; ++second) {
      const Color nextColour = colours[(second + 1) % colours.size()];
      time.Add(second, Tweens::ColorTo(layer, nextColour, 0.5f).With(Ease::Linear));
    }
  }
};
COMPONENT(DalaHorseSA)

class GiantHeadSA : public SouvenirAnimation {
 public:
  Ref<AudioSource> giantHeadSinging;
  Ref<SceneObject> jaw;
  FIELDS(giantHeadSinging, jaw)

  void Plan(Timeline& time) override {
    const float y = jaw->LocalPosition().y;
    time.Y(0, 0.6f, *jaw, y - 23);
    time.Play(0.2f, giantHeadSinging);
    time.Y(1.7f, 2.3f, *jaw, y);
  }
};
COMPONENT(GiantHeadSA)

class HarpSA : public SouvenirAnimation {
 public:
  Ref<AudioSource> harpAudio;
  Ref<SceneObject> harp;
  std::vector<Ref<Image>> notes;
  FIELDS(harpAudio, harp, notes)

  void Plan(Timeline& time) override {
    time.Play(0, harpAudio);
    time.Swing(0, *harp, -20, 12, 0.5f);
    for (size_t i = 0; i < notes.size(); ++i) {
      const int x = Random::Whole(-40, 0);
      FloatNote(time, 0.65f * i, *notes[i], Vec2(x, 200));
    }
  }

  void ResetParts() override { ResetNotes(notes); }
};
COMPONENT(HarpSA)

class KoalaSA : public SouvenirAnimation {
 public:
  Ref<AudioSource> boomerangAudio;
  Ref<Image> boomerang;
  FIELDS(boomerangAudio, boomerang)

  void Plan(Timeline& time) override {
    SceneObject& wood = *boomerang->object;
    const Vec2 start = wood.LocalPosition();
    boomerang->SetOpacity(0);
    wood.SetRotation(0);
    time.Fade(0, 0.2f, *boomerang, 1);
    time.Play(0.2f, boomerangAudio);

    // It flies in a circle, and spins.
    time.X(0.2f, 0.8f, wood, start.x + 100, Ease::OutSine);
    time.X(0.8f, 2, wood, start.x - 100, Ease::InOutSine);
    time.X(2, 2.6f, wood, start.x, Ease::InSine);
    time.Y(0.2f, 1.4f, wood, start.y + 100, Ease::InOutSine);
    time.Y(1.4f, 2.6f, wood, start.y, Ease::InOutSine);
    time.TurnThrough(0.2f, 2.6f, wood, -3600, Ease::InOutQuad);

    time.Fade(2.6f, 2.8f, *boomerang, 0);
  }
};
COMPONENT(KoalaSA)

class LeaningTowerOfPisaSA : public SouvenirAnimation {
 public:
  Ref<AudioSource> towerCreaking;
  Ref<SceneObject> tower;
  FIELDS(towerCreaking, tower)

  void Plan(Timeline& time) override {
    time.Play(0, towerCreaking);
    time.Turn(0, 1.6f, *tower, 0, Ease::Linear);
  }

  void ResetParts() override { tower->SetRotation(6); }
};
COMPONENT(LeaningTowerOfPisaSA)

class LemurSA : public SouvenirAnimation {
 public:
  Ref<SceneObject> tail;
  FIELDS(tail)

  void Plan(Timeline& time) override {
    tail->SetRotation(0);
    time.Turn(0, 0.4f, *tail, -25, Ease::InSine);
    time.Swing(0.4f, *tail, 40, 5, 0.4f);
    time.Turn(2.4f, 2.8f, *tail, 0);
  }
};
COMPONENT(LemurSA)

class MapleSyrupSA : public SouvenirAnimation {
 public:
  Ref<AudioSource> dripAudio;
  Ref<SceneObject> bottle, lid, drip;
  FIELDS(dripAudio, bottle, lid, drip)

  void Plan(Timeline& time) override {
    const float y = lid->LocalPosition().y;
    time.Y(0, 0.4f, *lid, y + 40, Ease::Linear);
    time.Turn(0.4f, 1.3f, *bottle, 105, Ease::Linear);
    time.Show(1.3f, drip);
    time.Play(1.7f, dripAudio);
    time.Play(2.3f, dripAudio);
    time.Show(2.5f, drip, /*shown=*/false);
    time.Turn(2.5f, 3.4f, *bottle, 0, Ease::Linear);
    time.Y(3.4f, 3.8f, *lid, y, Ease::Linear);
  }

  void ResetParts() override { drip->SetActive(false); }
};
COMPONENT(MapleSyrupSA)

class MateSA : public SouvenirAnimation {
 public:
  Ref<SceneObject> straw;
  FIELDS(straw)

  void Plan(Timeline& time) override { time.Add(0, Tweens::RotateAboutYBy(*straw, 720, 3.2f).With(Ease::Linear)); }
};
COMPONENT(MateSA)

class PolandFigurineSA : public SouvenirAnimation {
 public:
  Ref<SceneObject> leftArm, rightArm, leftLeg, rightLeg;
  FIELDS(leftArm, rightArm, leftLeg, rightLeg)

  void Plan(Timeline& time) override {
    Pose(5, -5, 5, -5);
    for (int second = 0; second < 4; ++second) {
      time.At(second, [this] { Pose(5, -50, 30, -5); });
      time.At(second + 0.5f, [this] { Pose(50, -5, 5, -30); });
    }
  }

  void ResetParts() override { Pose(0, 0, 0, 0); }

 private:
  void Pose(float leftArmAngle, float rightArmAngle, float leftLegAngle, float rightLegAngle) {
    leftArm->SetRotation(leftArmAngle);
    rightArm->SetRotation(rightArmAngle);
    leftLeg->SetRotation(leftLegAngle);
    rightLeg->SetRotation(rightLegAngle);
  }
};
COMPONENT(PolandFigurineSA)

class PuffinSA : public SouvenirAnimation {
 public:
  Ref<SceneObject> wing;
  FIELDS(wing)

  void Plan(Timeline& time) override {
    wing->SetRotation(0);
    time.Turn(0, 0.4f, *wing, 20, Ease::InSine);
    time.Swing(0.4f, *wing, 45, 6, 0.3f);
    time.Turn(2.2f, 2.6f, *wing, 0);
  }
};
COMPONENT(PuffinSA)

class ReindeerSA : public SouvenirAnimation {
 public:
  Ref<SceneObject> reindeerHead;
  std::vector<Ref<SceneObject>> accessories;
  FIELDS(reindeerHead, accessories)

  void Plan(Timeline& time) override {
    time.Turn(0, 0.5f, *reindeerHead, 10, Ease::Linear);
    time.Swing(0.5f, *reindeerHead, -10, 4, 0.5f);
    time.Turn(2.5f, 3, *reindeerHead, 0, Ease::Linear);
    accessoryOriginalPositions.clear();
    for (const Ref<SceneObject>& accessory : accessories) {
      accessoryOriginalPositions.push_back(accessory->LocalPosition());
      time.Y(2, 3.5f, *accessory, -220);
    }
  }

  void ResetParts() override {
    for (size_t i = 0; i < accessoryOriginalPositions.size(); ++i)
      accessories[i]->SetLocalPosition(accessoryOriginalPositions[i]);
  }

 private:
  std::vector<Vec2> accessoryOriginalPositions;
};
COMPONENT(ReindeerSA)

class UduSA : public SouvenirAnimation {
 public:
  Ref<AudioSource> uduAudio;
  std::vector<Ref<Image>> notes;
  FIELDS(uduAudio, notes)

  void Plan(Timeline& time) override {
    time.Play(0, uduAudio);
    for (size_t i = 0; i < notes.size(); ++i) FloatNote(time, 2.f * i, *notes[i], {-62, 283});
  }

  void ResetParts() override { ResetNotes(notes); }
};
COMPONENT(UduSA)
