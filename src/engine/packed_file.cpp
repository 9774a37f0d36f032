#include "packed_file.h"

#include <hb.h>
#include <zstd.h>

#include <algorithm>

PackedFile::PackedFile(const std::string& path) : file(hb_blob_create_from_file(path.c_str())) {
    unsigned left = 0;
    for (const char* next = hb_blob_get_data(file, &left); left > 0;) {
        const std::size_t size = ZSTD_findFrameCompressedSize(next, left);
        if (ZSTD_isError(size)) return;
        pieces.push_back({next, size, {}});
        next += size;
        left -= static_cast<unsigned>(size);
    }
    if (!pieces.empty()) bytes = (pieces.size() - 1) * PIECE + unpacked(pieces.back()).size();
}
PackedFile::~PackedFile() { hb_blob_destroy(file); }

std::size_t PackedFile::read(std::size_t from, std::uint8_t* to, std::size_t count) {
    const std::size_t end = std::min(from + count, bytes);
    for (std::size_t at = from; at < end;) {
        const std::vector<std::uint8_t>& piece = unpacked(pieces[at / PIECE]);
        const std::size_t some = std::min(end - at, PIECE - at % PIECE);
        if (at % PIECE + some > piece.size()) return at - from;
        std::copy_n(piece.begin() + static_cast<std::ptrdiff_t>(at % PIECE), some, to + (at - from));
        at += some;
    }
    return end - std::min(from, end);
}

const std::vector<std::uint8_t>& PackedFile::unpacked(Piece& piece) {
    if (piece.unpacked.empty()) {
        piece.unpacked.resize(PIECE);
        const std::size_t size = ZSTD_decompress(piece.unpacked.data(), PIECE, piece.packed, piece.size);
        piece.unpacked.resize(ZSTD_isError(size) ? 0 : size);
    }
    return piece.unpacked;
}
