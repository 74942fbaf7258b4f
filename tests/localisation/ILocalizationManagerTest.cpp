#include <gtest/gtest.h>

#include "core/BuildSettings.h"
#include "core/Constants.h"
#include "engine/objects/Layouts.h"
#include "engine/objects/Stage.h"
#include "engine/text/Text.h"
#include "localisation/ILocalizationManager.h"
#include "localisation/LocalizedText.h"
#include "localisation/Terms.h"
#include "support/AppDriver.h"
#include "support/EnglishTexts.h"

namespace {

struct LocalizationTest : testing::Test {
  using enum Constants::Product;

  // Each locale except zh-CN has a few texts. Those of pt-BR are in English.
  static std::optional<std::string> ReadTexts(const std::string& asset) {
    if (asset == "locales") return "en-GB\r\ncy-GB\r\nen-US\r\npt-BR\r\nes-ES\r\nzh-CN\r\n";
    const std::string locale = asset.substr(asset.find('/') + 1);
    if (locale == "zh-CN") return std::nullopt;
    std::string texts = "# " + asset + "\n";
    texts += "labelError = Oops from " + locale + "\n";
    texts += "labelTerms =\n";
    texts += "messageHi = Hi %s!\\nHow are = you?  \n";
    if (locale == "pt-BR") texts += "cultureOfTexts = en-GB\n";
    return texts;
  }

  void SetUp() override {
    ILocalizationManager::OverrideTextSource(ReadTexts);
    ILocalizationManager::OverrideDeviceLocale("en-GB");
    ILocalizationManager::countryCodeOfUser = nullptr;
    BuildSettings::Instance->productId = MATHS;
  }
  void TearDown() override {
    BuildSettings::Instance->productId = MATHS;
    BuildSettings::Instance->enableSceneSelector = true;
    ILocalizationManager::SetForcedLocale("");
    ILocalizationManager::countryCodeOfUser = nullptr;
    ILocalizationManager::OverrideTextSource(ReadTextsFolder);
    UseEnglishTexts();
  }
};

// Switches to the locale for this product, device and country, and returns it.
std::string LocaleFor(int product, const std::string& device, std::optional<std::string> country) {
  BuildSettings::Instance->productId = product;
  ILocalizationManager::OverrideDeviceLocale(device);
  ILocalizationManager::countryCodeOfUser = [=] { return country; };
  ILocalizationManager::SetLocaleForCurrentUserAsync();
  return ILocalizationManager::CurrentLanguage();
}

}  // namespace

TEST_F(LocalizationTest, LocaleDependsOnProductThenCountryThenDevice) {
  struct Case {
    int product;
    const char* device;
    std::optional<std::string> country;
    const char* locale;
  };
  const Case cases[] = {
      // The child's country decides. Unknown codes get British English, and capital letters make a code unknown.
      {MATHS, "en-GB", "wal", "cy-GB"},
      {MATHS, "en-GB", "usanew", "en-US"},
      {MATHS, "en-US", "USA", "en-GB"},
      {MATHS, "es-ES", "eng", "en-GB"},
      {MATHS, "es-ES", "", "en-GB"},
      {TABLES, "en-GB", "col", "es-ES"},
      // These two products teach English.
      {ENGLISH, "es-ES", "usa", "en-GB"},
      {SPELL, "pt-BR", "br", "en-GB"},
      // Without a child, the device's language decides, or its country if we don't have that language.
      {MATHS, "es-US", {}, "es-ES"},
      {MATHS, "pt-PT", {}, "pt-BR"},
      {MATHS, "zh", {}, "zh-CN"},
      {MATHS, "zh-TW", {}, "en-GB"},  // uses traditional characters, which our translation doesn't have
      {TABLES, "zh-CN", {}, "zh-CN"},
      {MATHS, "fr-US", {}, "en-US"},
      {MATHS, "en", {}, "en-GB"},
      {MATHS, "de-DE", {}, "en-GB"},
      // "Other" and "Europe" don't tell us the language, so the device decides.
      {TABLES, "es-MX", "oth", "es-ES"},
      {TABLES, "pt-PT", "eur", "pt-BR"},
  };
  for (const Case& example : cases)
    EXPECT_EQ(LocaleFor(example.product, example.device, example.country), example.locale)
        << example.device << " " << example.country.value_or("none");
}

