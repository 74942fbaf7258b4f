#include "learningzone/path/ZoneBackground.h"

#include "engine/assets/Catalogue.h"
#include "state/document/DayAndSeason.h"

COMPONENT(ZoneBackground)

static const char* PictureOf(Constants::Season season) {
  switch (season) {
    case Constants::Season::Christmas: return "seasons/snowflake";
    case Constants::Season::Easter: return "seasons/flower";
    case Constants::Season::GuyFawkes: return "seasons/spark";
    case Constants::Season::Halloween: return "seasons/pumpkin";
    case Constants::Season::Summer: return "seasons/sun";
    case Constants::Season::None: break;
  }
  return "";
}

void ZoneBackground::Start() {
  const std::vector<Constants::Season> seasons = Util::GetActiveSeasons();
  if (seasons.empty()) return;
  const Picture picture = Assets::LoadPicture(PictureOf(seasons.front()));
  for (const Ref<Image>& sign : seasonSigns) {
    sign->SetPicture(picture);
    for (const Ref<SceneObject>& sibling : sign->object->Parent()->Children())
      sibling->SetActive(sibling == sign->object);
  }
}
