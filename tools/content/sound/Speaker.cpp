#include "Speaker.h"

#include <flite/flite.h>
#include <spawn.h>
#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cmath>
#include <cstdio>
#include <cstring>
#include <memory>
#include <stdexcept>
#include <thread>
#include <utility>

#include "Mp3.h"
#include "engine/values/Pattern.h"

extern "C" cst_voice* register_cmu_us_awb(const char* folder);

namespace {

// If these are changed, everything is spoken again.
constexpr char wayOfSpeaking[] = "awb 4";
constexpr char wayOfOtherVoices[] = "espeak 2 ";
constexpr float slowness = 1.15f;

using WordSounds = std::map<std::string, std::string>;

// Only one of these can exist at a time, because the voice is global. It knows our pronunciations until it's destroyed.
class FliteVoice {
 public:
  explicit FliteVoice(const WordSounds& sounds) {
    flite_feat_set_float(voice->features, "duration_stretch", slowness);
    for (auto& [word, phones] : sounds)
      lexicon->lex_addenda =
          cons_val(cst_lex_make_entry(lexicon, (word + " : " + phones).c_str()), lexicon->lex_addenda);
    // Look in our list first, because the voice spells out words that it can't pronounce, such as "twelfths".
    static const cst_itemfunc itsWay = val_itemfunc(feat_val(voice->features, "tokentowords_func"));
    feat_set(voice->features, "tokentowords_func", itemfunc_val([](cst_item* written) {
               cst_val* ours = OurWord(written);
               return ours ? ours : itsWay(written);
             }));
  }
  FliteVoice(const FliteVoice&) = delete;
  ~FliteVoice() {
    delete_val(lexicon->lex_addenda);
    lexicon->lex_addenda = nullptr;
  }

  using Utterance = std::unique_ptr<cst_utterance, void (*)(cst_utterance*)>;
  Utterance Say(const std::string& text) const {
    Utterance said(flite_synth_text(text.c_str(), voice), delete_utterance);
    if (!said) throw std::runtime_error("cannot speak: " + text);
    return said;
  }

 private:
  cst_voice* voice = Load();
  cst_lexicon* lexicon = val_lexicon(feat_val(voice->features, "lexicon"));

  static cst_voice* Load() {
    flite_init();
    return register_cmu_us_awb(nullptr);
  }

