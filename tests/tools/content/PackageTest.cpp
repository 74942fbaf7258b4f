#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <set>

#include "engine/assets/Catalogue.h"
#include "engine/drawing/pictures/Pixels.h"
#include "engine/objects/Layouts.h"
#include "engine/storage/Files.h"
#include "engine/values/Pattern.h"
#include "localisation/Voices.h"
#include "support/TemporaryFolder.h"
#include "tools/content/BuildContent.h"
#include "tools/content/ContentKind.h"
#include "tools/content/LineReader.h"
#include "tools/content/Package.h"
#include "tools/content/Texts.h"
#include "tools/content/Translations.h"
#include "tools/content/pictures/Emoji.h"
#include "tools/content/pictures/Pictures.h"
#include "tools/content/questions/QuestionClips.h"
#include "tools/content/questions/TranslatedClips.h"
#include "tools/content/sound/Sounds.h"

namespace {

struct PackageFixture : testing::Test {
  TemporaryFolder folder;
  std::filesystem::path source = folder.path / "source.txt", made = folder.path / "made";
  int runs = 0;

  void Write(const char* text) { ASSERT_TRUE(Files::Write(source, text)); }
  void Build(const char* key = "greeting") {
    Package package(made);
    package.Make("texts", {source}, [&](PackagePart& part) {
      runs++;
      part.Add("text", key, ".txt", ReadSource(source));
    });
    package.WriteIndex();
  }

  // Makes a part that needs a clip and a picture. Its sources never change.
  void BuildLessons() {
    Package package(made);
    package.Make("lessons", {}, [&](PackagePart& part) {
      runs++;
      part.AddClip("CEA/Lessons/one", "1 cat");
      part.UsePicture("shape_triangle", "shapes.txt:3");
      part.AddSecondKey("picture", "Scrolling/Triangle", "shape_triangle");
    });
    FinishPackage(package, /*withSpeech=*/false);
    ASSERT_TRUE(Assets::Open(made));
  }
};

void MakePackage(void (*pack)(PackagePart&)) {
  const TemporaryFolder folder;
  Package package(folder.path);
  package.Make("part", {}, pack);
  FinishPackage(package, /*withSpeech=*/false);
}

}  // namespace

TEST_F(PackageFixture, RebuildsAPartOnlyIfItsSourcesChanged) {
  Write("Hello");
  Build();
  const auto indexTime = std::filesystem::last_write_time(made / "index");
  Build();
  EXPECT_EQ(runs, 1);
  EXPECT_EQ(std::filesystem::last_write_time(made / "index"), indexTime);

  Write("Good morning");
  Build("morning");
  ASSERT_TRUE(Assets::Open(made));
  EXPECT_EQ(Assets::LoadText("morning").text, "Good morning");
  EXPECT_FALSE(Assets::Has("greeting"));
  EXPECT_FALSE(Files::Exists(made / "texts/greeting.txt"));
}

// Otherwise, lessons would keep the old names of their clips, for example. Only notices headers that no kind of content
// lists.
TEST(PackageTest, ContentIsRebuiltIfTheAppsHeadersForItChange) {
  std::set<std::string> sources;
  for (const ContentKind& kind : ContentKinds()) sources.insert(kind.paths.begin(), kind.paths.end());

  static const Pattern appHeader(R"(^#include .((?:concepts|rewards|travels)/.+\.h))");
  for (const std::filesystem::path& file : FilesBelow("tools/content")) {
    for (const SourceLine& line : LinesOf({file})) {
      const auto header = appHeader.Find(line.text);
      if (header) EXPECT_TRUE(sources.contains("src/" + (*header)[1])) << line.Place() << ": " << line.text;
    }
  }
}

TEST_F(PackageFixture, RejectsTwoAssetsWithTheSameKey) {
  Package package(made);
  for (const char* part : {"a", "b"})
    package.Make(part, {}, [](PackagePart& part) { part.Add("text", "cat", ".txt", ""); });
  EXPECT_THROW(package.WriteIndex(), std::runtime_error);
}

