#include "Wishes.h"

#include <fmt/format.h>

#include <algorithm>
#include <ranges>
#include <stdexcept>
#include <vector>

static std::string OnOneLine(std::string text) {
  std::ranges::replace_if(text, [](char letter) { return letter == '\n' || letter == '\t'; }, ' ');
  return text;
}

void Wishes::AddClip(const std::string& key, const std::string& spoken) {
  const std::string text = OnOneLine(spoken);
  const std::string& firstText = clips.emplace(key, text).first->second;
  if (firstText != text)
    throw std::runtime_error(fmt::format(R"(the clip {} has two texts, "{}" and "{}")", key, firstText, text));
}

void Wishes::AddSecondKey(const std::string& kind, const std::string& secondKey, const std::string& key) {
  const std::string& firstKey = secondKeys.emplace(std::pair(kind, secondKey), key).first->second;
  if (firstKey != key)
    throw std::runtime_error(fmt::format("the {} {} stands for both {} and {}", kind, secondKey, firstKey, key));
}

std::string Wishes::Text() const {
  std::string text;
  for (auto& [key, spoken] : clips) text += fmt::format("say\t{}\t{}\n", key, spoken);
  for (auto& [name, place] : pictures) text += fmt::format("use\t{}\t{}\n", name, OnOneLine(place));
  for (auto& [second, key] : secondKeys) text += fmt::format("{}\t{}\t{}\n", second.first, second.second, key);
  return text;
}

void Wishes::Read(std::string_view text) {
  for (auto line : std::views::split(text, '\n')) {
    std::vector<std::string> fields;
    for (auto field : std::views::split(line, '\t')) fields.emplace_back(std::string_view(field));
    if (fields.size() != 3) continue;  // the empty line at the end

    const std::string& verb = fields[0];
    if (verb == "say") AddClip(fields[1], fields[2]);
    else if (verb == "use") pictures.emplace(fields[1], fields[2]);
    else AddSecondKey(/*kind=*/verb, fields[1], fields[2]);
  }
}
