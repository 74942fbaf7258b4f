// The two mazes.
#pragma once

#include "questionstyles/puzzles/MazeStyle.h"

// Texts: `a` names the path, "R1" to "R8". `b` has the six contents along it, `c` six others, parted by bars.
class QSMaze : public MazeStyle {
 public:
  void LoadQuestion(const Question& questionData) override;
};

// The letters of `question`, six to eight, lie along a path that is new each time.
class QSMazeSpell : public MazeStyle {
 public:
  void LoadQuestion(const Question& questionData) override;
};
