// The product's character: it blinks, talks, follows the finger with its eyes, and is hurt by a poke.
//
//   <use template="flow/ProductLogo" name="character" scale="0.8"/>   <!-- it is 400 by 400 -->
//   ProductLogo::SayNewText();                                        // in all that are in view, the mouth moves
#pragma once

#include <string>
#include <vector>

#include "engine/audio/AudioSource.h"
#include "engine/drawing/graphics/Image.h"
#include "engine/tasks/Task.h"

class ProductLogo : public Component {
 public:
  struct Character {
    std::string name;  // its pictures' folder
    Vec2 faceAt;
    float faceScale = 1;
    RECORD(name, faceAt, faceScale)
  };
  std::vector<Character> characters;  // in the order of the products

  Ref<Image> face;  // apart from the body: a blink draws only this anew
  std::vector<Ref<SceneObject>> pupils;
  bool eyesFollowPointer = true;
  bool isTalking = false;  // while set, the mouth moves
  bool isCheering = false;
  bool isHurt = false;
  Picture _default;  // the only face whose pupils are seen
  Picture angry, sad, hurt, blink;
  std::vector<Picture> talking;

  void SetCharacter(int productId);  // without this, it is the product's own
  void SetCheering(bool cheers);     // it laughs where it would blink
  void SetToHurt();
  Picture GetExpression(const Picture& expression);
  void ShowPupils(bool show);

  // For a bubble that says something new, and for a text that is read aloud.
  static void SayNewText();
  static void SayWith(const Ref<AudioSource>& voice);

  void Awake() override;
  void OnEnable() override;
  void Update() override;

  FIELDS(characters, face, pupils, eyesFollowPointer, isTalking, isCheering)
  ACTIONS(SetToHurt)

 private:
  std::string name;
  Routine hurting, speaking;
  int hurtsOfEpisode = 0;
  double newTextEnds = 0;  // when the mouth has moved long enough for it

  void LoadFaces();
  void Show(const Picture& expression) { face->SetPicture(GetExpression(expression)); }
  void EndHurt();
  void Say(const Ref<AudioSource>& voice);
  Routine Blink();
  Routine Talk();
  Routine Suffer();
  Routine Speak(Ref<AudioSource> voice);
};

// Shows the logo of the build's product, of four in the order of the products.
class ProductLogoSelect : public Component {
 public:
  std::vector<Ref<ProductLogo>> logos;
  void Start() override;
  FIELDS(logos)
};

// The same for a single image.
class ProductLogoSetter : public Component {
 public:
  std::vector<Picture> productLogos;
  void Start() override;
  FIELDS(productLogos)
};

// A button that loads the present scene again.
class ReloadApp : public Component {
 public:
  void reloadScene();
  ACTIONS(reloadScene)
};
