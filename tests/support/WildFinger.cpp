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
  if (!button || !control.name.ends_with("Button")) return;
  const bool hasListener = !button->onClick.Empty() || control.Get<PointerEvents>();
  if (!hasListener) ADD_FAILURE() << control.Path() << " does nothing";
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

// Tries the middle and the corner of the first graphic that takes touches, because something may cover the middle.
static std::optional<Vec2> FindTappablePoint(const ScreenCheck::ShownControl& control,
                                             const ScreenCheck::ShownElements& shown) {
  const Rect window(0, 0, Stage::Size().x, Stage::Size().y);
  for (size_t index : control.graphics) {
    const ScreenCheck::ShownGraphic& graphic = shown.graphics[index];
    const Rect visible = IntersectionOf(graphic.box, window);
    const bool takesTouches = graphic.catchesTouches && visible.width > 0 && visible.height > 0;
    if (!takesTouches) continue;

    const Vec2 corner = Lerp(visible.Position(), visible.Centre(), 0.1f);
    for (const Vec2 point : {visible.Centre(), corner}) {
      const auto hit = Input::TopmostObjectAt(point);
      if (hit && hit->IsInSubtreeOf(*control.object)) return point;
    }
    return {};
  }
  return {};
}

// Returns the controls that a finger can really press, without those behind a dialog, or areas that only block touches.
std::vector<WildFinger::Target> WildFinger::Targets() {
  const ScreenCheck::ShownElements shown = ScreenCheck::ListShownElements();
  std::vector<Target> targets;
  for (const ScreenCheck::ShownControl& control : shown.controls) {
    const auto button = control.object->Get<Pressable>();
    const bool isDisabled = button && !button->IsInteractable();
    if (isDisabled || control.object->name == "touchStopper") continue;
    if (const auto point = FindTappablePoint(control, shown)) targets.push_back({control.object, *point});
  }
  return targets;
}

Vec2 WildFinger::RandomPoint() {
  return {float(Below(size_t(Stage::Size().x))), float(Below(size_t(Stage::Size().y)))};
}

static std::string PathWithoutNumbers(const SceneObject& control) {
  std::string path = control.Path();
  std::erase_if(path, [](char character) { return character >= '0' && character <= '9'; });
  return path;
}

// Returns "a" and "a/b" for "a/b/c".
static std::vector<std::string> AncestorPaths(const std::string& path) {
  std::vector<std::string> ancestors;
  for (size_t end = path.find('/'); end != path.npos; end = path.find('/', end + 1)) {
    ancestors.push_back(path.substr(0, end));
  }
  return ancestors;
}

static bool IsWayOut(const SceneObject& control) {
  const std::string name = Culture::Invariant().Lower(control.name);
  return std::ranges::any_of(std::array{"close", "back", "exit", "home", "quit", "leave", "mainmenu"},
                             [&](const char* word) { return name.contains(word); });
}

// Taps on neighbouring controls count a little, too, or one long list would get all the taps.
int WildFinger::TouchScore(const SceneObject& control) {
  const std::string path = PathWithoutNumbers(control);
  auto countOf = [](const std::map<std::string, int>& counts, const std::string& key) {
    return counts.contains(key) ? counts.at(key) : 0;
  };
  int ownTouches = countOf(touches, path);
  if (IsWayOut(control)) ownTouches = 2 * ownTouches + 1;

  int score = 40 * ownTouches;
  for (const std::string& ancestor : AncestorPaths(path)) score += countOf(touchesBelow, ancestor);
  return score;
}

void WildFinger::CountTouch(const SceneObject& control) {
  lastTouched = PathWithoutNumbers(control);
  ++touches[lastTouched];
  everTouched.insert(lastTouched);
  for (const std::string& ancestor : AncestorPaths(lastTouched)) ++touchesBelow[ancestor];
}

// Returns a random point now and then. Otherwise, draws some of the controls, and chooses the least touched of those.
Vec2 WildFinger::Choose(const std::vector<Target>& targets) {
  if (OneIn(12)) return RandomPoint();
  const Target* chosen = &targets[Below(targets.size())];
  const int draws = OneIn(3) ? 1 : 12;
  for (int draw = 0; draw < draws; ++draw) {
    const Target& candidate = targets[Below(targets.size())];
    const bool isLessTouched = TouchScore(*candidate.object) < TouchScore(*chosen->object);
    if (isLessTouched) chosen = &candidate;
  }
  CountTouch(*chosen->object);
  return chosen->place;
}

// --- What to do

void WildFinger::ActOnce(Hand& app, const std::vector<Target>& targets) {
  if (OneIn(2)) {
    bool hasEntered = PassAdultCheck(app, targets);
    if (!hasEntered) hasEntered = FillInForm(app, targets);
    if (hasEntered) return;
  }

  static constexpr std::array texts = {"a", "e", "5", "70", " ", ".", "é<b>", "🐱"};
  static constexpr std::array keys = {Key::Return, Key::Escape, Key::Tab, Key::Backspace};
  const Vec2 place = Choose(targets);
  switch (Below(20)) {
    case 0:
    case 1: app.Drag(place, Choose(targets)); break;
    case 2: app.Drag(place, RandomPoint()); break;
    case 3:
      app.Tap(place);
      app.Type(texts[Below(texts.size())]);
      break;
    case 4:
      app.Tap(place);
      app.PressKey(keys[Below(keys.size())]);
      break;
    case 5:
    case 6: app.Tap(place); [[fallthrough]];  // a double tap
    default: app.Tap(place);
  }
  const bool isHasty = OneIn(4);
  app.Wait(isHasty ? 0.05 : 0.5);
}

// Enters the right code if the topmost dialog asks for one. Returns false if it doesn't.
bool WildFinger::PassAdultCheck(Hand& app, const std::vector<Target>& targets) {
  auto enterCode = [&](auto dialog, const std::string& code) {
    const Vec2 confirmButton = dialog->primaryButton->object->Position();
    dialog->boxes->BeginTyping();
    app.Type(code);
    app.Tap(confirmButton);
    app.Wait(1.5);
  };
  const SceneObject& topmost = *targets.back().object;
  const auto gate = topmost.GetInParents<ParentalGate>();
  const auto pinModal = topmost.GetInParents<PinModal>();
  const bool asksForCode = gate || pinModal;  // the right code closes the dialog, which empties these references
  if (gate) enterCode(gate, gate->correctCode);
  else if (pinModal) enterCode(pinModal, pin);
  return asksForCode;
}

// Fills in the first field that has an entry and doesn't show it yet. Returns false if there's none.
bool WildFinger::FillInForm(Hand& app, const std::vector<Target>& targets) {
  auto lower = [](const std::string& text) { return Culture::Invariant().Lower(text); };
  for (const Target& target : targets) {
    const auto field = target.object->Get<TextField>();
    if (!field) continue;
    const std::string path = lower(target.object->Path());
    const auto entry = std::ranges::find_if(entries, [&](const auto& pair) { return path.contains(pair.first); });
    if (entry == entries.end()) continue;
    const bool isFilledIn = lower(field->GetText()) == lower(entry->second);
    if (isFilledIn) continue;

    field->BeginEditing();
    field->Select(0, int(field->GetText().size()));
    app.Type(entry->second);
    return true;
  }
  return false;
}
