#include "ui/rooms/episode_records.h"

#include "engine/names.h"
#include "engine/services.h"
#include "engine/text.h"

#include <array>
#include <charconv>
#include <pugixml.hpp>
#include <sstream>

namespace {

// Numbers are written with a point, whatever the player's language.
template <class T> std::string textOf(const T& value) {
    if constexpr (std::is_enum_v<T>)
        return std::string(nameOf(value));
    else if constexpr (std::is_arithmetic_v<T>) {
        std::array<char, 32> digits;
        return {digits.data(), std::to_chars(digits.begin(), digits.end(), value).ptr};
    } else
        return value;
}
template <class T> void read(std::string_view text, T& value) {
    if constexpr (std::is_enum_v<T>)
        value = valueOf<T>(text).value_or(value);
    else if constexpr (std::is_arithmetic_v<T>)
        std::from_chars(text.data(), text.data() + text.size(), value);
    else
        value = text;
}

template <class Xml, class Record> void describe(Xml& xml, Record& record);

class Reader {
public:
    explicit Reader(pugi::xml_node node) : node(node) {}
    template <class T> void attribute(const char* name, T& value) {
        if (const auto found = node.attribute(name)) read(found.value(), value);
    }
    template <class T> void element(const char* name, T& value) {
        if (const auto found = node.child(name)) read(found.text().get(), value);
    }
    void element(const char* name, Vec2& point) {
        Reader inner(node.child(name));
        inner.element("x", point.x), inner.element("y", point.y);
    }
    template <class T> void list(const char* name, const char* item, std::vector<T>& records) {
        for (const pugi::xml_node found : node.child(name).children(item)) {
            Reader inner(found);
            describe(inner, records.emplace_back());
        }
    }

private:
    pugi::xml_node node;
};

class Writer {
public:
    explicit Writer(pugi::xml_node node) : node(node) {}
    template <class T> void attribute(const char* name, const T& value) {
        node.append_attribute(name).set_value(textOf(value).c_str());
    }
    template <class T> void element(const char* name, const T& value) {
        node.append_child(name).text().set(textOf(value).c_str());
    }
    void element(const char* name, const Vec2& point) {
        Writer inner(node.append_child(name));
        inner.element("x", point.x), inner.element("y", point.y);
    }
    template <class T> void list(const char* name, const char* item, std::vector<T>& records) {
        pugi::xml_node all = node.append_child(name);
        for (T& record : records) {
            Writer inner(all.append_child(item));
            describe(inner, record);
        }
    }

private:
    pugi::xml_node node;
};

// What the documents look like, for reading and writing

template <class Xml> struct Form {
    Xml& xml;
    void operator()(SceneItem& item) {
        xml.attribute("name", item.name), xml.attribute("assetPath", item.itemPrefabPath);
        xml.element("position", item.position), xml.element("order", item.order);
    }
    void operator()(ScenePet& pet) { xml.attribute("assetPath", pet.petPrefabPath), xml.element("position", pet.position); }
    void operator()(SceneAction& action) {
        xml.attribute("index", action.index), xml.attribute("action", action.action);
        xml.element("petIndex", action.petIndex), xml.element("text", action.text);
        xml.element("movePoint", action.movePoint), xml.element("roomItemIndex", action.roomItemIndex);
    }
    void operator()(HistoryEpisode& episode) {
        xml.attribute("index", episode.index), xml.attribute("name", episode.name);
        xml.list("ScenePets", "Pet", episode.ScenePets), xml.list("HistoryItems", "SceneAction", episode.HistoryItems);
    }
    void operator()(RoomHistory& room) {
        xml.element("Background", room.Background), xml.list("SceneItems", "Item", room.SceneItems);
        xml.list("HistoryEpisodes", "Episode", room.HistoryEpisodes);
    }
    void operator()(RoomEntity& room) {
        xml.attribute("index", room.index), xml.element("name", room.name), xml.element("episodesCount", room.episodesCount);
    }
    void operator()(HistoryEntity& all) {
        xml.element("totalEpisodesCount", all.totalEpisodesCount), xml.list("Rooms", "Room", all.rooms);
    }
    void operator()(EpisodeEntity& place) {
        xml.element("roomIndex", place.roomIndex), xml.element("roomName", place.roomName);
        xml.element("currentEpisodeIndex", place.currentEpisodeIndex);
    }
};
template <class Xml, class Record> void describe(Xml& xml, Record& record) { Form<Xml>{xml}(record); }

template <class Document> constexpr const char* ROOT = "EpisodeEntity";
template <> constexpr const char* ROOT<RoomHistory> = "RoomHistory";
template <> constexpr const char* ROOT<HistoryEntity> = "Rooms";

}

template <class Document> std::optional<Document> readEpisodes(std::string_view xml) {
    pugi::xml_document document;
    const pugi::xml_parse_result result = document.load_buffer(xml.data(), xml.size());
    const pugi::xml_node root = document.child(ROOT<Document>);
    if (!result || !root) {
        engine().log.error(concat("[Episodes] no ", ROOT<Document>, ": ", result.description()));
        return std::nullopt;
    }
    Document read;
    Reader reader(root);
    describe(reader, read);
    return read;
}

template <class Document> std::string writeEpisodes(const Document& document) {
    pugi::xml_document xml;
    Writer writer(xml.append_child(ROOT<Document>));
    Document copy = document; // forms are for both ways
    describe(writer, copy);
    std::ostringstream text;
    xml.save(text, "  ");
    return text.str();
}

template std::optional<RoomHistory> readEpisodes(std::string_view);
template std::optional<HistoryEntity> readEpisodes(std::string_view);
template std::optional<EpisodeEntity> readEpisodes(std::string_view);
template std::string writeEpisodes(const RoomHistory&);
template std::string writeEpisodes(const HistoryEntity&);
template std::string writeEpisodes(const EpisodeEntity&);
