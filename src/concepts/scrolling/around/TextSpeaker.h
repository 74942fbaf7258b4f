// The round button beside a text of a lesson, which reads it aloud through the page's one speech source.
#pragma once

#include "engine/drawing/graphics/Image.h"

class TextSpeaker : public Component {
 public:
  Ref<Graphic> border;  // the disc
  Ref<Image> speaker;
  std::string content;
  bool played = false, loading = false;
  bool hideBorder = false;  // on a tile or a cell, which is the button itself

  virtual void Play();
  void PlayOnClick();  // on a tile it counts as a tap on the tile
  void UpdateSpeaker(bool isActive, bool isDisabled);
  bool CurrentlyPlaying() const;

  FIELDS(border, speaker)
  ACTIONS(PlayOnClick)
};
