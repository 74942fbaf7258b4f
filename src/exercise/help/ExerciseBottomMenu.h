// The drawer at the bottom of the question screen: tools, magnifier, reporting the question, and the way out. Its tab
// is tapped or dragged.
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
  // Takes the drags of the tab.
  class Tab : public Component, public HandlesDrag, public HandlesEndDrag {
   public:
    Ref<ExerciseBottomMenu> parent;
    void Start() override { parent = object->GetAbove<ExerciseBottomMenu>(); }
    void OnDrag(const PointerEvent& event) override;
    void OnEndDrag(const PointerEvent& event) override;
  };

  Ref<ExerciseManager> exerciseManager;
  Picture magnifyingOff, magnifyingOn;
  Ref<Button> toolsButton, exitToolsButton;
  Ref<Button> exitButton;  // leaves the exercise
  Ref<Button> skipButton;  // in its place: ends tricky questions early, with their results
  Ref<Button> magnifyingGlassButton, reportQuestionButton;
  Ref<Group> background;  // the dimmed backdrop, with a button
  Ref<Button> tab;        // with the children "Overlay" and "Close", for the closed and the open drawer
  Ref<ReportQuestion> reportQuestionModal;
  Ref<Toolbar> tools;
  Ref<AudioSource> menuSwipeIn, menuSwipeOut;

  void Initialise();  // the layout file has it open
  void Open(float time);
  void Close(float time, bool playAudio);
  void ShowMagnifierAs(bool isOn);  // on its switch
  bool IsOpen() const { return isOpen; }

  FIELDS(exerciseManager, magnifyingOff, magnifyingOn, toolsButton, exitToolsButton, exitButton, skipButton,
         magnifyingGlassButton, reportQuestionButton, background, tab, reportQuestionModal, tools, menuSwipeIn,
         menuSwipeOut)

 private:
  static constexpr float backdropOpacity = 0.85f;

  Vec2 openPosition, closePosition;  // from the lower edge, which moves when the window is resized
  float toolbarHeight = 0;
  Ref<SceneObject> tabOpen, tabClose;
  bool isOpen = false;
  bool magnifierIsOn = false;  // comes back when the tools are put away
  Tween moving, fading;

  void SwitchMagnifier();
  void OpenTools();
  void ToolsClosed();
  void AskForReport();
  void AskWhetherToQuit();
  void Drag(float pointerHeight);
  void EndDrag();
  void MoveTo(Vec2 position, float time);
  void FadeBackdrop(float opacity, float time);
};
