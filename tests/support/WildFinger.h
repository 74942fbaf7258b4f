// Taps, drags and types at random, sometimes twice or during animations. It prefers the controls that it has touched
// least, and buttons that go back come last, so it gets deeper than the first dialog. It fails the test if nothing on a
// screen takes a tap, or if a button has no listener.
#pragma once

#include <map>
#include <random>
#include <set>
#include <string>
#include <vector>

#include "driver/Hand.h"

class WildFinger {
 public:
  explicit WildFinger(unsigned seed) : chance(seed) {}

  // The right PIN, and what to enter into certain fields. The finger types these now and then, because random typing
  // would never find them.
  std::string pin;
  std::map<std::string, std::string> entries;  // keys are parts of field paths, in lower case

  // Acts once, inside the preferred object if anything there takes a tap.
  void Act(Hand& app, const Ref<SceneObject>& preferred = {});
  void AvoidLastTouched() { touches[lastTouched] += 100; }
  void ResetTouchCounts() { touches.clear(), touchesBelow.clear(); }  // HasTouched still remembers earlier touches
  bool HasTouched(const std::string& partOfPath) const;

 private:
  struct Target {
    Ref<SceneObject> object;
    Vec2 place;
  };

  std::mt19937 chance;
  std::map<std::string, int> touches, touchesBelow;  // by path without numbers, so that all rows in a list count as one
  std::set<std::string> everTouched;
  std::string lastTouched;

  static std::vector<Target> Targets();
  int Below(size_t count) { return int(chance() % count); }
  bool OneIn(size_t count) { return Below(count) == 0; }
  Vec2 RandomPoint();
  int TouchScore(const SceneObject& control);
  void CountTouch(const SceneObject& control);
  Vec2 Choose(const std::vector<Target>& targets);
  void ActOnce(Hand& app, const std::vector<Target>& targets);
  bool PassAdultCheck(Hand& app, const std::vector<Target>& targets);
  bool FillInForm(Hand& app, const std::vector<Target>& targets);
};
