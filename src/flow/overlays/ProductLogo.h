// The product's character: it blinks, talks, follows the finger with its eyes and gets hurt.
//
//   <use template="flow/ProductLogo" name="logo" size="240 240"/>
#pragma once

#include <vector>

#include "engine/drawing/graphics/Image.h"
#include "engine/tasks/Task.h"

class ProductLogo : public Component {
 public:
  bool eyesFollowPointer = true;
  bool isTalking = false;  // while set, the mouth moves
  Picture _default;        // the only face whose pupils are seen
  Picture angry, sad, hurt, blink;
  std::vector<Picture> talking;
  std::vector<Ref<SceneObject>> pupils;
  bool isHurt = false;

  void SetToHurt();
  Picture GetExpression(const Picture& face);
  void ShowPupils(bool show);

  void OnEnable() override;
  void Update() override;

  FIELDS(eyesFollowPointer, isTalking, _default, angry, sad, hurt, blink, talking, pupils)
  ACTIONS(SetToHurt)

 private:
  Routine hurting;
  int hurtsOfEpisode = 0;

  void Show(const Picture& face) { object->Get<Image>()->SetPicture(GetExpression(face)); }
  Routine Blink();
  Routine Talk();
  Routine Suffer();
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
