// Taps, drags and types at random, also twice and during animations. It prefers what it has touched least, and ways
// out last, so it gets deeper than the first dialog. It fails the test on a screen where nothing takes a tap, and
// for a button that nobody listens to.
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

  // What no finger would hit on. Now and then it types that.
  std::string pin;
  std::map<std::string, std::string> entries;  // by a part of the field's path, in small letters

  // Once; below the preferred object, if something there takes a tap.
  void Act(Hand& app, const Ref<SceneObject>& preferred = {});
  void AvoidLastTouched() { touches[lastTouched] += 100; }
  void BeginAfresh() { touches.clear(), touchesBelow.clear(); }  // HasTouched still knows
  bool HasTouched(const std::string& partOfPath) const;

 private:
  struct Target {
    Ref<SceneObject> object;
    Vec2 place;
  };

  std::mt19937 chance;
  std::map<std::string, int> touches, touchesBelow;  // by path, without its numbers: the rows of a list count as one
  std::set<std::string> everTouched;
  std::string lastTouched;

  static std::vector<Target> Targets();
  int Below(size_t count) { return int(chance() % count); }
  Vec2 Anywhere();
  int Wear(const SceneObject& control);
  Vec2 Choose(const std::vector<Target>& targets);
  void ActOnce(Hand& app, const std::vector<Target>& targets);
  bool PassAdultCheck(Hand& app, const std::vector<Target>& targets);
  bool FillInForm(Hand& app, const std::vector<Target>& targets);
};
