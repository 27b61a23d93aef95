/*
 * Checks the conversions, digests and ciphers that work on byte strings. Fixed inputs are compared
 * with known results, and several encoders are also run back through their decoders. Where the
 * output is random, as with UUIDs and sealed text, the tests check its form, its uniqueness or the
 * round trip instead. The tests share no state.
 */
#include <gmock/gmock.h>

#include <set>

#include "engine/data/Bytes.h"
#include "engine/data/Cipher.h"
#include "engine/data/Hash.h"

using namespace Engine;
using namespace std::string_literals;
using testing::Eq;
using testing::Optional;

TEST(BytesTest, Base64) {
  // One leftover byte gives two characters and "==", two give three and "=". The s suffix keeps
  // the leading zero byte, at which a plain literal would end.
  const std::pair<std::string, std::string> cases[] = {{"", ""},
                                                       {"f", "Zg=="},
                                                       {"fo", "Zm8="},
                                                       {"foo", "Zm9v"},
                                                       {"foob", "Zm9vYg=="},
                                                       {"fooba", "Zm9vYmE="},
                                                       {"\0\xFF\xFE"s, "AP/+"}};
  for (const auto& [bytes, text] : cases) {
    EXPECT_EQ(ToBase64(bytes), text);
    EXPECT_THAT(FromBase64(text), Optional(bytes)) << text;
  }
  EXPECT_THAT(FromBase64(" Zm\n9v\r\n"), Optional("foo"s));
  // Padding must be present and exact, nothing may follow it, and the "-" of the URL alphabet is
  // refused.
  for (const char* broken : {"Zg", "Zg=", "Zg===", "Z===", "Zg==Zg==", "Zm9v=", "Zm-v", "====", "Z"})
    EXPECT_EQ(FromBase64(broken), std::nullopt) << broken;
}

TEST(BytesTest, PercentEncoding) {
  // Encoding works byte by byte: ü is C3 BC in UTF-8 and becomes two escapes.
  EXPECT_EQ(PercentEncode("a b/ü&~_.-Z9"), "a%20b%2F%C3%BC%26~_.-Z9");
  EXPECT_EQ(PercentDecode("a%20b%2f%C3%BC%26"), "a b/ü&");
  // Incomplete or non-hexadecimal escapes are copied through unchanged instead of failing.
  EXPECT_EQ(PercentDecode("100% %4 %zz %"), "100% %4 %zz %");
}

TEST(BytesTest, IpAddresses) {
  // The last case holds a zero byte; a reader that stopped there would accept it as 1.2.3.4.
  const std::pair<std::string, IpVersion> cases[] = {{"127.0.0.1", IpVersion::V4},
                                                     {"255.255.255.255", IpVersion::V4},
                                                     {"::1", IpVersion::V6},
                                                     {"2001:db8::ff00:42:8329", IpVersion::V6},
                                                     {"::ffff:1.2.3.4", IpVersion::V6},
                                                     {"", IpVersion::None},
                                                     {"256.1.1.1", IpVersion::None},
                                                     {"1.2.3", IpVersion::None},
                                                     {"1:2:3", IpVersion::None},
                                                     {"localhost", IpVersion::None},
                                                     {"1.2.3.4\0x"s, IpVersion::None}};
  for (const auto& [text, version] : cases) EXPECT_EQ(ReadIpVersion(text), version) << text;
}

TEST(BytesTest, UuidsAreRandomAndOfVersion4) {
  std::set<std::string> seen;
  for (int i = 0; i < 100; ++i) {
    const std::string id = RandomUuid();
    EXPECT_THAT(id, testing::MatchesRegex("[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}"));
    EXPECT_TRUE(seen.insert(id).second);
  }
}

TEST(BytesTest, Digests) {
  EXPECT_EQ(ToHex(Md5("")), "d41d8cd98f00b204e9800998ecf8427e");
  EXPECT_EQ(ToHex(Sha256("abc")), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
}

TEST(BytesTest, TripleDesMatchesTheFormatOfOlderFiles) {
  // The 7 bytes of text are padded to one block of 8, which makes 12 characters of Base64.
  EXPECT_EQ(ToBase64(EncryptTripleDes(R"({"a":1})", "0123456789abcdefg")), "8+dolXvo0Eo=");
  for (const std::string& text : {""s, "8 bytes."s, "Größe"s, std::string(1000, 'x')})
    EXPECT_THAT(DecryptTripleDes(EncryptTripleDes(text, "phrase"), "phrase"), Optional(text));
  EXPECT_EQ(DecryptTripleDes("", "phrase"), std::nullopt);
  // Eight bytes form a whole block, so this input must fail on what it decrypts to; the nine bytes
  // below are no whole number of blocks.
  EXPECT_EQ(DecryptTripleDes("no block", "phrase"), std::nullopt);
  EXPECT_EQ(DecryptTripleDes("no blocks", "phrase"), std::nullopt);
}

TEST(BytesTest, UnsealFailsForModifiedDataOrAnotherKeyOrContext) {
  const std::string key = RandomBytes(SealKeySize), sealed = Seal(key, "text", "here");
  EXPECT_THAT(Unseal(key, sealed, "here"), Optional("text"s));
  EXPECT_THAT(Unseal(key, Seal(key, "", ""), ""), Optional(""s));
  // Sealing the same text twice gives different bytes, so sealed strings cannot be compared to
  // find equal texts.
  EXPECT_NE(Seal(key, "text", "here"), sealed);
  EXPECT_EQ(Unseal(key, sealed, "there"), std::nullopt);
  EXPECT_EQ(Unseal(RandomBytes(SealKeySize), sealed, "here"), std::nullopt);
  EXPECT_EQ(Unseal(key, "short", "here"), std::nullopt);
  // Flips one bit of each byte in turn, so a change at any position has to be noticed.
  for (std::size_t i = 0; i < sealed.size(); ++i) {
    std::string changed = sealed;
    changed[i] ^= 1;
    EXPECT_EQ(Unseal(key, changed, "here"), std::nullopt) << i;
  }
}
