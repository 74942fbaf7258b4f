#include "SoundMarks.h"

#include <set>

#include "LineReader.h"
#include "engine/values/Pattern.h"

namespace {

const Pattern& Mark() {
  static const Pattern mark(R"((?<![\w/])/([A-Za-z]+)/(?![\w/]))");  // not in "and/or"
  return mark;
}

// The voice says a sound as a word of its own: "theshsound = sh".
std::set<std::string> ReadSounds() {
  static const Pattern word("^the([a-z]+)sound$");
  std::set<std::string> sounds;
  for (const NamedLine& line : ReadNamedLines(LinesOf({"content/speech/pronunciation.list"})))
    if (auto sound = word.Find(line.name)) sounds.insert((*sound)[1]);
  return sounds;
}

}  // namespace

std::string ReplaceSoundMarks(const std::string& text, const std::string& replacement) {
  static const std::set<std::string> sounds = ReadSounds();
  for (const Pattern::Match& mark : Mark().FindAll(text))
    if (!sounds.contains(mark[1]))
      throw std::runtime_error("the voice has no sound " + mark.text +
                               ": content/speech/pronunciation.list names them");
  return Mark().Replace(text, replacement);
}

bool HasSoundMark(const std::string& text) { return Mark().Matches(text); }
