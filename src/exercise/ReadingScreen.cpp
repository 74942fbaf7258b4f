#include "exercise/ReadingScreen.h"

#include <algorithm>
#include <map>
#include <set>

#include "concepts/AutoRead.h"
#include "core/Constants.h"
#include "core/Util.h"
#include "core/content/AssetManager.h"
#include "core/content/LocalContent.h"
#include "core/helpers/CollectionExtensions.h"
#include "core/helpers/StringExtensions.h"
#include "engine/scenes/Platform.h"
#include "engine/tasks/Waits.h"
#include "engine/values/Pattern.h"
#include "exercise/PrefetchSpeech.h"
#include "exercise/help/ExampleKind.h"
#include "flow/overlays/LoadingIndicator.h"
#include "localisation/ILocalizationManager.h"
#include "localisation/Voices.h"
#include "network/NetworkManager.h"
#include "questionstyles/QTemplate.h"

COMPONENT(ReadingScreen)

// --- The clips of a question

// Returns only what is read aloud: "#clock_7_20 What time is it?" → "What time is it?".
std::string ReadingScreen::RemoveImageNamesFromString(const std::string& text) {
  std::string words = Pattern("#.*? ").Replace(text, "");
  words = Pattern("§.*§").Replace(words, "");
  return Pattern("@.*@").Replace(words, "");
}

static std::string ClipInCurrentLanguage(const std::string& clip) {
  return LocalizedClipName(ILocalizationManager::CurrentLanguage(), clip);
}

// A question with only one part has a single clip. Otherwise, the parts are called A, B, C and so on.
static std::vector<std::string> ClipsOfParts(const Question& question) {
  const std::string words = ReadingScreen::RemoveImageNamesFromString(question.question);
  const size_t partCount = Chars::Split(words, "|").size();
  const std::string clip = std::to_string(question.id) + "_question";
  if (partCount == 1) return {ClipInCurrentLanguage(clip)};

  std::vector<std::string> clips;
  for (size_t i = 0; i < partCount; ++i) clips.push_back(ClipInCurrentLanguage(clip + char('A' + i)));
  return clips;
}

std::vector<std::string> ReadingScreen::GetInitialAudioToReadForQuestion(const Question& question) {
  if (BuildSettings::IsCurrentProduct(Constants::SPELL)) return GetAudioKeysToReadFromSpellQuestion(question);
  return {ClipsOfParts(question).front()};
}

static std::string FirstPartOf(const std::string& field) { return Chars::Trim(field.substr(0, field.find('|'))); }

// Returns the clips for a question in which the child adds something to a word. For "ing", they say: "Jump. Change the
// word jump by adding I N G."
static std::vector<std::string> ClipsForAddingTo(const std::string& word, const std::string& addition) {
  if (addition == "apos") return {word, ",", "add_apos", word};
  if (addition == "ed") return {word, ",", "add_change_the_word", word, "add_ed"};
  if (addition == "er") return {word, ",", "add_er"};
  if (addition == "est") return {word, ",", "add_est"};
  if (addition == "ing") return {word, ",", "add_change_the_word", word, "add_ing"};
  if (addition == "pl") return {word, ",", "add_make_the_word", word, "add_pl"};
  return {word, ",", "add_letters"};
}

static std::vector<std::string> ClipsForChoosing(const std::string& word, const std::string& task) {
  if (task == "ant") return {word, ",", "mc_ant", word};
  if (task == "mis") return {word, ",", "mc_mis"};
  return {word, ","};
}

std::vector<std::string> ReadingScreen::GetAudioKeysToReadFromSpellQuestion(const Question& question) {
  const std::string ownText = FirstPartOf(question.b);  // replaces the style's usual text, such as "Type the word."
  if (!Chars::IsBlank(ownText)) return {std::to_string(question.id) + "_question"};

  using Clips = std::vector<std::string>;
  const std::string word = QTemplate::SpokenWordKey(question.question);
  const std::string task = FirstPartOf(question.a);  // "ing" to add these letters, "mis" to find the right spelling
  const std::string trace = Chars::Length(question.question) > 1 ? "ftrace_word" : "ftrace_letter";
  const Clips writing = {word, ",", "lcwc_cover", ",", word, ",", "lcwc_type"};
  const Clips rearranging = {word, ",", "ana_rearrange", ",", word};
  // "ana…" asks for a word from its letters, "lcwc" means "look, cover, write, check", "mc" is multiple choice, "svac"
  // is about vowels and consonants, "syl" about syllables, "wpop" is word pop and "ws" a word search.
  const std::map<std::string, Clips> clipsOfStyles = {
      {"add", ClipsForAddingTo(word, task)},
      {"anapw", rearranging},
      {"anapwwe", rearranging},
      {"anat", rearranging},
      {"anatwe", {word, ",", "ana_spell", ",", word}},
      {"ftrace", {word, ",", trace, ",", word}},
      {"lcwc", writing},
      {"type", writing},
      {"mazespell", {word, ",", "mazespell", ",", word}},
      {"typete", {word, ",", "typete", ",", word}},
      {"mc", ClipsForChoosing(word, task)},
      {"mcpw", ClipsForChoosing(word, task)},
      {"prefix", {word, ",", "prefix"}},
      {"suffix", {word, ",", "suffix"}},
      {"svac", {word, ",", "svac"}},
      {"sorting", {"sorting"}},
      {"syl", {word, ",", "syl_part1_v2", word, "syl_part2"}},
      {"wpop", {word, ",", "wpop", word}},
      {"ws", {word, ",", "ws_part1", word, "ws_part2"}},
  };
  return GetValue(clipsOfStyles, question.StyleCode());
}

