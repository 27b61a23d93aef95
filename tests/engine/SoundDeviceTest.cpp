/*
 * Checks how the sound device finds, loses and finds again a real PulseAudio server, started as a
 * child process on a socket of its own. Environment variables lead SDL to that server, so each
 * test creates the server object before the device; the device is then also destroyed first.
 * Device and world are stepped by hand, mostly with more game time than real time, which shortens
 * the waits between attempts to connect.
 */
#include <SDL.h>
#include <fcntl.h>
#include <gmock/gmock.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <thread>

#include "engine/sound/SoundDevice.h"
#include "support/EngineTest.h"

namespace Engine {
namespace {

// A sound server of its own, which plays into nothing.
class SoundServer {
 public:
  // The process id in the folder's name keeps tests that run at the same time apart.
  SoundServer()
      : _folder(std::filesystem::temp_directory_path() / ("knotwell-sound-" + std::to_string(getpid()))),
        _socket(_folder / "native") {
    std::filesystem::create_directories(_folder);
    setenv("SDL_AUDIODRIVER", "pulseaudio", 1);
    setenv("PULSE_SERVER", ("unix:" + _socket.string()).c_str(), 1);
    setenv("PULSE_RUNTIME_PATH", _folder.c_str(), 1);
    setenv("PULSE_COOKIE", (_folder / "cookie").c_str(), 1);
  }
  // The environment belongs to the whole process, so later tests need the silent driver back.
  // AUDIODEV is set by some of the tests, not by the constructor, and is cleared here for them.
  ~SoundServer() {
    Kill();
    for (const char* name : {"PULSE_SERVER", "PULSE_RUNTIME_PATH", "PULSE_COOKIE", "AUDIODEV"}) unsetenv(name);
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    std::filesystem::remove_all(_folder);
  }

  // Without an output it returns when the server has started.
  void Start(bool hasOutput = true) {
    const std::string protocol = "--load=module-native-protocol-unix auth-anonymous=1 socket=" + _socket.string();
    _process = fork();
    // Only the parent waits, as the child sees 0 here. The socket's file appears once the server
    // listens.
    while (_process != 0 && !hasOutput && !std::filesystem::exists(_socket))
      std::this_thread::sleep_for(std::chrono::milliseconds(10));
    if (_process != 0) return;
    // CTest waits for whatever holds the test's output, even after the test has crashed.
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    const int nowhere = open("/dev/null", O_WRONLY);
    for (const int output : {STDOUT_FILENO, STDERR_FILENO}) dup2(nowhere, output);
    // Returns only if it fails. Without the null sink the server runs but has nothing to play to;
    // the other option just fills the place.
    execlp("pulseaudio", "pulseaudio", "-n", "--daemonize=no", "--exit-idle-time=-1", "--log-target=null",
           protocol.c_str(), hasOutput ? "--load=module-null-sink" : "--disable-shm", nullptr);
    // Unlike exit, this runs no exit handlers of the test program in the child.
    _exit(1);
  }
  void Kill() {
    // With 0 or a negative id, kill would signal a whole group of processes.
    if (_process <= 0) return;
    kill(_process, SIGKILL);
    waitpid(std::exchange(_process, 0), nullptr, 0);
    // A killed server leaves the file behind, and Start would take it for the sign that the next
    // server is ready.
    std::filesystem::remove(_socket);
  }

  // Refuses the client that `connect` brings, but not before a server without an output has started.
  void StartWhileRefusing(const std::function<void()>& connect) {
    sockaddr_un address{AF_UNIX};
    _socket.string().copy(address.sun_path, sizeof(address.sun_path) - 1);
    const int listener = socket(AF_UNIX, SOCK_STREAM, 0);
    bind(listener, reinterpret_cast<sockaddr*>(&address), sizeof(address));
    // Once it listens, a client can connect before accept is called.
    listen(listener, 1);
    connect();
    const int client = accept(listener, nullptr, nullptr);
    ASSERT_GE(client, 0);
    // Frees the path for the real server; the connection that is already open stays open.
    std::filesystem::remove(_socket);
    Start(false);
    // Only now does the client notice the refusal, when the other server is up.
    for (const int file : {listener, client}) close(file);
  }

