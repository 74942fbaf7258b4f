// What a part of the package leaves to others: clips to be spoken, pictures to be drawn, second keys.
#pragma once

#include <map>
#include <string>
#include <string_view>

struct Wishes {
  std::map<std::string, std::string> clips;                               // key → what is said
  std::map<std::string, std::string> pictures;                            // name → one place that uses it
  std::map<std::pair<std::string, std::string>, std::string> secondKeys;  // kind and second key → first key

  // These throw when a key is given two meanings.
  void AddClip(const std::string& key, const std::string& spoken);
  void AddSecondKey(const std::string& kind, const std::string& secondKey, const std::string& key);

  // Wishes are kept as text beside their part, which is not made again while its sources stay the same.
  std::string Text() const;
  void Read(std::string_view text);
};
