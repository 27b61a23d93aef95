#include "engine/sound/SoundDevice.h"

#include <SDL.h>

#include <algorithm>
#include <atomic>
#include <mutex>
#include <utility>

#include "engine/base/Log.h"
#include "engine/frame/Time.h"
#include "engine/objects/Routine.h"

namespace Engine {

namespace {
constexpr int BufferFrames = 1024;                     // about 23 ms; half of it stutters on a busy machine
constexpr double FirstPause = 1.5, LongestPause = 30;  // seconds between attempts to open a device
constexpr int NoOutput = 5;                            // PulseAudio's error while its server has no output

void IgnoreAlsa(const char*, int, const char*, int, const char*, ...) {}

// ALSA writes a dozen lines to the console whenever it finds no device.
void SilenceAlsa() {
  using Handler = void (*)(const char*, int, const char*, int, const char*, ...);
  using SetHandler = int (*)(Handler);
  void* library = SDL_LoadObject("libasound.so.2");
  const auto set =
      library ? reinterpret_cast<SetHandler>(SDL_LoadFunction(library, "snd_lib_error_set_handler")) : nullptr;
  if (set) set(IgnoreAlsa);
}

// Opens a test stream, because a PulseAudio server may run without any output. Returns 0 or the error.
int TryPulseAudio() {
  struct Format {
    int Sample = 3;  // 16 bits
    std::uint32_t Rate = 44'100;
    std::uint8_t Channels = 2;
  };
  using Connect = void* (*)(const char* server, const char* name, int direction, const char* device, const char* stream,
                            const Format*, const void* channels, const void* buffers, int* error);
  using Free = void (*)(void*);
  constexpr int playback = 1;
  void* library = SDL_LoadObject("libpulse-simple.so.0");
  if (!library) return -1;
  const auto connect = reinterpret_cast<Connect>(SDL_LoadFunction(library, "pa_simple_new"));
  const auto free = reinterpret_cast<Free>(SDL_LoadFunction(library, "pa_simple_free"));
  if (!connect || !free) return -1;
  const Format format;
  int error = 0;
  if (void* stream = connect(nullptr, "Knotwell", playback, nullptr, "test", &format, nullptr, nullptr, &error))
    free(stream);
  return error;
}

// SDL crashes when it starts on a PulseAudio server without any output, for example because a headset was switched off
// or because the server is just starting. The game then waits for an output; without a server it chooses another sound
// system.
bool StartAudio() {
  const char* drivers = SDL_getenv("SDL_AUDIODRIVER");
  if (!drivers || drivers == std::string_view("pulseaudio")) {
    const int error = TryPulseAudio();
    if (error == NoOutput || (error != 0 && drivers)) return false;
    if (error != 0) drivers = "alsa,sndio,jack,pipewire,dsp";  // those that SDL tries after PulseAudio
  }
  return SDL_AudioInit(drivers) == 0;
}
}  // namespace

// A thread of the pool opens the device, because a sound server may take its time to answer.
struct SoundDevice::State {
  State(int rate, Render render) : Rate(rate), Play(std::move(render)) {}
  ~State() { Close(); }

  void Open() {
    const std::lock_guard lock(Opening);
    // Starting SDL's audio anew lets it choose another sound system, such as a server that has started meanwhile.
    Close();
    if (IsOver || !StartAudio()) return;
    IsInitialized = true;
    SDL_AudioSpec wanted{};
    wanted.freq = Rate;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 2;
    wanted.samples = BufferFrames;
    wanted.userdata = this;
    wanted.callback = [](void* self, Uint8* bytes, int size) {
      static_cast<State*>(self)->Play(reinterpret_cast<float*>(bytes), size / static_cast<int>(2 * sizeof(float)));
    };
    const SDL_AudioDeviceID device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    if (device != 0) SDL_PauseAudioDevice(device, IsPaused);
    Device = device;
  }

  void Close() {
    if (const SDL_AudioDeviceID device = Device.exchange(0)) SDL_CloseAudioDevice(device);
    if (std::exchange(IsInitialized, false)) SDL_AudioQuit();
  }

  // A device that was lost is stopped.
  bool IsOpen() const { return Device != 0 && SDL_GetAudioDeviceStatus(Device) != SDL_AUDIO_STOPPED; }

  const int Rate;
  const Render Play;
  std::mutex Opening;
  std::atomic<SDL_AudioDeviceID> Device = 0;
  std::atomic<bool> IsPaused = false, IsOver = false, IsBusy = false;
  bool IsInitialized = false, HasFailed = false;
  double NextTry = 0, Pause = FirstPause;
};

SoundDevice::SoundDevice(int rate, Render render) : _state(std::make_shared<State>(rate, std::move(render))) {
  SilenceAlsa();
  Step();
}

SoundDevice::~SoundDevice() {
  _state->IsOver = true;
  const std::lock_guard lock(_state->Opening);
  _state->Close();
}

void SoundDevice::Pause(bool paused) {
  _state->IsPaused = paused;
  const std::unique_lock lock(_state->Opening, std::try_to_lock);  // Open takes over the newest value
  if (lock && _state->Device) SDL_PauseAudioDevice(_state->Device, paused);
}

void SoundDevice::Step() {
  if (_state->IsBusy) return;
  if (_state->IsOpen()) {  // the next device does not wait for as long as this one did
    _state->Pause = FirstPause;
    _state->NextTry = std::min(_state->NextTry, Time::Real() + FirstPause);
    return;
  }
  if (Time::Real() < _state->NextTry) return;
  _state->IsBusy = true;
  _state->NextTry = Time::Real() + _state->Pause;
  _state->Pause = std::min(2 * _state->Pause, LongestPause);
  PostToPool([state = _state] {
    state->Open();
    if (state->IsOpen())
      Log::Info("Sounds play on {}", SDL_GetCurrentAudioDriver());
    else if (!std::exchange(state->HasFailed, true))
      Log::Info("There is nothing to play sounds on");
    SDL_TLSCleanup();  // SDL keeps its last error for each thread
    state->IsBusy = false;
  });
}

bool SoundDevice::IsOpen() const { return _state->IsOpen(); }

}  // namespace Engine
