// Performs the steps of --do, and takes the pictures.
#pragma once

#include <functional>

#include "driver/Hand.h"

class ShotHand : public Hand {
 public:
  // Returns the file to write the picture with this name to.
  using FileOfPicture = std::function<std::string(const std::string& name)>;
  ShotHand(Application& app, FileOfPicture fileOf) : app(app), fileOf(std::move(fileOf)) {}

  void Do(const std::string& steps);
  void Save(const std::string& name);  // also prints what the screen check finds

 protected:
  void RunFrame(double seconds) override { app.RunFrame(seconds); }
  void ReportFailure(const std::string& what) override { throw std::runtime_error(what); }

 private:
  Application& app;
  FileOfPicture fileOf;

  void DoStep(const std::string& verb, const std::string& rest);
};
