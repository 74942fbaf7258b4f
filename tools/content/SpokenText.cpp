#include "SpokenText.h"

#include <fmt/format.h>

#include "NumberWords.h"
#include "SoundMarks.h"
#include "engine/values/Chars.h"
#include "engine/values/Pattern.h"

namespace {

using Found = Pattern::Match;

std::string FractionInWords(int top, int bottom) {
  static const char* const parts[] = {"",        "",       "half",  "third", "quarter",  "fifth",  "sixth",
                                      "seventh", "eighth", "ninth", "tenth", "eleventh", "twelfth"};
  if (bottom == 100) return fmt::format("{} hundredth{}", top, top == 1 ? "" : "s");
  if (bottom < 2 || bottom > 12) return fmt::format("{} over {}", top, bottom);
  if (top == 1) return fmt::format("1 {}", parts[bottom]);
  return fmt::format("{} {}", top, bottom == 2 ? "halves" : std::string(parts[bottom]) + "s");
}

// "{{3/4}} m" is read as "three quarters of a metre", and "1 {{3/4}} m" as "one and three quarters metres".
std::string WithFractionsInWords(const std::string& text) {
  static const Pattern mixed(R"((\d) ?\{\{)");
  static const Pattern metres(R"((?<=\}\}) m\b)");
  static const Pattern ofUnit(R"((?<!\d and )(\{\{\d+/\d+\}\}) (?=(?:metres?|litres?|[ck]m|mm|k?g|m?l)\b))");
  static const Pattern fraction(R"(\{\{(\d+)/(\d+)\}\})");
  std::string spoken = mixed.Replace(text, "$1 and {{");
  spoken = metres.Replace(spoken, " metres");
  spoken = ofUnit.Replace(spoken, "$1 of a ");
  return fraction.Replace(spoken,
                          [](const Found& found) { return FractionInWords(std::stoi(found[1]), std::stoi(found[2])); });
}

std::string NumberAsSpoken(const Found& found) {
  std::string whole = found[1];
  const std::string decimals = found[2];
  std::erase(whole, ',');
  if (whole.size() > 6) return found.text;  // the voice reads long numbers well by itself

  std::string spoken = NumberInWords(std::stoll(whole));
  if (!decimals.empty()) spoken += " point";
  for (char digit : decimals) spoken += " " + NumberInWords(digit - '0');
  return spoken;
}

// Leaves "squared" and "cubed" to WithoutSigns.
std::string WithPowersInWords(const std::string& text) {
  static const Pattern power("(?![²³](?![⁰¹²³⁴-⁹]))(⁻?)([⁰¹²³⁴-⁹]+)");
  static const std::u32string raised = U"⁰¹²³⁴⁵⁶⁷⁸⁹";
  return power.Replace(text, [](const Found& found) {
    std::string spoken = found[1].empty() ? " to the power " : " to the power minus ";
    for (char32_t digit : Chars::ToCodePoints(found[2])) spoken += char('0' + raised.find(digit));
    return spoken;
  });
}

// Spells Roman numerals letter by letter. The voice would read "XIV" as fourteen and "chapter X" as chapter ten, and
// give the answer away.
std::string WithRomanNumeralsSpelled(const std::string& text) {
  static const Pattern numeral(R"(\b(?:[IVXLCDM]{2,}|(?<=chapter )[IVX])\b)");
  return numeral.Replace(text, [](const Found& found) {
    std::string letters;
    for (char letter : found.text) letters += (letters.empty() ? "" : " ") + std::string(1, std::tolower(letter));
    return letters;
  });
}

// In "Count in 2s", the voice would say the name of the letter S.
std::string WithPluralNumbersInWords(const std::string& text) {
  static const Pattern plural(R"((?<![\w.,])(\d{1,3})s\b)");
  return plural.Replace(text, [](const Found& found) -> std::string {
    if (found[1] == "100") return "hundreds";  // not "one hundreds"
    const std::string number = NumberInWords(std::stoi(found[1]));
    if (number.ends_with('y')) return number.substr(0, number.size() - 1) + "ies";
    return number + (number.ends_with('x') ? "es" : "s");
  });
}

// The order matters: later patterns would break up what the earlier ones match.
std::string WithoutSigns(std::string text) {
  static const std::pair<Pattern, const char*> signs[] = {
      {Pattern(R"(£([\d,.]*\d) (thousand|million|billion)\b)"), "$1 $2 pounds"},  // £1.5 million
      {Pattern(R"(£0\.(\d\d))"), "$1 pence"},                                     // £0.91
      {Pattern(R"(£([\d,]+)\.(?!00)(\d\d))"), "$1 pounds $2"},                    // £3.50 or £1,250.50
      {Pattern(R"(£([\d,]*\d)(?:\.00)?)"), "$1 pounds"},                          // £2 or £2.00
      {Pattern(R"(£ *([a-z]\b|blank\b|…))"), "$1 pounds"},                        // £x
      {Pattern(R"((\d)p\b)"), "$1 pence"},
      {Pattern(R"(\b(1[3-9]|2\d):00\b)"), "$1 hundred hours"},
      {Pattern(R"(\b(\d{1,2}):00\b)"), "$1 o'clock"},
      {Pattern(R"(\b(\d{1,2}):0(\d)\b)"), "$1 oh $2"},
      {Pattern(R"(\b(\d{1,2}):(\d\d)\b)"), "$1 $2"},
      {Pattern(R"((\d) ?am\b)"), "$1 a m"},
      {Pattern(R"((\d|…|\bblank|\b[A-Z]) +: (?=\d|[A-Z]\b|what number))"), "$1 to "},  // 2 : 3
      {Pattern(R"(\bkm/h\b)"), "kilometres an hour"},
      {Pattern(R"(\bm/s\b)"), "metres a second"},
      {Pattern(R"(\bg/cm³)"), "grams per cubic centimetre"},
      {Pattern(R"(\b([ckm]?m)²)"), "square $1"},
      {Pattern(R"(\b([ckm]?m)³)"), "cubic $1"},
      {Pattern(R"((?<!\p{L})cm\b)"), " centimetres"},
      {Pattern(R"((?<!\p{L})mm\b)"), " millimetres"},
      {Pattern(R"((?<!\p{L})km\b)"), " kilometres"},
      {Pattern(R"((?<=\d |\d|π |square |cubic )m\b)"), " metres"},
      {Pattern(R"((?<!\p{L})kg\b)"), " kilograms"},
      {Pattern(R"((?<=\d |\d)g\b)"), " grams"},
      {Pattern(R"((?<!\p{L})ml\b)"), " millilitres"},
      {Pattern(R"((?<=\d |\d)l\b)"), " litres"},
      // Singular units: "a 15 m pole", "a 3 cm by 5 cm photo", "half of a metre", "300 dots per cm" and "25 cm pieces"
      {Pattern(R"(\b((?:[Aa]n? [\d,.]+|of a|per) +(?:pound|(?:centi|milli|kilo)?(?:metre|gram|litre)))s\b)"
               R"((?:( by [\d,.]+ +(?:centi|milli|kilo)?metre)s\b)?)"),
       "$1$2"},
      {Pattern(R"((pound|metre)s(?= (?:notes|pieces)\b))"), "$1"},
      {Pattern("°C"), " degrees Celsius"},
      {Pattern("°"), " degrees"},
      {Pattern(R"((?<![\d,.])1 +((?:(?:square|cubic) +)?(?:pound|degree|(?:centi|milli|kilo)?metre|(?:kilo)?gram|)"
               R"((?:milli)?litre))s\b)"),
       "1 $1"},
      {Pattern(R"((\d)(?=[A-Za-z](?![A-Za-z])))"), "$1 "},  // 3n
      {Pattern("²"), " squared"},
      {Pattern("³"), " cubed"},
      {Pattern("%"), " per cent"},
      {Pattern("π"), " pie "},  // spelled so that the voice says it right
      {Pattern("×"), " times "},
      {Pattern("÷"), " divided by "},
      {Pattern(R"(\+)"), " plus "},
      {Pattern("−"), " minus "},
      {Pattern("="), " equals "},
      {Pattern("≤"), " is less than or equal to "},
      {Pattern("≥"), " is more than or equal to "},
      {Pattern("<"), " is less than "},
      {Pattern(">"), " is more than "},
      {Pattern(R"((?<=\s|^)…(?=[\s,.?!]|$))"), "blank"},
      {Pattern(R"(\(( minus [\d.]+)\))"), "$1"},  // nobody reads the brackets in 5 + (−3)
      {Pattern(R"(\((?![^()]*, )(?=[^()]* (?:plus|minus) ))"), " open bracket "},  // coordinates don't need this
      {Pattern(R"((open bracket [^()]*)\))"), "$1 close bracket "},
  };
  for (auto& [sign, words] : signs) text = sign.Replace(text, words);
  return text;
}

// In maths, a question mark on its own stands for a missing number. In other subjects, it still ends the question.
std::string WithoutLoneQuestionMarks(const std::string& text, SpokenSubject subject) {
  static const Pattern blankAndMark(R"(\s+\?)");
  if (subject != SpokenSubject::Maths) return blankAndMark.Replace(text, "?");

  static const Pattern factor(R"((?<=\s)\?(?=[(a-z]))");  // as in "? (2 + 3)"
  static const Pattern lastInSentence(R"((?<=\s|^)\?(?=\s+[A-Z]))");
  static const Pattern lone(R"((?<=\s|^)\?(?=[\s,.]|$))");
  std::string spoken = factor.Replace(text, "? times ");
  spoken = lastInSentence.Replace(spoken, "what number?");
  return lone.Replace(spoken, "what number");
}

// Adds spaces to letter groups that aren't words, such as "ough" in quotes, so that the voice names each letter.
std::string WithGroupsSpelled(const std::string& text) {
  static const std::string groupsInQuotes =
      "[b-df-hj-np-tv-xz]{2,3}"  // consonants: "sh", "tch"
      "|[aeiou]{2,3}"            // vowels: "ai", "eau"
      "|[aeo][wy]|[aeiu]r"       // a vowel with w, y or r: "ow", "er"
      "|[aeiou]-e"               // "a-e", as in "cake"
      "|e?igh|ough|qu|dge|gue"   // "eigh", "dge"
      "|ed|es|ie[sd]|[ae]l|le";  // endings
  static const std::string groupsAnywhere = "ly|il|im|ir";
  static const Pattern group(R"((?<=["“])(?:)" + groupsInQuotes + R"()(?=["”])|(?<![\w'’-])(?:)" + groupsAnywhere +
                             R"()\b)");
  return group.Replace(text, [](const Found& found) {
    std::string letters;
    for (char letter : found.text)
      if (letter != '-') letters += (letters.empty() ? "" : " ") + std::string(1, letter);
    return letters;
  });
}

// Replaces /r/, "sss" and "Shh!" with the voice's made-up words for these sounds, because it would spell them out. Adds
// a pause before and after each, or "We hear /sh/ in shoe" would sound like "shin". There's no pause after "a", because
// the voice would then say the letter's name.
std::string WithSoundsAsWords(const std::string& text) {
  static const Pattern drawnOut(R"(\b([a-z])\1\1\b)");
  static const Pattern hush(R"(\b[Ss]hh+\b)");
  std::string spoken = drawnOut.Replace(text, "/$1/");
  spoken = hush.Replace(spoken, "/sh/");
  spoken = ReplaceSoundMarks(spoken, "the$1sound");

  static const Pattern blankBefore(R"((?<=\w)(?<!\ba) (?=the[a-z]+sound\b))");
  static const Pattern blankAfter(R"((\bthe[a-z]+sound) (?=\w))");
  spoken = blankBefore.Replace(spoken, ", ");
  return blankAfter.Replace(spoken, "$1, ");
}

// Writes the letter A as "ay", because the voice would read "a" as the word. It's the letter if it's in quotes, next to
// another letter, in a formula, where no noun can follow, or before a letter that would need "an".
std::string WithLetterA(const std::string& text) {
  static const Pattern letters[] = {
      // "a", or 11 a.m.
      Pattern(R"((?<![\w'’])[aA](?=["”?!,;:]|\.(?:\s|$)|$|\.m\.))"),
      // a plus b, or a squared
      Pattern(R"((?<![\w'’])a(?= (?:(?:and|or|plus|minus(?! is)|times|equals|divided|is) |)"
              R"((?:squared|cubed|\w*metres)\b)))"),
      // a b l e, or "a b"
      Pattern(R"((?<![\w'’])a(?= [a-z](?![\w'’-])(?: [a-z]\b|["”?!,.]|$)))"),
      // The letters a r make one sound. A is at the top.
      Pattern(R"((?<![\w'’])(?:a(?= [efhilmnorsx](?![\w'’-]))|A(?= is )))"),
      // A gets 5 more. A and B meet.
      Pattern(R"((?<=^|[.:] )A(?= (?:equals|becomes|gets|has \w+ more|(?:and|to|with) [B-Z])\b))"),
      // c i a n, or the letter a
      Pattern(R"((?<=^[a-z] |[\s"“][a-z] |letter )a(?![\w'’]))")};
  std::string spoken = text;
  for (const Pattern& letter : letters) spoken = letter.Replace(spoken, "ay");
  return spoken;
}

// The voice often says "read", "lead", "close" and "estimate" wrong, reads "we're" as "were", spells out "Grrr", and
// swallows the word "to" in quotes.
std::string WithWordsRespelled(std::string text) {
  static const std::pair<Pattern, const char*> words[] = {
      {Pattern(R"((\b[Hh]a(?:s|ve|d)(?: (?!to\b)\w+)?|,["”]) read\b)"), "$1 red"},
      {Pattern(R"(\b([RrLl])ead\b)"), "$1eed"},
      {Pattern(R"(\b([Cc])lose(?=["”?]| (?:at|bracket|our|the|their|with|your)\b))"), "$1loze"},
      {Pattern(R"(\bEstimate\b)"), "Estimait"},
      {Pattern(R"(\b([Ww])e['’]re\b)"), "$1eer"},
      {Pattern(R"(\b([Gg])rr+\b)"), "$1urr"},
      {Pattern(R"((?<=["“]|^)([Tt])o(?=["”]|$))"), "$1oo"},
  };
  for (auto& [word, spelling] : words) text = word.Replace(text, spelling);
  return text;
}

