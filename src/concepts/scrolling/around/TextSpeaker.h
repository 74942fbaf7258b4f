// The round button beside a text of a lesson, which reads it aloud through the page's one speech source.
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
  bool played = false, loading = false;
  bool hideBorder = false;  // on a tile or a cell, which is the button itself

  virtual void Play();  // never interrupts the page that reads itself, unless it is on a tile
  void PlayOnClick();   // on a tile it counts as a tap on the tile
  void UpdateSpeaker(bool isActive, bool isDisabled);
  bool CurrentlyPlaying() const;
  bool AutoPlay() const;                           // the page may read it by itself
  bool InFrame() const;                            // on a tile, or in a cell to choose
  void SetContentOrHide(const std::string& text);  // hidden when there is nothing to say

  void Update() override;

  FIELDS(border, speaker)
  ACTIONS(PlayOnClick)

 protected:
  Task<bool> FetchAndPlay();  // false when the page cannot speak now

 private:
  Ref<Element> Parent() const;
  Task<void> Speak();
};

// A second tap stops it.
class HintSpeaker : public TextSpeaker {
 public:
  void Play() override;
  void Update() override { UpdateSpeaker(CurrentlyPlaying(), false); }
};
