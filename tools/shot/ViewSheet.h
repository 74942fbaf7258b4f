// Puts several views of the app into one picture, two in a row.
#pragma once

#include <filesystem>
#include <vector>

#include "engine/drawing/pictures/Picture.h"
#include "shot/ShotHand.h"

class ViewSheet {
 public:
  ViewSheet(Application& app, std::filesystem::path file) : app(app), file(std::move(file)) {}

  void Add(const std::string& name);  // adds what the screen shows now, and prints what the screen check finds on it
  size_t Count() const { return views.size(); }
  void Save() const;

 private:
  Application& app;
  std::filesystem::path file;
  std::vector<Picture> views;
};
