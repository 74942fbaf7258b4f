#include "questionstyles/QTemplate.h"

#include <algorithm>
#include <map>
#include <set>

#include "core/BuildSettings.h"
#include "core/Constants.h"
#include "core/colours/BrandColor.h"
#include "core/helpers/CollectionExtensions.h"
#include "core/helpers/SceneObjectExtensions.h"
#include "engine/drawing/graphics/UIRoundedRect.h"
#include "engine/values/Chars.h"
#include "engine/values/culture/Culture.h"
#include "engine/widgets/Button.h"
#include "state/document/CurrentStateManager.h"

std::vector<int>& QTemplate::PopulateValues(std::vector<int>& list, int listSize, int minValue, int maxValue) {
  const bool isRangeTooSmall = maxValue - minValue + 1 < listSize;
  if (isRangeTooSmall) return list;
  while (std::ssize(list) < listSize) {
    int value = Random::Whole(minValue, maxValue + 1);
    // If the list already has this number, take the next one that's free.
    while (std::ranges::count(list, value)) value = value == maxValue ? minValue : value + 1;
    list.push_back(value);
  }
  return list;
}

static std::vector<Color> RandomButtonColours(size_t count) {
  std::vector<Color> colours;
  for (size_t i = 0; i < count; ++i) colours.push_back(BrandColor::colorWheel[i % BrandColor::colorWheel.size()]);
  Shuffle(colours);
  return colours;
}

void QTemplate::AddMultipleChoice(SceneObject& mcStage, std::vector<std::string>& answers, EngineObject* owner,
                                  std::function<void(const std::string& answer)> onComplete) {
  const size_t buttonCount = std::min(mcStage.ChildCount(), answers.size());
  const std::vector<Color> colours = RandomButtonColours(buttonCount);
  Shuffle(answers);

  for (size_t i = 0; i < mcStage.ChildCount(); ++i) {
    const Ref<SceneObject> button = mcStage.Child(i);
    if (i >= answers.size()) {
      button->SetActive(false);
      continue;
    }
    button->Get<Button>()->onClick.Add(owner, [onComplete, answer = answers[i]] { onComplete(answer); });
    const Ref<SceneObject> cover = button->Find("Cover");
    LoadContent(cover ? *cover : *button, answers[i]);  // pictures belong on the cover, not on the other shapes
    const Ref<UIRoundedRect> face = button->GetInDirectChild<UIRoundedRect>();
    if (face) face->SetColor(colours[i]);
  }
}

QTemplate::SecondPart QTemplate::ReadSecondPart(const Question& question) {
  const size_t lastBar = question.question.rfind('|');
  const std::string text = question.question.substr(lastBar + 1);  // without a bar, this is the whole text
  return {.text = Chars::Trim(text), .audioKey = std::to_string(question.id) + "_questionB"};
}

void QTemplate::ReplaceFirstPart(QuestionScreen& screen, const SecondPart& secondPart,
                                 const Ref<ExerciseSpeaker>& speaker) {
  screen.SetQuestionText("");
  screen.questionSpeaker->object->SetActive(false);
  screen.SetAudioToRead(secondPart.audioKey);
  // The child hasn't asked for speech, so if the device is offline, don't cover the answers with a dialog.
  if (screen.ShouldQuestionTextAutoRead()) screen.PlayQuestionAudio(/*showOfflinePopupIfRequired=*/false, speaker);
}

bool QTemplate::IsAboutNumbers() {
  return BuildSettings::IsCurrentProduct(Constants::MATHS) || BuildSettings::IsCurrentProduct(Constants::TABLES);
}

std::string QTemplate::SpeechLocale() {
  static const std::map<std::string, std::string> locales = {
      {"br", "br"}, {"prt", "br"}, {"bra", "br"}, {"usa", "usa"}, {"esp", "esp"}, {"dom", "esp"}, {"col", "esp"}};
  auto found = locales.find(CurrentStateManager::GetJsonProperty(StateKeys::countryCode));
  return found == locales.end() ? "eng" : found->second;
}

std::vector<std::string> QTemplate::SpellingOptions(const Question& question) {
  std::vector<std::string> options = Chars::Split(question.a, "|");
  std::erase_if(options, [](const std::string& option) { return Chars::IsBlank(option); });
  // Authors write "mis|freind|frend": two misspellings of the question's word, which is the right option.
  const bool hasOnlyMisspellings = !options.empty() && Chars::Trim(options.front()) == "mis";
  if (hasOnlyMisspellings) options.front() = question.question;
  return options;
}

std::string QTemplate::SpokenWordKey(const std::string& word) {
  // These words' clips have the prefix "word_". Without it, "we're" would play the clip for "were", and "sorting" would
  // play a prompt.
  static const std::set<std::string> wordsWithPrefix = {"he'll", "i'd",   "i'll",   "she'd",   "she'll", "we'd",
                                                        "we'll", "we're", "prefix", "sorting", "suffix"};
  const std::string lowerWord = Chars::Trim(Culture::Invariant().Lower(word));
  std::string key = Chars::ReplaceAll(lowerWord, "’", "'");
  const std::string prefix = wordsWithPrefix.contains(key) ? "word_" : "";
  for (const char* mark : {" ", "'"}) key = Chars::ReplaceAll(key, mark, "");
  return prefix + key;
}
