// Does the steps of --do, and takes the pictures.
#pragma once

#include <functional>

#include "driver/Hand.h"

class ShotHand : public Hand {
 public:
  // Where the picture that is asked for by this name is written.
  using FileOfPicture = std::function<std::string(const std::string& name)>;
  ShotHand(Application& app, FileOfPicture fileOf) : app(app), fileOf(std::move(fileOf)) {}

  void Do(const std::string& steps);
  void Save(const std::string& name);  // and prints what the screen check finds

 protected:
  void RunFrame(double seconds) override { app.RunFrame(seconds); }
  void Complain(const std::string& what) override { throw std::runtime_error(what); }

 private:
  Application& app;
  FileOfPicture fileOf;

  void DoStep(const std::string& verb, const std::string& rest);
};
