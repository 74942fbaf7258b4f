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

static void TurnScalesPart(SceneObject& part, float degrees) {
  Tweens::StopTweensOf(part);
  Tweens::RotateTo(part, degrees, 1);
}

void ScalesScene::MoveScales(float degrees) {
  TurnScalesPart(*scalesArm, degrees);
  if (leftSupport) TurnScalesPart(*leftSupport, -degrees);
  if (rightSupport) TurnScalesPart(*rightSupport, -degrees);
}

// --- Loading

std::vector<QSScales::MenuItem> QSScales::ReadWeights(const std::vector<std::string>& parts, size_t slots) {
  const Decimal weight = Decimal::Parse(parts[0], 0);
  const int onPanAtStart = ParseInt(parts[1]);
  const bool hasPicture = parts.size() > 2 && !Chars::IsBlank(parts[2]);
  const std::string picture = hasPicture ? parts[2] : "#DDAPPLE";

  std::vector<MenuItem> items;
  for (int i = 0; i < int(slots); ++i) {
    items.push_back({.picture = picture, .weight = weight, .startsOnPan = i < onPanAtStart});
  }
  return items;
}

std::vector<QSScales::MenuItem> QSScalesMultiple::ReadWeights(const std::vector<std::string>& parts, size_t slots) {
  const std::vector<std::string> pictures = Chars::Split(parts[0], ",");
  const std::vector<std::string> weights = Chars::Split(parts[1], ",");
  const size_t count = std::min({pictures.size(), weights.size(), slots});
  std::vector<MenuItem> items;
  for (size_t i = 0; i < count; ++i) items.push_back({.picture = pictures[i], .weight = ParseInt(weights[i])});

  const bool areSomeLeftOut = count < pictures.size();
  if (areSomeLeftOut) {
    Log::Warning("Question {}: some items have no weight, or don't fit on the screen, so they are left out",
                 ExerciseManager()->questionData.id);
  }
  return items;
}

void QSScalesTemplate::LoadQuestion(const Question& question) {
  mcOptions->Fill(question.c, {this, [this](bool isCorrect) { MarkAnswer(isCorrect); }});
  mcOptions->SetBorderColor(BrandColor::Yellow);
  mcOptions->object->SetActive(false);
  followUp = QTemplate::ReadSecondPart(question);
  followUpSpeaker->object->Get<Button>()->onClick.Add(
      this, [this] { ExerciseManager()->PlayQuestionAudio(/*showOfflinePopupIfRequired=*/true, followUpSpeaker); });

  const bool isInGarden = question.d.empty() || question.d == "garden";
  scene = isInGarden ? gardenScene : kitchenScene;
  scene->object->SetActive(true);
  PopulateItems(*leftItems, scene->leftPan, question.a);
  PopulateItems(*rightItems, scene->rightPan, question.b);
  SetDoneButtonInteractable(true);
  CheckScalesBalanced();  // tilts the beam
}

void QSScalesTemplate::PopulateItems(SceneObject& menu, const Ref<ScalesPan>& pan, const std::string& field) {
  const std::vector<std::string> parts = Chars::Split(field, "|");
  if (parts.size() < 2 || Chars::IsBlank(parts[0])) throw std::invalid_argument("a side of the scales has no weights");

  const std::vector<MenuItem> items = ReadWeights(parts, menu.ChildCount());
  for (size_t i = 0; i < menu.ChildCount(); ++i) {
    SceneObject& slot = *menu.Child(i);
    const bool hasItem = i < items.size();
    slot.SetActive(hasItem);
    if (hasItem) FillSlot(slot, pan, items[i]);
  }
  pan->UpdateScalesAlpha();
}

// Shows the item in the slot, and puts a weight on the pan if the item starts there.
void QSScalesTemplate::FillSlot(SceneObject& slot, const Ref<ScalesPan>& pan, const MenuItem& menuItem) {
  slot.name = Chars::Trim(menuItem.picture);
  const Ref<Image> image = slot.Find("picture")->Get<Image>();
  const Picture picture = Util::LoadQuestionImage(Chars::ReplaceAll(slot.name, "#", ""));
  if (picture) image->SetPicture(picture);
  ListenToSlot(slot, pan, menuItem.weight);

  if (!menuItem.startsOnPan) return;
  const Ref<QSScalesItem> item = CreateItem(image, *pan, menuItem.weight);
  item->MoveItemToScales(/*naturalMove=*/false);
}

// When the child drags the slot's picture, hands out a copy with this weight.
void QSScalesTemplate::ListenToSlot(SceneObject& slot, const Ref<ScalesPan>& pan, Decimal weight) {
  auto handOut = [this, image = slot.Find("picture")->Get<Image>(), pan, weight](const PointerEvent& event) {
    if (!IsInteractionEnabled()) return;
    const Ref<QSScalesItem> item = CreateItem(image, *pan, weight);
    item->object->SetPosition(event.pressPosition);
    event.TransferGestureTo(item->object);
  };
  ListenToPointer(slot, PointerKind::BeginDrag, this, handOut);
  ListenToPointer(slot, PointerKind::Drag, this, [](const PointerEvent&) {});  // required, or no drag would begin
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
  const Decimal left = scene->leftPan->Total();
  const Decimal right = scene->rightPan->Total();
  float tilt = 0;
  if (left > right) tilt = scene->scalesRotation;
  if (left < right) tilt = -scene->scalesRotation;
  scene->MoveScales(tilt);
  return left == right;
}

void QSScalesTemplate::SetDoneButtonInteractable(bool on) {
  doneButton->SetPressable(on);
  doneButtonBorder->SetColor(on ? BrandColor::Yellow : BrandColor::SetSaturation(BrandColor::Grey, 0.2f));
  doneButtonLabel->SetColor(BrandColor::SetSaturation(BrandColor::Grey, on ? 1 : 0.8f));
  doneButtonIcon->SetColor(doneButtonLabel->GetColor());
}

void QSScalesTemplate::DoneButtonPressed() {
  if (CheckScalesEmpty()) return confirmationWhenEmptyOverlay->SetActive(true);
  const bool isBalanced = CheckScalesBalanced();
  if (isBalanced) ShowMCOptions();
  else confirmationOverlay->SetActive(true);
}

// Checks the scales again, because a weight that was held when the overlay opened may have been dropped on its pan.
void QSScalesTemplate::ConfirmAnswerPressed() {
  const bool isSolved = !CheckScalesEmpty() && CheckScalesBalanced();
  if (isSolved) ShowMCOptions();
  else MarkAnswer(false);
}

// --- The second question, which replaces the menus

void QSScalesTemplate::ShowMCOptions() {
  SetInteractionEnabled(false);
  for (const Ref<DraggablePiece>& piece : object->GetAllInSubtree<DraggablePiece>()) piece->SetEnabled(false);
  for (const Ref<SceneObject>& replaced : {leftItems, rightItems, doneButton->object}) replaced->SetActive(false);
  AskFollowUp();

  Input::IgnorePressesFor(0.6);  // the answers appear where Done was tapped
  mcOptions->object->SetActive(true);
  DOLocalTranslateY(*mcOptions->object, mcOptions->object->Height(), 1);
}

// Shows the prompt in its own box, instead of at the top of the screen.
void QSScalesTemplate::AskFollowUp() {
  LoadContent(*prompt, followUp.text);
  questionLabelBackground->SetActive(true);
  QTemplate::ReplaceFirstPart(*ExerciseManager(), followUp, followUpSpeaker);
}