bool ReadingScreen::ShouldQuestionTextAutoRead() const {
  if (!ILocalizationManager::HasVoice()) return false;
  if (BuildSettings::IsCurrentProduct(Constants::SPELL)) return true;
  if (BuildSettings::Instance->sampleQuestionsBuild) {
    const float age = firstSampleQuestionAge.value_or(0);  // if nothing is known, the visitor may be too young to read
    return age <= Constants::autoReadThreshold;
  }
  return IsAutoReadOn();
}

// --- Reading

namespace {
// Animates the speaker while its clips are loading.
class ScopedSpeakerLoading {
 public:
  explicit ScopedSpeakerLoading(Ref<ExerciseSpeaker> speaker) : speaker(speaker) { speaker->PlayLoadingAnimation(); }
  ScopedSpeakerLoading(const ScopedSpeakerLoading&) = delete;
  ~ScopedSpeakerLoading() {
    if (speaker) speaker->StopLoadingAnimation();
  }

 private:
  Ref<ExerciseSpeaker> speaker;
};

bool IsOnline() { return !NetworkManager::Instance || NetworkManager::Instance->internetIsAvailable; }

bool IsPause(const std::string& key) { return key == ","; }

std::vector<std::string> MissingClips(const std::vector<std::string>& keys) {
  std::vector<std::string> missing;
  for (const std::string& key : keys) {
    const bool isListed = std::ranges::count(missing, key) > 0;
    if (!IsPause(key) && !isListed && !AssetManager::IsQuestionAudioLoaded(key)) missing.push_back(key);
  }
  return missing;
}

// Returns true in the installed spelling app, which includes its words, so the child can continue offline even if other
// clips are missing. A browser only loads words when needed, and the child can't spell a word without hearing it.
bool HasPackagedWordClips() {
  return BuildSettings::IsCurrentProduct(Constants::SPELL) && Platform::ThisDevice().kind != Platform::Kind::Browser;
}

bool LacksClipsOffline(const std::vector<std::string>& keys) {
  return !IsOnline() && !HasPackagedWordClips() && !MissingClips(keys).empty();
}
}  // namespace

void ReadingScreen::StopTTSCoRoutineIfRunning() {
  ttsCoroutine.Stop();
  questionAudioSource->Stop();
  exampleReading.Stop();
  exampleContentAudioSource->Stop();
}

void ReadingScreen::SetAudioToRead(std::vector<std::string> keys) {
  StopTTSCoRoutineIfRunning();
  audioToRead = std::move(keys);
  if (ShouldQuestionTextAutoRead()) PlayQuestionAudio(false);
}

bool ReadingScreen::IsReadingAloud() const {
  return questionAudioSource->IsPlaying() || exampleContentAudioSource->IsPlaying() || hintAudioSource->IsPlaying();
}

void ReadingScreen::PlayQuestionAudio(bool showOfflinePopupIfRequired, Ref<ExerciseSpeaker> speaker) {
  if (!speaker) speaker = questionSpeaker->object->GetInSubtree<ExerciseSpeaker>();
  const bool isSpeakerShown = speaker && speaker->object->IsActive();
  if (IsReadingAloud() || !isSpeakerShown) return;
  StopTTSCoRoutineIfRunning();
  ttsCoroutine = PlayAudioToRead(audioToRead, speaker, showOfflinePopupIfRequired);
}

Routine ReadingScreen::PlayAudioToRead(std::vector<std::string> keys, Ref<ExerciseSpeaker> speaker,
                                       bool showOfflinePopup) {
  // The first question is usually ready before the loading overlay has gone.
  co_await Until(LoadingIndicator::IsHidden);
  if (const auto missing = MissingClips(keys); !missing.empty()) {
    ScopedSpeakerLoading loading(speaker);
    co_await AssetManager::LoadOnDemandQuestionAudio(missing);
  }
  if (LacksClipsOffline(keys)) {
    if (showOfflinePopup) ShowMissingClipsPopup();
    co_return;
  }

  constexpr double gapAfterPause = 0.1, gapBetweenWords = 0.05;
  for (size_t i = 0; i < keys.size(); ++i) {
    if (IsPause(keys[i])) continue;
    const bool isAfterPause = i == 0 || IsPause(keys[i - 1]);
    co_await Seconds(isAfterPause ? gapAfterPause : gapBetweenWords);
    questionAudioSource->clip = AssetManager::GetQuestionAudio(keys[i]);
    if (questionAudioSource->clip) questionAudioSource->Play();
    co_await questionAudioSource->Finished();
  }
}

