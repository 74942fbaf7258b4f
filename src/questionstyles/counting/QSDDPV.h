// The child builds a number from hundreds, tens and ones. Ten blocks of one kind turn into one of the next.
//
// Question fields: `a` is the number.
#pragma once

#include <array>
#include <vector>

#include "engine/drawing/graphics/Group.h"
#include "questionstyles/QuestionStyle.h"
#include "ui/DraggablePiece.h"
#include "ui/buttons/CTAButton.h"

// A one, a ten or a hundred. The functions below call each of them a cube.
class BaseTenBlock : public DraggablePiece {
 public:
  enum Type { Ones, Tens, Hundreds };
  Type cubeType = Ones;
  std::optional<Vec2> platformPosition;  // nullopt if the block isn't on the platform
};

class QSDDPV : public QuestionStyle {
 public:
  Ref<CTAButton> doneButton, resetButton;
  Ref<SceneObject> hundredsTemplate, tensTemplate, onesTemplate;  // each has its own parent, to which copies are added
  Ref<SceneObject> platform;
  Ref<Group> blocks;

  void LoadQuestion(const Question& questionData) override;
  void DoneButtonPressed();
  void ResetButtonPressed();

  FIELDS(doneButton, resetButton, hundredsTemplate, tensTemplate, onesTemplate, platform, blocks)
  ACTIONS(DoneButtonPressed, ResetButtonPressed)

 private:
  using Type = BaseTenBlock::Type;
  std::array<std::vector<Ref<BaseTenBlock>>, 3> platformBlocks;  // one list for each type, in the order of arrival
  int correctAnswer = 0;
  Routine regrouping;

  int Count(Type type) const { return int(platformBlocks[type].size()); }
  SceneObject& TemplateOf(Type type) const;
  Ref<BaseTenBlock> CreateNewCube(Type type);
  void DropCube(const Ref<BaseTenBlock>& cube);
  bool HasRoomFor(Type type) const;
  void MoveCubeToPlatform(const Ref<BaseTenBlock>& cube);
  void MoveCubeToToolbox(const Ref<BaseTenBlock>& cube);
  Vec2 CalculatePlatformPosition(Type type, int index) const;
  void MoveCubesToSlots();
  Routine Regroup(Type type);
  void Blink(Type type);
  void AddToPlatform(Type type);
  void DestroyCubes(Type type);
  void UpdateButtons();
};
