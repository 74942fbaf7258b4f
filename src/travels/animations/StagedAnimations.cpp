// Souvenirs with several parts that act out a little scene on the spot.
#include "engine/animation/PictureSequence.h"
#include "engine/drawing/graphics/Group.h"
#include "engine/text/Text.h"
#include "travels/animations/SouvenirAnimation.h"

// The tower assembles itself.
class BurjKhalifaSA : public SouvenirAnimation {
 public:
  std::vector<Ref<Image>> parts;
  FIELDS(parts)

  void Plan(Timeline& time) override {
    for (size_t i = 0; i < Count(); ++i) {
      const float from = 0.1f * i;
      const float to = from + 0.5f;
      time.Move(from, to, *parts[i]->object, pieces[i].end);
      time.TurnThrough(from, to, *parts[i]->object, 0);
      time.Fade(from, to, *parts[i], 1);
    }
  }

  void ResetParts() override {
    for (size_t i = 0; i < Count(); ++i) {
      parts[i]->object->SetLocalPosition(pieces[i].start);
      parts[i]->object->SetRotation(pieces[i].startAngle);
      parts[i]->SetOpacity(0);
    }
  }

  void Awake() override { ResetParts(); }

 private:
  struct Piece {
    Vec2 start;
    float startAngle;
    Vec2 end;
  };
  static constexpr Piece pieces[] = {{{-161, -132}, 500, {-31, -130.8f}},  {{150, -54}, -400, {-7.7f, -107.4f}},
                                     {{-209, -63}, 400, {-29.9f, -86.8f}}, {{-185, 11}, -400, {-28.2f, -31.4f}},
                                     {{68, 18}, 400, {-12.8f, -30.6f}},    {{-120, 30}, 300, {-28.9f, -3.9f}},
                                     {{-107, 124}, 400, {-29.4f, 68.6f}}};
  size_t Count() const { return std::min(parts.size(), std::size(pieces)); }
};
COMPONENT(BurjKhalifaSA)

// The egg cracks, and a chick looks out.
class EggSA : public SouvenirAnimation {
 public:
  Ref<SceneObject> egg, lid;
  std::vector<Ref<SceneObject>> cracks;
  Ref<PictureSequence> chick;
  Ref<AudioSource> crackAudio, chickChirping;
  FIELDS(egg, lid, cracks, chick, crackAudio, chickChirping)

  void Plan(Timeline& time) override {
    constexpr float secondsPerCrack = 0.95f;
    chick->SetEnabled(false);
    for (size_t i = 0; i < cracks.size(); ++i) AddCrack(time, secondsPerCrack * i, i);

    const float hatching = secondsPerCrack * cracks.size();
    const float y = lid->LocalPosition().y;
    time.At(hatching, [this] {
      ShowOnlyCrack(cracks.size());
      chick->SetEnabled(true);
      chickChirping->Play();
    });
    time.Y(hatching, hatching + 0.6f, *lid, y + 140);
    time.Y(hatching + 3.05f, hatching + 3.65f, *lid, y);
  }

  void ResetParts() override { egg->SetRotation(0); }

 private:
  // The egg jolts from side to side, and gets the next crack.
  void AddCrack(Timeline& time, float from, size_t index) {
    for (int jolt = 0; jolt < 4; ++jolt) {
      const float angle = jolt % 2 == 0 ? 10 : -10;
      time.At(from + 0.15f * jolt, [=, this] { egg->SetRotation(angle); });
    }
    time.Play(from + 0.3f, crackAudio);
    time.At(from + 0.45f, [=, this] { ShowOnlyCrack(index); });
  }

  void ShowOnlyCrack(size_t shown) {
    for (size_t i = 0; i < cracks.size(); ++i) cracks[i]->SetActive(i == shown);
  }
};
COMPONENT(EggSA)

// The amulet's two eyes blink in turn.
class EyeAmuletSA : public SouvenirAnimation {
 public:
  Ref<SceneObject> topEye, bottomEye;
  FIELDS(topEye, bottomEye)

  void Plan(Timeline& time) override {
    Group& amulet = *object->Get<Group>();
    amulet.SetOpacity(1);
    topEye->SetActive(false);
    bottomEye->SetActive(false);
    for (int blink = 0; blink < 4; ++blink) {
      const bool isTopEye = blink % 2 == 0;
      time.Show(0.5f + 0.7f * blink, topEye, isTopEye);
      time.Show(0.5f + 0.7f * blink, bottomEye, !isTopEye);
    }
    time.Show(3.3f, topEye);

    // Fade back into the souvenir's own picture.
    time.At(3.7f, [this] { mySouvenir->picture->SetEnabled(true); });
    time.Fade(3.7f, 4.2f, amulet, 0);
  }
};
COMPONENT(EyeAmuletSA)

// The dolls hop out of each other, and pack themselves away again.
class RussianDollsSA : public SouvenirAnimation {
 public:
  Ref<Image> largeDollTop, largeDollBottom, mediumDollTop, mediumDollBottom, smallDoll;
  FIELDS(largeDollTop, largeDollBottom, mediumDollTop, mediumDollBottom, smallDoll)

