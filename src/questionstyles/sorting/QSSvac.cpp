#include "questionstyles/sorting/QSSvac.h"

#include <stdexcept>

#include "core/colours/BrandColor.h"
#include "core/helpers/SceneObjectExtensions.h"
#include "engine/drawing/graphics/Effects.h"
#include "engine/values/Pattern.h"
#include "engine/values/culture/Culture.h"
#include "localisation/Terms.h"
#include "questionstyles/sorting/Spread.h"

QUESTION_STYLE(QSSvac, {"svac", [](const Question&) { return ProductTheme(Terms::questionSVAC()); }})

void QSSvac::LoadQuestion(const Question& question) {
  const std::vector<Pattern::Match> letters = Pattern(R"(\p{L})").FindAll(question.question);
  if (letters.empty()) throw std::invalid_argument("there is no letter to sort");
  spaces = {vowels, consonants};

  const float count = float(letters.size()), fullWidth = tileTemplate->Width() * 1.1f;
  const float tileScale =
      std::min(std::clamp(11 / count, 0.5f, 1.f), tileTemplate->Parent()->Width() / (count * fullWidth));
  tileTemplate->SetScale(tileScale);
  for (size_t i = 0; i < letters.size(); ++i)
    AddLetter(letters[i].text, (float(i) - count / 2 + 0.5f) * fullWidth * tileScale);
}

void QSSvac::AddLetter(const std::string& letter, float x) {
  Ref<SceneObject> marker = Duplicate(*tileTemplate), tileObject = Duplicate(*tileTemplate);
  TranslateLocally(*marker, x).SetAsFirstSibling();
  marker->name = "home";
  marker->Get<Shadow>()->SetEnabled(false);
  marker->Get<Graphic>()->SetColor(BrandColor::SetSaturation(BrandColor::Orange, 0.8f));
  marker->Find("Face")->SetActive(false);

  tileObject->name = "tile" + std::to_string(tiles.size() + 1);
  LoadContent(TranslateLocally(*tileObject, x), letter);
  Ref<DragTile> tile = AddZoneTile(*tileObject, letter);
  tile->onTap = {this, [tile] {
                   if (!tile->IsAtHome()) tile->MoveToPosition(-1);
                 }};
}

// Six or more letters go in two staggered rows.
Vec2 QSSvac::OffsetInZone(int rank, int count, Vec2 room, Vec2 tileSize) const {
  return {OffsetInZoneAlongAxis(rank, count, room.x, tileSize.x),
          count < 6 ? 0 : OffsetInZoneAlongAxis(rank % 2, 2, room.y, tileSize.y)};
}

void QSSvac::CheckAnswer() {
  if (!AreAllTilesPlaced()) return;
  const int mistakes = int(std::ranges::count_if(tiles, [](const Ref<DragTile>& tile) {
    return std::string_view("aeiouAEIOU").contains(Culture::TransliterateToLatin(tile->value)) != (tile->index == 0);
  }));
  if (IsStillCorrecting(mistakes)) return;
  submitStatus = mistakes == 0 ? 1 : -1;
  if (submitStatus == -1 && !InAssessment()) ShowMistake();
}
