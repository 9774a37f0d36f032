/*
 * JSON text becomes a flat list of nodes, and values go out again as compact text. RapidJSON reads
 * through Source and calls Builder, which appends nodes in document order; their views point into
 * the given text or into unescaped copies that the document keeps. A JsonValue is an index into
 * that list, and its iterators hop between siblings through next. Faults of syntax and of type
 * share the document's one firstFault. Writing goes through Output, which joins a RapidJSON writer
 * to its buffer.
 */
#include "json.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>

#include <rapidjson/error/en.h>
#include <rapidjson/reader.h>
#include <rapidjson/writer.h>

namespace {
constexpr int DEEPEST = 200; // a hostile text must not use up the stack

class Source { // rapidjson reads from it; its position is right inside every callback
public:
    using Ch = char;
    explicit Source(std::string_view text) : first(text.data()), at(first), last(first + text.size()) {}
    // The text need not end in a zero byte, so the end is played to the reader as one.
    char Peek() const { return at == last ? '\0' : *at; }
    char Take() { return at == last ? '\0' : *at++; }
    std::size_t Tell() const { return at - first; }
    char* PutBegin() { return nullptr; }
    void Put(char) {}
    std::size_t PutEnd(char*) { return 0; }
private:
    const char *first, *at, *last;
};

std::string_view withoutMark(std::string_view text) { return text.starts_with("\xEF\xBB\xBF") ? text.substr(3) : text; }

// The whole text must be the number: "3x" and "" fail, and so does one out of range. On failure
// `into` is left alone.
template <class N> bool parse(std::string_view text, N& into) {
    N number;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc{} || end != text.data() + text.size()) return false;
    if constexpr (std::is_floating_point_v<N>)
        if (!std::isfinite(number)) return false; // "nan" and "inf" would pass
    into = number;
    return true;
}
}

struct JsonDocument::Builder {
    JsonDocument& document;
    const Source& source;
    std::vector<std::uint32_t> open;
    std::string_view key;
    const char* done; // everything before it has been handed over

    const char* here() const { return document.all.data() + source.Tell(); }
    void skipBetween() { // to the beginning of the token that has just been read
        while (true) {
            if (*done == '/' && done[1] == '*')
                done = std::string_view(done, here()).find("*/", 2) + done + 2;
            else if (*done == '/')
                done = std::find(done, here(), '\n');
            else if (std::string_view(" \t\r\n,:").find(*done) != std::string_view::npos)
                ++done;
            else
                return;
        }
    }
    std::string_view token() {
        skipBetween();
        const std::string_view token(done, here());
        done = here();
        return token;
    }
    std::string_view plain(std::string_view token, const char* text, std::size_t length) {
        // An escape is longer in the source than what it stands for. "a\nb" has 6 characters there
        // with its quotes but 3 when read, and 3 + 2 is not 6, so a copy is kept. The copy has its
        // own allocation, so views of it survive growth of the vector.
        if (token.size() == length + 2) return token.substr(1, length); // no escapes: the source will do
        return *document.unescaped.emplace_back(std::make_unique<std::string>(text, length));
    }
    bool add(JsonKind kind, std::string_view token, std::string_view text) {
        if (!open.empty()) ++document.nodes[open.back()].count;
        const auto next = static_cast<std::uint32_t>(document.nodes.size() + 1);
        // The key is handed over and emptied, or the items of a list that is a member would take
        // its name too.
        document.nodes.push_back({kind, next, 0, std::exchange(key, {}), text, token});
        return true;
    }
    bool begin(JsonKind kind) {
        // Returning false makes the reader stop with kParseErrorTermination, which the constructor
        // reports as too deep.
        if (open.size() == DEEPEST) return false;
        const auto place = static_cast<std::uint32_t>(document.nodes.size());
        add(kind, token(), {});
        open.push_back(place);
        return true;
    }
    bool end() {
        token();
        Node& node = document.nodes[open.back()];
        // Until now next was the place after the node itself. In [1,[2]] the nodes are the outer
        // list, 1, the inner list and 2; both lists get 4 here, while the 1 keeps 2.
        node.next = static_cast<std::uint32_t>(document.nodes.size());
        node.source = {node.source.data(), here()};
        open.pop_back();
        return true;
    }

    bool scalar(JsonKind kind) {
        const auto word = token();
        return add(kind, word, word);
    }
    bool Null() { return scalar(JsonKind::NONE); }
    bool Bool(bool) { return scalar(JsonKind::FLAG); }
    bool RawNumber(const char*, unsigned, bool) { return scalar(JsonKind::NUMBER); }
    bool String(const char* text, unsigned length, bool) {
        const auto quoted = token();
        return add(JsonKind::TEXT, quoted, plain(quoted, text, length));
    }
    bool Key(const char* text, unsigned length, bool) {
        key = plain(token(), text, length);
        return true;
    }
    bool StartObject() { return begin(JsonKind::RECORD); }
    bool EndObject(unsigned) { return end(); }
    bool StartArray() { return begin(JsonKind::LIST); }
    bool EndArray(unsigned) { return end(); }
    bool Int(int) { return false; } // numbers come as they were written
    bool Uint(unsigned) { return false; }
    bool Int64(std::int64_t) { return false; }
    bool Uint64(std::uint64_t) { return false; }
    bool Double(double) { return false; }
};

