// What a part of the package wants others to add: spoken clips, drawn pictures, and second keys for assets.
#pragma once

#include <map>
#include <string>
#include <string_view>

struct Wishes {
  std::map<std::string, std::string> clips;                               // key → what is said
  std::map<std::string, std::string> pictures;                            // name → one place that uses it
  std::map<std::pair<std::string, std::string>, std::string> secondKeys;  // kind and second key → first key

  // These throw if the key already has another meaning.
  void AddClip(const std::string& key, const std::string& spoken);
  void AddSecondKey(const std::string& kind, const std::string& secondKey, const std::string& key);

  // Wishes are saved as text with their part, because the part isn't made again until its sources change.
  std::string Text() const;
  void Read(std::string_view text);
};
