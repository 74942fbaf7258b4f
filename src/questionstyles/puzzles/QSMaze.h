// The two maze styles.
#pragma once

#include "questionstyles/puzzles/MazeStyle.h"

// Question fields: `a` is the name of the path, "R1" to "R8". `b` has the six contents along the path, and `c` six
// others, all separated by bars.
class QSMaze : public MazeStyle {
 public:
  void LoadQuestion(const Question& questionData) override;
};

// The path follows the letters of `question`, six to eight, and is different each time.
class QSMazeSpell : public MazeStyle {
 public:
  void LoadQuestion(const Question& questionData) override;
};