std::string WithNumbersInWords(const std::string& text) {
  static const Pattern number(R"((?<![\w.])(\d[\d,]*(?<!,))(?:\.(\d+))?(?!\w))");
  return number.Replace(text, NumberAsSpoken);
}

// Removes extra spaces and commas, which the other steps leave behind.
std::string WithTidyBlanks(const std::string& text) {
  static const Pattern blanks(R"(\s+)");
  static const Pattern lostComma(R"((^|[,\s]) *,)");
  static const Pattern ends(R"(^[\s,]+|[\s,]+$)");
  std::string spoken = blanks.Replace(text, " ");
  spoken = lostComma.Replace(spoken, ",");
  return ends.Replace(spoken, "");
}

// The voice only pauses after a full stop if the next word has a capital letter.
std::string WithCapitalsAfterStops(const std::string& text) {
  static const Pattern start(R"((?<!\.[a-z])([.?!]["”]? +)([a-z]))");
  return start.Replace(text, [](const Found& found) { return found[1] + char(std::toupper(found[2][0])); });
}

}  // namespace

std::string SpokenText(const std::string& text, SpokenSubject subject) {
  std::string spoken = WithSoundsAsWords(text);
  spoken = WithFractionsInWords(spoken);
  spoken = WithRomanNumeralsSpelled(spoken);
  spoken = WithPluralNumbersInWords(spoken);
  spoken = WithPowersInWords(spoken);
  spoken = WithoutLoneQuestionMarks(spoken, subject);
  spoken = WithoutSigns(spoken);
  spoken = WithNumbersInWords(spoken);
  spoken = WithTidyBlanks(spoken);
  spoken = WithWordsRespelled(spoken);
  spoken = WithGroupsSpelled(spoken);
  spoken = WithLetterA(spoken);
  return WithCapitalsAfterStops(spoken);
}
