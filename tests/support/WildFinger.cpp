#include "support/WildFinger.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <functional>

#include "driver/ShownElements.h"
#include "engine/input/Pointer.h"
#include "engine/objects/Stage.h"
#include "engine/scenes/Scenes.h"
#include "engine/values/culture/Culture.h"
#include "engine/widgets/TextField.h"
#include "ui/adultcheck/PinModal.h"

// Only checks objects named "…Button", because backdrops and handles are buttons too, but don't look like any.
static void ExpectButtonHasListener(SceneObject& control) {
  const auto button = control.Get<Button>();
  if (button && button->onClick.Empty() && !control.Get<PointerEvents>() && control.name.ends_with("Button"))
    ADD_FAILURE() << control.Path() << " does nothing";
}

void WildFinger::Act(Hand& app, const Ref<SceneObject>& preferred) {
  auto isPreferred = [&](const Target& target) { return preferred && target.object->IsInSubtreeOf(*preferred); };
  for (int seconds = 0; seconds < 30; ++seconds) {
    std::vector<Target> targets = Targets();
    for (const Target& target : targets) ExpectButtonHasListener(*target.object);
    if (std::ranges::any_of(targets, isPreferred)) std::erase_if(targets, std::not_fn(isPreferred));
    if (!targets.empty()) return ActOnce(app, targets);
    app.Wait(1);
  }
  ADD_FAILURE() << "nothing takes a tap in " << Scenes::Active() << " after " << lastTouched;
}

bool WildFinger::HasTouched(const std::string& partOfPath) const {
  return std::ranges::any_of(everTouched, [&](const std::string& path) { return path.contains(partOfPath); });
}

// --- Where to tap

static std::optional<Vec2> FindTappablePoint(const ScreenCheck::ShownControl& control,
                                             const ScreenCheck::ShownElements& things) {
  for (size_t graphic : control.graphics) {
    const Rect box = ScreenCheck::Common(things.graphics[graphic].box, {0, 0, Stage::Size().x, Stage::Size().y});
    if (!things.graphics[graphic].catchesTouches || box.width <= 0 || box.height <= 0) continue;
    for (const Vec2 place : {box.Centre(), Lerp(box.Position(), box.Centre(), 0.1f)})
      if (const auto hit = Input::TopmostObjectAt(place); hit && hit->IsInSubtreeOf(*control.object)) return place;
    break;
  }
  return {};
}

// Returns the controls that a finger can really press, without those behind a dialog, or areas that only block touches.
std::vector<WildFinger::Target> WildFinger::Targets() {
  const ScreenCheck::ShownElements things = ScreenCheck::ListShownElements();
  std::vector<Target> targets;
  for (const ScreenCheck::ShownControl& control : things.controls) {
    if (const auto button = control.object->Get<Pressable>(); button && !button->IsInteractable()) continue;
    if (control.object->name == "touchStopper") continue;
    if (const auto place = FindTappablePoint(control, things)) targets.push_back({control.object, *place});
  }
  return targets;
}

Vec2 WildFinger::RandomPoint() {
  return {float(Below(size_t(Stage::Size().x))), float(Below(size_t(Stage::Size().y)))};
}

static std::string PathWithoutNumbers(const SceneObject& control) {
  std::string path = control.Path();
  std::erase_if(path, [](char sign) { return sign >= '0' && sign <= '9'; });
  return path;
}

static bool IsWayOut(const SceneObject& control) {
  const std::string name = Culture::Invariant().Lower(control.name);
  return std::ranges::any_of(std::array{"close", "back", "exit", "home", "quit", "leave", "mainmenu"},
                             [&](const char* word) { return name.contains(word); });
}

// Taps on neighbouring controls count a little, too, or one long list would get all the taps.
int WildFinger::TouchScore(const SceneObject& control) {
  const std::string path = PathWithoutNumbers(control);
  auto count = [](const std::map<std::string, int>& counts, const std::string& key) {
    return counts.contains(key) ? counts.at(key) : 0;
  };
  int wear = 40 * (IsWayOut(control) ? 2 * count(touches, path) + 1 : count(touches, path));
  for (size_t end = path.find('/'); end != path.npos; end = path.find('/', end + 1))
    wear += count(touchesBelow, path.substr(0, end));
  return wear;
}

Vec2 WildFinger::Choose(const std::vector<Target>& targets) {
  if (Below(12) == 0) return RandomPoint();
  const Target* chosen = &targets[Below(targets.size())];
  for (int draws = Below(3) == 0 ? 1 : 12; draws > 0; --draws)
    if (const Target& next = targets[Below(targets.size())]; TouchScore(*next.object) < TouchScore(*chosen->object))
      chosen = &next;
  ++touches[lastTouched = PathWithoutNumbers(*chosen->object)];
  everTouched.insert(lastTouched);
  for (size_t end = lastTouched.find('/'); end != lastTouched.npos; end = lastTouched.find('/', end + 1))
    ++touchesBelow[lastTouched.substr(0, end)];
  return chosen->place;
}

// --- What to do

void WildFinger::ActOnce(Hand& app, const std::vector<Target>& targets) {
  if (Below(2) == 0 && (PassAdultCheck(app, targets) || FillInForm(app, targets))) return;
  const Vec2 place = Choose(targets);
  switch (Below(20)) {
    case 0:
    case 1: app.Drag(place, Choose(targets)); break;
    case 2: app.Drag(place, RandomPoint()); break;
    case 3:
      app.Tap(place);
      app.Type(std::array{"a", "e", "5", "70", " ", ".", "é<b>", "🐱"}[Below(8)]);
      break;
    case 4:
      app.Tap(place);
      app.PressKey(std::array{Key::Return, Key::Escape, Key::Tab, Key::Backspace}[Below(4)]);
      break;
    case 5:
    case 6: app.Tap(place); [[fallthrough]];  // a double tap
    default: app.Tap(place);
  }
  app.Wait(Below(4) == 0 ? 0.05 : 0.5);
}

bool WildFinger::PassAdultCheck(Hand& app, const std::vector<Target>& targets) {
  auto pass = [&](auto dialog, const std::string& code) {
    const Vec2 confirm = dialog->primaryButton->object->Position();
    dialog->boxes->BeginTyping();
    app.Type(code);
    app.Tap(confirm);
    app.Wait(1.5);
    return true;
  };
  if (const auto gate = targets.back().object->GetInParents<ParentalGate>()) return pass(gate, gate->correctCode);
  if (const auto modal = targets.back().object->GetInParents<PinModal>()) return pass(modal, pin);
  return false;
}

bool WildFinger::FillInForm(Hand& app, const std::vector<Target>& targets) {
  for (const Target& target : targets) {
    const auto field = target.object->Get<TextField>();
    if (!field) continue;
    const std::string path = Culture::Invariant().Lower(target.object->Path());
    const auto entry = std::ranges::find_if(entries, [&](const auto& one) { return path.contains(one.first); });
    if (entry == entries.end() ||
        Culture::Invariant().Lower(field->GetText()) == Culture::Invariant().Lower(entry->second))
      continue;
    field->BeginEditing();
    field->Select(0, int(field->GetText().size()));
    app.Type(entry->second);
    return true;
  }
  return false;
}
