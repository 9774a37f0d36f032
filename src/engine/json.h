// Records as JSON; RapidJSON stays in json.cpp. A record names its members once, for reading and writing:
//     template <class J> void json(J& j) { j("coins", coins); j("drops", drops, OMIT_EMPTY); }
// Reading calls json() once for every member that the document has, in the document's order. Unknown members are skipped,
// missing and null ones keep their value; of a nested record only what is given changes. Comments are accepted.
// A record that has wasRead(const JsonValue&) is then asked to make something of the whole of it, such as members of old.
// One that has `UnknownMembers unknownMembers;` keeps there what its json() doesn't name, and writes it again behind the rest.
// Enumerations are numbers. std::optional and owning pointers are null when empty. Maps, and lists of pairs, are objects.
#pragma once

#include <concepts>
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <ranges>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

enum JsonRule { ALWAYS, OMIT_EMPTY };
enum class JsonKind : std::uint8_t { NONE, FLAG, NUMBER, TEXT, LIST, RECORD };
struct RawJson {
    std::string text;
    bool operator==(const RawJson&) const = default;
}; // an embedded value, exactly as it was written; empty: null
using UnknownMembers = std::map<std::string, RawJson>;
struct JsonFault {
    int line = 0;
    std::string text;
};

class JsonDocument;

class JsonValue { // a place in a document, which must outlive it
public:
    class Iterator;
    JsonKind kind() const;
    int line() const;
    std::string_view key() const;    // its name, if it is a member
    std::string_view text() const;   // without quotes and escapes; numbers and flags as written
    std::string_view source() const; // exactly as written
    Iterator begin() const;          // of a list or record, in the document's order
    Iterator end() const;
    std::size_t size() const;
    std::optional<JsonValue> find(std::string_view key) const; // the last one of that name
    template <class T> void read(T& into) const;
    template <class T> T as(T otherwise = {}) const {
        read(otherwise);
        return otherwise;
    }
    bool number(std::int64_t& into) const; // texts that are numbers count; false: no number of this kind
    bool number(double& into) const;
    bool number(float& into) const;
    bool flag(bool& into) const;
    static bool number(std::string_view text, std::int64_t& into);
    void fault(std::string text) const; // the first one of a document is reported
    std::optional<JsonFault> takeFault() const;
private:
    friend JsonDocument;
    JsonValue(const JsonDocument* in, std::uint32_t at) : in(in), at(at) {}
    const JsonDocument* in;
    std::uint32_t at;
};

class JsonValue::Iterator {
public:
    using difference_type = std::ptrdiff_t;
    using value_type = JsonValue;
    explicit Iterator(JsonValue value) : value(value) {}
    const JsonValue& operator*() const { return value; }
    const JsonValue* operator->() const { return &value; }
    Iterator& operator++();
    Iterator operator++(int) { return std::exchange(*this, ++Iterator(*this)); }
    bool operator==(const Iterator& other) const { return value.at == other.value.at; }
private:
    JsonValue value;
};

class JsonDocument { // reads a text that must outlive it
public:
    explicit JsonDocument(std::string_view text);
    JsonValue root() const { return {this, 0}; } // null after a fault
    const std::optional<JsonFault>& fault() const { return firstFault; }
private:
    friend JsonValue;
    struct Node {
        JsonKind kind;
        std::uint32_t next, count; // the place after its last descendant; its members
        std::string_view key, text, source;
    };
    struct Builder;
    int lineOf(const char* place) const;
    std::string_view all;
    std::vector<Node> nodes;
    std::vector<std::unique_ptr<std::string>> unescaped;
    mutable std::optional<JsonFault> firstFault;
};

// How a type is read and written. Specialise it for a type that isn't a record, or hand a type of the same shape to a
// member: j("x", x, Truncated{}). Such a one is asked for null too.
template <class T> struct JsonForm;

class JsonReader {
public:
    template <class T> void operator()(std::string_view name, T& member, JsonRule = ALWAYS) {
        if (isMember(name)) JsonForm<T>::read(value, member);
    }
    template <class T, class Form> void operator()(std::string_view name, T& member, Form, JsonRule = ALWAYS) {
        if (isMember(name)) Form::read(value, member);
    }
    template <std::invocable<JsonValue> F> void onlyRead(std::string_view name, F read) {
        if (isMember(name)) read(value);
    }
    template <class T> void onlyWrite(std::string_view name, const T&) { isMember(name); }
    template <class... T> void list(T&... items) { // a record that is written as a list: [3, 4]
        if (isMembers) return;
        wasList = true;
        auto item = value.begin();
        ((item != value.end() ? JsonForm<T>::read(*item++, items) : void()), ...);
    }
private:
    template <class T> friend struct JsonForm;
    JsonReader(JsonValue value, bool isMembers) : value(value), isMembers(isMembers) {}
    bool isMember(std::string_view name) { return isMembers && value.key() == name && (isKnown = true); }
    JsonValue value;
    bool isMembers, isKnown = false, wasList = false;
};

