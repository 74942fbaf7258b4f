#include <gmock/gmock.h>

#include "engine/values/culture/Culture.h"

TEST(Culture, WritesDatesInItsLanguage) {
  DateTime time = MakeDateTime(2024, 2, 5, 17, 4, 9);
  struct Case {
    const char *code, *pattern, *text;
  };
  for (auto [code, pattern, text] : {Case{"en-GB", "dddd d MMM yyyy", "Monday 5 Feb 2024"},
                                     {"en-US", "MMM d_ yyyy", "Feb 5_ 2024"},
                                     {"es-ES", "dddd, d/M/yyyy", "lunes, 5/2/2024"},
                                     {"pt-BR", "MMMM yyyy", "fevereiro 2024"},
                                     {"", "yyyy-MM-dd HH:mm:ss", "2024-02-05 17:04:09"},
                                     {"xx-YY", "ddd MMMM", "Mon February"},
                                     {"zh-CN", "yyyy年M月", "2024年2月"}}) {
    EXPECT_EQ(Culture(code).FormatDate(time, pattern), text) << code;
  }
  for (auto [code, pattern, text] : {Case{"en-GB", "d MMM yyyy", "5 Feb 2024"},
                                     {"es-ES", "d MMM yyyy", "5 feb 2024"},
                                     {"pt-BR", "d MMM yyyy", "5 de fev. de 2024"},
                                     {"zh-CN", "d MMM yyyy", "2024年2月5日"},
                                     {"zh-CN", "MMMM yyyy", "2024年2月"}}) {
    EXPECT_EQ(Culture(code).FormatDateInLocaleOrder(time, pattern), text) << code;
  }
  EXPECT_EQ(Culture::Invariant().FormatDate(earliestDateTime), "0001-01-01 00:00:00");
  EXPECT_EQ(Culture("cy-GB").MonthName(1), "Ionawr");
  EXPECT_EQ(Culture("en-GB").WeekdayName(6), "Saturday");
  EXPECT_EQ(Culture("en-GB").MonthName(13), "");
}

TEST(Culture, ReadsDates) {
  struct Case {
    const char *text, *date;
  };
  for (auto [text, date] : {Case{"2024-05-31 17:05:09", "2024-05-31 17:05:09"},
                            {" 2024-05-31 ", "2024-05-31 00:00:00"},
                            {"2024-05-31T17:05:09.123Z", "2024-05-31 17:05:09"},
                            {"2024-05-31T17:05:09:123Z", "2024-05-31 17:05:09"},
                            {"2024-05-31 17:05:09Z", "2024-05-31 17:05:09"},
                            {"may 2019", "2019-05-01 00:00:00"},
                            {"March 2019", "2019-03-01 00:00:00"},
                            {"2024-5-3", "2024-05-03 00:00:00"},
                            {"2023-02-29", "none"},
                            {"2024-05-31 24:00:00", "none"},
                            {"2024-05-31 x", "none"},
                            {"mayo 2019", "none"},
                            {"", "none"},
                            {"2024--5-31", "none"}}) {
    auto parsed = ParseDateTime(text);
    EXPECT_EQ(parsed ? Culture::Invariant().FormatDate(*parsed) : "none", date) << text;
  }
  EXPECT_EQ(Culture("es-ES").ParseDate("lunes 5 Febrero2024", "dddd d MMMM yyyy"), MakeDateTime(2024, 2, 5));
  EXPECT_EQ(Culture("zh-CN").ParseDate("2024 10月", "yyyy MMM"), MakeDateTime(2024, 10, 1));
}

TEST(Culture, WritesAndReadsNumbers) {
  Culture english("en-GB"), spanish("es-ES");
  struct Case {
    double value;
    const char *format, *english, *spanish;
  };
  for (auto [value, format, inEnglish, inSpanish] : {Case{1234567.891, "n2", "1,234,567.89", "1.234.567,89"},
                                                     {2.5, "n0", "3", "3"},
                                                     {-0.125, "n2", "-0.13", "-0,13"},
                                                     {-0.001, "n2", "0.00", "0,00"},
                                                     {2.0 / 3, "0.###", "0.667", "0,667"},
                                                     {12, "0.###", "12", "12"},
                                                     {0.1 + 0.2, "", "0.3", "0,3"},
                                                     {999.999, "n1", "1,000.0", "1.000,0"},
                                                     {0, "n0", "0", "0"},
                                                     {100, "0.0#", "100.0", "100,0"}}) {
    EXPECT_EQ(english.FormatNumber(value, format), inEnglish);
    EXPECT_EQ(spanish.FormatNumber(value, format), inSpanish);
  }
  EXPECT_EQ(english.FormatNumber(0.7f * 3), "2.1");
  EXPECT_EQ(english.FormatNumber(Decimal::Parse("7.50").value()), "7.50");
}

TEST(Culture, ChangesTheCaseOfLetters) {
  const Culture english("en-GB");
  EXPECT_EQ(english.Upper("straße é"), "STRASSE É");
  EXPECT_EQ(english.Lower("ÉA"), "éa");
  EXPECT_EQ(english.Title("ann-marie o'NEIL"), "Ann-Marie O'neil");
  EXPECT_EQ(Culture("tr").Upper("i"), "İ");
}

TEST(Culture, OnlyLatinAndChineseLettersAreTransliterated) {
  EXPECT_EQ(Culture::TransliterateToLatin("Zoë Łukasz D’Arcy"), "Zoe Lukasz D'Arcy");
  EXPECT_EQ(Culture::TransliterateToLatin("小明"), "xiao ming");
  EXPECT_EQ(Culture::TransliterateToLatin("Сергей"), "Сергей");
  EXPECT_EQ(Culture::TransliterateToLatin("Zoë Сергей 小明"), "Zoe Сергей xiao ming")
      << "the rules for Chinese must leave the other letters alone";
}

TEST(Culture, SortsWordsAsInADictionary) {
  const Culture english("en-GB");
  EXPECT_LT(english.Compare("éclair", "Zebra"), 0);
  EXPECT_GT(english.Compare("Zebra", "apple"), 0);
  EXPECT_LT(Culture("es-ES").Compare("nube", "ñu"), 0) << "in Spanish, ñ comes after n";
}

TEST(DateTime, SplitsDatesIntoPartsWithoutATimeZone) {
  DateTime time = FromUnixSeconds(-1);
  EXPECT_EQ(time, MakeDateTime(1969, 12, 31, 23, 59, 59));
  EXPECT_EQ(ToUnixSeconds(time), -1);
  EXPECT_EQ(ToUnixSeconds(earliestDateTime), -62135596800);
  EXPECT_THAT((std::vector{YearOf(time), MonthOf(time), DayOf(time), WeekdayOf(time), HourOf(time), MinuteOf(time),
                           SecondOf(time)}),
              testing::ElementsAre(1969, 12, 31, 3, 23, 59, 59));
}
