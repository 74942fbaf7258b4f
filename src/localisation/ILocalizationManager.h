// Chooses the locale, and provides its strings and culture. Screens get their strings through Terms.h.
//
// The locale depends on the child's country, or else on the device's locale. The English and spelling apps always use
// British English. When the locale changes, all labels that use LocalizedText.h are updated immediately.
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

// The first call loads the strings for the device's locale. They are already on the device, so this never waits.
Task<void> InitializeAsync();
bool IsLoaded();

// Use this if the name of a term is only known at run time: GetTranslation("color" + name). If the term has no text,
// this returns "[MISSING: its name]".
std::string GetTranslation(std::string_view key, std::string_view table = coreTable);

// Translates an English string from the content, such as a hint. Returns it unchanged if there's no translation.
std::string TranslationOf(const std::string& english);

std::string CurrentLanguage();    // "en-GB"; empty until initialised
bool HasVoice();                  // true if text can be read aloud; if not, speaker buttons are hidden, see Voices.h
const Culture& CurrentCulture();  // for showing dates and numbers, never for storing them
std::vector<std::string> GetAllLanguages();

// Call this after somebody has signed in or out, or chosen another curriculum.
Task<void> SetLocaleForCurrentUserAsync();
std::string LocaleForCountryCode(std::string_view countryCode);

// For developers: always use this locale while the scene selector is enabled.
void SetForcedLocale(const std::string& locale);

// Called when a locale's strings have been loaded.
extern Event<> onTextsChanged;

// --- Set from outside

// Returns the country code of the signed-in child. If this is unset or returns nullopt, the device's locale decides.
extern std::function<std::optional<std::string>()> countryCodeOfUser;

// For tests: replaces the packaged content. `source` returns the text asset "locales" or "Core Localizations/en-GB".
// Resets everything except the device's locale, so the next initialisation starts from scratch.
void OverrideTextSource(std::function<std::optional<std::string>(const std::string& asset)> source);

// For tests: replaces the device's locale. Pass "pt-BR", for example, or "en" for a device without a known region.
void OverrideDeviceLocale(const std::string& locale);

}  // namespace ILocalizationManager
