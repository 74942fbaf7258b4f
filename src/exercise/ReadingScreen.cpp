#include "exercise/ReadingScreen.h"

#include <algorithm>
#include <map>
#include <set>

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
#include "flow/overlays/LoadingIndicator.h"
#include "localisation/ILocalizationManager.h"
#include "localisation/Voices.h"
#include "network/NetworkManager.h"
#include "questionstyles/QTemplate.h"
#include "state/document/CurrentStateManager.h"

COMPONENT(ReadingScreen)

// --- The clips of a question

std::string ReadingScreen::RemoveImageNamesFromString(const std::string& text) {
  return Pattern("@.*@").Replace(Pattern("§.*§").Replace(Pattern("#.*? ").Replace(text, ""), ""), "");
}

static std::string ClipInCurrentLanguage(const std::string& clip) {
  return LocalizedClipName(ILocalizationManager::CurrentLanguage(), clip);
}

// A question with only one part has a single clip. Otherwise, the parts are called A, B, C and so on.
static std::vector<std::string> ClipsOfParts(const Question& question) {
  size_t parts = Chars::Split(ReadingScreen::RemoveImageNamesFromString(question.question), "|").size();
  std::string clip = std::to_string(question.id) + "_question";
  if (parts == 1) return {ClipInCurrentLanguage(clip)};
  std::vector<std::string> clips;
  for (size_t i = 0; i < parts; ++i) clips.push_back(ClipInCurrentLanguage(clip + char('A' + i)));
  return clips;
}

std::vector<std::string> ReadingScreen::GetInitialAudioToReadForQuestion(const Question& question) {
  if (BuildSettings::IsCurrentProduct(Constants::SPELL)) return GetAudioKeysToReadFromSpellQuestion(question);
  return {ClipsOfParts(question).front()};
}

std::vector<std::string> ReadingScreen::GetAudioKeysToReadFromSpellQuestion(const Question& question) {
  using Keys = std::vector<std::string>;
  auto firstPart = [](const std::string& text) { return text.substr(0, text.find('|')); };
  if (!Chars::IsBlank(firstPart(question.b))) return {std::to_string(question.id) + "_question"};

  const std::string code = question.StyleCode(), a = firstPart(question.a);
  const std::string word = QTemplate::SpokenWordKey(question.question);
  const std::string traced = Chars::Length(question.question) > 1 ? "ftrace_word" : "ftrace_letter";
  const Keys typed = {word, ",", "lcwc_cover", ",", word, ",", "lcwc_type"};
  const Keys rearranged = {word, ",", "ana_rearrange", ",", word};
  const std::map<std::string, Keys> added = {{"apos", {word, ",", "add_apos", word}},
                                             {"ed", {word, ",", "add_change_the_word", word, "add_ed"}},
                                             {"er", {word, ",", "add_er"}},
                                             {"est", {word, ",", "add_est"}},
                                             {"ing", {word, ",", "add_change_the_word", word, "add_ing"}},
                                             {"pl", {word, ",", "add_make_the_word", word, "add_pl"}}};
  const Keys choice = a == "ant"   ? Keys{word, ",", "mc_ant", word}
                      : a == "mis" ? Keys{word, ",", "mc_mis"}
                                   : Keys{word, ","};
  const std::map<std::string, Keys> keys = {
      {"add", added.contains(a) ? added.at(a) : Keys{word, ",", "add_letters"}},
      {"anapw", rearranged},
      {"anapwwe", rearranged},
      {"anat", rearranged},
      {"anatwe", {word, ",", "ana_spell", ",", word}},
      {"ftrace", {word, ",", traced, ",", word}},
      {"lcwc", typed},
      {"type", typed},
      {"mazespell", {word, ",", "mazespell", ",", word}},
      {"typete", {word, ",", "typete", ",", word}},
      {"mc", choice},
      {"mcpw", choice},
      {"prefix", {word, ",", "prefix"}},
      {"suffix", {word, ",", "suffix"}},
      {"svac", {word, ",", "svac"}},
      {"sorting", {"sorting"}},
      {"syl", {word, ",", "syl_part1_v2", word, "syl_part2"}},
      {"wpop", {word, ",", "wpop", word}},
      {"ws", {word, ",", "ws_part1", word, "ws_part2"}},
  };
  return GetValue(keys, code);
}

bool ReadingScreen::ShouldQuestionTextAutoRead() const {
  if (!ILocalizationManager::HasVoice()) return false;
  if (BuildSettings::IsCurrentProduct(Constants::SPELL)) return true;
  if (BuildSettings::Instance->sampleQuestionsBuild) return firstSampleQuestionAge <= Constants::autoReadThreshold;
  auto chosen = CurrentStateManager::GetJsonPropertyAs<std::optional<bool>>(StateKeys::autoRead);
  return chosen.value_or(CurrentStateManager::GetActualAge() < 9);
}

// --- Reading. A new request is ignored while a clip is playing, and otherwise replaces the previous one.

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

