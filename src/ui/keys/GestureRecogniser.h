// A pad on which the child writes a digit with a finger. One second after the last stroke, the digit is recognised and
// shown as the pad's text.
//
//   recogniser->LoadGestures();
//   recogniser->OnMatchedGesture.Add(this, [this](std::string digit, float confidence) { … });
//
// Copies of a pad share its samples.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/drawing/graphics/Line.h"
#include "engine/input/Pointer.h"
#include "engine/tasks/Task.h"
#include "ui/keys/PointCloud.h"

class GestureRecogniser : public Component,
                          public StartsDragsEarly,
                          public HandlesPointerDown,
                          public HandlesPointerUp,
                          public HandlesDrag,
                          public HandlesEndDrag,
                          public HandlesPointerEnter,
                          public HandlesPointerExit {
 public:
  Ref<Line> gestureLineRenderer;  // template for strokes; must be outside the pad, which destroys the lines inside it
  std::shared_ptr<std::vector<Gesture>> trainingSet = std::make_shared<std::vector<Gesture>>();
  std::vector<GesturePoint> points;
  bool limitedArea = true;  // a finger outside the pad draws nothing
  float minimumRequiredConfidenceScore = 0.9f;
  float recognitionDelay = 1;
  std::string expectedGesture;  // if empty, accepts any symbol; if not, reports others as "IncorrectSymbol"

  Event<std::string, float> OnMatchedGesture;  // the symbol and the confidence score
  Event<> OnUnmatchedGesture;
  Event<const PointerEvent&> OnInteractionStart, OnInteractionEnd;  // for each stroke, even if the device cancels it

  void LoadGestures();  // the packaged digits, and any files in the data folder
  void Reset();
  void RecogniseNow();  // reads the drawing immediately, instead of waiting for more strokes

  void OnPointerDown(const PointerEvent& event) override;
  void OnPointerUp(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;
  void OnPointerEnter(const PointerEvent& event) override { touchWithinTouchArea = true; }
  void OnPointerExit(const PointerEvent& event) override;

  FIELDS(gestureLineRenderer, limitedArea, minimumRequiredConfidenceScore, recognitionDelay, expectedGesture)
  ACTIONS(LoadGestures, Reset)

 private:
  Ref<Line> currentGestureLineRenderer;
  std::vector<Ref<Line>> linesOfStroke;  // more than one if the stroke has left the pad
  bool touchWithinTouchArea = false;
  // `strokeHasBegun` is true once the finger has moved. `wasRecognitionPending` is true if a drawing was waiting to be
  // read when the finger went down.
  bool strokeHasBegun = false, wasRecognitionPending = false;
  bool isRecognised = false;  // if true, the next stroke starts a new drawing
  int strokeId = -1;
  Routine recognition;

  void BeginStroke(const PointerEvent& event);
  void BeginLine();
  void AddPoint(Vec2 canvasPosition);
  void RemoveLines();
  void RemoveLastStroke();
  float MaxTapMovement() const;
  bool MayBeTap() const;
  void HandleAsTap();
  void ClearDrawing();
  Routine DelayRecognition();
  void Read();
  bool RemoveLeadingTap();
  void AcceptMatch(const GestureMatch& match);
};
