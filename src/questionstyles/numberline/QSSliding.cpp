#include "questionstyles/numberline/QSSliding.h"

#include <stdexcept>

#include "core/Util.h"
#include "core/helpers/SceneObjectExtensions.h"
#include "core/helpers/StringExtensions.h"
#include "ui/keys/InputUtil.h"

QUESTION_STYLE(QSSliding, {"sliding"})

namespace SliderScales {

struct Scale {
  const char *word, *secondWord, *kind;
  int steps, firstPlace, placesPerStep;

  int StepOf(int place) const { return int((int64_t(std::max(place, -99)) - firstPlace) / placesPerStep); }
};

// The first entry whose two words are in the keyword is used.
constexpr Scale all[] = {{"NULL", "", "Null", 2, 0, 6},     {"BASIC", "", "Basic", 2, 0, 6},
                         {"THIRDS", "", "Thirds", 3, 0, 4}, {"QUARTERS", "", "Quarters", 4, 0, 3},
                         {"TO", "DIV5", "Fifths", 5, 1, 2}, {"TO", "", "NumberLine", 10, 1, 1}};

}  // namespace SliderScales

void QSSliding::LoadQuestion(const Question& question) {
  int start = 6;
  std::string handle = "#ARROW";
  for (const std::string& part : Chars::Split(question.a, "|")) {
    if (part.contains('#')) handle = part;
    else start = ParseInt(part);
  }
  SetHandlePicture(handle);

  const auto keyword = Pattern("#([A-Za-z0-9]+)").Find(question.question);
  SetUpScale(keyword ? (*keyword)[1] : "", start, ParseInt(question.b));
  if (correctPosition < slider->Minimum() || correctPosition > slider->Maximum())
    throw std::invalid_argument("the right position is not on the scale");
  SelectLayout(sliderType);
  ConfigureSliderImagesAndText(*sliderLeft, *sliderLeftImage, *sliderLeftText, *numberLineLeftText, question.c);
  ConfigureSliderImagesAndText(*sliderRight, *sliderRightImage, *sliderRightText, *numberLineRightText, question.d);
  slider->onChange.Add(this, [this, first = slider->Value()](float value) {
    doneButton->SetInteractable(value != first || value == correctPosition);
  });
  // Done is disabled until the child moves the handle, unless it's in the right place from the start.
  doneButton->SetInteractable(slider->Value() == correctPosition);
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
  const auto scale = std::ranges::find_if(SliderScales::all, [&](const SliderScales::Scale& one) {
    return keyword.contains(one.word) && keyword.contains(one.secondWord);
  });
  if (scale == std::end(SliderScales::all)) return;
  sliderType = scale->kind;
  slider->SetMaximum(scale->steps);
  slider->SetValue(scale->StepOf(start));
  correctPosition = scale->StepOf(answer);
  compass->SetActive(sliderType == "Null" && keyword.contains("COMPASS"));

  const auto ends = Pattern("([0-9]+)TO([0-9]+)").Find(keyword);
  if (!ends || scale->word != std::string("TO")) return;
  numberLineLeftText->SetText((*ends)[1]);
  numberLineRightText->SetText((*ends)[2]);
}

void QSSliding::SelectLayout(const std::string& kind) {
  for (const Ref<SceneObject>& layout : sliderLayouts) layout->SetActive(layout->name.contains(kind));
}

void QSSliding::ConfigureSliderImagesAndText(SceneObject& end, Image& picture, Text& text, Text& numberLineText,
                                             const std::string& content) {
  const bool hasContent = !content.empty() && content != "|";
  end.SetActive(hasContent);
  numberLineText.object->SetActive(!hasContent);
  picture.object->SetActive(false);
  text.object->SetActive(false);
  if (hasContent) LoadContent(end, content);  // activates the picture or the text
}

void QSSliding::CheckAnswer() {
  submitStatus = slider->Value() == correctPosition ? 1 : -1;
  if (submitStatus == -1 && !InAssessment()) answerBox->ShowMistake();
}

void QSSliding::Update() {
  const bool left = InputUtil::GetKeyDown(Key::Left), right = InputUtil::GetKeyDown(Key::Right);
  const bool enter = InputUtil::GetKeyDown(Key::Return) || InputUtil::GetKeyDown(Key::KeypadEnter);
  if (keypressDelay || !(left || right || enter) || !IsKeyboardInteractionEnabled()) return;
  if (left || right) {
    slider->SetValue(slider->Value() + int(right) - int(left));
    IgnoreKeysFor(5);
  } else if (doneButton->Interactable()) {
    CheckAnswer();
    IgnoreKeysFor(15);
  }
}

void QSSliding::IgnoreKeysFor(int frames) {
  keypressDelay = true;
  After(frames / 60.0, this, [this] { keypressDelay = false; });
}