void ReadingScreen::PlayExampleContentAudio() {
  if (IsReadingAloud()) return;
  StopTTSCoRoutineIfRunning();  // the question may be between two clips
  exampleReading = ReadExample();
}

Routine ReadingScreen::ReadExample() {
  const std::string key = std::to_string(questionData.id) + "_example";
  if (!AssetManager::IsQuestionAudioLoaded(key)) {
    ScopedSpeakerLoading loading(exampleSpeaker);
    co_await AssetManager::LoadOnDemandQuestionAudio(key);
  }
  if (LacksClipsOffline({key})) {
    ShowMissingClipsPopup();
    co_return;
  }
  exampleContentAudioSource->clip = AssetManager::GetQuestionAudio(key);
  if (exampleContentAudioSource->clip) exampleContentAudioSource->Play();
}

// --- Preloading

// Returns the clips of a spelling question, apart from its hint.
static std::vector<std::string> ClipsOfSpellingQuestion(const Question& question) {
  std::vector<std::string> clips = ReadingScreen::GetAudioKeysToReadFromSpellQuestion(question);
  std::erase(clips, ",");

  const std::string code = question.StyleCode();
  const std::string& example = question.d;
  const bool hasMarks = example.find_first_of("#@") != example.npos || example.contains("§");
  const bool isExampleSpoken = !hasMarks;  // the marks stand for a picture, a text or a sound
  if (isExampleSpoken) clips.push_back(std::to_string(question.id) + "_example");
  // These styles speak again while the child is typing.
  if (code == "type" || code == "lcwc") clips.push_back("lcwc_type_word");
  if (code == "type") clips.insert(clips.end(), {"type3_type_again", "type3_type_last"});
  return clips;
}

static std::vector<std::string> ClipsOfQuestion(const Question& question) {
  const std::string& text = question.question;
  const std::string code = question.StyleCode();
  const std::string id = std::to_string(question.id);
  const std::string locale = QTemplate::SpeechLocale();
  std::vector<std::string> clips = ClipsOfParts(question);
  if (code == "dictation") clips.push_back(id + "_answer");
  if (code == "tenframe" && !text.contains('|')) clips.push_back("tenframe_questionB_" + locale);
  if (code == "timer") clips.push_back("timer_questionA_" + locale);

  if (ExampleKindOf(question) == ExampleKind::Sound) clips.push_back(id + "_example");
  return clips;
}

// Returns the clips without which the question can't be played, even if nothing is read aloud.
static std::vector<std::string> EssentialClips(const Question& question) {
  if (question.StyleCode() == "dictation") return {std::to_string(question.id) + "_answer"};
  return {};
}

// Returns the clips of a question, including its hint.
static std::vector<std::string> AllClips(const Question& question) {
  const bool isSpelling = BuildSettings::IsCurrentProduct(Constants::SPELL);
  std::vector<std::string> clips = isSpelling ? ClipsOfSpellingQuestion(question) : ClipsOfQuestion(question);
  const bool isWordSearch = question.StyleCode() == "ws";  // its hint highlights a letter
  const bool hasSpokenHint = !ReadingScreen::RemoveImageNamesFromString(question.hint).empty() && !isWordSearch;
  if (hasSpokenHint) clips.push_back(ClipInCurrentLanguage(std::to_string(question.id) + "_hint"));
  return clips;
}

static std::vector<std::string> ClipsOf(const std::vector<Question>& questions, bool isReadAloud) {
  std::vector<std::string> clips;
  for (const Question& question : questions) {
    const bool isEmptySlot = question.id == 0;  // the placement test chooses its question later
    if (isEmptySlot) continue;
    for (const std::string& clip : isReadAloud ? AllClips(question) : EssentialClips(question)) clips.push_back(clip);
  }
  return clips;
}

Task<void> PrefetchSpeech(std::vector<Question> questions) {
  static std::set<std::string> fetched;
  const ConnectionTracker connection;
  for (const std::string& clip : ClipsOf(questions, ILocalizationManager::HasVoice())) {
    if (fetched.contains(clip)) continue;
    const Clip loaded = co_await LocalContent::LoadSpeech(clip, Constants::TTSBucket(), connection);
    if (loaded) fetched.insert(clip);
  }
}

Task<void> ReadingScreen::LoadQuestionClips(std::vector<Question> questions) {
  const std::vector<std::string> clips = ClipsOf(questions, ShouldQuestionTextAutoRead());
  if (clips.empty()) co_return;
  AssetManager::SetQuestionAudio({});
  // On a slow network, the child may already be playing, and questions may have loaded some of the clips themselves.
  // Those clips are kept.
  co_await AssetManager::LoadOnDemandQuestionAudio(clips);
}
