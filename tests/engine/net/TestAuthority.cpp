/*
 * Makes X.509 certificates with OpenSSL for test servers. An authority signs its own certificate
 * when it is constructed and keeps the key; Issue then signs a server's certificate with that key
 * and writes it to disk together with a new key for the server. MakeCertificate builds both kinds,
 * and a null issuer tells them apart.
 */
#include "engine/net/TestAuthority.h"

#include <openssl/evp.h>
#include <openssl/pem.h>
#include <openssl/x509v3.h>

#include "engine/data/Bytes.h"
#include "engine/storage/Files.h"

namespace {
struct Freed {
  void operator()(EVP_PKEY* key) const { EVP_PKEY_free(key); }
  void operator()(X509* certificate) const { X509_free(certificate); }
  void operator()(BIO* text) const { BIO_free(text); }
};
using Key = std::unique_ptr<EVP_PKEY, Freed>;
using Certificate = std::unique_ptr<X509, Freed>;

// The memory BIO owns the bytes, so they are copied into the string before `text` frees them.
template <class Write>
std::string ToPem(Write write) {
  const std::unique_ptr<BIO, Freed> text(BIO_new(BIO_s_mem()));
  write(text.get());
  char* bytes = nullptr;
  const long size = BIO_get_mem_data(text.get(), &bytes);
  return {bytes, static_cast<std::size_t>(size)};
}

// X509_add_ext stores a copy, so the extension is still ours to free. The position -1 appends it.
void Extend(X509* certificate, int kind, const std::string& value) {
  X509_EXTENSION* const extension = X509V3_EXT_conf_nid(nullptr, nullptr, kind, value.c_str());
  X509_add_ext(certificate, extension, -1);
  X509_EXTENSION_free(extension);
}

Certificate MakeCertificate(const std::string& name, int daysLeft, EVP_PKEY* key, X509* issuer, EVP_PKEY* issuerKey) {
  constexpr long Day = 24 * 60 * 60;
  static long serial = 0;
  Certificate certificate(X509_new());
  X509_set_version(certificate.get(), X509_VERSION_3);
  ASN1_INTEGER_set(X509_get_serialNumber(certificate.get()), ++serial);
  // The early start keeps even an expired certificate's start before its end: with daysLeft = -1
  // it was valid for 999 days.
  X509_gmtime_adj(X509_getm_notBefore(certificate.get()), -1000 * Day);
  X509_gmtime_adj(X509_getm_notAfter(certificate.get()), daysLeft * Day);
  X509_set_pubkey(certificate.get(), key);
  X509_NAME* const subject = X509_get_subject_name(certificate.get());
  X509_NAME_add_entry_by_txt(subject, "CN", MBSTRING_UTF8, reinterpret_cast<const unsigned char*>(name.c_str()), -1, -1,
                             0);
  X509_set_issuer_name(certificate.get(), issuer ? X509_get_subject_name(issuer) : subject);
  if (!issuer)
    Extend(certificate.get(), NID_basic_constraints, "critical,CA:TRUE");
  else
    Extend(certificate.get(), NID_subject_alt_name,
           (Engine::ReadIpVersion(name) == Engine::IpVersion::None ? "DNS:" : "IP:") + name);
  // The signature covers the fields set above, so it has to come last.
  X509_sign(certificate.get(), issuerKey, EVP_sha256());
  return certificate;
}
}  // namespace

// PrivateKey must stay declared before Own, whose initializer signs with it.
struct TestAuthority::Identity {
  Key PrivateKey{EVP_EC_gen("P-256")};
  ::Certificate Own =
      MakeCertificate("Authority " + Engine::RandomUuid(), 1000, PrivateKey.get(), nullptr, PrivateKey.get());
};

TestAuthority::TestAuthority() : _identity(std::make_unique<Identity>()) {}
// Defined here because deleting the Identity needs its full definition.
TestAuthority::~TestAuthority() = default;

std::string TestAuthority::Certificate() const {
  return ToPem([this](BIO* text) { PEM_write_bio_X509(text, _identity->Own.get()); });
}

TestAuthority::Issued TestAuthority::Issue(const std::string& host, int daysLeft) const {
  const Key key(EVP_EC_gen("P-256"));
  const auto certificate =
      MakeCertificate(host, daysLeft, key.get(), _identity->Own.get(), _identity->PrivateKey.get());
  const std::string name = Engine::RandomUuid();
  const Issued files{Engine::DataRoot() / (name + ".crt"), Engine::DataRoot() / (name + ".key")};
  Engine::Files::Write(files.Certificate, ToPem([&](BIO* text) { PEM_write_bio_X509(text, certificate.get()); }));
  Engine::Files::Write(files.Key, ToPem([&](BIO* text) {
                         // Without a cipher the key is written unencrypted, so it can be loaded
                         // without a password.
                         PEM_write_bio_PrivateKey(text, key.get(), nullptr, nullptr, 0, nullptr, nullptr);
                       }));
  return files;
}
