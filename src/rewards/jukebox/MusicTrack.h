// One song of a jukebox.
#pragma once

#include <string>

#include "core/helpers/StringExtensions.h"
#include "engine/values/Members.h"
#include "localisation/ILocalizationManager.h"

struct MusicTrack {
  std::string key;  // the sound is "Music/" and this
  int price = 0;
  bool nonPurchasable = false;  // a gift: listed once it is owned
  bool winterSong = false;
  RECORD(key, price, nonPurchasable, winterSong)

  std::string GetDisplayName() const { return ILocalizationManager::GetTranslation("songTitle" + FirstToUpper(key)); }
};
