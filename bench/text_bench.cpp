// What a text costs whenever it changes: a counter that runs, rows that scroll in.
#include "engine/drawing.h"
#include "engine/headless.h"
#include "engine/layout.h"

#include <benchmark/benchmark.h>

namespace {
// The last character changes with each round, so no text equals the one before and a kept
// measurement of that one can't serve. "12" becomes "121", "122" and so on to "129", then "120",
// and the row starts over; the length stays the same.
void changing_text(benchmark::State& state, std::string_view words) {
    HeadlessApp app;
    Object& object = Object::create("text");
    object.add<Rect>().sizeDelta = {600, 80};
    Text& text = object.add<Text>();
    text.size = 50;
    text.shrinks = true;
    int count = 0;
    for (auto _ : state) {
        text.text = std::string(words) + static_cast<char>('0' + ++count % 10);
        benchmark::DoNotOptimize(text.measured());
    }
}
BENCHMARK_CAPTURE(changing_text, number, "12");
BENCHMARK_CAPTURE(changing_text, words, "Moves left: ");
BENCHMARK_CAPTURE(changing_text, arabic, "محمد الشامي");
BENCHMARK_CAPTURE(changing_text, hindi, "श्रीमती हिन्दी");
BENCHMARK_CAPTURE(changing_text, emoji, "🦊 Tom 🦊");
}
