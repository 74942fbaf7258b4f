// Shows pictures one after the other on the Image of its object.
//
//   <image name="monkey" component="PictureSequence" size="200 200">
//     <list field="clips">
//       <item name="Wait" pictures="monkey/sit monkey/blink" length="2"/>
//       <item name="Climb" pictures="monkey/up1 monkey/up2 monkey/up3" length="0.26" loops="no"/>
//     </list>
//   </image>
//
// The first clip begins within the call that shows the object or switches the component on (SetEnabled). Switched
// off, it leaves the picture that was shown last.
#pragma once

#include "engine/drawing/pictures/Picture.h"
#include "engine/objects/Component.h"
#include "engine/tasks/Task.h"

class PictureSequence : public Component {
 public:
  struct PictureClip {
    std::string name;
    std::vector<Picture> pictures;  // each for the same time; name one twice to hold it longer
    float length = 1;               // seconds for all of them
    bool loops = true;              // otherwise the last picture stays
    RECORD(name, pictures, length, loops)
  };
  std::vector<PictureClip> clips;

  // From its start. Does nothing while hidden or switched off; an unknown name is an error in the log.
  void Play(const std::string& name);
  bool IsPlaying() const { return playing.IsRunning(); }
  // Of the clip that was begun last.
  float ClipLength() const { return current < clips.size() ? clips[current].length : 0; }

  void OnEnable() override { Begin(0); }
  void OnDisable() override;
  FIELDS(clips)
  ACTIONS(Play)

 private:
  void Begin(size_t index);
  Routine Run(PictureClip clip);

  size_t current = 0;
  Routine playing;
};