TEST_F(PackageFixture, PicturesThatAPartNeedsAreMadeEvenIfThePartIsNotRebuilt) {
  for (int round = 0; round < 2; round++) {
    std::filesystem::remove_all(made / "drawn");
    BuildLessons();
    EXPECT_TRUE(Files::Exists(made / "drawn/shape_triangle.svg"));
  }
  EXPECT_EQ(runs, 1);
}

TEST_F(PackageFixture, ClipsAndSecondKeysAreListedEvenIfTheirPartIsNotRebuilt) {
  for (int round = 0; round < 2; round++) {
    BuildLessons();
    EXPECT_EQ(Assets::LoadText("ClipKeys").text, "CEA/Lessons/one\n");
    // Lessons ask for pictures in lower case, but the picture keeps its name.
    EXPECT_TRUE(ReadSource(made / "index").contains("Scrolling/triangle\tdrawn/shape_triangle.svg\tTriangle\n"));
  }
  EXPECT_EQ(runs, 1);
}

TEST(PackageTest, ReportsWhatAPartNeedsButCannotBeFound) {
  const std::pair<void (*)(PackagePart&), const char*> cases[] = {
      {[](PackagePart& part) { part.UsePicture("unicorn", "a.txt:3"); }, "a.txt:3: there is no picture \"unicorn\""},
      {[](PackagePart& part) { part.UsePicture("clock_7", "a.txt:4"); }, "a.txt:4: "},  // the minutes are missing
      {[](PackagePart& part) { part.AddSecondKey("sound", "Pets/purr", "purr"); }, "there is no sound \"purr\""}};
  for (auto [pack, problem] : cases) {
    EXPECT_THAT([&] { MakePackage(pack); }, testing::ThrowsMessage<std::runtime_error>(testing::HasSubstr(problem)));
  }
}

TEST(PackageTest, RejectsTwoTextsForTheSameClip) {
  auto pack = [](PackagePart& part) {
    part.AddClip("hello", "Hello");
    part.AddClip("hello", "Bye");
  };
  EXPECT_THAT([&] { MakePackage(pack); },
              testing::ThrowsMessage<std::runtime_error>(testing::HasSubstr("the clip hello")));
}

// The app finds clips whose key begins with "CEA/" as files in the speech folder, and all others in the catalogue.
TEST_F(PackageFixture, SpokenClipsAreFilesInASpeechFolderOrSoundsInTheCatalogue) {
  Package package(made);
  package.Make("lessons", {}, [](PackagePart& part) {
    part.AddClip("CEA/Lessons/one", "One");
    part.AddClip("TTS/one", "One");
  });
  FinishPackage(package, /*withSpeech=*/true);
  SpeakAll(made / "speech");
  ASSERT_TRUE(Assets::Open(made));
  const std::string file = ReadSource(made / "speech/CEA/Lessons/one.mp3");
  const std::string sound = ReadSource(Assets::FilePath(Assets::Kind::Sound, "TTS/one"));
  EXPECT_EQ(file, sound) << "both say \"One\"";
}

TEST_F(PackageFixture, QuestionPicturesAreFoundByTheirUniqueNames) {
  auto pictures = folder.path / "pictures";
  auto add = [&](const char* file, const char* text) {
    std::filesystem::create_directories((pictures / file).parent_path());
    ASSERT_TRUE(Files::Write(pictures / file, text));
  };
  auto build = [&] {
    Package package(made);
    package.Make("pictures", FilesBelow(pictures), [&](PackagePart& part) { AddPictures(part, pictures); });
    package.WriteIndex();
  };
  add("icons/farm.svg", "<svg/>");
  add("questions/jigsaw/farm.svg", "<svg/>");
  add("questions/fruit/fruit.txt", "pear = 🍐");
  build();
  ASSERT_TRUE(Assets::Open(made));
  EXPECT_THAT(Assets::Keys(Assets::Kind::Picture), testing::ElementsAre("farm", "icons/farm", "pear"));

  add("emoji/places.txt", "\nfarm = 🚜");
  EXPECT_THAT(build, testing::ThrowsMessage<ContentError>(testing::ContainsRegex("places.txt:2: .*jigsaw/farm.svg")));
}

