#include "questionstyles/wordparts/QSAffix.h"

#include "core/colours/Palette.h"
#include "core/helpers/CollectionExtensions.h"
#include "core/helpers/SceneObjectExtensions.h"
#include "engine/drawing/graphics/Effects.h"
#include "engine/drawing/graphics/Group.h"
#include "engine/values/Chars.h"
#include "localisation/Terms.h"

QUESTION_STYLE(QSAffix, {"prefix", [](const Question&) { return ProductTheme(Terms::questionPrefix()); }},
               {"suffix", [](const Question&) { return ProductTheme(Terms::questionSuffix()); }})

void QSAffix::LoadQuestion(const Question& question) {
  baseWord = question.question;
  isPrefix = question.StyleCode() == "prefix";
  correctAffix = question.a.substr(0, question.a.find('|'));
  if (Chars::IsBlank(baseWord) || Chars::IsBlank(correctAffix)) throw std::invalid_argument("word or affix is missing");
  affixes = Chars::Split(question.a, "|");
  Shuffle(affixes);
  doneButton->SetInteractable(false);
  wordLabel->SetText(baseWord);

  const float step = 1.2f * tileTemplate->Width(), count = float(affixes.size());
  for (const std::string& affix : affixes) {
    Ref<SceneObject> tile = Duplicate(*tileTemplate);
    tile->name = affix;
    TranslateLocally(*tile, step * (float(tiles.size()) - count / 2 + 0.5f));
    LoadContent(*tile->Find("Content"), affix);
    tile->Get<Button>()->onClick.Add(this, [this, affix] { Choose(affix); });
    tiles.push_back(tile);
  }
  SceneObject& row = *tileTemplate->Parent();
  row.SetScale(std::min(1.f, row.Width() / (step * count)));
}

void QSAffix::Choose(const std::string& affix) {
  Input::IgnoreSecondTap();  // a double tap would remove the affix again
  selectedContent = selectedContent == affix ? std::nullopt : std::optional(affix);
  doneButton->SetInteractable(selectedContent.has_value());
  wordLabel->SetText(selectedContent ? WithAffix("<color=#0085fdff>" + affix + "</color>") : baseWord);
  for (size_t i = 0; i < tiles.size(); ++i)
    SetTileLook(*tiles[i], affixes[i] == selectedContent, affixes[i] == selectedContent);
}

void QSAffix::SetTileLook(SceneObject& tile, bool isDimmed, bool isLowered) {
  tile.Get<Group>()->SetOpacity(isDimmed ? 0.5f : 1);
  tile.Get<Shadow>()->SetEnabled(!isDimmed);
  tile.SetLocalPosition({tile.LocalPosition().x, tileTemplate->LocalPosition().y - (isLowered ? 5 : 0)});
}

void QSAffix::CheckAnswer() {
  if (selectedContent != correctAffix) {
    submitStatus = -1;
    if (!InAssessment()) answerBox->ShowMistake();
    return;
  }
  wordLabel->SetText(WithAffix(correctAffix));
  wordLabel->SetColor(Palette::success);
  for (const Ref<SceneObject>& tile : tiles) {
    tile->Get<Button>()->SetEnabled(false);
    SetTileLook(*tile, true, false);
  }
  doneButton->SetInteractable(false);
  After(1, this, [this] { submitStatus = 1; });
}
