#include "questionstyles/counting/QSDDPV.h"

#include <stdexcept>

#include "core/colours/BrandColor.h"
#include "core/helpers/StringExtensions.h"
#include "engine/tasks/Waits.h"
#include "questionstyles/parts/AnswerBox.h"

namespace baseten {

constexpr float closeEnoughDistance = 400;
constexpr int maxCubesPerSet = 10, maxNumber = 1009;
constexpr std::array<float, 3> scaleOnPlatform = {1.8f, 2.41f, 3};
// The distances between neighbouring blocks, as drawn in the pictures.
constexpr Vec2 hundredsOffset(0, 46.5f), tensOffset(11.439f, -11.439f), onesOffset(46.965f, 0);
// The first ten and the first one are shifted to the lower left by this much.
constexpr Vec2 shiftOfTens(0.93f, 0), shiftOfOnes(209.25f, 0.93f);

static QuestionTheme BesideToolboxTheme(const Question&) { return {.textColor = BrandColor::Black, .rightInset = 420}; }

}  // namespace baseten

COMPONENT(BaseTenBlock)
QUESTION_STYLE(QSDDPV, {"ddpv", baseten::BesideToolboxTheme})

void QSDDPV::LoadQuestion(const Question& question) {
  correctAnswer = ParseInt(question.a);
  const bool canBeShown = correctAnswer >= 1 && correctAnswer <= baseten::maxNumber;
  if (!canBeShown) throw std::invalid_argument("the blocks cannot show this number");
  for (Type type : {Type::Ones, Type::Tens, Type::Hundreds}) {
    ListenToPointer(TemplateOf(type), PointerKind::BeginDrag, this, [this, type](const PointerEvent& event) {
      if (!IsInteractionEnabled()) return;
      const Ref<BaseTenBlock> cube = CreateNewCube(type);
      cube->object->SetPosition(event.pressPosition);  // so that the finger holds the block at its centre
      event.TransferGestureTo(cube->object);
    });
  }
  UpdateButtons();
}

SceneObject& QSDDPV::TemplateOf(Type type) const {
  if (type == Type::Ones) return *onesTemplate;
  if (type == Type::Tens) return *tensTemplate;
  return *hundredsTemplate;
}

Ref<BaseTenBlock> QSDDPV::CreateNewCube(Type type) {
  const Ref<SceneObject> copy = Duplicate(TemplateOf(type));
  copy->name = "block";
  copy->SetAsLastSibling();
  // Only the toolbox hands out new blocks when touched.
  copy->Get<PointerEvents>()->SetEnabled(false);
  copy->Find("TouchArea")->SetActive(false);

  const Ref<BaseTenBlock> cube = copy->Add<BaseTenBlock>();
  cube->cubeType = type;
  cube->home = copy->LocalPosition();
  cube->bringToFrontOnDrag = false;  // the blocks only look solid in the right drawing order
  cube->onBeginDrag = {this, [copy, type] {
                         Tweens::ScaleTo(*copy, baseten::scaleOnPlatform[type], 0.5f);
                         Tweens::FadeTo(*copy->Get<Graphic>(), 0.5f, 0.5f);
                       }};
  cube->onDrop = {this, [this, cube] { DropCube(cube); }};
  return cube;
}

// --- Where a block goes

void QSDDPV::DropCube(const Ref<BaseTenBlock>& cube) {
  const Ref<Graphic> image = cube->object->Get<Graphic>();
  Tweens::StopTweensOf(*image);
  Tweens::FadeTo(*image, 1, 0.5f);

  const float horizontalDistance = std::abs(cube->object->ConvertPointTo(*platform, {}).x);
  const bool isNearPlatform = horizontalDistance < baseten::closeEnoughDistance;
  const bool hasPlace = cube->platformPosition || HasRoomFor(cube->cubeType);
  if (isNearPlatform && hasPlace) MoveCubeToPlatform(cube);
  else MoveCubeToToolbox(cube);
  UpdateButtons();
}

// There's always room for nine blocks of a kind, and sometimes for a tenth.
bool QSDDPV::HasRoomFor(Type type) const {
  const int hundreds = Count(Type::Hundreds);
  const int tens = Count(Type::Tens);
  const int ones = Count(Type::Ones);
  if (hundreds > 9) return false;

  // Ten tens turn into a hundred, but ones in front of them would stay where they are.
  const bool canCompleteHundred = tens == 9 && ones == 0;
  // Nothing fits after the tenth hundred, so together with the ones, the largest number is 1009.
  const bool canCompleteThousand = tens == 0;
  if (type == Type::Tens) return tens < 9 || canCompleteHundred;
  if (type == Type::Hundreds) return hundreds < 9 || canCompleteThousand;
  return true;
}