TEST(PackTextsTest, MissingTextsComeFromBritishEnglish) {
  TemporaryFolder folder;
  PackagePart part(folder.path);
  PackTextTables(part);
  auto readTable = [&](const char* file) { return ReadTerms({folder.path / "Core Localizations" / file}); };
  auto british = readTable("en-GB.txt");
  auto american = readTable("en-US.txt");
  auto irish = readTable("en-IE.txt");
  EXPECT_EQ(american["labelMaths"], "Math");
  EXPECT_EQ(american["buttonYes"], british["buttonYes"]);
  EXPECT_EQ(irish.size(), british.size());
  EXPECT_EQ(american["cultureOfTexts"], "en-US");
  EXPECT_EQ(irish["cultureOfTexts"], "en-GB");
}

TEST(PackTextsTest, WordListsHaveNoEmptyLinesAndEndEachWithCrLf) {
  EXPECT_EQ(WordList("cat\ndog\r\n\n pig"), "cat\r\ndog\r\npig\r\n");
}

TEST(PackPicturesTest, DrawsEmojiThatAreMadeOfSeveralCharacters) {
  EmojiFont font;
  constexpr size_t size = 48;
  for (const char* emoji : {"🐱", "✈️", "🇬🇧"}) {
    const auto pixels = font.Draw(emoji, size);
    ASSERT_EQ(pixels.size(), size * size);
    const auto& centre = pixels[size / 2 * size + size / 2];
    const auto& corner = pixels[0];
    EXPECT_EQ(centre.a, 255) << emoji;
    EXPECT_EQ(corner.a, 0) << emoji;
  }
  EXPECT_THROW(font.Draw("cat", size), std::runtime_error);
}

TEST(PackPicturesTest, EmojiSeparatedByASpaceAreDrawnSideBySide) {
  TemporaryFolder folder;
  PackagePart part(folder.path);
  AddEmojiPicture(part, "cat_key", "🐱 🔑");
  auto pair = Pixels::Read(ReadSource(folder.path / "cat_key.png"));
  EXPECT_EQ(pair->Width(), 2 * pair->Height());
  auto isDrawnAt = [&](int x) {
    const int middleRow = pair->Height() / 2;
    return pair->Rows()[size_t(middleRow * pair->Width() + x)].a > 0;
  };
  EXPECT_TRUE(isDrawnAt(pair->Width() / 4));
  EXPECT_TRUE(isDrawnAt(pair->Width() * 3 / 4));
}

TEST(PackagePartTest, ErrorSaysThatTheDiskIsFull) {
  TemporaryFolder folder;
  std::filesystem::create_symlink("/dev/full", folder.path / "text.txt");
  EXPECT_THAT([&] { PackagePart(folder.path).Write("text.txt", "A text"); },
              testing::ThrowsMessage<std::system_error>(testing::EndsWith("No space left on device")));
}

TEST(PackSoundsTest, EffectsAreShort) {
  for (auto& [name, wav] : MakeEffects()) {
    double length = Clip::FromBytes(name, wav).Length();
    EXPECT_GT(length, 0.1) << name;
    EXPECT_LT(length, 2.5) << name;
  }
}

TEST(PackSpeechTest, ClipsHaveTheKeysThatQuestionsUse) {
  Question sum{.id = 12, .question = "#cat How many cats?|And now?", .hint = "Count."};
  EXPECT_EQ(QuestionClips(CurriculumProduct::Maths, {sum}),
            (std::map<std::string, std::string>{
                {"CEA/12_questionA", "How many cats?"}, {"CEA/12_questionB", "And now?"}, {"CEA/12_hint", "Count."}}));
  Question word{.id = 34, .question = "It's late", .d = "It's late for school."};
  EXPECT_EQ(QuestionClips(CurriculumProduct::Spelling, {word}),
            (std::map<std::string, std::string>{{"TTS/KelvraSpell/itslate", "It's late"},
                                                {"TTS/KelvraSpell/34_example", "It's late for school."}}));
}