  void Plan(Timeline& time) override {
    SceneObject& small = *smallDoll->object;
    const Vec2 smallStart = small.LocalPosition();
    small.SetActive(false);
    BringToFront(*largeDollTop, *largeDollBottom);

    // The large doll opens, the medium one hops out, and the large one closes.
    time.Turn(0, 0.6f, *largeDollTop->object, 90);
    for (const Ref<Image>& half : {mediumDollTop, mediumDollBottom}) {
      const Vec2 start = half->object->LocalPosition();
      time.X(0.6f, 1.8f, *half->object, start.x + 160, Ease::Linear);
      time.Y(0.6f, 1.2f, *half->object, start.y + 60, Ease::OutSine);
      time.Y(1.2f, 1.8f, *half->object, start.y, Ease::InSine);
    }
    time.At(1.8f, [=, this] {
      BringToFront(*mediumDollTop, *mediumDollBottom);
      smallDoll->object->SetLocalPosition({mediumDollBottom->object->LocalPosition().x, smallStart.y});
      smallDoll->object->SetActive(true);
    });
    time.Turn(1.8f, 2.4f, *largeDollTop->object, 0);

    // The small doll hops out of the medium one in the same way.
    time.Turn(2.4f, 3, *mediumDollTop->object, 90);
    time.X(3, 4.2f, small, smallStart.x + 280, Ease::Linear);
    time.Y(3, 3.6f, small, smallStart.y + 45, Ease::OutSine);
    time.Y(3.6f, 4.2f, small, smallStart.y - 20, Ease::InSine);
    time.Turn(4.2f, 4.8f, *mediumDollTop->object, 0);

    // Both slide back behind the large doll.
    time.At(4.8f, [this] { BringToFront(*largeDollTop, *largeDollBottom); });
    for (auto [doll, x] : {std::pair(smallDoll, 0.f), {mediumDollTop, -41.5f}, {mediumDollBottom, -2.5f}}) {
      time.X(4.8f, 5.4f, *doll->object, x);
      time.Fade(4.8f, 5.4f, *doll, 0);
    }
  }

  void ResetParts() override {
    for (const Ref<Image>& doll : {smallDoll, mediumDollTop, mediumDollBottom}) doll->SetOpacity(1);
    smallDoll->object->SetLocalPosition(smallDoll->object->LocalPosition() + Vec2(0, 20));
  }

 private:
  static void BringToFront(Image& top, Image& bottom) {
    top.object->SetAsLastSibling();
    bottom.object->SetAsLastSibling();
  }
};
COMPONENT(RussianDollsSA)

// The sloth just goes on sleeping.
class SlothSA : public SouvenirAnimation {
 public:
  Ref<SceneObject> zs;
  FIELDS(zs)

  void Plan(Timeline& time) override {
    for (const Ref<SceneObject>& letter : zs->Children()) {
      Text& text = *letter->Get<Text>();
      letter->SetRotation(0);
      letter->SetLocalPosition({});
      letter->SetScale(0);
      text.SetOpacity(1);

      // Each letter rises and grows, and sways from side to side while it fades.
      const float from = 0.6f * letter->SiblingIndex();
      time.Y(from, from + 2, *letter, 200, Ease::Linear);
      time.Scale(from, from + 2, *letter, 1, Ease::OutSine);
      time.Fade(from, from + 1.6f, text, 0, Ease::InCirc);
      for (auto [after, x] : {std::pair(0.f, 35.f), {0.3f, -65.f}, {0.6f, 17.f}, {0.9f, -120.f}})
        time.X(from + after, from + after + 0.5f, *letter, x, Ease::InOutSine);
    }
  }
};
COMPONENT(SlothSA)

// The hat lifts and the maracas shake.
class SombreroSA : public SouvenirAnimation {
 public:
  Ref<AudioSource> maracaShake1, maracaShake2;
  Ref<SceneObject> sombrero, maraca1, maraca2;
  FIELDS(maracaShake1, maracaShake2, sombrero, maraca1, maraca2)

  void Plan(Timeline& time) override {
    Lift(time, *sombrero, {13, 50}, 7);
    Lift(time, *maraca1, {-120, 20}, 100);
    Lift(time, *maraca2, {40, 10}, 20);
    time.Add(0.6f, Tweens::RotateTo(*maraca1, 90, 0.2f).Loop(6));
    time.Add(0.6f, Tweens::RotateTo(*maraca2, 10, 0.2f).Loop(6));
    for (int shake = 1; shake <= 6; ++shake) {
      const float end = 0.6f + 0.2f * shake;
      time.Play(end, maracaShake1);
      time.Play(end, maracaShake2);
    }
  }

 private:
  // Lifts the part, and puts it back after 1.8 seconds, when the maracas have stopped shaking.
  static void Lift(Timeline& time, SceneObject& part, Vec2 offset, float degrees) {
    const Vec2 start = part.LocalPosition();
    time.Move(0, 0.6f, part, start + offset);
    time.Turn(0, 0.6f, part, degrees);
    time.Move(1.8f, 2.4f, part, start);
    time.Turn(1.8f, 2.4f, part, 0);
  }
};
COMPONENT(SombreroSA)
