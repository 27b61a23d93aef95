/*
 * Mixes voices on an OpenAL loopback device, which produces samples only when asked, either by the
 * thread of the SoundDevice or by Render. Start claims a voice and returns its index plus one, so
 * 0 can mean none. Short clips play from one buffer per clip that the voices share. Long clips get
 * a Stream, whose chunks are decoded on the pool and queued by Feed. A released voice plays on
 * until its time is up, and is then cleared by Step or earlier by a Start that needs it.
 */
#include "engine/sound/SoundOutput.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>

#include <algorithm>
#include <atomic>
#include <cmath>

#include "engine/base/Guard.h"
#include "engine/base/Log.h"
#include "engine/frame/Time.h"
#include "engine/objects/Routine.h"
#include "engine/sound/SoundEntry.h"

namespace Engine {

namespace {
// With 0.25 seconds each, four chunks queue up to one second of a stream at normal pitch.
constexpr int ChunkCount = 4;
constexpr double ChunkLength = 0.25;    // seconds
constexpr double LongestRelease = 0.5;  // seconds
constexpr float MaxGain = 10;           // 20 decibels
constexpr float MasterGain = 0.8f;      // leaves room for several effects at once
// OpenAL pans a mono clip to the centre, which costs it 4.5 decibels against a stereo clip.
constexpr float MonoGain = 1.68f;

ALenum FormatOf(int channels) { return channels == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16; }

void Fill(unsigned buffer, const std::vector<std::int16_t>& samples, int channels, int rate) {
  alBufferData(buffer, FormatOf(channels), samples.data(), static_cast<ALsizei>(samples.size() * sizeof(samples[0])),
               rate);
}
}  // namespace

// A long sound is decoded in chunks on a pool thread, a little ahead of playback.
struct SoundOutput::Stream : std::enable_shared_from_this<Stream> {
  // The file is opened before the buffers are made, so a file that throws leaves no buffers
  // behind.
  Stream(const std::filesystem::path& path, bool loops) : File(path), Loops(loops) {
    alGenBuffers(ChunkCount, Buffers);
    Free.assign(Buffers, Buffers + ChunkCount);
  }

  // The flag is set before the job is posted, so Feed cannot touch Chunk in between, and it is
  // cleared only after Chunk is written. The captured pointer keeps the stream alive if its voice
  // is cleared meanwhile.
  void ReadNext() {
    IsReading = true;
    PostToPool([self = shared_from_this()] {
      Guarded([&] {
        self->Chunk = self->File.Read(static_cast<std::int64_t>(ChunkLength * self->File.Rate()), self->Loops);
      });
      self->IsReading = false;
    });
  }