 private:
  std::filesystem::path _folder, _socket;
  pid_t _process = 0;
};

class SoundDeviceTest : public EngineTest {
 protected:
  // Steps the game until the condition holds. A busy machine may take its time.
  template <class Condition>
  bool Reaches(SoundDevice& device, Condition condition, float frame = 0.1f) {
    // At most 30,000 rounds of at least 10 ms, so it gives up after five minutes or more.
    for (int i = 0; i < 30'000 && !condition(); ++i) {
      World->Step(frame);
      device.Step();
      std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    return condition();
  }
};

TEST_F(SoundDeviceTest, PlaysOnAsSoonAsTheSoundServerIsThereOrComesBack) {
  SoundServer server;
  // Atomic because the sound callback can run on a thread of its own.
  std::atomic<int> rendered = 0;
  SoundDevice device(44'100, [&rendered](float* samples, int frames) {
    std::fill_n(samples, 2 * frames, 0.0f);
    rendered += frames;
  });
  // The first call notes the count, plus one so that it is not 0 again; later calls want it to
  // have grown beyond that. Reaches takes the condition by value, so each use starts afresh.
  const auto isHeard = [&, before = 0]() mutable {
    if (before == 0) before = rendered + 1;
    return device.IsOpen() && rendered > before;
  };
  for (int i = 0; i < 50; ++i) {  // the game starts before the server
    World->Step(0.1f);
    device.Step();
  }
  EXPECT_FALSE(device.IsOpen());
  for (int i = 0; i < 2; ++i) {
    server.Start();
    EXPECT_TRUE(Reaches(device, isHeard)) << "after start " << i;
    server.Kill();
    EXPECT_TRUE(Reaches(device, [&] { return !device.IsOpen(); })) << "after end " << i;
  }

  server.Start(false);  // as after a headset was switched off
  // 20 s of game time, enough for repeated attempts, and the device has to stay closed through
  // them.
  for (int i = 0; i < 200; ++i) {
    World->Step(0.1f);
    device.Step();
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
  }
  EXPECT_FALSE(device.IsOpen());
  server.Kill();
  server.Start();
  EXPECT_TRUE(Reaches(device, isHeard));

  device.Step();
  server.Kill();  // The pauses between the attempts had grown.
  server.Start();
  // The limit is in real time, since with frames of 4 ms and pauses of 10 ms the game's clock runs
  // slower than the real one.
  const double before = Time::Real();
  EXPECT_TRUE(Reaches(
      device, [&] { return !device.IsOpen(); }, 0.004f));
  EXPECT_TRUE(Reaches(device, isHeard, 0.004f));
  EXPECT_LT(Time::Real() - before, 15);
}

TEST_F(SoundDeviceTest, AServerThatHasJustStartedWithoutAnOutputIsNotUsed) {
  SoundServer server;
  unsetenv("SDL_AUDIODRIVER");
  setenv("AUDIODEV", "null", 1);  // the device that ALSA always has
  std::optional<SoundDevice> device;
  // The device has to be created inside the call, while the refusing listener holds the socket.
  server.StartWhileRefusing([&device] {
    device.emplace(44'100, [](float* samples, int frames) { std::fill_n(samples, 2 * frames, 0.0f); });
  });
  EXPECT_TRUE(Reaches(*device, [&] { return device->IsOpen(); }));
  EXPECT_STREQ(SDL_GetCurrentAudioDriver(), "alsa");
}

TEST_F(SoundDeviceTest, NoOtherSoundSystemIsUsedWhileAServerWaitsForAnOutput) {
  SoundServer server;
  unsetenv("SDL_AUDIODRIVER");
  setenv("AUDIODEV", "null", 1);  // with which ALSA would start
  server.Start(false);
  SoundDevice device(44'100, [](float* samples, int frames) { std::fill_n(samples, 2 * frames, 0.0f); });
  for (int i = 0; i < 100; ++i) {
    World->Step(0.1f);
    device.Step();
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
  }
  EXPECT_FALSE(device.IsOpen());
}

}  // namespace
}  // namespace Engine
