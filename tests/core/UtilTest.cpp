#include "CoreFixture.h"
#include "engine/objects/Stage.h"
#include "engine/scenes/Platform.h"
#include "engine/values/Random.h"

struct UtilTest : testing::Test {
  ScopedProductSettings settings;
  ::Platform::Device device = ::Platform::ThisDevice();
  void TearDown() override {
    ::Platform::ThisDevice() = device;
    ::Platform::Reset();
  }
};

TEST_F(UtilTest, TimestampsAreRoundedTowardsZero) {
  using namespace std::chrono_literals;
  EXPECT_EQ(Util::DateTimeToUnixTimestamp(MakeDateTime(1970, 1, 1) + 1900ms), 1);
  EXPECT_EQ(Util::DateTimeToUnixTimestamp(MakeDateTime(1970, 1, 1) - 500ms), 0);
}

TEST_F(UtilTest, TimestampsCountTheSecondsSince1970) {
  constexpr int secondsPerDay = 86400;
  EXPECT_EQ(Util::UnixTimeStampToDateTime(secondsPerDay * 31), MakeDateTime(1970, 2, 1));
}

TEST_F(UtilTest, DaysHaveTheirEnglishSuffix) {
  std::string suffixes;
  for (int day : {1, 2, 3, 4, 11, 12, 13, 21, 22, 23, 31}) suffixes += Util::GetDaySuffix(day) + " ";
  EXPECT_EQ(suffixes, "st nd rd th th th th st nd rd st ");
}

TEST_F(UtilTest, RandomNumbersAreUnique) {
  std::vector<int> numbers = Util::GenerateUniqueRandomNumbers(3, 4, 7);
  std::ranges::sort(numbers);
  EXPECT_EQ(numbers, (std::vector<int>{4, 5, 6}));

  // If the range has too few numbers, the list is shorter.
  CollectedLog log;
  EXPECT_EQ(Util::GenerateUniqueRandomNumbers(5, 0, 3).size(), 3u);
  EXPECT_EQ(Util::GenerateUniqueRandomNumbers(3, 4, 4).size(), 0u);
  EXPECT_EQ(log.errors.size(), 2u);
}

TEST_F(UtilTest, OnlyTheFirstLetterChangesItsCase) {
  EXPECT_EQ(Util::CapitaliseString("élan VITAL"), "Élan VITAL");
  EXPECT_EQ(Util::LowerString("ÉLAN"), "éLAN");
  EXPECT_EQ(Util::CapitaliseString(""), "");
}

TEST_F(UtilTest, TextIsReversedLetterByLetter) { EXPECT_EQ(Util::ReverseString("añb"), "bña"); }

TEST_F(UtilTest, CombiningAccentsAndControlCharactersAreRemoved) {
  const std::string combiningAccent = "\u0301", zeroWidthJoiner = "\u200D";
  EXPECT_EQ(Util::ParseUTF8("Café e" + combiningAccent + "\n\t" + zeroWidthJoiner + "!"), "Café e!");
}

TEST_F(UtilTest, HexColoursHaveSixDigitsOrAreWhite) {
  constexpr float almostNothing = 1 / 256.f;  // what 00 stands for
  EXPECT_EQ(Util::ColorFromHexValue("FFff00"), (Color{1, 1, almostNothing}));
  EXPECT_EQ(Util::ColorFromHexValue("FFF"), (Color{1, 1, 1}));
}

TEST_F(UtilTest, ConvertsTextsToFormulasAndBack) {
  struct {
    const char *text, *formula, *back;
  } cases[] = {
      {" 5% of $3 ", R"(\nunitosemibold 5\% of \$3)", "5% of $3"},
      {R"(\LaTeX{{1/2}} or {{a/b}})", R"(\nunitosemibold \(\cfrac {1}{2}\) or \(\cfrac {a}{b}\))", "1/2 or a/b"},
  };
  for (auto& [text, formula, back] : cases) {
    EXPECT_EQ(Util::ParseForFormulaText(text), formula);
    EXPECT_EQ(Util::ParseFromFormulaText(formula), back);
  }
}

TEST_F(UtilTest, ProductsHaveANameAndAnId) {
  using Constants::Region;
  constexpr int thisProduct = 0;  // the one that has been built, which is maths by default
  EXPECT_EQ(Util::GetProductNameFromID(thisProduct, Region::US), "KelvraMath");
  EXPECT_EQ(Util::GetProductNameFromID(Constants::ENGLISH, Region::US), "KelvraEnglish");
  EXPECT_EQ(Util::GetProductIdFromName("KelvraSpell"), Constants::SPELL);
  EXPECT_EQ(Util::GetProductIdFromName(""), thisProduct);
  EXPECT_EQ(Util::GetProductIdFromName("Physics"), -1);
}

TEST_F(UtilTest, UnknownProductHasAVersion) {
  constexpr int unknownProduct = 5;
  EXPECT_EQ(Util::GetAppVersionFromProductID(unknownProduct), "1.0.0");
}

