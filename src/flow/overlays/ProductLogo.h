// The product's character. It blinks, talks, follows the pointer with its eyes, and looks hurt if it's poked.
//
//   <use template="flow/ProductLogo" name="character" scale="0.8"/>   <!-- it is 400 by 400 -->
//   ProductLogo::AnimateTalking();                                        // moves the mouths of all visible characters
#pragma once

#include <string>
#include <vector>

#include "engine/audio/AudioSource.h"
#include "engine/drawing/graphics/Image.h"
#include "engine/tasks/Task.h"

class ProductLogo : public Component {
 public:
  struct Character {
    std::string name;  // the folder of its pictures
    Vec2 facePosition;
    float faceScale = 1;
    RECORD(name, facePosition, faceScale)
  };
  std::vector<Character> characters;  // in the order of the products

  Ref<Image> face;  // separate from the body, so that a blink only redraws the face
  std::vector<Ref<SceneObject>> pupils;
  bool eyesFollowPointer = true;
  bool isTalking = false;  // while set, the mouth moves
  bool isCheering = false;
  bool isHurt = false;
  Picture _default;  // the only face with visible pupils
  Picture angry, sad, hurt, blink;
  std::vector<Picture> talking;

  void SetCharacter(int productId);  // only needed for another product's character
  void SetCheering(bool cheers);     // makes it laugh instead of blink
  void SetToHurt();
  Picture GetExpression(const Picture& expression);  // returns it, and also shows the pupils or hides them
  void ShowPupils(bool show);

  // Call these when a speech bubble shows new text, or when text is read aloud.
  static void AnimateTalking();
  static void AnimateTalkingWith(const Ref<AudioSource>& voice);

  void Awake() override;
  void OnEnable() override;
  void Update() override;

  FIELDS(characters, face, pupils, eyesFollowPointer, isTalking, isCheering)
  ACTIONS(SetToHurt)

 private:
  std::string name;
  Routine hurting, speaking;
  int recentHurtCount = 0;
  double talkingEndsAt = 0;  // the time at which the mouth stops moving for new text

  void LoadFaces();
  void Show(const Picture& expression) { face->SetPicture(GetExpression(expression)); }
  void StopHurtAnimation();
  void StartTalking(const Ref<AudioSource>& voice);
  Routine Blink();
  Routine Talk();
  Routine PlayHurtAnimation();
  Routine TalkUntilFinished(Ref<AudioSource> voice);
};

// Shows this build's product's character, and hides the other three. `logos` are in the order of the products.
class ProductLogoSelect : public Component {
 public:
  std::vector<Ref<ProductLogo>> logos;
  void Start() override;
  FIELDS(logos)
};

// Sets an image to the picture for this build's product.
class ProductLogoSetter : public Component {
 public:
  std::vector<Picture> productLogos;
  void Start() override;
  FIELDS(productLogos)
};

// A button that loads the current scene again.
class ReloadApp : public Component {
 public:
  void reloadScene();
  ACTIONS(reloadScene)
};
