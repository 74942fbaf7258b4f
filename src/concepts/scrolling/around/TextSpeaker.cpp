#include "concepts/scrolling/around/TextSpeaker.h"

#include "concepts/ConceptAudio.h"
#include "concepts/scrolling/ScrollingConceptManager.h"
#include "core/Constants.h"
#include "core/Util.h"
#include "core/colours/BrandColor.h"
#include "core/colours/Palette.h"

COMPONENT(TextSpeaker)
COMPONENT(HintSpeaker)

static ScrollingConceptManager& SpeakingPage() { return *ConceptConstants::ConceptManager(); }

Ref<Element> TextSpeaker::Parent() const { return object->GetInParents<Element>(); }

bool TextSpeaker::AutoPlay() const {
  const Ref<Element> text = Parent();
  if (!text) return true;
  return !InFrame() && !text->IsInSortingAnswerFrame() && !text->IsInTableCell();
}

bool TextSpeaker::InFrame() const {
  Ref<Element> text = Parent();
  return text && (text->IsInJoiningFrame() || text->IsInSortingFrame() || text->IsInTableCellUserSelect());
}

bool TextSpeaker::CurrentlyPlaying() const {
  const ScrollingConceptManager& page = SpeakingPage();
  return page.ttsAudioSource->IsPlaying() && page.currentSpeaker == this;
}

void TextSpeaker::SetContentOrHide(const std::string& text) {
  if (text != content && CurrentlyPlaying()) SpeakingPage().ttsAudioSource->Stop();
  content = text;
  played = false;
  loading = false;
  const bool canBeSpoken = ConceptAudio::GetKey(content, SpeakingPage().country).has_value();
  object->SetActive(canBeSpoken);
}

// --- Speaking

void TextSpeaker::PlayOnClick() {
  if (!InFrame()) return Play();
  Ref<Frame> tile = Parent()->Parent();
  PointerEvent event{.kind = PointerKind::Down, .position = Input::PointerPosition(), .handler = tile->object};
  tile->OnElementPressed(event);
  event.kind = PointerKind::Click;
  tile->OnElementClicked(event);
}

void TextSpeaker::Play() {
  if (loading || CurrentlyPlaying()) return;
  const ScrollingConceptManager& page = SpeakingPage();
  const bool isPageReading = page.autoPlaying && page.ttsAudioSource->IsPlaying();
  if (isPageReading && !InFrame()) return;
  Speak();
}

Task<void> TextSpeaker::Speak() {
  const bool wasPossible = co_await FetchAndPlay();
  if (wasPossible) played = true;
  SpeakingPage().loadingTTS = false;
}

void HintSpeaker::Play() {
  if (loading) return;
  AudioSource& source = *SpeakingPage().ttsAudioSource;
  if (CurrentlyPlaying()) return source.Stop();
  const bool isPageReading = SpeakingPage().autoPlaying && source.IsPlaying();
  if (!isPageReading) FetchAndPlay();
}

Task<bool> TextSpeaker::FetchAndPlay() {
  const std::optional<std::string> key = ConceptAudio::GetKey(content, SpeakingPage().country);
  if (!key) co_return true;  // there is nothing to say, so Speak can count it as read
  const std::string fetchedContent = content;
  const int stopsBefore = SpeakingPage().speechStops;
  loading = true;
  Clip clip = co_await Util::LoadTTS("KelvraCreator/" + *key, Constants::TTSConceptBucket());
  loading = false;
  if (content != fetchedContent) co_return false;  // the speaker has been given new text in the meantime
  if (SpeakingPage().speechStops != stopsBefore) co_return false;

  AudioSource& source = *SpeakingPage().ttsAudioSource;
  if (!source.IsActiveAndEnabled()) co_return false;
  source.Stop();
  source.clip = clip;
  SpeakingPage().currentSpeaker = this;
  if (clip) source.Play();
  co_return true;
}

// --- Appearance

void TextSpeaker::Update() {
  Ref<ScrollingConceptManager> page = ConceptConstants::ConceptManager();
  if (!page) return;
  const bool isBusy = page->autoPlaying && (page->ttsAudioSource->IsPlaying() || page->loadingTTS);
  UpdateSpeaker(CurrentlyPlaying(), isBusy && !InFrame());
}

void TextSpeaker::UpdateSpeaker(bool isActive, bool isDisabled) {
  const bool hasDisc = isActive || !hideBorder;
  border->object->SetActive(hasDisc);
  if (isActive) border->SetColor(BrandColor::ActiveSpeakerColor);
  else if (isDisabled) border->SetColor(BrandColor::InactiveSpeakerColor);
  else border->SetColor(Palette::Current().speaker);
  speaker->SetColor(isActive || isDisabled ? Palette::surface : Palette::Current().ink);

  const float side = hasDisc ? speakerSizeActive : speakerSizeHiddenBorder;
  if (speaker->object->Width() != side) speaker->object->SetSize({side, side});
}
