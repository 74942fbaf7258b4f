#include "engine/audio/SoundLength.h"

#include <algorithm>
#include <cstdint>

namespace {

uint32_t ByteAt(std::string_view bytes, size_t at) { return static_cast<unsigned char>(bytes[at]); }

uint32_t ReadLittleEndian(std::string_view bytes, size_t at) {
  return ByteAt(bytes, at) | ByteAt(bytes, at + 1) << 8 | ByteAt(bytes, at + 2) << 16 | ByteAt(bytes, at + 3) << 24;
}

double WavLength(std::string_view bytes) {
  constexpr size_t chunkHead = 8;
  uint32_t bytesPerSecond = 0;
  for (size_t at = 12; at + chunkHead <= bytes.size();) {
    std::string_view kind = bytes.substr(at, 4);
    size_t size = std::min<size_t>(ReadLittleEndian(bytes, at + 4), bytes.size() - at - chunkHead);
    if (kind == "fmt " && size >= 16) bytesPerSecond = ReadLittleEndian(bytes, at + chunkHead + 8);
    if (kind == "data") return bytesPerSecond ? double(size) / bytesPerSecond : 0;
    at += chunkHead + size + size % 2;
  }
  return 0;
}

struct Mp3Frame {
  size_t size = 0;  // 0 if there is no frame here
  double seconds = 0;
  explicit operator bool() const { return size > 0; }
};

Mp3Frame ReadMp3Frame(std::string_view bytes, size_t at) {
  constexpr int newRates[] = {0, 32, 40, 48, 56, 64, 80, 96, 112, 128, 160, 192, 224, 256, 320, 0};
  constexpr int oldRates[] = {0, 8, 16, 24, 32, 40, 48, 56, 64, 80, 96, 112, 128, 144, 160, 0};
  constexpr int samplesPerSecond[] = {44100, 48000, 32000, 0};
  if (at + 4 > bytes.size() || ByteAt(bytes, at) != 0xFF || (ByteAt(bytes, at + 1) & 0xE6) != 0xE2) return {};
  uint32_t version = ByteAt(bytes, at + 1) >> 3 & 3, third = ByteAt(bytes, at + 2);  // 3 is MPEG 1, 2 is MPEG 2
  bool isNew = version == 3;
  int kilobits = (isNew ? newRates : oldRates)[third >> 4];
  int frequency = samplesPerSecond[third >> 2 & 3] / (isNew ? 1 : version == 2 ? 2 : 4);
  if (version == 1 || !kilobits || !frequency) return {};
  int samples = isNew ? 1152 : 576;
  return {size_t(samples / 8 * kilobits * 1000 / frequency + (third >> 1 & 1)), double(samples) / frequency};
}

// Returns the offset of the first frame. A file can start with a tag that contains the title and cover art.
size_t Mp3Start(std::string_view bytes) {
  if (!bytes.starts_with("ID3") || bytes.size() < 10) return 0;
  return 10 + (ByteAt(bytes, 6) << 21 | ByteAt(bytes, 7) << 14 | ByteAt(bytes, 8) << 7 | ByteAt(bytes, 9));
}

double Mp3Length(std::string_view bytes) {
  double seconds = 0;
  size_t at = Mp3Start(bytes);
  while (Mp3Frame frame = ReadMp3Frame(bytes, at)) {
    seconds += frame.seconds;
    at += frame.size;
  }
  return seconds;
}

}  // namespace

double SoundLength(std::string_view bytes) {
  bool isWav = bytes.size() > 12 && bytes.starts_with("RIFF") && bytes.substr(8, 4) == "WAVE";
  return isWav ? WavLength(bytes) : Mp3Length(bytes);
}