std::vector<std::string> MissingClips(const std::vector<std::string>& keys) {
  std::vector<std::string> missing;
  for (const std::string& key : keys) {
    bool isListed = std::ranges::count(missing, key) > 0;
    if (key != "," && !isListed && !AssetManager::IsQuestionAudioLoaded(key)) missing.push_back(key);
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
  if (IsReadingAloud() || !speaker || !speaker->object->IsActive()) return;
  StopTTSCoRoutineIfRunning();
  ttsCoroutine = PlayAudioToRead(audioToRead, speaker, showOfflinePopupIfRequired);
}

Routine ReadingScreen::PlayAudioToRead(std::vector<std::string> keys, Ref<ExerciseSpeaker> speaker,
                                       bool showOfflinePopup) {
  // The first question is ready a second before the child can see it.
  co_await Until([] { return !LoadingIndicator::Instance || !LoadingIndicator::Instance->IsShowing(); });
  if (const auto missing = MissingClips(keys); !missing.empty()) {
    ScopedSpeakerLoading loading(speaker);
    co_await AssetManager::LoadOnDemandQuestionAudio(missing);
  }
  if (LacksClipsOffline(keys)) {
    if (showOfflinePopup) ShowMissingClipsPopup();
    co_return;
  }
  double gap = 0.1;
  for (const std::string& key : keys) {
    if (key == ",") {
      gap = 0.1;
      continue;
    }
    co_await Seconds(gap);
    questionAudioSource->clip = AssetManager::GetQuestionAudio(key);
    if (questionAudioSource->clip) questionAudioSource->Play();
    co_await questionAudioSource->Finished();
    gap = 0.05;
  }
}

void ReadingScreen::PlayExampleContentAudio() {
  if (IsReadingAloud()) return;
  StopTTSCoRoutineIfRunning();  // the question may be between two clips
  exampleReading = ReadExample();
}

Routine ReadingScreen::ReadExample() {
  std::string key = std::to_string(questionData.id) + "_example";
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

// Returns the clips that a spelling question plays by itself.
static std::vector<std::string> ClipsOfSpellingQuestion(const Question& question) {
  std::vector<std::string> clips = ReadingScreen::GetAudioKeysToReadFromSpellQuestion(question);
  std::erase(clips, ",");
  std::string code = question.StyleCode();
  if (question.d.find_first_of("#@") == question.d.npos && !question.d.contains("§"))
    clips.push_back(std::to_string(question.id) + "_example");
  if (code == "type" || code == "lcwc") clips.push_back("lcwc_type_word");
  if (code == "type") clips.insert(clips.end(), {"type3_type_again", "type3_type_last"});
  return clips;
}

static std::vector<std::string> ClipsOfQuestion(const Question& question) {
  static const Pattern spokenExample("@.*@");
  std::vector<std::string> clips = ClipsOfParts(question);
  std::string code = question.StyleCode(), id = std::to_string(question.id);
  std::string locale = QTemplate::SpeechLocale();
  if (code == "dictation") clips.push_back(id + "_answer");
  if (code == "tenframe" && !question.question.contains('|')) clips.push_back("tenframe_questionB_" + locale);
  if (code == "timer") clips.push_back("timer_questionA_" + locale);

  bool isComprehension = question.show_hide == 1 && BuildSettings::IsCurrentProduct(Constants::ENGLISH);
  bool showsPicture = question.question.contains('#') && code != "sliding";
  if (!isComprehension && !showsPicture && !question.question.contains("§") &&
      spokenExample.IsFoundIn(question.question))
    clips.push_back(id + "_example");
  return clips;
}

static std::vector<std::string> ClipsOf(const std::vector<Question>& questions, bool includeTexts) {
  std::vector<std::string> clips;
  for (const Question& question : questions) {
    if (question.id == 0) continue;  // a slot in the placement that gets its question later
    std::string id = std::to_string(question.id);
    if (!includeTexts) {
      if (question.StyleCode() == "dictation") clips.push_back(id + "_answer");
      continue;
    }
    bool isSpelling = BuildSettings::IsCurrentProduct(Constants::SPELL);
    for (const std::string& clip : isSpelling ? ClipsOfSpellingQuestion(question) : ClipsOfQuestion(question))
      clips.push_back(clip);
    if (!ReadingScreen::RemoveImageNamesFromString(question.hint).empty() && question.StyleCode() != "ws")
      clips.push_back(ClipInCurrentLanguage(id + "_hint"));
  }
  return clips;
}

Task<void> PrefetchSpeech(std::vector<Question> questions) {
  static std::set<std::string> fetched;
  const ConnectionTracker connection;
  for (const std::string& clip : ClipsOf(questions, ILocalizationManager::HasVoice()))
    if (!fetched.contains(clip) && co_await LocalContent::LoadSpeech(clip, Constants::TTSBucket(), connection))
      fetched.insert(clip);
}

Task<void> ReadingScreen::LoadQuestionClips(std::vector<Question> questions) {
  const std::vector<std::string> clips = ClipsOf(questions, ShouldQuestionTextAutoRead());
  if (clips.empty()) co_return;
  AssetManager::SetQuestionAudio({});
  // On a slow network, the child may already be playing, and questions may have loaded some of the clips themselves.
  // Those clips are kept.
  co_await AssetManager::LoadOnDemandQuestionAudio(clips);
}
