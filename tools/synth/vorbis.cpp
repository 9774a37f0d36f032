/*
 * Encodes a finished sound as Ogg Vorbis in memory and returns the bytes. Samples go through the
 * encoder in portions, come out as packets and are gathered into pages. The libraries need this
 * order: set up, three headers, sound, end mark, clearing.
 */
#include "vorbis.h"

#include <vorbis/vorbisenc.h>

#include <stdexcept>

namespace {

constexpr float QUALITY = 0.5f;  // of 1: a tenth of the size, and nobody hears it
constexpr size_t PORTION = 4096; // samples handed over at once

}

// Takes 1 or 2 channels; with 1 only the left side is written. Both sides must be equally long.
std::string asVorbis(const Stereo& sound, int channels) {
    vorbis_info format;
    vorbis_comment comment;
    vorbis_dsp_state state;
    vorbis_block block;
    ogg_stream_state stream;
    vorbis_info_init(&format);
    vorbis_comment_init(&comment);
    if (vorbis_encode_init_vbr(&format, channels, long(SAMPLE_RATE), QUALITY) != 0) throw std::runtime_error("Vorbis is missing");
    vorbis_analysis_init(&state, &format);
    vorbis_block_init(&state, &block);
    ogg_stream_init(&stream, 0);

    std::string data;
    // Takes the function that yields pages: flush also gives out half-filled ones, pageout waits
    // until one is full or the stream ends.
    const auto put = [&](auto nextPage) {
        for (ogg_page page; nextPage(&stream, &page) != 0;) {
            data.append(reinterpret_cast<char*>(page.header), page.header_len);
            data.append(reinterpret_cast<char*>(page.body), page.body_len);
        }
    };
    ogg_packet packet, about, books;
    vorbis_analysis_headerout(&state, &comment, &packet, &about, &books);
    for (ogg_packet* header : {&packet, &about, &books}) ogg_stream_packetin(&stream, header);
    put(ogg_stream_flush); // sound begins on a page of its own

    // Count starts at 1 just to enter the loop. 10000 samples go in as 4096, 4096, 1808 and 0, and
    // writing 0 tells the encoder to finish.
    for (size_t begin = 0, count = 1; count != 0; begin += count) { // none left: the end
        count = std::min(PORTION, sound[0].size() - begin);
        float** const room = vorbis_analysis_buffer(&state, int(count));
        for (int side = 0; side < channels; ++side) std::copy_n(sound[side].begin() + begin, count, room[side]);
        vorbis_analysis_wrote(&state, int(count));
        while (vorbis_analysis_blockout(&state, &block) == 1) {
            vorbis_analysis(&block, nullptr);
            vorbis_bitrate_addblock(&block);
            while (vorbis_bitrate_flushpacket(&state, &packet) == 1) ogg_stream_packetin(&stream, &packet);
            put(ogg_stream_pageout);
        }
    }
    // State and block refer to the format, so it is cleared last.
    ogg_stream_clear(&stream);
    vorbis_block_clear(&block);
    vorbis_dsp_clear(&state);
    vorbis_comment_clear(&comment);
    vorbis_info_clear(&format);
    return data;
}