TEST_F(UtilTest, SignInProviderIsShownWithItsFullName) {
  EXPECT_EQ(Util::FormatSSOProvider("VELMIX"), "Velmix Education");
}

TEST_F(UtilTest, EachDeviceHasItsPlatformFamilyAndAppStore) {
  using Target = BuildSettings::AndroidBuildTarget;
  using Kind = ::Platform::Kind;
  struct {
    Kind kind;
    const char* model;
    Target target;
    std::string labels;  // the platform, its family and its app store
  } cases[] = {{Kind::Desktop, "Desktop", Target::GooglePlay, "Unknown unknown none"},
               // Whatever the system says, a model with "iPad" in its name is one.
               {Kind::Desktop, "iPad8,1", Target::GooglePlay, "iOS apple apple"},
               {Kind::Ios, "iPhone", Target::GooglePlay, "iOS apple apple"},
               {Kind::Android, "Tab", Target::GooglePlay, "Google android google"},
               {Kind::Android, "Tab", Target::LearnPad, "LearnPad android none"},
               {Kind::Browser, "Browser", Target::GooglePlay, "WebGL webgl none"}};
  const ::Platform::Device device = ::Platform::ThisDevice();
  for (auto& [kind, model, target, labels] : cases) {
    ::Platform::ThisDevice().kind = kind;
    ::Platform::ThisDevice().model = model;
    BuildSettings::Instance->androidBuildTarget = target;
    EXPECT_EQ(Util::GetPlatformName() + " " + Util::GetPlatformFamily() + " " + Util::GetTargetAppStore(), labels);
    // The login scene relies on this, because the app never forces an update in a browser.
    EXPECT_EQ(Util::ActivePlatform() == Util::Platform::WEBGL, kind == Kind::Browser);
  }
  ::Platform::ThisDevice() = device;
}

TEST_F(UtilTest, OnlyOpensWebPagesAndOurOtherProducts) {
  ::Platform::SetUrlOpeningEnabled(false);
  struct {
    const char* address;
    bool opened;
  } cases[] = {{"https://kelvra-uk.example/login", true},
               {"com.tovrik.kelvraspell://switchapp?token=x", true},
               {"file:///etc/passwd", false},
               {"--help", false},
               {"/usr/bin/env", false},
               {"smb://host/share", false}};
  for (auto& [address, opened] : cases) {
    ::Platform::lastOpenedUrl.clear();
    CollectedLog log;
    Util::OpenURL(address);
    EXPECT_EQ(::Platform::lastOpenedUrl == address, opened) << address;
  }
}

TEST_F(UtilTest, WaitsForAConditionUntilTheTimeout) {
  auto checks = std::make_shared<int>(0);
  auto never = [checks] {
    ++*checks;
    return false;
  };
  Finish(Util::AwaitWithTimeOut(&Stage::Lasting(), never, 1));
  EXPECT_EQ(*checks, 10) << "it checks every tenth of a second";

  // Without any time, or if the condition is already true, there's no wait.
  EXPECT_FALSE(Util::AwaitWithTimeOut(&Stage::Lasting(), never, 0).IsRunning());
  EXPECT_EQ(*checks, 10);
  EXPECT_FALSE(Util::AwaitWithTimeOut(&Stage::Lasting(), [] { return true; }, 1).IsRunning());

  // Once the owner is gone, the condition can't be checked any more, because it uses the owner.
  Ref<SceneObject> owner = SceneObject::Create("Owner", &Stage::Scene());
  auto waiting = Util::AwaitWithTimeOut(owner, [owner] { return owner->name.empty(); }, 3);
  Destroy(owner);
  EXPECT_NO_THROW(Finish(waiting));
}

TEST_F(UtilTest, PaintsPixelsFromTheBottomRowUp) {
  Picture picture = Picture::Blank("tile", 3, 2);
  std::string order;
  auto paint = [&](Color32, int x, int y) {
    order += std::to_string(x) + std::to_string(y) + " ";
    return Color32(uint8_t(x), uint8_t(y), 0);
  };
  constexpr int toTheEdge = -1;
  Util::UpdateTexture(picture, paint, /*startX=*/1, /*endX=*/toTheEdge, /*startY=*/0, /*endY=*/toTheEdge,
                      /*applyByRow=*/true);
  EXPECT_EQ(order, "10 20 11 21 ");
  EXPECT_EQ(picture.Pixel(2, 1), Color32(2, 1, 0));
  EXPECT_EQ(picture.Pixel(0, 0).a, 0) << "it's to the left of the painted area";
}

TEST_F(UtilTest, PictureIsFilledWithTheNearestPossibleColour) {
  Picture picture = Picture::Blank("tile", 3, 2);
  Util::SetTextureColor(picture, {0.5f, 1.2f, -0.1f});
  EXPECT_EQ(picture.Pixel(0, 0), Color32(128, 255, 0));
}
