// Chooses the locale and holds its texts and its culture. Screens read their texts through Terms.h.
//
// The child's country decides, else the device's language and region. A change of locale replaces all texts at once.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/objects/Event.h"
#include "engine/tasks/Task.h"
#include "engine/values/culture/Culture.h"

namespace ILocalizationManager {

inline constexpr char coreTable[] = "Core Localizations";

// Reads the texts for this device at the first call. Tables are on the device, so this never waits.
Task<void> InitializeAsync();
bool IsLoaded();

// Also for names that are put together while the app runs: GetTranslation("color" + name). A term without a text
// gives "[MISSING: its name]".
std::string GetTranslation(std::string_view key, std::string_view table = coreTable);

// A text that content brings in English, such as a hint: its translation, as far as there is one.
std::string TranslationOf(const std::string& english);

std::string CurrentLanguage();    // "en-GB"; empty before the start
bool HasVoice();                  // for these texts; else no speaker is shown, see Voices.h
const Culture& CurrentCulture();  // how dates and numbers are shown, never how they are stored
std::vector<std::string> GetAllLanguages();

// After somebody signed in or out, or chose another curriculum.
Task<void> SetLocaleForCurrentUserAsync();
std::string LocaleForCountryCode(std::string_view countryCode);

// For developers: this locale and no other, while the scene selector is on.
void SetForcedLocale(const std::string& locale);

// Called after new texts are in.
extern Event<> textsChanged;

// --- What others tell

// The country code of the signed-in child, from whoever keeps the child's data. Unset, or none: the device decides.
extern std::function<std::optional<std::string>()> countryCodeOfUser;

// For tests, in place of the packaged catalogue: gives the text asset "locales" or "Core Localizations/en-GB". The next
// start begins anew.
void SetSource(std::function<std::optional<std::string>(const std::string& asset)> source);

// For tests, in place of the device's own: "pt-BR", or "en" when no region is known.
void SetDeviceLocale(const std::string& locale);

}  // namespace ILocalizationManager
