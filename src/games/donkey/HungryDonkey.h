// A counting game: the donkey asks for a number of carrots, the child drags bunches into its trough, and a rabbit
// nibbles at those in the soil. Every delay is a tween on or below the game's object, so that all of them pause
// together.
#pragma once

#include <vector>

#include "engine/animation/Emitter.h"
#include "engine/audio/AudioSource.h"
#include "engine/ui/View.h"
#include "games/shared/GameVisit.h"
#include "ui/DraggablePiece.h"
#include "ui/dialogs/ChoiceModal.h"

class HungryDonkey : public Component {
 public:
  static constexpr int highestLevel = 5, questionsPerLevel = 5;
  // A bunch's height in its plot, once it has grown and after it has sunk into the soil.
  static constexpr float grownHeight = 70, sunkHeight = -10;
  static constexpr float seedlingScale = 0.2f;
  static constexpr float sinkingTime = 1;  // also for rising again

  // A bunch of carrots. After the donkey has eaten it, the whole bunch is put back in the soil.
  struct Bunch {
    Ref<DraggablePiece> piece;  // null once the rabbit has eaten the whole bunch
    int carrots = 0;
  };

  Ref<AudioSource> carrotSpoken, carrotsSpoken, carrotsEating, eeyoreTooMuch, feedMe, naughtyRabbits, plantsGrowing,
      rabbitEatingCarrots, rabbitSqueak, starEarned, wellDone, heeHaw;
  std::vector<Ref<AudioSource>> numbers;  // starting with 1
  Picture rabbitForwards, rabbitRight;
  Ref<Image> rabbit;
  Ref<SceneObject> chewingDonkey, waitingDonkey, trough, carrotTemplates, soilGroup, audioContainer;
  Ref<DraggablePiece> wateringCan;
  Ref<Group> wateringCanShadow;
  Ref<Emitter> water;
  Ref<Text> questionLabel, troughLabel;
  Ref<ChoiceModal> quitModal;
  Ref<TargetGauge> starModal;
  Ref<View> intro;

  std::vector<Picture> carrotSprites;  // starting with one carrot
  std::vector<Bunch> bunches;          // indexed by plot
  std::vector<int> locations;          // the plots that still have a bunch
  bool carrotsEnabled = false;         // bunches may be dragged, and the rabbit may move
  int level = 1, questionNumber = 1, rabbitIndex = 0;
  int targetCarrots = 0, troughCarrots = 0;

  static int RandomTargetCarrots(int level, int questionNumber);

  void StartGame();
  void GenerateQuestion();
  void SetQuestionText();
  void AcceptCarrot(int plot);  // accepts the whole bunch
  void MoveRabbit();
  void CompleteQuestion(bool questionAnswered);
  void SetLevel(int newLevel);  // also saves the highest level so far
  void ConfirmQuit();
  void Resume();
  Task<void> Quit();

  void Awake() override;
  void LateUpdate() override;

  FIELDS(carrotSpoken, carrotsSpoken, carrotsEating, eeyoreTooMuch, feedMe, naughtyRabbits, plantsGrowing,
         rabbitEatingCarrots, rabbitSqueak, starEarned, wellDone, heeHaw, numbers, rabbitForwards, rabbitRight, rabbit,
         chewingDonkey, waitingDonkey, trough, carrotTemplates, soilGroup, audioContainer, wateringCan,
         wateringCanShadow, water, questionLabel, troughLabel, quitModal, starModal, intro)
  ACTIONS(StartGame, ConfirmQuit)

 private:
  GameVisit visit;
  std::vector<Ref<SceneObject>> plots;
  Tween rabbitMovements, request, complaint, pouring;
  bool isLeaving = false;

  void SpeakRequest();
  void Praise();
  void BlameRabbits();
  void AdvanceLevel();
  void ShowStar();
  std::vector<Ref<AudioSource>> Sounds() const;

  // --- The bunches and the rabbit (Carrots.cpp)
  void PlantBunches();
  void RemoveBunches();
  void PlantBunch(int plot, int carrots);
  void Drop(int plot);
  void RefuseBunch();
  void ReturnBunchToPlot(int plot);
  void SetBunchPicture(int plot, int carrots);
  void StartMeal(int plot);
  void EatCarrot(int plot, int carrotsLeft);
  void FinishEating();
  void HideRabbit();
  void PutRabbitInHole(int plot);
  void NibbleBunch(int plot);
  void SinkBunches();

  // --- WateringCan.cpp
  void SetUpWateringCan();
  void OfferWateringCan();
  void PourWater();
  void FinishWatering();
};
