#include "shot/ShotHand.h"

#include <fmt/core.h>

#include <cstdio>
#include <iterator>
#include <sstream>

#include "driver/ScreenCheck.h"
#include "engine/values/Chars.h"

static std::optional<Vec2> ReadPoint(const std::string& word) {
  Vec2 point;
  const int valuesRead = std::sscanf(word.c_str(), "%f,%f", &point.x, &point.y);
  if (valuesRead != 2) return {};
  return point;
}

static Hand::Target ReadTarget(const std::string& word) {
  if (auto point = ReadPoint(word)) return *point;
  return word;
}

void ShotHand::Do(const std::string& steps) {
  std::stringstream all(steps);
  for (std::string step; std::getline(all, step, ';');) {
    std::stringstream words(step);
    std::string verb;
    std::string rest;
    words >> verb;
    std::getline(words, rest);
    if (!verb.empty()) DoStep(verb, Chars::Trim(rest));
  }
}

void ShotHand::DoStep(const std::string& verb, const std::string& rest) {
  std::stringstream stream(rest);
  const std::vector<std::string> words(std::istream_iterator<std::string>(stream), {});
  std::vector<Target> targets;
  for (const std::string& word : words) targets.push_back(ReadTarget(word));

  const auto is = [&](const char* name, size_t wordCount) { return verb == name && words.size() == wordCount; };
  if (is("wait", 1)) Wait(std::stod(rest));
  else if (is("settle", 0)) Settle();
  else if (verb == "tap") Tap(ReadTarget(rest));
  else if (verb == "press") Press(ReadTarget(rest));
  else if (verb == "move") MoveTo(ReadTarget(rest));
  else if (is("release", 0)) Release();
  else if (is("drag", 2)) Drag(targets[0], targets[1]);
  else if (verb == "stroke") Stroke(targets);
  else if (is("throw", 2) && targets[1].canvas) Throw(targets[0], *targets[1].canvas);
  else if (is("pinch", 3)) Pinch(targets[0], std::stof(words[1]), std::stof(words[2]));
  else if (verb == "type") Type(rest);
  else if (verb == "key" && KeyFromName(rest) != Key::None) PressKey(KeyFromName(rest));
  else if (verb == "show" || verb == "hide") Find(rest)->SetActive(verb == "show");
  else if (verb == "picture") Save(rest);
  else throw std::runtime_error("there is no step \"" + verb + " " + rest + "\"");
}

void ShotHand::Save(const std::string& name) {
  const Window& window = app.GetWindow();
  for (const ScreenCheck::Finding& finding : ScreenCheck::Run())
    fmt::print("{} {}x{}  {}\n", name, window.PixelWidth(), window.PixelHeight(), finding.Line());
  std::fflush(stdout);
  const bool isSaved = app.GetSceneRenderer().SaveScreenshot(fileOf(name));
  if (!isSaved) throw std::runtime_error("could not write a picture to " + name);
}
