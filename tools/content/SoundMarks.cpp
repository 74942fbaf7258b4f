#include "SoundMarks.h"

#include <set>

#include "LineReader.h"
#include "engine/values/Pattern.h"

namespace {

const Pattern& Mark() {
  static const Pattern mark(R"((?<![\w/])/([A-Za-z]+)/(?![\w/]))");  // doesn't match in "and/or"
  return mark;
}

// Reads the sounds that the voice can say. Each is listed as a made-up word, such as "theshsound = sh".
std::set<std::string> ReadSounds() {
  static const Pattern word("^the([a-z]+)sound$");
  std::set<std::string> sounds;
  for (const NamedLine& line : ReadNamedLines(LinesOf({"content/speech/pronunciation.list"}))) {
    const auto match = word.Find(line.name);
    if (match) sounds.insert((*match)[1]);
  }
  return sounds;
}

}  // namespace

std::string ReplaceSoundMarks(const std::string& text, const std::string& replacement) {
  static const std::set<std::string> sounds = ReadSounds();
  for (const Pattern::Match& mark : Mark().FindAll(text))
    if (!sounds.contains(mark[1]))
      throw std::runtime_error("the voice has no sound " + mark.text +
                               ". content/speech/pronunciation.list has the sounds that it knows");
  return Mark().Replace(text, replacement);
}

bool HasSoundMark(const std::string& text) { return Mark().IsFoundIn(text); }