class JsonWriter {
public:
    JsonWriter();
    ~JsonWriter();
    template <class T> void operator()(std::string_view name, const T& member, JsonRule rule = ALWAYS) {
        (*this)(name, member, JsonForm<T>{}, rule);
    }
    template <class T, class Form> void operator()(std::string_view name, const T& member, Form, JsonRule rule = ALWAYS) {
        if (rule == OMIT_EMPTY && isEmpty(member)) return;
        beginMember(name);
        Form::write(*this, member);
    }
    template <class F> void onlyRead(std::string_view, F) {}
    template <class T> void onlyWrite(std::string_view name, const T& value) { (*this)(name, value); }
    template <class... T> void list(const T&... items) {
        shape = Shape::LIST;
        beginList();
        (write(items), ...);
        endList();
    }

    template <class T> void write(const T& value) { JsonForm<T>::write(*this, value); }
    void null();
    void flag(bool value);
    void number(std::int64_t value);
    void number(std::uint64_t value);
    void number(float value);
    void number(double value);
    void text(std::string_view value);
    void raw(std::string_view value);
    void beginRecord();
    void key(std::string_view name);
    void endRecord();
    void beginList();
    void endList();
    std::string take();
private:
    template <class T> friend struct JsonForm;
    enum class Shape { OPEN, RECORD, LIST };
    template <class T> static bool isEmpty(const T& value) {
        if constexpr (requires { value.empty(); })
            return value.empty();
        else if constexpr (requires { value.text.empty(); })
            return value.text.empty();
        else if constexpr (requires { *value; })
            return !value;
        else
            return false;
    }
    template <class T> void record(T& value) {
        const Shape around = std::exchange(shape, Shape::OPEN);
        value.json(*this);
        if constexpr (requires { value.unknownMembers; })
            for (const auto& [name, member] : value.unknownMembers) (*this)(name, member);
        if (shape == Shape::OPEN) beginRecord();
        if (shape != Shape::LIST) endRecord();
        shape = around;
    }
    void beginMember(std::string_view name) {
        if (shape == Shape::OPEN) beginRecord();
        shape = Shape::RECORD;
        key(name);
    }
    struct Output;
    std::unique_ptr<Output> output;
    Shape shape = Shape::OPEN;
};

template <class T>
concept JsonRecord = requires(T& t, JsonReader& j) { t.json(j); };

