#include "questionstyles/sorting/QSSvac.h"

#include <stdexcept>

#include "core/colours/BrandColor.h"
#include "core/helpers/SceneObjectExtensions.h"
#include "engine/drawing/graphics/Effects.h"
#include "engine/values/Pattern.h"
#include "engine/values/culture/Culture.h"
#include "localisation/Terms.h"

QUESTION_STYLE(QSSvac, {"svac", [](const Question&) { return ProductTheme(Terms::questionSVAC()); }})

void QSSvac::LoadQuestion(const Question& question) {
  const std::vector<Pattern::Match> letters = Pattern(R"(\p{L})").FindAll(question.question);
  if (letters.empty()) throw std::invalid_argument("there is no letter to sort");
  spaces = {vowels, consonants};

  const float count = float(letters.size());
  const float spacing = tileTemplate->Width() * 1.1f;
  const float tileScale = TileScale(count, spacing);
  tileTemplate->SetScale(tileScale);
  for (size_t i = 0; i < letters.size(); ++i) {
    const float x = (float(i) - count / 2 + 0.5f) * spacing * tileScale;
    AddHomeMarker(x);
    AddLetter(letters[i].text, x);
  }
}

// Long words get smaller tiles, so that they fit into the row.
float QSSvac::TileScale(float count, float spacing) const {
  constexpr float lettersAtFullSize = 11;
  const float scaleForLength = std::clamp(lettersAtFullSize / count, 0.5f, 1.f);
  const float scaleThatFits = tileTemplate->Parent()->Width() / (count * spacing);
  return std::min(scaleForLength, scaleThatFits);
}

// Shows where the tile goes when it's sent home.
void QSSvac::AddHomeMarker(float x) {
  const Ref<SceneObject> marker = Duplicate(*tileTemplate);
  TranslateLocally(*marker, x);
  marker->SetAsFirstSibling();
  marker->name = "home";
  marker->Get<Shadow>()->SetEnabled(false);
  marker->Get<Graphic>()->SetColor(BrandColor::SetSaturation(BrandColor::Orange, 0.8f));
  marker->Find("Face")->SetActive(false);
}

void QSSvac::AddLetter(const std::string& letter, float x) {
  const Ref<SceneObject> copy = Duplicate(*tileTemplate);
  copy->name = "tile" + std::to_string(tiles.size() + 1);
  TranslateLocally(*copy, x);
  LoadContent(*copy, letter);
  const Ref<DragTile> tile = AddZoneTile(*copy, letter);
  tile->onTap = {this, [tile] {
                   if (!tile->IsAtHome()) tile->MoveToPosition(-1);
                 }};
}

// Six or more letters go in two staggered rows.
Vec2 QSSvac::OffsetInZone(int rank, int count, Vec2 room, Vec2 tileSize) const {
  const bool hasTwoRows = count >= 6;
  const float x = OffsetInZoneAlongAxis(rank, count, room.x, tileSize.x);
  const float y = hasTwoRows ? OffsetInZoneAlongAxis(rank % 2, 2, room.y, tileSize.y) : 0;
  return {x, y};
}

static bool IsVowel(const std::string& letter) {
  return std::string_view("aeiouAEIOU").contains(Culture::TransliterateToLatin(letter));
}

void QSSvac::CheckAnswer() {
  if (!AreAllTilesPlaced()) return;
  int mistakes = 0;
  for (const Ref<DragTile>& tile : tiles) {
    const bool isAmongVowels = tile->index == 0;
    if (IsVowel(tile->value) != isAmongVowels) ++mistakes;
  }
  MarkMistakes(mistakes);
}
