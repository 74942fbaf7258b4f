#include "Mp3.h"

#include <lame/lame.h>
#include <unistd.h>

#include <fstream>
#include <memory>
#include <stdexcept>

static std::string Mp3Of(std::span<const short> samples, int samplesPerSecond, Mp3Rate rate) {
  std::unique_ptr<lame_global_flags, int (*)(lame_t)> encoder(lame_init(), lame_close);
  lame_set_num_channels(encoder.get(), 1);
  lame_set_mode(encoder.get(), MONO);
  lame_set_in_samplerate(encoder.get(), samplesPerSecond);
  if (rate.fewerWhereEnough) {
    lame_set_VBR(encoder.get(), vbr_abr);
    lame_set_VBR_mean_bitrate_kbps(encoder.get(), rate.kilobits);
    lame_set_lowpassfreq(encoder.get(), 7000);  // the default is lower, and makes "s" sound like "f"
    lame_set_out_samplerate(encoder.get(), samplesPerSecond);
  } else {
    lame_set_brate(encoder.get(), rate.kilobits);
  }
  lame_set_quality(encoder.get(), 5);
  lame_set_bWriteVbrTag(encoder.get(), 0);  // it would be played as a silent first frame
  lame_init_params(encoder.get());

  std::string mp3(samples.size() * 5 / 4 + 7200, '\0');  // the largest possible size
  auto* out = reinterpret_cast<unsigned char*>(mp3.data());
  int length =
      lame_encode_buffer(encoder.get(), samples.data(), samples.data(), int(samples.size()), out, int(mp3.size()));
  if (length < 0) throw std::runtime_error("cannot encode a sound");
  length += lame_encode_flush(encoder.get(), out + length, int(mp3.size()) - length);
  mp3.resize(size_t(length));
  return mp3;
}

void WriteMp3(const std::filesystem::path& file, std::span<const short> samples, int samplesPerSecond, Mp3Rate rate) {
  const std::filesystem::path newFile = file.string() + ".new" + std::to_string(getpid());
  std::filesystem::create_directories(file.parent_path());
  std::ofstream stream(newFile, std::ios::binary);
  stream << Mp3Of(samples, samplesPerSecond, rate);
  stream.close();
  if (!stream) {
    std::filesystem::remove(newFile);
    throw std::runtime_error("cannot write " + file.string() + ". Is the disk full?");
  }
  std::filesystem::rename(newFile, file);
}