TEST(PackSpeechTest, OtherLanguagesReadSumsInTheirOwnWords) {
  EXPECT_EQ(SumInWords("7 × ? = 14", "es-ES"), "7 por qué número es igual a 14");
  EXPECT_EQ(SumInWords("12, …, 36 ÷ 1", "pt-BR"), "12, lacuna, 36 dividido por 1");
  // "Vez" is feminine, and so are 1 and 2 before it. The voice reads the other numbers by itself.
  EXPECT_EQ(SumInWords("1 × 7 + 2 × 7 = 12 × 1", "pt-BR"), "uma vez 7 mais duas vezes 7 é igual a 12 vezes 1");
}

TEST(PackSpeechTest, NoSignOfTheTimesTablesIsLeftForOtherVoices) {
  static const Pattern pictureMark("^#.*? "), onlyWords(R"(^[\p{L}\d, ]+$)");
  for (const CurriculumConcept& table : ReadCurriculum("content/questions", CurriculumProduct::Tables)) {
    for (const CurriculumQuestion& question : table.questions) {
      const std::string sum = pictureMark.Replace(question.question, "");
      for (const LanguageVoice& voice : nonEnglishVoices)
        EXPECT_TRUE(onlyWords.IsFoundIn(SumInWords(sum, voice.locale))) << question.place;
    }
  }
}

TEST(TextTables, RejectDuplicateTerms) {
  TemporaryFolder folder;
  ASSERT_TRUE(Files::Write(folder.path / "one.txt", "hello = Hello\n"));
  ASSERT_TRUE(Files::Write(folder.path / "two.txt", "# Greetings\nbye = Bye\nhello = Hi\n"));
  EXPECT_THAT([&] { ReadTerms({folder.path / "one.txt", folder.path / "two.txt"}); },
              testing::ThrowsMessage<std::runtime_error>(testing::HasSubstr("two.txt:3: \"hello\"")));
}

TEST(TextTables, EmptyTranslationCountsAsMissing) {
  const NamedTexts english = {{"hello", "Hello"}, {"bye", "Bye"}};
  EXPECT_EQ(WithEnglishWhereMissing({{"hello", "Hola"}, {"bye", ""}}, english),
            (NamedTexts{{"hello", "Hola"}, {"bye", "Bye"}}));
}

TEST(TranslationsTest, TimesTablesTextsAreAllTranslated) {
  for (const auto& [locale, line] : OfferedLocales())
    if (!locale.starts_with("en")) EXPECT_THAT(UntranslatedTexts(locale), testing::IsEmpty()) << locale;
}

TEST(TranslationsTest, HeadingCanMarkTextsAsEnglishOnlyUpToTheNextEmptyLine) {
  TemporaryFolder folder;
  ASSERT_TRUE(
      Files::Write(folder.path / "en.txt",
                   "# Games\nplay = Play\n\n# Crossword (English only)\n# Clues\nacross = Across\n\nend = End\n"));
  EXPECT_EQ(TextsForAllLanguages({folder.path / "en.txt"}), (NamedTexts{{"end", "End"}, {"play", "Play"}}));
}

// If a text has several lines, the app shows one of them, so a translation can have more or fewer lines.
TEST(TranslationsTest, MarkersMustMatchTheEnglishText) {
  const NamedTexts english = {{"stars", "You have %s1 of %s2 <b>stars</b>"}, {"name", "Hi %s!\\nHello %s!"}};
  EXPECT_THAT(WrongMarkers(english, {{"stars", "De %s2 <b>estrellas</b> tienes %s1"}, {"name", "¡Hola, %s!"}}),
              testing::IsEmpty());
  EXPECT_THAT(WrongMarkers(english, {{"stars", "Tienes %s1 <b>estrellas</b>"}, {"name", "¡Hola!"}}),
              testing::ElementsAre("name", "stars"));
}
