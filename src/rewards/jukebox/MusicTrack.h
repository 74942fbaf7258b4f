// A song for a jukebox.
#pragma once

#include <string>

#include "core/helpers/StringExtensions.h"
#include "engine/values/Members.h"
#include "localisation/ILocalizationManager.h"

struct MusicTrack {
  std::string key;  // the sound is "Music/" followed by this key
  int price = 0;
  bool nonPurchasable = false;  // a gift, which is only listed once the child owns it
  bool winterSong = false;
  RECORD(key, price, nonPurchasable, winterSong)

  std::string GetDisplayName() const { return ILocalizationManager::GetTranslation("songTitle" + FirstToUpper(key)); }
};
