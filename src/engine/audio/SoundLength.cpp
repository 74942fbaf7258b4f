#include "engine/audio/SoundLength.h"

#include <algorithm>
#include <cstdint>
#include <optional>

namespace {

uint32_t ByteAt(std::string_view bytes, size_t offset) { return static_cast<unsigned char>(bytes[offset]); }

uint32_t ReadLittleEndian(std::string_view bytes, size_t offset) {
  return ByteAt(bytes, offset) | ByteAt(bytes, offset + 1) << 8 | ByteAt(bytes, offset + 2) << 16 |
         ByteAt(bytes, offset + 3) << 24;
}

// A WAV file consists of chunks. "fmt " says how many bytes are played per second, and "data" has the sound.
double WavLength(std::string_view bytes) {
  constexpr size_t fileHeaderSize = 12;
  constexpr size_t chunkHeaderSize = 8;
  uint32_t bytesPerSecond = 0;
  size_t offset = fileHeaderSize;
  while (offset + chunkHeaderSize <= bytes.size()) {
    const std::string_view kind = bytes.substr(offset, 4);
    const size_t contentOffset = offset + chunkHeaderSize;
    const size_t size = std::min<size_t>(ReadLittleEndian(bytes, offset + 4), bytes.size() - contentOffset);
    if (kind == "fmt " && size >= 16) bytesPerSecond = ReadLittleEndian(bytes, contentOffset + 8);
    if (kind == "data") return bytesPerSecond ? double(size) / bytesPerSecond : 0;
    const size_t padding = size % 2;
    offset = contentOffset + size + padding;
  }
  return 0;
}

struct Mp3Frame {
  size_t size = 0;  // 0 if there is no frame here
  double seconds = 0;
  explicit operator bool() const { return size > 0; }
};

struct Mp3Header {
  bool isMpeg1 = false;
  int kilobitsPerSecond = 0;
  int samplesPerSecond = 0;
  bool hasPadding = false;
};

// Reads the header of a frame, which has four bytes. The first eleven bits are set, to mark the start of a frame.
std::optional<Mp3Header> ReadMp3Header(std::string_view bytes, size_t offset) {
  if (offset + 4 > bytes.size()) return {};
  const uint32_t second = ByteAt(bytes, offset + 1);
  const uint32_t third = ByteAt(bytes, offset + 2);
  const bool isMp3Header = ByteAt(bytes, offset) == 0xFF && (second & 0xE6) == 0xE2;  // the 2 stands for layer 3
  if (!isMp3Header) return {};

  enum Version : uint32_t { Mpeg25 = 0, Invalid = 1, Mpeg2 = 2, Mpeg1 = 3 };
  const uint32_t version = second >> 3 & 3;
  const bool isMpeg1 = version == Mpeg1;

  constexpr int mpeg1BitRates[] = {0, 32, 40, 48, 56, 64, 80, 96, 112, 128, 160, 192, 224, 256, 320, 0};
  constexpr int otherBitRates[] = {0, 8, 16, 24, 32, 40, 48, 56, 64, 80, 96, 112, 128, 144, 160, 0};
  constexpr int mpeg1SampleRates[] = {44100, 48000, 32000, 0};
  const int kilobitsPerSecond = (isMpeg1 ? mpeg1BitRates : otherBitRates)[third >> 4];
  int samplesPerSecond = mpeg1SampleRates[third >> 2 & 3];
  if (version == Mpeg2) samplesPerSecond /= 2;
  if (version == Mpeg25) samplesPerSecond /= 4;
  if (version == Invalid || !kilobitsPerSecond || !samplesPerSecond) return {};

  const bool hasPadding = third >> 1 & 1;
  return Mp3Header{isMpeg1, kilobitsPerSecond, samplesPerSecond, hasPadding};
}

Mp3Frame ReadMp3Frame(std::string_view bytes, size_t offset) {
  const std::optional<Mp3Header> header = ReadMp3Header(bytes, offset);
  if (!header) return {};

  const int samples = header->isMpeg1 ? 1152 : 576;
  const size_t sizeWithoutPadding = samples / 8 * header->kilobitsPerSecond * 1000 / header->samplesPerSecond;
  return {.size = sizeWithoutPadding + header->hasPadding, .seconds = double(samples) / header->samplesPerSecond};
}

// Returns the offset of the first frame. A file can start with a tag that contains the title and cover art.
size_t Mp3Start(std::string_view bytes) {
  constexpr size_t tagHeaderSize = 10;
  if (!bytes.starts_with("ID3") || bytes.size() < tagHeaderSize) return 0;
  // Each byte of the size has only seven bits.
  const uint32_t tagSize = ByteAt(bytes, 6) << 21 | ByteAt(bytes, 7) << 14 | ByteAt(bytes, 8) << 7 | ByteAt(bytes, 9);
  return tagHeaderSize + tagSize;
}

double Mp3Length(std::string_view bytes) {
  double seconds = 0;
  size_t offset = Mp3Start(bytes);
  while (const Mp3Frame frame = ReadMp3Frame(bytes, offset)) {
    seconds += frame.seconds;
    offset += frame.size;
  }
  return seconds;
}

}  // namespace

double SoundLength(std::string_view bytes) {
  const bool isWav = bytes.size() > 12 && bytes.starts_with("RIFF") && bytes.substr(8, 4) == "WAVE";
  return isWav ? WavLength(bytes) : Mp3Length(bytes);
}
