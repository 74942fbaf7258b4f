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
  AddTiles();
}

// Adds a tile for each affix, and shrinks the tiles if there isn't enough room for all of them.
void QSAffix::AddTiles() {
  const float spacing = 1.2f * tileTemplate->Width();
  const float count = float(affixes.size());
  for (size_t i = 0; i < affixes.size(); ++i) {
    const std::string& affix = affixes[i];
    const Ref<SceneObject> tile = Duplicate(*tileTemplate);
    tile->name = affix;
    TranslateLocally(*tile, spacing * (float(i) - count / 2 + 0.5f));
    LoadContent(*tile->Find("Content"), affix);
    tile->Get<Button>()->onClick.Add(this, [this, affix] { Choose(affix); });
    tiles.push_back(tile);
  }
  SceneObject& row = *tileTemplate->Parent();
  row.SetScale(std::min(1.f, row.Width() / (spacing * count)));
}

// A second tap on the same affix removes it again.
void QSAffix::Choose(const std::string& affix) {
  Input::IgnoreSecondTap();  // a double tap would remove the affix again
  if (selectedContent == affix) selectedContent = {};
  else selectedContent = affix;
  doneButton->SetInteractable(selectedContent.has_value());

  const std::string blue = "#0085fdff";
  const std::string highlightedAffix = "<color=" + blue + ">" + affix + "</color>";
  wordLabel->SetText(selectedContent ? WithAffix(highlightedAffix) : baseWord);
  for (size_t i = 0; i < tiles.size(); ++i) {
    const bool isSelected = affixes[i] == selectedContent;
    SetTileLook(*tiles[i], isSelected ? TileLook::Chosen : TileLook::Normal);
  }
}

void QSAffix::SetTileLook(SceneObject& tile, TileLook look) {
  const bool isDimmed = look != TileLook::Normal;
  const bool isLowered = look == TileLook::Chosen;
  const float normalY = tileTemplate->LocalPosition().y;
  tile.Get<Group>()->SetOpacity(isDimmed ? 0.5f : 1);
  tile.Get<Shadow>()->SetEnabled(!isDimmed);
  tile.SetLocalPosition({tile.LocalPosition().x, isLowered ? normalY - 5 : normalY});
}

void QSAffix::CheckAnswer() {
  if (selectedContent != correctAffix) {
    MarkAnswer(false);
    if (!InAssessment()) answerBox->ShowMistake();
    return;
  }

  wordLabel->SetText(WithAffix(correctAffix));
  wordLabel->SetColor(Palette::success);
  for (const Ref<SceneObject>& tile : tiles) {
    tile->Get<Button>()->SetEnabled(false);
    SetTileLook(*tile, TileLook::Disabled);
  }
  doneButton->SetInteractable(false);
  After(1, this, [this] { MarkAnswer(true); });  // shows the whole word for a moment
}