JsonDocument::JsonDocument(std::string_view text) : all(withoutMark(text)) {
    Source source(all);
    Builder builder{*this, source, {}, {}, all.data()};
    rapidjson::Reader reader;
    constexpr unsigned FLAGS = rapidjson::kParseCommentsFlag | rapidjson::kParseNumbersAsStringsFlag;
    const auto result = reader.Parse<FLAGS>(source, builder);
    // A zero byte within the text looks like its end to the reader, which then succeeds too early;
    // comparing the position with the size finds that.
    if (!result.IsError() && source.Tell() == all.size()) return;

    // What was read so far is dropped for a single null, so root() still has a node to refer to.
    nodes.assign(1, {JsonKind::NONE, 1, 0, {}, {}, {}});
    const bool tooDeep = result.Code() == rapidjson::kParseErrorTermination;
    const char* cause = tooDeep            ? "Nested too deeply."
                        : result.IsError() ? rapidjson::GetParseError_En(result.Code())
                                           : "The text goes on after its end.";
    firstFault = JsonFault{lineOf(all.data() + std::min(result.IsError() ? result.Offset() : source.Tell(), all.size())), cause};
}

int JsonDocument::lineOf(const char* place) const { return 1 + static_cast<int>(std::count(all.data(), place, '\n')); }

JsonKind JsonValue::kind() const { return in->nodes[at].kind; }
int JsonValue::line() const { return in->nodes[at].source.data() ? in->lineOf(in->nodes[at].source.data()) : 1; }
std::string_view JsonValue::key() const { return in->nodes[at].key; }
std::string_view JsonValue::text() const { return in->nodes[at].text; }
std::string_view JsonValue::source() const { return in->nodes[at].source; }
std::size_t JsonValue::size() const { return in->nodes[at].count; }
JsonValue::Iterator JsonValue::begin() const { return Iterator({in, at + 1}); }
JsonValue::Iterator JsonValue::end() const { return Iterator({in, in->nodes[at].next}); }
JsonValue::Iterator& JsonValue::Iterator::operator++() {
    // Passes over whatever is nested in the value. An empty list has next equal to its own place
    // plus one, so begin() equals end() there.
    value.at = value.in->nodes[value.at].next;
    return *this;
}

std::optional<JsonValue> JsonValue::find(std::string_view key) const {
    std::optional<JsonValue> found;
    for (const JsonValue& member : *this)
        if (member.key() == key) found = member;
    return found;
}

bool JsonValue::number(std::string_view text, std::int64_t& into) {
    if (parse(text, into)) return true;
    double real; // 3.0 and 3e2 are whole too
    // Up to 9e15, which is below 2 to the 53rd, a double holds whole numbers exactly and the cast
    // fits. Longer ones written as plain digits were already read exactly above.
    if (!parse(text, real) || real != std::floor(real) || std::abs(real) > 9e15) return false;
    into = static_cast<std::int64_t>(real);
    return true;
}

bool JsonValue::number(std::int64_t& into) const { return number(text(), into); }
bool JsonValue::number(double& into) const { return parse(text(), into); }
bool JsonValue::number(float& into) const { return parse(text(), into); }

bool JsonValue::flag(bool& into) const {
    double number;
    if (text() == "true" || text() == "false")
        into = text() == "true";
    else if (parse(text(), number))
        into = number != 0;
    else
        return false;
    return true;
}

void JsonValue::fault(std::string text) const {
    // Later faults are dropped until takeFault() empties the place.
    if (in->firstFault) return;
    in->firstFault = JsonFault{line(), key().empty() ? std::move(text) : "\"" + std::string(key()) + "\": " + text};
}

std::optional<JsonFault> JsonValue::takeFault() const { return std::exchange(in->firstFault, std::nullopt); }

struct JsonWriter::Output {
    rapidjson::StringBuffer text;
    // Refers to the buffer, which therefore has to be declared before it.
    rapidjson::Writer<rapidjson::StringBuffer> writer{text};

    template <class N> void number(N value) {
        if constexpr (std::is_floating_point_v<N>)
            if (!std::isfinite(value)) return static_cast<void>(writer.Null());
        std::array<char, 32> digits;
        // The shortest digits that read back as the same value of this type: a float of .1 gives
        // 0.1, where going through double would give 0.10000000149011612. Hence the separate
        // overloads for float and double.
        const char* end = std::to_chars(digits.begin(), digits.end(), value).ptr;
        writer.RawValue(digits.data(), end - digits.data(), rapidjson::kNumberType);
    }
};

JsonWriter::JsonWriter() : output(std::make_unique<Output>()) {}
JsonWriter::~JsonWriter() = default;
void JsonWriter::null() { output->writer.Null(); }
void JsonWriter::flag(bool value) { output->writer.Bool(value); }
void JsonWriter::number(std::int64_t value) { output->number(value); }
void JsonWriter::number(std::uint64_t value) { output->number(value); }
void JsonWriter::number(float value) { output->number(value); }
void JsonWriter::number(double value) { output->number(value); }
// A default string_view has a null pointer, which RapidJSON asserts against even at length 0.
void JsonWriter::text(std::string_view value) { output->writer.String(value.data() ? value.data() : "", value.size()); }

void JsonWriter::raw(std::string_view value) {
    // Writing nothing would leave a key without its value. Other text goes out as it is,
    // unchecked, so it must be valid JSON.
    if (value.empty())
        null();
    else
        output->writer.RawValue(value.data(), value.size(), rapidjson::kObjectType);
}

void JsonWriter::beginRecord() { output->writer.StartObject(); }
void JsonWriter::key(std::string_view name) { output->writer.Key(name.data() ? name.data() : "", name.size()); }
void JsonWriter::endRecord() { output->writer.EndObject(); }
void JsonWriter::beginList() { output->writer.StartArray(); }
void JsonWriter::endList() { output->writer.EndArray(); }

std::string JsonWriter::take() {
    std::string taken(output->text.GetString(), output->text.GetSize());
    output->text.Clear();
    // The writer takes one root value; without the reset it would refuse a second one after
    // take().
    output->writer.Reset(output->text);
    return taken;
}