TEST_F(LocalizationTest, SomeLanguagesAreOnlyForOneProduct) {
  ILocalizationManager::OverrideTextSource([](const std::string& asset) -> std::optional<std::string> {
    if (asset == "locales") return "en-GB\nes-ES: tables\n";
    return "labelError = Oops\n";
  });
  EXPECT_EQ(LocaleFor(MATHS, "es-ES", "esp"), "en-GB");
  EXPECT_EQ(ILocalizationManager::GetAllLanguages().size(), 1);
  EXPECT_EQ(LocaleFor(TABLES, "es-ES", "esp"), "es-ES");
  EXPECT_EQ(LocaleFor(TABLES, "es-ES", "wal"), "en-GB") << "there are no Welsh texts";
}

TEST_F(LocalizationTest, LocaleDependsOnTheDeviceAgainAfterSigningOut) {
  EXPECT_EQ(LocaleFor(MATHS, "en-GB", "usa"), "en-US");
  EXPECT_EQ(LocaleFor(MATHS, "en-GB", {}), "en-GB");
}

TEST_F(LocalizationTest, DevelopersCanForceALocale) {
  ILocalizationManager::SetForcedLocale("ES-es");
  EXPECT_EQ(ILocalizationManager::CurrentLanguage(), "es-ES");
  ILocalizationManager::SetForcedLocale("xx-XX");  // there's no such locale, so the last one stays
  EXPECT_EQ(ILocalizationManager::CurrentLanguage(), "es-ES");

  BuildSettings::Instance->enableSceneSelector = false;  // as in a release
  EXPECT_EQ(LocaleFor(MATHS, "en-GB", "wal"), "cy-GB");
}

TEST_F(LocalizationTest, TermsAndNumbersFollowTheLocale) {
  ILocalizationManager::InitializeAsync();
  EXPECT_EQ(Terms::labelError(), "Oops from en-GB");
  EXPECT_EQ(ILocalizationManager::CurrentCulture().DecimalSeparator(), ".");
  LocaleFor(MATHS, "en-GB", "esp");
  EXPECT_EQ(Terms::labelError(), "Oops from es-ES");
  EXPECT_EQ(ILocalizationManager::CurrentCulture().DecimalSeparator(), ",");
}

TEST_F(LocalizationTest, TextsCanHaveSeveralLines) {
  ILocalizationManager::InitializeAsync();
  EXPECT_EQ(Terms::messageHi(), "Hi %s!\nHow are = you?");
}

TEST_F(LocalizationTest, MissingTextsAreMarked) {
  EXPECT_EQ(Terms::labelError(), "[MISSING: labelError]") << "no texts have been loaded yet";
  ILocalizationManager::InitializeAsync();
  EXPECT_EQ(Terms::labelTerms(), "[MISSING: labelTerms]") << "this term has an empty text";
  EXPECT_EQ(ILocalizationManager::GetTranslation("labelError", "Other"), "[MISSING: labelError]")
      << "there's no table of texts called Other";
}

TEST_F(LocalizationTest, AllLanguagesAreListedOnceTheListIsLoaded) {
  EXPECT_EQ(ILocalizationManager::GetAllLanguages(), std::vector<std::string>{"en-GB"});
  ILocalizationManager::InitializeAsync();
  EXPECT_EQ(ILocalizationManager::GetAllLanguages().size(), 6);
}

// Brazil's texts are in English here.
TEST_F(LocalizationTest, DatesAreInTheLanguageOfTheTexts) {
  for (int times = 0; times < 2; ++times) {  // choosing the same locale again mustn't change that
    EXPECT_EQ(LocaleFor(MATHS, "en-GB", "br"), "pt-BR");
    EXPECT_EQ(ILocalizationManager::CurrentCulture().WeekdayName(0), "Sunday");
  }
}

TEST_F(LocalizationTest, LastTextsStayIfTheNewOnesAreMissing) {
  ILocalizationManager::InitializeAsync();
  EXPECT_EQ(LocaleFor(MATHS, "en-GB", "chn"), "zh-CN");
  EXPECT_EQ(Terms::labelError(), "Oops from en-GB");
}

