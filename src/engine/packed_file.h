// A file that the build has packed piece by piece. Only the pieces that are read get unpacked, so that one letter doesn't wait for
// the thousands that lie beside it in a large font.
#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <vector>

struct hb_blob_t;

class PackedFile {
public:
    static constexpr std::size_t PIECE = 65'536;  // bytes; only the last one is shorter
    explicit PackedFile(const std::string& path); // empty when it is missing or damaged
    ~PackedFile();
    PackedFile(const PackedFile&) = delete;
    PackedFile& operator=(const PackedFile&) = delete;
    std::size_t size() const { return bytes; }
    std::size_t read(std::size_t from, std::uint8_t* to, std::size_t count); // as much of it as there is
private:
    struct Piece {
        const char* packed;
        std::size_t size;
        std::vector<std::uint8_t> unpacked;
    };
    static const std::vector<std::uint8_t>& unpacked(Piece& piece);
    hb_blob_t* file; // mapped: of this, too, only what is needed gets read
    std::vector<Piece> pieces;
    std::size_t bytes = 0;
};
