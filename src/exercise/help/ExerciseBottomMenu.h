// The drawer at the bottom of the question screen, with the tools, the magnifier, and buttons to report the question or
// to leave. The child taps or drags its tab.
#pragma once

#include "engine/audio/AudioSource.h"
#include "engine/drawing/graphics/Group.h"
#include "engine/drawing/graphics/Image.h"
#include "engine/input/Pointer.h"
#include "engine/tweens/Tween.h"
#include "engine/widgets/Button.h"
#include "exercise/help/ReportQuestion.h"
#include "exercise/tools/Toolbar.h"

class ExerciseManager;

class ExerciseBottomMenu : public Component {
 public:
  // Handles drags of the tab.
  class Tab : public Component, public HandlesDrag, public HandlesEndDrag {
   public:
    Ref<ExerciseBottomMenu> parent;
    void Start() override { parent = object->GetInParents<ExerciseBottomMenu>(); }
    void OnDrag(const PointerEvent& event) override;
    void OnEndDrag(const PointerEvent& event) override;
  };

  Ref<ExerciseManager> exerciseManager;
  Picture magnifyingOff, magnifyingOn;
  Ref<Button> toolsButton, exitToolsButton;
  Ref<Button> exitButton;  // leaves the exercise
  Ref<Button> skipButton;  // replaces exitButton once a tricky question is right; shows the results
  Ref<Button> magnifyingGlassButton, reportQuestionButton;
  Ref<Image> magnifyingGlassIcon;
  Ref<Group> background;  // the dimmed backdrop, which is also a button
  Ref<Button> tab;
  Ref<SceneObject> tabOpen, tabClose;  // the tab's pictures for the closed and the open drawer
  Ref<ReportQuestion> reportQuestionModal;
  Ref<Toolbar> tools;
  Ref<AudioSource> menuSwipeIn, menuSwipeOut;

  void Initialise();  // closes the drawer, which is open in the layout file
  void Open(float time);
  void Close(float time, bool playAudio);
  void SetMagnifierSwitch(bool isOn);  // doesn't change the magnifier itself
  bool IsOpen() const { return isOpen; }

  FIELDS(exerciseManager, magnifyingOff, magnifyingOn, toolsButton, exitToolsButton, exitButton, skipButton,
         magnifyingGlassButton, magnifyingGlassIcon, reportQuestionButton, background, tab, tabOpen, tabClose,
         reportQuestionModal, tools, menuSwipeIn, menuSwipeOut)

 private:
  static constexpr float backdropOpacity = 0.85f;
  static constexpr float slideTime = 0.1f;

  Vec2 openPosition, closePosition;  // from the bottom edge, which moves when the window is resized
  float toolbarHeight = 0;
  bool isOpen = false;
  bool magnifierIsOn = false;  // to restore it when the tools are closed
  Tween moving, fading;

  void ShowExitOrSkip();
  void SlideClosed() { Close(slideTime, /*playAudio=*/true); }
  void OnTabClicked();
  void ToggleMagnifier();
  void OpenTools();
  void OnToolsClosed();
  void OpenQuestionReport();
  void ShowAlreadyReportedPopup();
  void AskAdultToReport();
  void ConfirmQuit();
  void Drag(float pointerHeight);
  void OpenOrCloseAfterDrag();
  void MoveTo(Vec2 position, float time);
  void FadeBackdrop(float opacity, float time);
};