  // Returns null if our list doesn't have the word.
  static cst_val* OurWord(cst_item* written) {
    const cst_lexicon* lexicon = val_lexicon(feat_val(item_utt(written)->features, "lexicon"));
    std::string word = item_feat_string(written, "name");
    std::ranges::transform(word, word.begin(), [](unsigned char letter) { return std::tolower(letter); });
    const bool isOurs = val_assoc_string(word.c_str(), lexicon->lex_addenda) != nullptr;
    return isOurs ? cons_val(string_val(word.c_str()), nullptr) : nullptr;
  }
};

// Replaces signs that the voice can't read, and writes the letter A as "ay" where the voice would take it for the
// article.
std::string ForTheVoice(std::string text) {
  static const std::pair<Pattern, const char*> changes[] = {
      {Pattern("[‘’]"), "'"},
      {Pattern("[“”]"), "\""},
      {Pattern(" ?[–—…] ?"), ", "},
      {Pattern("[éè]"), "e"},
      {Pattern(R"((?<=[\w,] )A\b(?!')|^A(?= [A-Z]\b))"), "ay"},
  };
  for (auto& [sign, plain] : changes) text = sign.Replace(text, plain);
  return text;
}

// Cuts pauses at both ends, because clips are played in a row, and should start as soon as the child taps the speaker.
// Leaves a margin for soft sounds.
std::span<const short> WithoutPauses(std::span<const short> all, int samplesPerSecond) {
  const auto isHeard = [](short sample) { return std::abs(sample) > 150; };
  const ptrdiff_t pauseBefore = std::ranges::find_if(all, isHeard) - all.begin();
  const ptrdiff_t pauseAfter = std::find_if(all.rbegin(), all.rend(), isHeard) - all.rbegin();
  const bool isSilent = pauseBefore == std::ssize(all);
  if (isSilent) return all;

  const ptrdiff_t margin = samplesPerSecond * 3 / 100;
  const ptrdiff_t cutBefore = std::max<ptrdiff_t>(pauseBefore - margin, 0);
  const ptrdiff_t cutAfter = std::max<ptrdiff_t>(pauseAfter - margin, 0);
  return {all.begin() + cutBefore, all.end() - cutAfter};
}

// An empty file counts as missing, because it was written just before a power cut.
bool IsMissing(const SpeechJob& job) {
  std::error_code noFile;
  return std::filesystem::file_size(job.file, noFile) == 0 || noFile;
}

// Short texts are clearer, because a child can guess less in them. For all texts, that would take a third more space.
int KilobitsFor(const std::string& text) {
  constexpr size_t shortLength = 40;
  return text.size() <= shortLength ? 24 : 18;
}

void Write(const SpeechJob& job, std::span<const short> said, int samplesPerSecond) {
  WriteMp3(job.file, WithoutPauses(said, samplesPerSecond), samplesPerSecond,
           {.kilobits = KilobitsFor(job.text), .fewerWhereEnough = true});
}

// Speaks as slowly and as loudly as the English voice. Runs espeak-ng as a separate program, because of its licence.
void SpeakInOtherVoice(const SpeechJob& job) {
  constexpr size_t headerBytes = 44;
  constexpr int samplesPerSecond = 22050;
  const std::string voice(job.voice);
  const std::string wave = job.file.string() + ".new" + std::to_string(getpid()) + ".wav";
  const char* arguments[] = {"espeak-ng",  "-s120", "-a85",           "-v",   voice.c_str(), "-w",
                             wave.c_str(), "--",    job.text.c_str(), nullptr};
  std::filesystem::create_directories(job.file.parent_path());
  pid_t child = 0;
  int status = posix_spawnp(&child, arguments[0], nullptr, nullptr, const_cast<char**>(arguments), environ);
  if (status == 0) waitpid(child, &status, 0);
  const std::string bytes = status == 0 ? ReadSource(wave) : "";
  std::filesystem::remove(wave);
  if (bytes.size() <= headerBytes) throw std::runtime_error("espeak-ng cannot speak: " + job.text);

  std::vector<short> samples((bytes.size() - headerBytes) / sizeof(short));
  std::memcpy(samples.data(), bytes.data() + headerBytes, samples.size() * sizeof(short));
  Write(job, samples, samplesPerSecond);
}

// The voice's "f" and "th" are so soft that they can't be heard on their own, as in "/f/ is for feather".
void AmplifySoftSounds(const cst_utterance& said, cst_wave& wave) {
  constexpr int gain = 5;
  const auto isPause = [](const cst_item* phone) {
    return phone && std::string_view(item_feat_string(phone, "name")) == "pau";
  };
  const auto endOf = [&wave](const cst_item* phone) {
    return std::min(wave.num_samples, int(item_feat_float(phone, "end") * float(wave.sample_rate)));
  };

  for (cst_item* phone = relation_head(utt_relation(&said, "Segment")); phone; phone = item_next(phone)) {
    const std::string_view name = item_feat_string(phone, "name");
    const bool isSoft = name == "f" || name == "th";
    const bool isOnItsOwn = isPause(item_prev(phone)) && isPause(item_next(phone));
    if (!isSoft || !isOnItsOwn) continue;

    const int start = endOf(item_prev(phone));
    const int end = endOf(phone);
    for (int i = start; i < end; ++i) wave.samples[i] = short(std::clamp(wave.samples[i] * gain, -32767, 32767));
  }
}

void Speak(const FliteVoice& voice, const SpeechJob& job) {
  if (job.voice != englishVoice) return SpeakInOtherVoice(job);
  FliteVoice::Utterance said = voice.Say(ForTheVoice(job.text));
  cst_wave* wave = utt_wave(said.get());
  AmplifySoftSounds(*said, *wave);
  Write(job, {wave->samples, size_t(wave->num_samples)}, wave->sample_rate);
}

constexpr size_t noMore = SIZE_MAX / 2;

// Runs in several processes, which share a counter for the next job. If one of them fails, for example because the disk
// is full, all of them stop.
int Work(const WordSounds& sounds, const std::vector<SpeechJob>& jobs, std::atomic<size_t>& next) {
  try {
    FliteVoice voice(sounds);
    for (size_t i = next++; i < jobs.size(); i = next++)
      if (IsMissing(jobs[i])) Speak(voice, jobs[i]);  // another program may have spoken it by now
    return 0;
  } catch (const std::exception& problem) {
    const bool isFirstToFail = next.exchange(noMore) < noMore;
    if (isFirstToFail) std::fprintf(stderr, "\n%s\n", problem.what());
    return 1;
  }
}

// Shows the progress on a single line, but only in a terminal, to keep logs short.
class Progress {
 public:
  explicit Progress(size_t count) : count(count) {}
  void Show(size_t done) const {
    if (!isatty(STDOUT_FILENO)) return;
    const std::chrono::duration<double, std::ratio<60>> minutesSpent = std::chrono::steady_clock::now() - start;
    const double minutesPerText = minutesSpent.count() / double(std::max<size_t>(done, 1));
    const double minutesLeft = minutesPerText * double(count - done);
    std::printf("\rSpeaking %zu of %zu texts", done, count);
    if (done > 100 && minutesLeft > 0.5) std::printf(", %.0f min left ", std::ceil(minutesLeft));
    std::fflush(stdout);
  }
  void End() const { std::printf("%sSpoken: %zu texts\n", isatty(STDOUT_FILENO) ? "\r\033[K" : "", count); }