  SoundFile File;
  bool Loops;
  unsigned Buffers[ChunkCount] = {};
  std::vector<unsigned> Free;
  std::vector<std::int16_t> Chunk;  // owned by the pool thread while IsReading
  std::atomic<bool> IsReading = false;
};

std::unique_ptr<SoundOutput> SoundOutput::Open(Target target) {
  std::unique_ptr<SoundOutput> output(new SoundOutput);
  // The limiter is off by default on devices that take floats. The headphone filter would only colour flat sounds.
  const ALCint attributes[] = {ALC_OUTPUT_LIMITER_SOFT,
                               ALC_TRUE,
                               ALC_HRTF_SOFT,
                               ALC_FALSE,
                               ALC_FREQUENCY,
                               Rate,
                               ALC_FORMAT_TYPE_SOFT,
                               ALC_FLOAT_SOFT,
                               ALC_FORMAT_CHANNELS_SOFT,
                               ALC_STEREO_SOFT,
                               0};
  ALCdevice* device = alcLoopbackOpenDeviceSOFT(nullptr);
  ALCcontext* context = device ? alcCreateContext(device, attributes) : nullptr;
  // Both are stored before the check, so that the destructor also closes them when opening fails
  // halfway.
  output->_device = device;
  output->_context = context;
  if (!context || !alcMakeContextCurrent(context)) {
    Log::Error("The sound mixer cannot be opened");
    return nullptr;
  }
  output->_voices.resize(MaxVoices);
  for (Voice& voice : output->_voices) {
    alGenSources(1, &voice.Source);
    alSourcei(voice.Source, AL_SOURCE_RELATIVE, AL_TRUE);  // no positional audio
    alSourcef(voice.Source, AL_MAX_GAIN, MaxGain);
  }
  // Decode in the background now, so that no sound is late the first time it plays.
  for (const std::string& name : SoundClip::Names()) {
    const SoundClip::Entry* entry = SoundClip::Find(name)._entry;
    if (entry && !entry->IsStreamed()) PostToPool([entry] { entry->Decoded(); });
  }
  if (target == Target::Device)
    output->_speaker = std::make_unique<SoundDevice>(
        Rate, [device](float* samples, int frames) { alcRenderSamplesSOFT(device, samples, frames); });
  return output;
}

SoundOutput::~SoundOutput() {
  // The device's thread renders from _device, so it has to go before anything it mixes is deleted.
  _speaker = nullptr;
  for (Voice& voice : _voices) {
    Clear(voice);
    alDeleteSources(1, &voice.Source);
  }
  // OpenAL refuses to delete a buffer that a source still uses, so the sources go first.
  for (const auto& [clip, buffer] : _buffers) alDeleteBuffers(1, &buffer);
  alcMakeContextCurrent(nullptr);
  if (_context) alcDestroyContext(static_cast<ALCcontext*>(_context));
  if (_device) alcCloseDevice(static_cast<ALCdevice*>(_device));
}

int SoundOutput::Start(const SoundClip& clip, bool loops, float gain, float pitch) {
  // A free voice, or else the one that was released first.
  const auto free = std::ranges::min_element(
      _voices, {}, [](const Voice& voice) { return std::pair(voice.State, voice.ReleasedUntil); });
  // The pairs compare the state first, in the order Free, Released, Taken. A free voice thus beats
  // a released one whatever their times, and the smallest is Taken only if all voices are.
  if (free->State == Voice::Taken || !clip) return 0;
  Voice& voice = *free;
  Clear(voice);
  const SoundClip::Entry& entry = *clip._entry;
  try {
    if (entry.IsStreamed()) {
      voice.Read = std::make_shared<Stream>(entry.Path, loops);
    } else {
      const auto [at, isNew] = _buffers.try_emplace(clip, 0u);
      if (isNew) {
        alGenBuffers(1, &at->second);
        Fill(at->second, entry.Decoded(), entry.Channels(), entry.Rate());
      }
      alSourcei(voice.Source, AL_BUFFER, static_cast<ALint>(at->second));
      // Only a shared buffer loops at the source. A stream wraps around in its file reader, and a
      // looping source would never give its buffers back. Release has switched looping off before
      // a voice is used again.
      alSourcei(voice.Source, AL_LOOPING, loops);
    }
  } catch (const std::runtime_error& error) {
    Log::Error("The sound {} {}", clip.Name(), error.what());
    return 0;
  }
  // The voice is taken only once nothing above can throw, so a failed start leaves it free.
  voice.State = Voice::Taken;
  voice.PanningGain = (voice.Read ? voice.Read->File.Channels() : entry.Channels()) == 1 ? MonoGain : 1;
  const int name = static_cast<int>(free - _voices.begin()) + 1;
  // This must precede playback, since the source still has the gain of its last sound, which is 0
  // after Stop.
  Change(name, gain, pitch);
  // The first Feed of a stream only requests a chunk. Playback starts in a later Feed, when that
  // chunk has arrived.
  if (voice.Read)
    Feed(voice);
  else
    alSourcePlay(voice.Source);
  return name;
}

// A mono clip with a gain of 1 gets 1 * 1.68 * 0.8 = 1.344, a stereo clip 0.8. The source limits
// the result to MaxGain.
void SoundOutput::Change(int name, float gain, float pitch) {
  if (name <= 0) return;
  const Voice& voice = _voices[static_cast<std::size_t>(name - 1)];
  alSourcef(voice.Source, AL_GAIN, gain * voice.PanningGain * MasterGain);
  alSourcef(voice.Source, AL_PITCH, std::max(pitch, 0.001f));
}

// Without looping, a short clip ends by itself. A stream is no longer fed from here on, so only
// its queued chunks still play.
void SoundOutput::Release(int name) {
  if (name <= 0) return;
  Voice& voice = _voices[static_cast<std::size_t>(name - 1)];
  alSourcei(voice.Source, AL_LOOPING, AL_FALSE);
  voice.State = Voice::Released;
  voice.ReleasedUntil = Time::UnscaledNow() + LongestRelease;
}

void SoundOutput::Stop(int name) {
  if (name <= 0) return;
  // OpenAL smooths a change of the gain.
  alSourcef(_voices[static_cast<std::size_t>(name - 1)].Source, AL_GAIN, 0);
  Release(name);
}

void SoundOutput::Clear(Voice& voice) {
  if (voice.State == Voice::Free) return;
  // A source accepts a change of its buffer only when it is stopped, and the stream's buffers can
  // be deleted only after they are detached.
  alSourceStop(voice.Source);
  alSourcei(voice.Source, AL_BUFFER, 0);  // also unqueues the buffers of a stream
  if (voice.Read) alDeleteBuffers(ChunkCount, voice.Read->Buffers);
  voice.Read = nullptr;
  voice.State = Voice::Free;
}

void SoundOutput::Pause(bool paused) {
  if (_speaker) _speaker->Pause(paused);
}

void SoundOutput::Step() {
  if (_speaker) _speaker->Step();
  for (Voice& voice : _voices) {
    if (voice.State == Voice::Released) {
      if (Time::UnscaledNow() >= voice.ReleasedUntil) Clear(voice);
    } else if (voice.Read) {
      Feed(voice);
    }
  }
}

void SoundOutput::Render(double seconds, std::vector<float>& samples) {
  // Rendering runs faster than real time, so it waits for the decoder.
  for (Voice& voice : _voices) {
    if (!voice.Read || voice.State != Voice::Taken) continue;
    while (voice.Read->IsReading) std::this_thread::yield();
    Feed(voice);
  }
  // A frame of 1/60 second gives 735 samples per channel, so 1470 floats are appended.
  const auto count = static_cast<std::size_t>(std::lround(seconds * Rate)), before = samples.size();
  samples.resize(before + 2 * count);
  alcRenderSamplesSOFT(static_cast<ALCdevice*>(_device), samples.data() + before, static_cast<ALCsizei>(count));
}

// Moves a stream on by at most one chunk: it takes back the played buffers, queues the decoded
// chunk and requests the next. If no buffer is free, the chunk waits for a later call and nothing
// new is read.
void SoundOutput::Feed(Voice& voice) {
  Stream& stream = *voice.Read;
  if (stream.IsReading) return;
  ALint played = 0, state = 0;
  alGetSourcei(voice.Source, AL_BUFFERS_PROCESSED, &played);
  for (; played > 0; --played) {
    unsigned buffer;
    alSourceUnqueueBuffers(voice.Source, 1, &buffer);
    stream.Free.push_back(buffer);
  }
  if (!stream.Chunk.empty() && !stream.Free.empty()) {
    const unsigned buffer = stream.Free.back();
    stream.Free.pop_back();
    Fill(buffer, stream.Chunk, stream.File.Channels(), stream.File.Rate());
    // OpenAL has copied the samples. The empty chunk is the sign below that the next one may be
    // read.
    stream.Chunk.clear();
    alSourceQueueBuffers(voice.Source, 1, &buffer);
    // This also restarts a stream that ran dry during a long frame.
    alGetSourcei(voice.Source, AL_SOURCE_STATE, &state);
    if (state != AL_PLAYING) alSourcePlay(voice.Source);
  }
  if (stream.Chunk.empty()) stream.ReadNext();
}

}  // namespace Engine