template <class T> struct JsonForm {
    static constexpr bool IS_RECORD = JsonRecord<T>;
    static constexpr bool IS_LIST = std::ranges::range<T> && !std::same_as<T, std::string>;
    static constexpr bool IS_MAP = IS_LIST && requires(typename T::value_type entry) { entry.first, entry.second; };
    static constexpr bool IS_BOX = requires(T& t) { *t, t.reset(); }; // optional, unique_ptr, shared_ptr
    static constexpr bool IS_KNOWN = IS_RECORD || IS_LIST || IS_BOX || std::is_arithmetic_v<T> || std::is_enum_v<T> ||
                                     std::same_as<T, std::string> || std::same_as<T, RawJson>;

    static void read(const JsonValue& from, T& into) {
        static_assert(IS_KNOWN, "this type needs json() or a JsonForm");
        if (from.kind() == JsonKind::NONE) return;
        if constexpr (IS_RECORD)
            readRecord(from, into);
        else if constexpr (IS_MAP)
            readMap(from, into);
        else if constexpr (IS_LIST)
            readList(from, into);
        else if constexpr (IS_BOX)
            readBox(from, into);
        else if constexpr (std::same_as<T, std::string>) {
            if (from.kind() >= JsonKind::LIST) return from.fault("a text is expected");
            into = from.text();
        } else if constexpr (std::same_as<T, RawJson>)
            into.text = from.source();
        else if constexpr (std::same_as<T, bool>) {
            if (!from.flag(into)) from.fault("true or false is expected");
        } else if constexpr (std::is_floating_point_v<T>) {
            if (!from.number(into)) from.fault("a number is expected");
        } else {
            std::int64_t number;
            if (!from.number(number) || !fits<T>(number)) return from.fault("a whole number is expected");
            into = static_cast<T>(number);
        }
    }
    static void write(JsonWriter& to, const T& value) {
        static_assert(IS_KNOWN, "this type needs json() or a JsonForm");
        if constexpr (IS_RECORD)
            to.record(const_cast<T&>(value)); // a writer changes nothing
        else if constexpr (IS_MAP) {
            to.beginRecord();
            for (auto& [key, member] : value) to.key(keyText(key)), to.write(member);
            to.endRecord();
        } else if constexpr (IS_LIST) {
            to.beginList();
            for (const typename T::value_type& item : value) to.write(item);
            to.endList();
        } else if constexpr (IS_BOX)
            value ? to.write(*value) : to.null();
        else if constexpr (std::same_as<T, std::string>)
            to.text(value);
        else if constexpr (std::same_as<T, RawJson>)
            to.raw(value.text);
        else if constexpr (std::same_as<T, bool>)
            to.flag(value);
        else if constexpr (std::is_floating_point_v<T>)
            to.number(value);
        else if constexpr (std::is_unsigned_v<T>)
            to.number(static_cast<std::uint64_t>(value));
        else
            to.number(static_cast<std::int64_t>(value));
    }
private:
    template <class N> static constexpr bool fits(std::int64_t number) {
        if constexpr (std::is_enum_v<N>)
            return fits<std::underlying_type_t<N>>(number);
        else
            return std::in_range<N>(number);
    }
    static void readRecord(const JsonValue& from, T& into) {
        if (from.kind() == JsonKind::RECORD) {
            for (const JsonValue& member : from) {
                JsonReader reader(member, true);
                into.json(reader);
                if constexpr (requires { into.unknownMembers; })
                    if (!reader.isKnown) into.unknownMembers[std::string(member.key())].text = member.source();
            }
            if constexpr (requires { into.wasRead(from); }) into.wasRead(from);
            return;
        }
        JsonReader reader(from, false);
        if (from.kind() == JsonKind::LIST) into.json(reader);
        if (!reader.wasList) from.fault("a record is expected");
    }
    static void readList(const JsonValue& from, T& into) {
        if (from.kind() != JsonKind::LIST) return from.fault("a list is expected");
        if constexpr (requires { into.clear(); }) {
            using Item = typename T::value_type;
            into.clear();
            for (const JsonValue& item : from) {
                if (JsonRecord<Item> && item.kind() == JsonKind::NONE) continue;
                Item fresh{};
                JsonForm<Item>::read(item, fresh);
                into.insert(into.end(), std::move(fresh));
            }
        } else {
            auto place = std::ranges::begin(into);
            for (const JsonValue& item : from)
                if (place != std::ranges::end(into)) item.read(*place++);
        }
    }
    static void readMap(const JsonValue& from, T& into) {
        if (from.kind() != JsonKind::RECORD) return from.fault("a record is expected");
        into.clear();
        for (const JsonValue& member : from) {
            std::remove_const_t<typename T::value_type::first_type> key{};
            typename T::value_type::second_type fresh{};
            if constexpr (std::same_as<decltype(key), std::string>)
                key = member.key();
            else {
                std::int64_t number = 0;
                if (!JsonValue::number(member.key(), number) || !fits<decltype(key)>(number))
                    return member.fault("its name must be a whole number");
                key = static_cast<decltype(key)>(number);
            }
            member.read(fresh);
            if constexpr (requires { into.find(key); })
                into[key] = std::move(fresh);
            else
                into.emplace_back(std::move(key), std::move(fresh));
        }
    }
    static void readBox(const JsonValue& from, T& into) {
        using Inner = std::remove_cvref_t<decltype(*into)>;
        if (into) return JsonForm<Inner>::read(from, *into);
        if constexpr (requires { into.emplace(); })
            into.emplace();
        else
            into = T(new Inner());
        JsonForm<Inner>::read(from, *into);
    }
    template <class Key> static std::string keyText(const Key& key) {
        if constexpr (std::same_as<Key, std::string>)
            return key;
        else
            return std::to_string(static_cast<std::int64_t>(key));
    }
};

template <class T> void JsonValue::read(T& into) const { JsonForm<T>::read(*this, into); }

// After a text that is no JSON nothing is changed; a member of the wrong type keeps its value, the others are read.
template <class T> std::optional<JsonFault> readJson(std::string_view text, T& into) {
    const JsonDocument document(text);
    if (!document.fault()) document.root().read(into);
    return document.fault();
}

template <class T> std::string writeJson(const T& value) { // compact, members in the order of json()
    JsonWriter writer;
    writer.write(value);
    return writer.take();
}