 private:
  size_t count;
  std::chrono::steady_clock::time_point start = std::chrono::steady_clock::now();
};

// Shows the progress until the worker ends. Returns false if it has failed.
bool WaitFor(pid_t worker, const std::atomic<size_t>& next, size_t count, const Progress& progress) {
  const bool hasStarted = worker >= 0;
  if (!hasStarted) return false;
  int status = 0;
  pid_t ended = 0;
  while ((ended = waitpid(worker, &status, WNOHANG)) == 0) {
    progress.Show(std::min(next.load(), count));
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
  }
  return ended > 0 && status == 0;
}

}  // namespace

Speaker::Speaker(const SourceLines& pronunciations) {
  static const Pattern word("^[a-z]+$");
  static const Pattern phones(
      "^((aa|ae|ah|ao|aw|ax|ay|eh|er|ey|ih|iy|ow|oy|uh|uw)[01]? |"
      "(ch|dh|hh|jh|ng|sh|th|zh|[bdfgklmnprstvwyz]) )+$");
  for (const NamedLine& entry : ReadNamedLines(pronunciations)) {
    if (!word.IsFoundIn(entry.name)) entry.line.Refuse("write one word, in lower case and without an apostrophe");
    if (!phones.IsFoundIn(entry.text + " ")) entry.line.Refuse("the voice does not know one of these sounds");
    sounds[entry.name] = entry.text;
  }
}

uint64_t Speaker::FingerprintOf(const std::string& text, std::string_view voice) const {
  if (voice != englishVoice) return Fingerprint(text, Fingerprint(voice, Fingerprint(wayOfOtherVoices)));

  // Add the pronunciations of those words that have one of ours.
  uint64_t fingerprint = Fingerprint(text, Fingerprint(wayOfSpeaking));
  std::string word;
  for (unsigned char letter : ForTheVoice(text) + " ") {
    if (std::isalpha(letter)) {
      word += char(std::tolower(letter));
      continue;
    }
    const auto found = sounds.find(word);
    if (found != sounds.end()) fingerprint = Fingerprint(found->second, fingerprint);
    // The voice looks up "zebra's" as "zebra", but "isn't" as "isnt", so we need both forms.
    if (letter != '\'') word.clear();
  }
  return fingerprint;
}

std::string Speaker::SoundsOf(const std::string& text) const {
  FliteVoice voice(sounds);
  FliteVoice::Utterance said = voice.Say(ForTheVoice(text));
  std::string phones;
  for (cst_item* phone = relation_head(utt_relation(said.get(), "Segment")); phone; phone = item_next(phone)) {
    if (!phones.empty()) phones += " ";
    phones += item_feat_string(phone, "name");
  }
  return phones;
}

void Speaker::SpeakMissing(std::vector<SpeechJob> jobs) const {
  std::erase_if(jobs, [](const SpeechJob& job) { return !IsMissing(job); });
  if (jobs.empty()) return;

  // The workers are processes, so the number of the next job has to be in memory that they share.
  void* shared = mmap(nullptr, sizeof(std::atomic<size_t>), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
  if (shared == MAP_FAILED) throw std::bad_alloc();
  auto* next = new (shared) std::atomic<size_t>(0);

  std::fflush(nullptr);
  const size_t workerCount = std::clamp<size_t>(std::thread::hardware_concurrency(), 1, jobs.size());
  std::vector<pid_t> workers;
  for (size_t i = 0; i < workerCount; ++i) {
    const pid_t worker = fork();
    const bool isWorker = worker == 0;
    if (isWorker) _exit(Work(sounds, jobs, *next));
    workers.push_back(worker);
  }

  const Progress progress(jobs.size());
  bool hasFailed = false;
  for (pid_t worker : workers) {
    const bool succeeded = WaitFor(worker, *next, jobs.size(), progress);
    if (!succeeded) hasFailed = true;
  }
  munmap(shared, sizeof(*next));
  if (hasFailed) throw std::runtime_error("Some texts could not be spoken. Start it again to do the rest.");
  progress.End();
}
