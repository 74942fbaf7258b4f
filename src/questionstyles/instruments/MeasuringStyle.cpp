#include "questionstyles/instruments/MeasuringStyle.h"

#include "core/Constants.h"
#include "core/colours/BrandColor.h"
#include "core/colours/Palette.h"

COMPONENT(MeasuringStyle)

QuestionTheme MeasuringTheme(const Question&) {
  return {.textColor = BrandColor::Black,
          .background = BrandColor::SetSaturation(BrandColor::GetBackgroundColor(Constants::MATHS), 0.1f)};
}

void MeasuringStyle::PrepareFollowUp(const Question& question, AnswerPanel& panel, std::vector<std::string> answers) {
  followUp = QTemplate::ReadSecondPart(question);
  answerPanel = &panel;
  panel.Fill(std::move(answers), {this, [this](bool isCorrect) { MarkAnswer(isCorrect); }});
  panel.SetBorderColor(Palette::primary);
  for (const Ref<SceneObject>& button : panel.object->Children())
    button->Find("Cover")->Get<Graphic>()->SetColor(BrandColor::LightBlue);
  panel.object->SetActive(false);
}

void MeasuringStyle::AskFollowUp() {
  answerPanel->object->SetActive(true);
  ExerciseManager()->SetQuestionText(followUp.text);
  ExerciseManager()->SetAudioToRead(followUp.audioKey);
}

Vec2 MeasuringStyle::ClampToBounds(Vec2 position) const {
  const Vec2 lowest = boundingBox->LocalPosition() + boundingBox->LocalRect().Position();
  const Vec2 highest = lowest + boundingBox->Size();
  return {std::clamp(position.x, lowest.x, highest.x), std::clamp(position.y, lowest.y, highest.y)};
}

float MeasuringStyle::SignedAngleInDegrees(Vec2 direction) {
  return std::atan2(direction.y, direction.x) * 180 / std::numbers::pi_v<float>;
}
