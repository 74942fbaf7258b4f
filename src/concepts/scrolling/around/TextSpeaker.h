// The round button next to some text in a lesson. It reads the text aloud with the page's only speech source.
#pragma once

#include "engine/drawing/graphics/Image.h"
#include "engine/tasks/Task.h"

class Element;

class TextSpeaker : public Component {
 public:
  static constexpr float speakerSizeActive = 40, speakerSizeHiddenBorder = 50;

  Ref<Graphic> border;  // the disc
  Ref<Image> speaker;
  std::string content;
  bool played = false;      // the page doesn't read this text by itself again
  bool loading = false;     // the clip is being fetched
  bool hideBorder = false;  // for tiles and cells, which are buttons themselves

  virtual void Play();  // doesn't interrupt a page that's reading by itself, unless this is on a tile
  void PlayOnClick();   // on a tile, counts as a tap on the tile
  void UpdateSpeaker(bool isActive, bool isDisabled);
  bool CurrentlyPlaying() const;
  bool AutoPlay() const;                           // true if the page may read this text by itself
  bool InFrame() const;                            // true on a tile, or in a cell that can be selected
  void SetContentOrHide(const std::string& text);  // hides the speaker if there is nothing to say

  void Update() override;

  FIELDS(border, speaker)
  ACTIONS(PlayOnClick)

 protected:
  Task<bool> FetchAndPlay();  // false if the page can't speak now

 private:
  Ref<Element> Parent() const;
  Task<void> Speak();
};

// Reads a hint aloud. A second tap stops it.
class HintSpeaker : public TextSpeaker {
 public:
  void Play() override;
  void Update() override { UpdateSpeaker(CurrentlyPlaying(), false); }
};
