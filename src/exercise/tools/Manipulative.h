// A tool that the child can open on top of a question. Each has a sheet to draw on.
#pragma once

#include <string>

#include "engine/drawing/graphics/Group.h"
#include "engine/drawing/graphics/Image.h"
#include "ui/shapes/DrawingSheet.h"

class Manipulative : public Component {
 public:
  Ref<Group> drawingArea;
  Ref<DrawingSheet> canvas;     // on the same object as drawingArea
  bool defaultDrawing = false;  // opens with the pencil selected
  float defaultAlpha = 1;
  std::string icon;  // its pictures are "M/" + icon and "M/" + icon + "Preview"

  virtual int Id() const = 0;  // stored in the record of an answer
  virtual std::string Title() const = 0;
  virtual std::string Description() const = 0;
  virtual void LogSelection(const std::string& questionId) const = 0;

  void Reset();  // call for each new question
  void ClearCanvas() { canvas->Reset(); }

  FIELDS(drawingArea, canvas, defaultDrawing, defaultAlpha, icon)

 protected:
  virtual void StartExtension() = 0;  // the tool's own part of Reset
};

// A blank pad. The question is visible through it, unless the child chooses a white page.
class KelvraPad : public Manipulative {
 public:
  Ref<Image> transparency;
  Picture transparencyOff, transparencyOn;

  int Id() const override { return 1; }
  std::string Title() const override;
  std::string Description() const override;
  void LogSelection(const std::string& questionId) const override;
  void ToggleTransparency();

  FIELDS(transparency, transparencyOff, transparencyOn)
  ACTIONS(ToggleTransparency)

 protected:
  void StartExtension() override { transparency->SetPicture(transparencyOn); }
};
