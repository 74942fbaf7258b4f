#include "questionstyles/instruments/QSScales.h"

#include <stdexcept>

#include "core/Util.h"
#include "core/colours/BrandColor.h"
#include "core/helpers/SceneObjectExtensions.h"
#include "core/helpers/StringExtensions.h"
#include "engine/values/Decimal.h"
#include "engine/values/Log.h"

COMPONENT(ScalesScene)
COMPONENT(QSScalesTemplate)
QUESTION_STYLE(QSScales, {"scales"})
QUESTION_STYLE(QSScalesMultiple, {"scalesmultiple"})

void ScalesScene::MoveScales(float degrees) {
  auto turn = [](SceneObject& part, float goal) {
    Tweens::StopTweensOf(part);
    Tweens::RotateTo(part, goal, 1);
  };
  turn(*scalesArm, degrees);
  if (leftSupport) turn(*leftSupport, -degrees);
  if (rightSupport) turn(*rightSupport, -degrees);
}

// --- Loading

std::vector<QSScales::MenuItem> QSScales::ReadWeights(const std::vector<std::string>& parts, size_t slots) {
  const std::string picture = parts.size() > 2 && !Chars::IsBlank(parts[2]) ? parts[2] : "#DDAPPLE";
  std::vector<MenuItem> items;
  for (int i = 0; i < int(slots); ++i) items.push_back({picture, Decimal::Parse(parts[0], 0), i < ParseInt(parts[1])});
  return items;
}

std::vector<QSScales::MenuItem> QSScalesMultiple::ReadWeights(const std::vector<std::string>& parts, size_t slots) {
  const std::vector<std::string> names = Chars::Split(parts[0], ","), weights = Chars::Split(parts[1], ",");
  std::vector<MenuItem> items;
  for (size_t i = 0; i < std::min({names.size(), weights.size(), slots}); ++i)
    items.push_back({names[i], ParseInt(weights[i])});
  if (items.size() < names.size())
    Log::Warning("Question {}: some items have no weight, or don't fit on the screen, so they are left out",
                 ExerciseManager()->questionData.id);
  return items;
}

void QSScalesTemplate::LoadQuestion(const Question& question) {
  mcOptions->Fill(question.c, {this, [this](bool isCorrect) { submitStatus = isCorrect ? 1 : -1; }});
  mcOptions->SetBorderColor(BrandColor::Yellow);
  mcOptions->object->SetActive(false);
  followUp = QTemplate::ReadSecondPart(question);
  followUpSpeaker->object->Get<Button>()->onClick.Add(
      this, [this] { ExerciseManager()->PlayQuestionAudio(true, followUpSpeaker); });

  scene = question.d.empty() || question.d == "garden" ? gardenScene : kitchenScene;
  scene->object->SetActive(true);
  PopulateItems(*leftItems, scene->leftPan, question.a);
  PopulateItems(*rightItems, scene->rightPan, question.b);
  SetDoneButtonInteractable(true);
  CheckScalesBalanced();
}

void QSScalesTemplate::PopulateItems(SceneObject& menu, const Ref<ScalesPan>& pan, const std::string& field) {
  const std::vector<std::string> parts = Chars::Split(field, "|");
  if (parts.size() < 2 || Chars::IsBlank(parts[0])) throw std::invalid_argument("a side of the scales has no weights");
  const std::vector<MenuItem> items = ReadWeights(parts, menu.ChildCount());

  for (size_t i = 0; i < menu.ChildCount(); ++i) {
    SceneObject& slot = *menu.Child(i);
    slot.SetActive(i < items.size());
    if (i >= items.size()) continue;
    slot.name = Chars::Trim(items[i].picture);
    const Ref<Image> picture = slot.Find("picture")->Get<Image>();
    if (Picture found = Util::LoadQuestionImage(Chars::ReplaceAll(slot.name, "#", ""))) picture->SetPicture(found);

    auto handOut = [this, picture, pan, weight = items[i].weight](const PointerEvent& event) {
      if (!IsInteractionEnabled()) return;
      const Ref<QSScalesItem> item = CreateItem(picture, *pan, weight);
      item->object->SetPosition(event.pressPosition);
      event.TransferGestureTo(item->object);
    };
    ListenToPointer(slot, PointerKind::BeginDrag, this, handOut);
    ListenToPointer(slot, PointerKind::Drag, this, [](const PointerEvent&) {});  // required, or no drag would begin
    if (items[i].startsOnPan) CreateItem(picture, *pan, items[i].weight)->MoveItemToScales(false);
  }
  pan->UpdateScalesAlpha();
}

Ref<QSScalesItem> QSScalesTemplate::CreateItem(const Ref<Image>& slot, ScalesPan& pan, Decimal weight) {
  Ref<QSScalesItem> item = Duplicate(itemTemplate, looseItems.Get());
  item->object->name = "weight";
  item->SetUp(*this, slot, pan, weight);
  return item;
}

// --- Weighing

bool QSScalesTemplate::CheckScalesEmpty() const {
  return scene->leftPan->Total() == 0 && scene->rightPan->Total() == 0;
}

bool QSScalesTemplate::CheckScalesBalanced() {
  const Decimal left = scene->leftPan->Total(), right = scene->rightPan->Total();
  scene->MoveScales(left == right ? 0 : left > right ? scene->scalesRotation : -scene->scalesRotation);
  return left == right;
}

void QSScalesTemplate::SetDoneButtonInteractable(bool on) {
  doneButton->SetPressable(on);
  doneButtonBorder->SetColor(on ? BrandColor::Yellow : BrandColor::SetSaturation(BrandColor::Grey, 0.2f));
  doneButtonLabel->SetColor(BrandColor::SetSaturation(BrandColor::Grey, on ? 1 : 0.8f));
  doneButtonIcon->SetColor(doneButtonLabel->GetColor());
}

void QSScalesTemplate::DoneButtonPressed() {
  if (CheckScalesEmpty()) confirmationWhenEmptyOverlay->SetActive(true);
  else if (!CheckScalesBalanced()) confirmationOverlay->SetActive(true);
  else ShowMCOptions();
}

void QSScalesTemplate::ConfirmAnswerPressed() {
  if (!CheckScalesEmpty() && CheckScalesBalanced()) ShowMCOptions();
  else submitStatus = -1;
}

// --- The second question, which replaces the menus

void QSScalesTemplate::ShowMCOptions() {
  SetInteractionEnabled(false);
  SetDoneButtonInteractable(false);
  for (const Ref<DraggablePiece>& piece : object->GetAllInSubtree<DraggablePiece>()) piece->SetEnabled(false);
  for (const Ref<SceneObject>& covered : {leftItems, rightItems, doneButton->object}) covered->SetActive(false);

  LoadContent(*questionLabelBackground->Find("prompt"), followUp.text);
  questionLabelBackground->SetActive(true);
  ExerciseManager()->SetQuestionText("");
  ExerciseManager()->questionSpeaker->object->SetActive(false);
  ExerciseManager()->SetAudioToRead(followUp.audioKey);
  if (ExerciseManager()->ShouldQuestionTextAutoRead()) ExerciseManager()->PlayQuestionAudio(false, followUpSpeaker);

  Input::IgnorePressesFor(0.6);  // the answers appear where Done was tapped
  mcOptions->object->SetActive(true);
  DOLocalTranslateY(*mcOptions->object, mcOptions->object->Height(), 1);
}
