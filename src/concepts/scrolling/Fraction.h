// A value of a number line or bar model, written as in documents: "3/4", "1 1/2" or "0.25". It's never reduced.
#pragma once

#include <string>

class Fraction {
 public:
  // In a mixed number, the sign of the whole part applies to the fraction, too: -1 3/4 is -1.75.
  int Integer = 0, Numerator = 0, Denominator = 1;

  Fraction(int integer, int numerator, int denominator);
  explicit Fraction(std::string text);  // as an improper fraction; all parts are -1 if a space or "/" is misplaced
  bool HasErrorValue() const { return isError; }

  std::string ToString() const;
  // Both of these change the fraction itself.
  std::string ToImproper();
  std::string ToMixed();

  // Documents always use "." as the decimal point and "," between thousands, whatever the device's settings.
  static double GetDecimalFromFraction(const std::string& text);
  static double GetDecimalFromFraction(const Fraction& fraction);
  // Returns the simplest fraction within the relative accuracy, or -1 -1/1 if there is none.
  static Fraction RealToFraction(double value, double accuracy = 1e-5);

 private:
  bool isError = false;  // its own flag, because a valid fraction can also contain -1
  bool isMixed = false;  // the whole part is separate from the fraction, even if it's 0
};
