#include <gtest/gtest.h>

#include <map>

#include "engine/values/Decimal.h"

static Decimal D(std::string_view text) { return Decimal::Parse(text).value(); }

TEST(Decimal, ReadsWhatPeopleAndDocumentsWrite) {
  struct Case {
    const char *text, *value;
  };
  for (auto [text, value] : {
           Case{"7.50", "7.50"},
           {"7,5", "7.5"},
           {" -0.05 ", "-0.05"},
           {"1,000", "1.000"},
           {"+3", "3"},
           {"-0", "0"},
           {".5", "0.5"},
           {"5.", "5"},
           {"(2)", "-2"},
           {"2-", "-2"},
           {"1.5e3", "1500"},
           {"25E-4", "0.0025"},
           {"79228162514264337593543950335", "79228162514264337593543950335"},
           // Halves are rounded to the nearest even digit.
           {"0.12345678901234567890123456785", "0.1234567890123456789012345678"},
           {"79228162514264337593543950336", nullptr},
           {"1,234.5", nullptr},
           {"", nullptr},
           {"x", nullptr},
           {"1 2", nullptr},
           {"--1", nullptr},
           {"1e99", nullptr},
           {".", nullptr},
       }) {
    auto parsed = Decimal::Parse(text);
    EXPECT_EQ(parsed ? parsed->ToString() : "none", value ? value : "none") << text;
  }
}

TEST(Decimal, CalculatesExactly) {
  EXPECT_EQ((D("0.1") + D("0.20")).ToString(), "0.30");
  EXPECT_EQ((D("7.25") - 8).ToString(), "-0.75");
  EXPECT_EQ((D("1.5") * D("-2.50")).ToString(), "-3.750");
  EXPECT_EQ((D("1") / 3).ToString(), "0.3333333333333333333333333333");
  EXPECT_EQ((D("2") / 3).ToString(), "0.6666666666666666666666666667");
  EXPECT_EQ((D("10") / 4).ToString(), "2.5");
  EXPECT_EQ((D("7.50") / 3).ToString(), "2.50");
  EXPECT_EQ((D("0.0000000000000000000000000001") / 2).ToString(), "0.0000000000000000000000000000");
}

TEST(Decimal, ThrowsIfTooLargeOrDividedByZero) {
  Decimal most = D("79228162514264337593543950335");
  EXPECT_THROW(most + 1, std::range_error);
  EXPECT_THROW(most * 2, std::range_error);
  EXPECT_THROW(most / D("0.1"), std::range_error);
  EXPECT_THROW(Decimal(1) / 0, std::range_error);
  EXPECT_THROW(Decimal(1e30), std::range_error);
  EXPECT_THROW(Decimal(0.0 / 0.0), std::range_error);
  EXPECT_EQ(most + D("0.4"), most);
}

TEST(Decimal, HalvesRoundToEven) {
  struct Case {
    const char* text;
    int places;
    const char* rounded;
  };
  for (auto [text, places, rounded] : {Case{"0.125", 2, "0.12"},
                                       {"0.375", 2, "0.38"},
                                       {"2.5", 0, "2"},
                                       {"-3.5", 0, "-4"},
                                       {"2.51", 0, "3"},
                                       {"7.5", 2, "7.5"},
                                       {"-0.4", 0, "0"}}) {
    EXPECT_EQ(D(text).Round(places).ToString(), rounded) << text;
  }
}

TEST(Decimal, FloorIsTheNextLowerWholeNumber) {
  EXPECT_EQ(D("-1.5").Floor().ToString(), "-2");
  EXPECT_EQ(D("1.5").Floor().ToString(), "1");
  EXPECT_EQ(D("2.00").Floor().ToString(), "2");
}

TEST(Decimal, ConvertsFromAndToOtherNumbers) {
  EXPECT_EQ(Decimal(0.1 + 0.2).ToString(), "0.3");
  EXPECT_EQ(Decimal(12.0).ToString(), "12");
  EXPECT_EQ(Decimal(0.1f).ToString(), "0.1");
  EXPECT_EQ(Decimal(-1234567.8).ToString(), "-1234567.8");
  EXPECT_EQ(Decimal(1e-300), 0);
  EXPECT_EQ(Decimal(INT64_MIN).ToString(), "-9223372036854775808");
  EXPECT_EQ(D("7.25").ToDouble(), 7.25);
  EXPECT_EQ(D("-7.99").ToInt64(), -7);
}

TEST(Decimal, OrdersByValue) {
  EXPECT_EQ(D("7.5"), D("7.500"));
  EXPECT_LT(D("-7.51"), D("-7.5"));
  EXPECT_LT(D("0.0000000000000000000000000001"), D("79228162514264337593543950335"));
  EXPECT_EQ((std::map<Decimal, int>{{D("1.0"), 1}, {D("1"), 2}, {D("-1"), 3}}).size(), 2u);
}
