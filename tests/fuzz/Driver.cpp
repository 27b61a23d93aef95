// Changes known inputs at random and hands them to a target: Driver <seconds> <folder of first inputs> [seed]
// An input that ends the program is left behind in fuzz-crash.
#include <sanitizer/common_interface_defs.h>

#include <chrono>
#include <cstdint>
#include <cstdio>
#include <exception>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <random>
#include <string>
#include <vector>

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size);

namespace {

std::string current;

void KeepCurrent() {
  std::ofstream("fuzz-crash", std::ios::binary) << current;
  std::fprintf(stderr, "The input is in fuzz-crash (%zu bytes)\n", current.size());
}

class Mutator {
 public:
  Mutator(std::vector<std::string> inputs, unsigned seed) : _inputs(std::move(inputs)), _random(seed) {}

  std::string Next() {
    std::string text = Pick(_inputs);
    for (int changes = 1 + Below(4); changes > 0; --changes) Change(text);
    if (text.size() > 8192) text.resize(8192);
    // Now and then a changed input is changed further.
    if (Below(50) == 0) _inputs[_inputs.size() > 500 ? Below(500) : Grow()] = text;
    return text;
  }

 private:
  int Below(std::size_t end) { return static_cast<int>(_random() % std::max<std::size_t>(end, 1)); }
  const std::string& Pick(const std::vector<std::string>& list) { return list[Below(list.size())]; }
  std::size_t Grow() {
    _inputs.emplace_back();
    return _inputs.size() - 1;
  }

  void Change(std::string& text) {
    static const std::vector<std::string> tokens = {"{",
                                                    "}",
                                                    "[",
                                                    "]",
                                                    ",",
                                                    ":",
                                                    "\"",
                                                    "null",
                                                    "true",
                                                    "0",
                                                    "-1",
                                                    "1e999",
                                                    "\\",
                                                    "1e-40",
                                                    "0.5",
                                                    "{}",
                                                    "2147483648",
                                                    "-1e38",
                                                    "\"\"",
                                                    "[]",
                                                    "\xff",
                                                    "\\ud83d",
                                                    "\"@\"",
                                                    "9e18",
                                                    ".",
                                                    "/",
                                                    "\"..\"",
                                                    "\n",
                                                    "18446744073709551615",
                                                    "\"\\u0000\""};
    const std::size_t at = Below(text.size() + 1), length = Below(std::min<std::size_t>(text.size() - at, 40) + 1);
    switch (Below(7)) {
      case 0: text.insert(at, Pick(tokens)); break;
      case 1: text.replace(at, length, Pick(tokens)); break;
      case 2: text.erase(at, length); break;
      case 3: text.insert(Below(text.size() + 1), text.substr(at, length)); break;
      case 4: text.insert(at, Pick(_inputs).substr(0, Below(200))); break;
      case 5: {  // the rest of another one
        const std::string& other = Pick(_inputs);
        text = text.substr(0, at) + other.substr(Below(other.size() + 1));
        break;
      }
      default:
        if (at < text.size()) text[at] = static_cast<char>(_random());
    }
  }

  std::vector<std::string> _inputs;
  std::mt19937 _random;
};

void Run(const std::string& input) {
  current = input;
  LLVMFuzzerTestOneInput(reinterpret_cast<const std::uint8_t*>(input.data()), input.size());
}

}  // namespace

int main(int argc, char** argv) {
  if (argc < 3) return 1;
  __sanitizer_set_death_callback(KeepCurrent);
  std::set_terminate([] {
    KeepCurrent();
    std::abort();
  });

  std::vector<std::string> inputs;
  for (const auto& entry : std::filesystem::directory_iterator(argv[2])) {
    std::ifstream stream(entry.path(), std::ios::binary);
    inputs.emplace_back(std::istreambuf_iterator<char>(stream), std::istreambuf_iterator<char>());
  }
  if (inputs.empty()) return 1;
  for (const std::string& input : inputs) Run(input);

  const unsigned seed = argc > 3 ? std::stoul(argv[3]) : std::random_device()();
  Mutator mutator(std::move(inputs), seed);
  const auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(std::stod(argv[1]));
  int runs = 0;
  for (; std::chrono::steady_clock::now() < end; ++runs) Run(mutator.Next());
  std::printf("%d inputs, seed %u\n", runs, seed);
}
