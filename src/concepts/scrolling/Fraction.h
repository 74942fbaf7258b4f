// A value of a number line or bar model, as documents write it: "3/4", "1 1/2" or "0.25". It is never reduced.
#pragma once

#include <string>

class Fraction {
 public:
  // The sign of a mixed number is that of its whole part: -1 3/4 is -1.75.
  int Integer = 0, Numerator = 0, Denominator = 1;

  Fraction(int integer, int numerator, int denominator);
  explicit Fraction(std::string text);  // improper; -1 in every part when the text has the wrong shape
  bool HasMarkerPart() const { return Integer == -1 || Numerator == -1 || Denominator == -1; }

  std::string ToString() const;
  // Both convert in place.
  std::string ToImproper();
  std::string ToMixed();

  // Documents have "." as their point and "," between thousands, whatever the device is set to.
  static double GetDecimalFromFraction(const std::string& text);
  static double GetDecimalFromFraction(const Fraction& fraction);
  // The simplest one within the relative accuracy; -1 -1/1 where there is none.
  static Fraction RealToFraction(double value, double accuracy = 1e-5);

 private:
  bool isMixed = false;
};