TEST_F(LocalizationTest, LabelsShowTheirTermInTheCurrentLocale) {
  AppDriver app;
  SetUp();  // again, because the driver has loaded the English texts
  Layouts::SetSource([](const std::string& name) -> std::optional<std::string> {
    if (name == "Caption") return R"(<object><text name="label" term="messageHi"/></object>)";
    return R"xml(<object>
      <text name="plain" term="labelError"/>
      <text name="decorated" term="labelError" prefix="(" suffix=")" modifier="ToUpper"/>
      <text name="changed" text="Template" term="labelError"/>
      <use template="Caption" name="caption" term="labelError"/>
    </object>)xml";
  });

  LocaleFor(MATHS, "en-GB", "wal");
  auto screen = Instantiate({"Screen"}, &Stage::Scene());
  auto textOf = [&](const char* path) { return screen->Find(path)->Get<Text>()->GetText(); };
  EXPECT_EQ(textOf("plain"), "Oops from cy-GB");
  EXPECT_EQ(textOf("caption/label"), "Oops from cy-GB");
  screen->Find("changed")->Get<Text>()->SetText("Set by code");

  LocaleFor(MATHS, "en-GB", "esp");
  EXPECT_EQ(textOf("plain"), "Oops from es-ES");
  EXPECT_EQ(textOf("decorated"), "(OOPS FROM ES-ES)");
  EXPECT_EQ(textOf("changed"), "Set by code");
  EXPECT_EQ(textOf("caption/label"), "Oops from es-ES");
}

TEST_F(LocalizationTest, DecoratorsChangeTheLetterCase) {
  using Modifier = LocalizedStringDecorator::TextModifier;
  AppDriver app;
  auto decorator = SceneObject::Create("label", &Stage::Scene())->Add<LocalizedStringDecorator>();
  struct Case {
    Modifier modifier;
    const char *text, *result;
  };
  const Case cases[] = {{Modifier::DontModify, "abC", "<abC>"},
                        {Modifier::ToUpper, "éa", "<ÉA>"},
                        {Modifier::ToLower, "ÉA", "<éa>"},
                        {Modifier::ToFirstUpper, "éLLO", "<Éllo>"},
                        {Modifier::ToFirstUpper, "a", "<A>"},
                        {Modifier::ToFirstUpper, "", "<>"},
                        {Modifier::ToTitle, "hELLO wORLD", "<Hello World>"}};
  for (const Case& example : cases) {
    decorator->Configure("<", ">", example.modifier);
    EXPECT_EQ(decorator->Decorate(example.text), example.result);
  }
}

TEST(Format, LeavesOutAMissingName) {
  EXPECT_EQ(FormatWithName("Amazing, %s!", "Maya"), "Amazing, Maya!");
  EXPECT_EQ(FormatWithName("Amazing, %s!", ""), "Amazing!");
  EXPECT_EQ(FormatWithName("Hi %s! Tap a circle.", ""), "Hi! Tap a circle.");
  EXPECT_EQ(FormatWithName("%s, only 5 more!", ""), "Only 5 more!");
  EXPECT_EQ(FormatWithName("Well done!", ""), "Well done!");
  EXPECT_EQ(FormatWithName("¡%s, solo te faltan 5!", ""), "¡Solo te faltan 5!");
  EXPECT_EQ(FormatWithName("加油，%s！", "") + FormatWithName("%s，你好！", ""), "加油！你好！");
}

TEST(Format, ReplacesPlaceholdersWithValues) {
  EXPECT_EQ(Format("Hi %s!", "%s"), "Hi %s!");
  EXPECT_EQ(Format("%s is %s. 100%!", 7), "7 is 7. 100%!");
  EXPECT_EQ(Format("Saved %s days, make it %s!", 6, std::string("7")), "Saved 6 days, make it 7!");
  EXPECT_EQ(Format("Terms %s2 and %s1", "a", "b"), "Terms b and a");
  EXPECT_EQ(Format("%2s costs %1s stars", 5, "Hat"), "Hat costs 5 stars");
  EXPECT_EQ(Format("%1 to %2 letters", 3, 6), "3 to 6 letters");
  EXPECT_EQ(Format("In Kelvra%p on %d", {{"%d", "1 May"}, {"%p", "%d"}}), "In Kelvra%d on 1 May");
  EXPECT_EQ(Format("%s1, %d for your %s2", {{"%s1", "Mia"}, {"%s2", "pet"}, {"%d", 3}}), "Mia, 3 for your pet");
}

TEST(Format, WritesOrdinals) {
  UseEnglishTexts();
  std::string all;
  for (int number : {-1, 0, 1, 2, 3, 4, 11, 12, 13, 21, 22, 111}) all += ToOrdinal(number) + " ";
  EXPECT_EQ(all, "-1 0th 1st 2nd 3rd 4th 11th 12th 13th 21st 22nd 111th ");
}
