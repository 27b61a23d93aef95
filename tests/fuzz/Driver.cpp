// Mutates known inputs at random and passes them to a fuzz target: Driver <seconds> <corpus folder> [seed]
// An input that crashes the program is saved in the file fuzz-crash.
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
#include <string_view>
#include <vector>

// Returns -1 for an input that is not worth mutating further.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size);

namespace {

using Texts = std::vector<std::string>;
using Parts = std::vector<std::string_view>;

// The input being tested. It is global because the handlers that save it after a crash take no
// arguments.
std::string current;

void KeepCurrent() {
  std::ofstream("fuzz-crash", std::ios::binary) << current;
  std::fprintf(stderr, "The input is in fuzz-crash (%zu bytes)\n", current.size());
}

// Stores the input before the call, since a crash never returns here. True means that the target
// accepted the input.
bool Run(const std::string& input) {
  current = input;
  return LLVMFuzzerTestOneInput(reinterpret_cast<const std::uint8_t*>(input.data()), input.size()) == 0;
}

// The member names and all values of a JSON text, including whole lists and objects.
struct Json {
  // These are views into the scanned text, so they are valid only while that text lives and stays
  // unchanged.
  Parts Names, Values;

  // Scans once without checking the syntax, so damaged texts work too. For {"a":[1,2]} the name is
  // "a" with its quotes, and the values are 1, 2, [1,2] and the whole object, inner ones first.
  explicit Json(std::string_view text) {
    constexpr std::string_view between = " ,:\n]}";
    std::vector<std::size_t> open;
    for (std::size_t i = 0; i < text.size(); ++i) {
      const std::size_t start = i;
      if (text[i] == '{' || text[i] == '[') {
        open.push_back(i);
      } else if ((text[i] == '}' || text[i] == ']') && !open.empty()) {
        // A closing bracket ends whatever was opened last, even if the kinds differ. With nothing
        // open it is skipped as a separator.
        Values.push_back(text.substr(open.back(), i + 1 - open.back()));
        open.pop_back();
      } else if (text[i] == '"') {
        // A backslash skips the character after it, so an escaped quote does not end the string.
        // In an unfinished string i can pass the end, which is why the next lines limit the
        // position.
        for (++i; i < text.size() && text[i] != '"'; ++i) i += text[i] == '\\';
        (text.substr(std::min(i + 1, text.size())).starts_with(':') ? Names : Values)
            .push_back(text.substr(start, i + 1 - start));
      } else if (between.find(text[i]) == std::string_view::npos) {
        // Stops on the last character of the word, so the loop still sees the bracket that may
        // follow it.
        i = std::min(text.find_first_of(between, i), text.size()) - 1;
        Values.push_back(text.substr(start, i + 1 - start));
      }
    }
  }
};

class Mutator {
 public:
  Mutator(Texts inputs, unsigned seed) : _inputs(std::move(inputs)), _random(seed) {}

  std::string Next() {
    std::string text = Pick(_inputs);
    // Three of four texts get only changes that respect JSON tokens, so that many of them get past
    // the parser.
    const bool staysJson = Below(4) > 0;
    for (int changes = 1 + Below(4); changes > 0; --changes) staysJson ? ChangeJson(text) : ChangeText(text);
    // Repeated duplication would otherwise let learned inputs grow without limit. The cut may
    // break the JSON.
    if (text.size() > 8192) text.resize(8192);
    return text;
  }
  // From 500 inputs on, a new one replaces a random old one, which may also be one from the corpus
  // folder.
  void Learn(std::string text) {
    if (_inputs.size() < 500)
      _inputs.push_back(std::move(text));
    else
      _inputs[Below(_inputs.size())] = std::move(text);
  }

 private:
  // An end of 0 is treated as 1, which avoids a division by zero and gives 0.
  std::size_t Below(std::size_t end) { return _random() % std::max<std::size_t>(end, 1); }
  template <class T>
  const T& Pick(const std::vector<T>& list) {
    return list[Below(list.size())];
  }

  // Replaces a value or a member name with another one, or duplicates a value.
  void ChangeJson(std::string& text) {
    static const Texts values = {"0",  "-1", "1e30", "0.5",   "2147483648", "null",    "true",
                                 "{}", "[]", "\"\"", "\"@\"", "\"..\"",     "\"./a\"", "9e18"};
    const Json mine(text), other(Pick(_inputs));
    const bool isName = Below(4) == 0;
    const Parts& from = isName ? other.Names : other.Values;
    const Parts& into = isName ? mine.Names : mine.Values;
    // Pick needs a list with at least one entry.
    if (from.empty() || into.empty()) return;
    const std::string_view old = Pick(into);
    // The offset is taken before the edit, because changing the text invalidates the views into
    // it.
    const std::size_t at = old.data() - text.data();
    if (!isName && Below(4) == 0)
      text.replace(at, old.size(), Pick(values));
    else if (!isName && Below(8) == 0 && at > 0 && text[at - 1] == '[')
      text.insert(at, std::string(old) + ",");
    else
      text.replace(at, old.size(), std::string(Pick(from)));
  }

  void ChangeText(std::string& text) {
    static const Texts tokens = {"{", "}", "[", "]", ",", ":", "\"", "\\", "1e999", "\xff", "\\ud83d", "\n", "/*", "-"};
    // The position may be the end of the text, where an insertion appends and the other changes
    // have nothing to remove.
    const std::size_t at = Below(text.size() + 1), length = Below(std::min<std::size_t>(text.size() - at, 40) + 1);
    switch (Below(5)) {
      case 0: text.insert(at, Pick(tokens)); break;
      case 1: text.replace(at, length, Pick(tokens)); break;
      case 2: text.erase(at, length); break;
      case 3: text.insert(Below(text.size() + 1), text.substr(at, length)); break;
      default:
        if (at < text.size()) text[at] = static_cast<char>(_random());
    }
  }

  Texts _inputs;
  std::mt19937 _random;
};

}  // namespace

int main(int argc, char** argv) {
  if (argc < 3) return 1;
  __sanitizer_set_death_callback(KeepCurrent);
  // Targets report a broken rule with std::terminate, and an uncaught exception ends here as well.
  // Sanitizer reports take the callback above instead.
  std::set_terminate([] {
    KeepCurrent();
    std::abort();
  });

  Texts inputs;
  for (const auto& entry : std::filesystem::directory_iterator(argv[2])) {
    std::ifstream stream(entry.path(), std::ios::binary);
    inputs.emplace_back(std::istreambuf_iterator<char>(stream), std::istreambuf_iterator<char>());
    // An input from the folder that the target refuses stops the run, so the corpus must fit the
    // target.
    if (!Run(inputs.back())) {
      std::fprintf(stderr, "%s is refused\n", entry.path().c_str());
      return 1;
    }
  }

  const unsigned seed = argc > 3 ? std::stoul(argv[3]) : std::random_device()();
  Mutator mutator(std::move(inputs), seed);
  const auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(std::stod(argv[1]));
  int runs = 0, accepted = 0;
  for (; std::chrono::steady_clock::now() < end; ++runs) {
    if (!Run(mutator.Next())) continue;
    // Each 50th accepted input joins the pool, so later mutations build on earlier ones. Run has
    // kept its text in current.
    if (++accepted % 50 == 0) mutator.Learn(current);
  }
  std::printf("%d inputs, %d accepted, seed %u\n", runs, accepted, seed);
}
