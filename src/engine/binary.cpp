#include "binary.h"

#include <curl/curl.h>
#include <openssl/evp.h>
#include <openssl/rand.h>
#include <zlib.h>

#include <memory>
#include <stdexcept>

namespace {

constexpr int GZIP_WINDOW = 15 + 16;

unsigned char* bytesOf(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }
const unsigned char* bytesOf(std::string_view text) { return reinterpret_cast<const unsigned char*>(text.data()); }

using CipherContext = std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)>;

void checkKey(const AesKey& aes) {
    if (aes.key.size() != 32 || aes.vector.size() != 16)
        throw std::invalid_argument("AES-256 takes a key of 32 bytes and a vector of 16");
}

}

std::string gzip(std::string_view bytes) {
    z_stream stream{};
    if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, GZIP_WINDOW, 8, Z_DEFAULT_STRATEGY) != Z_OK)
        throw std::bad_alloc();
    std::string packed(deflateBound(&stream, bytes.size()), '\0');
    stream.next_in = const_cast<Bytef*>(bytesOf(bytes));
    stream.avail_in = static_cast<uInt>(bytes.size());
    stream.next_out = bytesOf(packed);
    stream.avail_out = static_cast<uInt>(packed.size());
    deflate(&stream, Z_FINISH);
    packed.resize(stream.total_out);
    deflateEnd(&stream);
    return packed;
}

std::optional<std::string> gunzip(std::string_view bytes, std::size_t sizeLimit) {
    z_stream stream{};
    if (inflateInit2(&stream, GZIP_WINDOW) != Z_OK) throw std::bad_alloc();
    stream.next_in = const_cast<Bytef*>(bytesOf(bytes));
    stream.avail_in = static_cast<uInt>(bytes.size());
    std::string text(std::max<std::size_t>(bytes.size() * 4, 1024), '\0');
    int result = Z_OK;
    while (result == Z_OK && stream.total_out <= sizeLimit) {
        if (stream.total_out == text.size()) text.resize(text.size() * 2);
        stream.next_out = bytesOf(text) + stream.total_out;
        stream.avail_out = static_cast<uInt>(text.size() - stream.total_out);
        result = inflate(&stream, Z_NO_FLUSH);
        // one packed text may follow another
        if (result == Z_STREAM_END && stream.avail_in > 0) {
            const uLong written = stream.total_out;
            result = inflateReset(&stream);
            stream.total_out = written;
        }
    }
    text.resize(stream.total_out);
    inflateEnd(&stream);
    if (result != Z_STREAM_END || text.size() > sizeLimit) return std::nullopt;
    return text;
}

std::string hex(std::string_view bytes) {
    constexpr std::string_view DIGITS = "0123456789abcdef";
    std::string text;
    for (const unsigned char byte : bytes) text += {DIGITS[byte >> 4], DIGITS[byte & 15]};
    return text;
}

std::string md5(std::string_view bytes) {
    std::string digest(16, '\0');
    if (!EVP_Digest(bytes.data(), bytes.size(), bytesOf(digest), nullptr, EVP_md5(), nullptr))
        throw std::runtime_error("MD5 is not available on this system");
    return digest;
}

std::string AesKey::encrypt(std::string_view text) const {
    checkKey(*this);
    const CipherContext context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    std::string bytes(text.size() + 16, '\0');
    int length = 0, rest = 0;
    if (!EVP_EncryptInit_ex(context.get(), EVP_aes_256_cbc(), nullptr, bytesOf(key), bytesOf(vector)) ||
        !EVP_EncryptUpdate(context.get(), bytesOf(bytes), &length, bytesOf(text), static_cast<int>(text.size())) ||
        !EVP_EncryptFinal_ex(context.get(), bytesOf(bytes) + length, &rest))
        throw std::runtime_error("AES-256 is not available on this system");
    bytes.resize(length + rest);
    return bytes;
}

std::optional<std::string> AesKey::decrypt(std::string_view bytes) const {
    checkKey(*this);
    const CipherContext context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    std::string text(bytes.size() + 16, '\0');
    int length = 0, rest = 0;
    if (!EVP_DecryptInit_ex(context.get(), EVP_aes_256_cbc(), nullptr, bytesOf(key), bytesOf(vector)) ||
        !EVP_DecryptUpdate(context.get(), bytesOf(text), &length, bytesOf(bytes), static_cast<int>(bytes.size())) ||
        !EVP_DecryptFinal_ex(context.get(), bytesOf(text) + length, &rest))
        return std::nullopt;
    text.resize(length + rest);
    return text;
}

std::string strongRandom(std::size_t bytes) {
    std::string random(bytes, '\0');
    if (RAND_bytes(bytesOf(random), static_cast<int>(bytes)) != 1)
        throw std::runtime_error("the system has no source of strong random numbers");
    return random;
}

std::string newIdentifier() {
    std::string bytes = strongRandom(16);
    bytes[6] = static_cast<char>((bytes[6] & 0x0F) | 0x40);
    bytes[8] = static_cast<char>((bytes[8] & 0x3F) | 0x80);
    std::string text = hex(bytes);
    for (const std::size_t dash : {20, 16, 12, 8}) text.insert(dash, 1, '-');
    return text;
}

std::string escapeUrl(std::string_view text) {
    if (text.empty()) return {};
    const std::unique_ptr<char, decltype(&curl_free)> escaped(
        curl_easy_escape(nullptr, text.data(), static_cast<int>(text.size())), curl_free);
    return escaped.get();
}

std::string unescapeUrl(std::string_view text) {
    if (text.empty()) return {};
    int length = 0;
    const std::unique_ptr<char, decltype(&curl_free)> plain(
        curl_easy_unescape(nullptr, text.data(), static_cast<int>(text.size()), &length), curl_free);
    return {plain.get(), static_cast<std::size_t>(length)};
}
