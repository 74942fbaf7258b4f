#include "Speaker.h"

#include <espeak-ng/speak_lib.h>
#include <lame/lame.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <fstream>
#include <memory>
#include <stdexcept>
#include <thread>

namespace {

std::vector<short> spokenSamples;

int CollectSamples(short* samples, int count, espeak_EVENT*) {
  if (samples) spokenSamples.insert(spokenSamples.end(), samples, samples + count);
  return 0;
}

// Calm and British. Gives the samples of a second.
int OpenVoice() {
  int frequency = espeak_Initialize(AUDIO_OUTPUT_SYNCHRONOUS, 0, nullptr, 0);
  espeak_SetSynthCallback(CollectSamples);
  espeak_VOICE british{.languages = "en-gb"};
  if (frequency <= 0 || espeak_SetVoiceByProperties(&british) != EE_OK)
    throw std::runtime_error("the British voice is missing");
  espeak_SetParameter(espeakRATE, 140, 0);
  return frequency;
}

std::string Mp3Of(const std::vector<short>& samples, int frequency) {
  std::unique_ptr<lame_global_flags, int (*)(lame_t)> encoder(lame_init(), lame_close);
  lame_set_num_channels(encoder.get(), 1);
  lame_set_mode(encoder.get(), MONO);
  lame_set_in_samplerate(encoder.get(), frequency);
  lame_set_brate(encoder.get(), 40);
  lame_init_params(encoder.get());
  std::string mp3(samples.size() * 5 / 4 + 7200, '\0');  // the most that it can take
  auto* out = reinterpret_cast<unsigned char*>(mp3.data());
  int length =
      lame_encode_buffer(encoder.get(), samples.data(), samples.data(), int(samples.size()), out, int(mp3.size()));
  length += lame_encode_flush(encoder.get(), out + length, int(mp3.size()) - length);
  mp3.resize(size_t(length));
  return mp3;
}

void Speak(const SpeechJob& job, int frequency) {
  spokenSamples.clear();
  espeak_Synth(job.text.c_str(), job.text.size() + 1, 0, POS_CHARACTER, 0, espeakCHARS_UTF8, nullptr, nullptr);
  if (spokenSamples.empty()) throw std::runtime_error("cannot speak: " + job.text);
  std::filesystem::path beside = job.file.string() + ".new";
  std::ofstream stream(beside, std::ios::binary);
  if (!(stream << Mp3Of(spokenSamples, frequency)).flush()) throw std::runtime_error("cannot write " + beside.string());
  std::filesystem::rename(beside, job.file);
}

// Every so-many-th job. The voice exists once in a process, so each worker is one of its own.
int Work(const std::vector<SpeechJob>& jobs, size_t first, size_t step) {
  try {
    int frequency = OpenVoice();
    for (size_t i = first; i < jobs.size(); i += step) Speak(jobs[i], frequency);
    return 0;
  } catch (const std::exception& problem) {
    std::fprintf(stderr, "%s\n", problem.what());
    return 1;
  }
}

}  // namespace

void SpeakAll(const std::vector<SpeechJob>& jobs) {
  size_t count = std::min<size_t>(std::max(1u, std::thread::hardware_concurrency()), jobs.size());
  std::fflush(nullptr);
  std::vector<pid_t> workers;
  for (size_t i = 0; i < count; i++) {
    pid_t worker = fork();
    if (worker == 0) _exit(Work(jobs, i, count));
    workers.push_back(worker);
  }
  bool failed = false;
  for (pid_t worker : workers) {
    int status = 0;
    if (worker < 0 || waitpid(worker, &status, 0) < 0 || status != 0) failed = true;
  }
  if (failed) throw std::runtime_error("some texts could not be spoken");
}
