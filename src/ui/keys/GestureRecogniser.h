// A pad on which a child writes one digit with a finger. A second after the last stroke the digit is read and shown in
// the pad's text.
//
//   recogniser->LoadGestures();
//   recogniser->OnMatchedGesture.Add(this, [this](std::string digit, float confidence) { … });
//
// Copies of a pad share the samples that it had loaded.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/drawing/graphics/Line.h"
#include "engine/input/Pointer.h"
#include "engine/tasks/Task.h"
#include "ui/keys/PointCloud.h"

class GestureRecogniser : public Component,
                          public IsWrittenOn,
                          public HandlesPointerDown,
                          public HandlesPointerUp,
                          public HandlesDrag,
                          public HandlesEndDrag,
                          public HandlesPointerEnter,
                          public HandlesPointerExit {
 public:
  Ref<Line> gestureLineRenderer;  // what a stroke looks like; outside the pad, which destroys the lines below it
  std::shared_ptr<std::vector<Gesture>> trainingSet = std::make_shared<std::vector<Gesture>>();
  std::vector<GesturePoint> points;
  bool limitedArea = true;  // a finger outside the pad draws nothing
  float minimumRequiredConfidenceScore = 0.9f;
  float recognitionDelay = 1;
  std::string expectedGesture;  // empty: any. Another one is reported as "IncorrectSymbol"

  Event<std::string, float> OnMatchedGesture;  // the sign and how sure it is
  Event<> OnUnmatchedGesture;
  Event<const PointerEvent&> OnInteractionStart, OnInteractionEnd;  // of a stroke, also of one that is taken back

  void LoadGestures();  // the packaged digits, and files in the data folder
  void Reset();
  void ReadNow();  // what still waits to be read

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
  std::vector<Ref<Line>> linesOfStroke;  // more than one when it has left the pad
  bool touchWithinTouchArea = false;
  bool strokeHasBegun = false, wasWaiting = false;  // since the finger went down
  bool isRead = false;                              // the next stroke begins a new drawing
  int strokeId = -1;
  Routine recognition;

  void BeginStroke(const PointerEvent& event);
  void BeginLine();
  void AddPoint(Vec2 canvasPosition);
  void RemoveLines();
  void DropStroke();
  float LongestSlide() const;
  bool MayBeTap() const;
  void TakeAsTap();
  void ForgetDrawing();
  Routine DelayRecognition();
  void Read();
  bool DropTap();
  void ShowSymbol(const GestureMatch& match);
};
