// The child moves a handle to the right position on a scale.
//
// Question fields: a keyword in `question`, such as "#QUARTERS" or "#0TO10", selects the scale. `a` is the start, which
// may come with a picture for the handle, "0|#bee". `b` is the right position. `c` and `d` are shown at the two ends.
// Positions are in twelfths of the bar, 0 to 12. On a number line, they're the numbers of the ticks: 1 to 11, or 1, 3,
// 5 and so on if the keyword ends in "DIV5".
#pragma once

#include "engine/text/Text.h"
#include "questionstyles/QuestionStyle.h"
#include "questionstyles/parts/AnswerBox.h"
#include "questionstyles/parts/keys/KeypressDelay.h"
#include "ui/Slider.h"
#include "ui/buttons/CTAButton.h"

class QSSliding : public QuestionStyle {
 public:
  Ref<CTAButton> doneButton;
  Ref<SceneObject> compass, sliderLeft, sliderRight;
  std::vector<Ref<SceneObject>> sliderLayouts;  // one for each kind of scale; only the question's own is shown
  Ref<Image> sliderHandle, sliderLeftImage, sliderRightImage;
  Ref<Slider> slider;
  Ref<Text> numberLineLeftText, numberLineRightText, sliderLeftText, sliderRightText;
  Ref<AnswerBox> answerBox;

  void LoadQuestion(const Question& questionData) override;
  void CheckAnswer();
  void OnDrag() { slider->SetWholeSteps(false); }
  void OnEndDrag() { slider->SetWholeSteps(true); }
  void Update() override;

  FIELDS(doneButton, compass, sliderLeft, sliderRight, sliderLayouts, sliderHandle, sliderLeftImage, sliderRightImage,
         slider, numberLineLeftText, numberLineRightText, sliderLeftText, sliderRightText, answerBox)
  ACTIONS(CheckAnswer, OnDrag, OnEndDrag)

 private:
  int correctPosition = 0;
  KeypressDelay keypressDelay;
  std::string sliderType = "Null";  // the kind of scale; "Null" has no marks

  void SetHandlePicture(const std::string& picture);
  void SetUpScale(const std::string& keyword, int start, int answer);
  void SelectLayout(const std::string& kind);
  struct SliderEnd {
    SceneObject& place;  // contains the picture and the text
    Image& picture;
    Text &text, &numberLineText;
  };
  static void ConfigureSliderImagesAndText(const SliderEnd& end, const std::string& content);
  void EnableDoneOnceMoved();
};
