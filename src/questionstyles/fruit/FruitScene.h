// The scene of the three fruit styles: a tree, baskets, and fruit that the child drags between them. It also has the
// answer buttons for the second part of a question, which start below the scene's bottom edge.
#pragma once

#include <string>
#include <vector>

#include "questionstyles/QTemplate.h"
#include "questionstyles/QuestionStyle.h"
#include "questionstyles/parts/AnswerPanel.h"
#include "ui/DraggablePiece.h"

class DDFruit : public DraggablePiece {
 public:
  static constexpr int onTree = -1;
  int basket = onTree;  // the basket it was dropped into, even if it rolls away later, or `onTree`

  bool IsOnTree() const { return basket == onTree; }
};

class FruitScene : public Component {
 public:
  Ref<SceneObject> tree;
  Ref<SceneObject> ground;  // baskets, fruit and grass, which rise together
  Ref<SceneObject> basketBacks, fruitLayer, basketFronts;
  Ref<AnswerPanel> mcOptions;
  Ref<SceneObject> secondPartBanner, secondPartLabel;
  Ref<ExerciseSpeaker> secondPartSpeaker;

  Callback<> onDrop, onLanded;  // called each time a fruit is dropped or lands

  // `field` is the number and the picture of the fruit: "5|#DDAPPLE". Throws if there's no fruit, or no room for that
  // many baskets.
  void Load(const std::string& field, int numBaskets);
  void PlaceFruitInBasket(int count);
  int FruitCount() const { return int(fruit.size()); }
  int FruitCountIn(int basket) const;  // also takes DDFruit::onTree

  struct Scenery {
    float treeScale, basketScale, grassRise, optionsRise;
  };
  void PrepareSecondPart(const Question& question, Callback<bool> onAnswer);
  void ShowSecondPart(const Scenery& scenery);  // only the first call has an effect
  void PlaySecondPartAudio();
  void AttachFruitToBaskets();  // makes fruit in baskets stop falling, and shrink with its basket

  FIELDS(tree, ground, basketBacks, fruitLayer, basketFronts, mcOptions, secondPartBanner, secondPartLabel,
         secondPartSpeaker)
  ACTIONS(PlaySecondPartAudio)

 private:
  std::vector<Ref<DDFruit>> fruit;
  int baskets = 0;
  QTemplate::SecondPart secondPart;
  bool isInSecondPart = false;

  void SetUpBaskets();
  void AddFruit(SceneObject& slot, const std::string& picture);
  void StartInBasket(int index);
  void SetHeld(DDFruit& piece, bool isHeld);
  void Drop(DDFruit& piece);
  int BasketNear(Vec2 position) const;
  void MoveToBasketOrHome(DDFruit& piece);
  void OnFruitLanded(DDFruit& piece);
  void DisableDragging();
  void AttachToTree(DDFruit& piece);
  void AskSecondPart();
  void MakeRoomForAnswers(const Scenery& scenery);
  Vec2 BasketOpening(int basket) const;
  Ref<QuestionScreen> ExerciseManager() const { return object->GetInParents<QuestionScreen>(); }
};
