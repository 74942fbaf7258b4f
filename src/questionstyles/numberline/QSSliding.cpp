#include "questionstyles/numberline/QSSliding.h"

#include <stdexcept>

#include "core/Util.h"
#include "core/helpers/SceneObjectExtensions.h"
#include "core/helpers/StringExtensions.h"
#include "ui/keys/InputUtil.h"

QUESTION_STYLE(QSSliding, {"sliding"})

namespace SliderScales {

struct Scale {
  const char *word, *secondWord;  // both must be in the question's keyword
  const char* kind;               // part of the layout's name
  int steps;
  int firstPlace, placesPerStep;  // the slider stops at these positions: with thirds, at 0, 4, 8 and 12

  bool IsNumberLine() const { return word == std::string("TO"); }
  int StepOf(int place) const {
    const int limitedPlace = std::max(place, -99);  // otherwise, the subtraction could overflow
    return (limitedPlace - firstPlace) / placesPerStep;
  }
};

// The first match is used.
constexpr Scale all[] = {{"NULL", "", "Null", 2, 0, 6},     {"BASIC", "", "Basic", 2, 0, 6},
                         {"THIRDS", "", "Thirds", 3, 0, 4}, {"QUARTERS", "", "Quarters", 4, 0, 3},
                         {"TO", "DIV5", "Fifths", 5, 1, 2}, {"TO", "", "NumberLine", 10, 1, 1}};

struct Handle {
  int start = 6;  // the middle
  std::string picture = "#ARROW";
};

// Reads "0|#bee". Both parts are optional.
static Handle ReadHandle(const std::string& field) {
  Handle handle;
  for (const std::string& part : Chars::Split(field, "|")) {
    const bool isPicture = part.contains('#');
    if (isPicture) handle.picture = part;
    else handle.start = ParseInt(part);
  }
  return handle;
}

}  // namespace SliderScales

void QSSliding::LoadQuestion(const Question& question) {
  const SliderScales::Handle handle = SliderScales::ReadHandle(question.a);
  SetHandlePicture(handle.picture);
  const auto keyword = Pattern("#([A-Za-z0-9]+)").Find(question.question);
  SetUpScale(keyword ? (*keyword)[1] : "", handle.start, ParseInt(question.b));
  const bool isOnScale = correctPosition >= slider->Minimum() && correctPosition <= slider->Maximum();
  if (!isOnScale) throw std::invalid_argument("the right position is not on the scale");

  SelectLayout(sliderType);
  ConfigureSliderImagesAndText({*sliderLeft, *sliderLeftImage, *sliderLeftText, *numberLineLeftText}, question.c);
  ConfigureSliderImagesAndText({*sliderRight, *sliderRightImage, *sliderRightText, *numberLineRightText}, question.d);
  EnableDoneOnceMoved();
}

// Done is disabled while the handle is where it started, unless that's the right place.
void QSSliding::EnableDoneOnceMoved() {
  const float startValue = slider->Value();
  doneButton->SetInteractable(startValue == correctPosition);
  slider->onChange.Add(this, [this, startValue](float value) {
    const bool hasMoved = value != startValue;
    doneButton->SetInteractable(hasMoved || value == correctPosition);
  });
}

// Shows the handle's picture above the scale. An arrow, which is the default, also reaches down to the scale.
void QSSliding::SetHandlePicture(const std::string& picture) {
  Util::LoadQuestionSpriteToImage(Chars::ReplaceAll(picture, "#", ""), sliderHandle);
  if (picture != "#ARROW") return;
  Edges offsets = sliderHandle->object->OffsetsFromAnchors();
  offsets.bottom = -140;
  sliderHandle->object->SetOffsetsFromAnchors(offsets);
  sliderHandle->object->SetScale(0.4f);
}

void QSSliding::SetUpScale(const std::string& keyword, int start, int answer) {
  auto isMatch = [&](const SliderScales::Scale& scale) {
    return keyword.contains(scale.word) && keyword.contains(scale.secondWord);
  };
  const auto scale = std::ranges::find_if(SliderScales::all, isMatch);
  if (scale == std::end(SliderScales::all)) return;  // leaves the slider as it is in the layout

  sliderType = scale->kind;
  slider->SetMaximum(scale->steps);
  slider->SetValue(scale->StepOf(start));
  correctPosition = scale->StepOf(answer);
  compass->SetActive(sliderType == "Null" && keyword.contains("COMPASS"));

  const auto ends = Pattern("([0-9]+)TO([0-9]+)").Find(keyword);
  if (!ends || !scale->IsNumberLine()) return;
  numberLineLeftText->SetText((*ends)[1]);
  numberLineRightText->SetText((*ends)[2]);
}

void QSSliding::SelectLayout(const std::string& kind) {
  for (const Ref<SceneObject>& layout : sliderLayouts) layout->SetActive(layout->name.contains(kind));
}

// Shows the question's own content at this end, if there is any, instead of the number.
void QSSliding::ConfigureSliderImagesAndText(const SliderEnd& end, const std::string& content) {
  const bool hasContent = !content.empty() && content != "|";
  end.place.SetActive(hasContent);
  end.numberLineText.object->SetActive(!hasContent);
  end.picture.object->SetActive(false);
  end.text.object->SetActive(false);
  if (hasContent) LoadContent(end.place, content);  // activates the picture or the text
}

void QSSliding::CheckAnswer() {
  MarkAnswer(slider->Value() == correctPosition);
  if (ShouldShowMistake()) answerBox->ShowMistake();
}

void QSSliding::Update() {
  const bool isLeft = InputUtil::GetKeyDown(Key::Left);
  const bool isRight = InputUtil::GetKeyDown(Key::Right);
  const bool isEnter = InputUtil::GetKeyDown(Key::Return) || InputUtil::GetKeyDown(Key::KeypadEnter);
  const bool isAnyPressed = isLeft || isRight || isEnter;
  if (!isAnyPressed || keypressDelay.IsOn() || !IsKeyboardInteractionEnabled()) return;

  if (isLeft || isRight) {
    const int step = int(isRight) - int(isLeft);
    slider->SetValue(slider->Value() + step);
    keypressDelay.Begin(5 / 60.0);
  } else if (doneButton->Interactable()) {
    CheckAnswer();
    keypressDelay.Begin();
  }
}