// Ten ones turn into a ten, and ten tens into a hundred.
void QSDDPV::MoveCubeToPlatform(const Ref<BaseTenBlock>& cube) {
  const bool isAlreadyThere = cube->platformPosition.has_value();
  if (isAlreadyThere) {
    cube->FlyTo(*cube->platformPosition);
    return;
  }

  const Type type = cube->cubeType;
  if (type == Type::Ones) cube->object->SetAsFirstSibling();  // draws it behind the other single blocks
  platformBlocks[type].push_back(cube);
  MoveCubesToSlots();
  const bool isSetComplete = type != Type::Hundreds && Count(type) == baseten::maxCubesPerSet;
  if (isSetComplete) regrouping = Regroup(type);
}

void QSDDPV::MoveCubeToToolbox(const Ref<BaseTenBlock>& cube) {
  std::erase(platformBlocks[cube->cubeType], cube);
  Tweens::StopTweensOf(*cube->object);
  Tweens::ScaleTo(*cube->object, 1, 0.5f);
  cube->onLanded = {this, [cube] { Destroy(cube->object); }};
  cube->FlyHome();
  MoveCubesToSlots();
}

// Hundreds are stacked. Tens are on top of them, from back to front, and the ones are in a row in front of the tens.
Vec2 QSDDPV::CalculatePlatformPosition(Type type, int index) const {
  using namespace baseten;
  const Vec2 topOfHundreds = hundredsOffset * Count(Type::Hundreds);
  if (type == Type::Hundreds) return hundredsOffset * index;
  if (type == Type::Tens) return topOfHundreds + tensOffset * index - shiftOfTens;
  return topOfHundreds + tensOffset * Count(Type::Tens) + onesOffset * index - shiftOfOnes;
}

void QSDDPV::MoveCubesToSlots() {
  for (Type type : {Type::Ones, Type::Tens, Type::Hundreds}) {
    for (int i = 0; i < Count(type); ++i) {
      BaseTenBlock& cube = *platformBlocks[type][i];
      const Vec2 slot = cube.LocalPositionOf(*platform) + CalculatePlatformPosition(type, i);
      const bool isInSlot = cube.platformPosition && Distance(*cube.platformPosition, slot) < 0.1f;
      if (isInSlot) continue;
      cube.platformPosition = slot;
      cube.FlyTo(slot);
    }
  }
}

// Replaces ten blocks with one of the next type. If there are then ten of that type, replaces them, too.
Routine QSDDPV::Regroup(Type type) {
  blocks->catchesTouches = false;
  for (; type != Type::Hundreds && Count(type) == baseten::maxCubesPerSet; type = Type(type + 1)) {
    co_await Seconds(0.5);
    Blink(type);
    co_await Seconds(1);
    DestroyCubes(type);
    AddToPlatform(Type(type + 1));
  }
  blocks->catchesTouches = true;
}

void QSDDPV::Blink(Type type) {
  for (const Ref<BaseTenBlock>& cube : platformBlocks[type])
    Tweens::FadeTo(*cube->object->Get<Graphic>(), 0.2f, 0.25f).Loop(4, /*pingPong=*/true);
}

// Adds a new block that is in its place from the start, unlike those that the child brings.
void QSDDPV::AddToPlatform(Type type) {
  const Ref<BaseTenBlock> cube = CreateNewCube(type);
  cube->platformPosition = cube->LocalPositionOf(*platform) + CalculatePlatformPosition(type, Count(type));
  cube->object->SetLocalPosition(*cube->platformPosition);
  cube->object->SetScale(baseten::scaleOnPlatform[type]);
  platformBlocks[type].push_back(cube);
}

void QSDDPV::DestroyCubes(Type type) {
  for (const Ref<BaseTenBlock>& cube : std::exchange(platformBlocks[type], {})) Destroy(cube->object);
}

// --- The buttons

void QSDDPV::UpdateButtons() {
  const bool hasBlocks = Count(Type::Hundreds) + Count(Type::Tens) + Count(Type::Ones) > 0;
  doneButton->SetInteractable(hasBlocks);
  resetButton->SetInteractable(hasBlocks);
}

void QSDDPV::ResetButtonPressed() {
  regrouping.Stop();
  blocks->catchesTouches = true;
  for (Type type : {Type::Hundreds, Type::Tens, Type::Ones}) DestroyCubes(type);
  UpdateButtons();
}

void QSDDPV::DoneButtonPressed() {
  const int number = 100 * Count(Type::Hundreds) + 10 * Count(Type::Tens) + Count(Type::Ones);
  SubmitAndShakeIfWrong(*this, number == correctAnswer, *doneButton->object);
}
