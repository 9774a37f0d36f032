/*
 * Turns JSON descriptions into live trees of objects, in steps. load() parses a file once per path
 * and makes drafts, which may start as a copy of another template's and are then changed member by
 * member. blueprintOf() flattens the drafts and links fields and paths into setters; copy()
 * creates the objects, then their components, and finally runs the setters, as often as wanted.
 * Component classes must be registered before a file that names them is loaded. Mistakes don't
 * stop the reading: they go to the log, or to the list of the check() that is running.
 */
#include "templates.h"

#include "animator.h"
#include "pages.h"
#include "resources.h"
#include "services.h"

#include <cctype>
#include <map>
#include <set>
#include <typeindex>

namespace {
std::vector<std::string>* checking = nullptr; // while files are checked their mistakes are collected here

using data::report;

// `byType` points at the entries inside `byName`, which works because a map's nodes don't move as
// it grows.
struct Classes {
    std::map<std::string, ComponentClass, std::less<>> byName;
    std::map<std::type_index, const ComponentClass*> byType;
};
Classes& classes() {
    static Classes all;
    return all;
}
}

void data::report(std::string mistake) {
    if (checking)
        checking->push_back(std::move(mistake));
    else
        engine().log.error(mistake);
}

void data::report(const std::string& path, const JsonFault& fault) {
    report(path + ":" + std::to_string(fault.line) + ": " + fault.text);
}

// Component classes

ComponentClass* newComponentClass(std::string_view name, Type type) {
    auto [entry, isNew] =
        classes().byName.try_emplace(std::string(name), ComponentClass{std::string(name), type, {}, {}, {}, {}});
    // A name that is taken yields null and leaves the first class as it was.
    if (!isNew) return nullptr;
    classes().byType[*type.exact] = &entry->second;
    return &entry->second;
}

const ComponentClass* componentClass(std::string_view name) {
    const auto found = classes().byName.find(name);
    return found == classes().byName.end() ? nullptr : &found->second;
}
const ComponentClass* componentClass(const std::type_info& type) {
    const auto found = classes().byType.find(type);
    return found == classes().byType.end() ? nullptr : found->second;
}

void templates::addCompanions(Object& object, const std::type_info& component) {
    const ComponentClass* known = componentClass(component);
    if (!known) return;
    for (const Companion& companion : known->needs)
        if (!object.get(companion.type)) companion.add(object);
}

// Operations

void OperationCall::run(Component& from, const Argument& told) const {
    // A call whose reading failed has no operation and does nothing.
    if (!operation) return;
    Component* found = nullptr;
    // The nearest target wins: on the object itself, then up through its parents, and after that
    // the first one in the scene.
    for (Object* at = &from.object(); at && !found; at = at->parent()) found = at->get(target->type);
    if (!found) found = scene::first(target->type);
    if (!found)
        return engine().log.error(from.object().name() + ": there is no " + target->name + " for \"" + operation->name + "\"");
    // An argument written in the file goes first. Without one, the told value is passed if the
    // operation takes it: told 0.5, an operation for numbers gets 0.5, and one that doesn't fit it
    // gets the empty argument.
    const bool isGiven = !std::holds_alternative<std::monostate>(argument);
    operation->call(*found, isGiven || !operation->fits(told) ? argument : told);
}

// Splits the name at its first dot and looks for an operation that takes what it will get, so
// several may share a name. The call keeps a pointer to the operation in its class, so a class's
// operations must stay in place once files are read.
OperationCall OperationCall::read(const DataPlace& name, std::optional<JsonValue> argument, const Argument& told) {
    const std::string_view text = name.value.text();
    const std::size_t dot = text.find('.');
    const ComponentClass* target = componentClass(text.substr(0, dot));
    if (dot == text.npos || !target)
        return name.fault("\"" + std::string(text) + "\" names no operation of a known component"), OperationCall{};

    Argument given;
    if (argument) {
        if (argument->kind() == JsonKind::FLAG)
            given = argument->as<bool>();
        else if (argument->kind() == JsonKind::NUMBER)
            given = argument->as<double>();
        else if (argument->kind() == JsonKind::TEXT)
            given = argument->as<std::string>();
        else
            name.fault("only a number, a flag or a text can be handed over");
    }
    bool isKnown = false;
    for (const Operation& operation : target->operations) {
        if (operation.name != text.substr(dot + 1)) continue;
        if (operation.fits(given) || (!argument && operation.fits(told))) return {target, &operation, given};
        isKnown = true;
    }
    name.fault("\"" + std::string(text) + (isKnown ? "\" takes another argument" : "\" is no operation of this component"));
    return {};
}

std::vector<OperationCall> data::readCalls(const DataPlace& from, const Argument& told) {
    if (from.value.kind() != JsonKind::LIST) return {OperationCall::read(from, std::nullopt, told)};
    std::vector<JsonValue> items(from.value.begin(), from.value.end());
    std::vector<OperationCall> calls;
    if (!items.empty() && items[0].kind() == JsonKind::LIST)
        for (const JsonValue& item : items) std::ranges::move(readCalls(from.at(item), told), std::back_inserter(calls));
    else if (items.empty() || items.size() > 2)
        from.fault("an operation and at most one argument are expected");
    else
        calls.push_back(OperationCall::read(from.at(items[0]), items.size() > 1 ? std::optional(items[1]) : std::nullopt, told));
    return calls;
}

// Values

std::string DataPlace::where() const { return file->path + ":" + std::to_string(value.line()); }
void DataPlace::fault(std::string_view cause) const {
    const std::string key = value.key().empty() ? "" : "\"" + std::string(value.key()) + "\": ";
    report(where() + ": " + key + std::string(cause));
}
// Negative after a fault, so the result must be checked before it serves as an index. Without a
// `findObject` no name is found.
int DataPlace::object() const {
    const int found = findObject ? findObject(value.text()) : -1;
    if (found < 0) fault("there is no object \"" + std::string(value.text()) + "\"");
    return found;
}

void data::reportMissing(const std::type_info& type, const Object& object, const std::string& where) {
    const ComponentClass* known = componentClass(type);
    report(where + ": \"" + object.name() + "\" has no " + (known ? known->name : "such component"));
}

void data::read(const DataPlace& from, Colour& into) {
    const std::string text(from.value.text());
    const bool isHex = text.find_first_not_of("0123456789abcdefABCDEF", 1) == text.npos;
    if (!text.starts_with('#') || (text.size() != 7 && text.size() != 9) || !isHex)
        return from.fault("a colour like \"#FF7A1E\" is expected");
    // "#FF7A1E" gives 255 / 255 = 1, 122 / 255 = 0.478 and 30 / 255 = 0.118, with an alpha of 1 as
    // the last two digits are absent.
    const auto part = [&](int place) { return static_cast<float>(std::stoi(text.substr(place, 2), nullptr, 16)) / 255; };
    into = {part(1), part(3), part(5), text.size() == 9 ? part(7) : 1};
}

namespace {
template <class T> const T* readResource(const DataPlace& from, const T* (*load)(std::string_view), const char* kind) {
    const std::string_view path = from.value.text();
    // An empty path means no resource and is no mistake.
    const T* found = path.empty() ? nullptr : load(path);
    if (!found && !path.empty()) from.fault(std::string("there is no ") + kind + " \"" + std::string(path) + "\"");
    return found;
}

// Takes from `least` numbers up to as many as `into` has; targets past the end of the list keep
// their values. The size is checked first, so `place` can't run past `into`.
bool readNumbers(const DataPlace& from, std::initializer_list<float*> into, std::size_t least) {
    auto place = into.begin();
    bool isRight = from.value.kind() == JsonKind::LIST && from.value.size() >= least && from.value.size() <= into.size();
    if (isRight)
        for (const JsonValue& item : from.value) isRight = item.number(**place++) && isRight;
    if (!isRight) from.fault("a list of " + std::to_string(least) + " numbers is expected");
    return isRight;
}
}
void data::read(const DataPlace& from, Vec2& into) {
    if (from.value.number(into.x))
        into.y = into.x;
    else
        readNumbers(from, {&into.x, &into.y}, 2);
}

void data::read(const DataPlace& from, Vec3& into) { readNumbers(from, {&into.x, &into.y, &into.z}, 2); }
void data::read(const DataPlace& from, const Picture*& into) { into = readResource(from, resources::picture, "picture"); }
void data::read(const DataPlace& from, const Sound*& into) { into = readResource(from, resources::sound, "sound"); }

// An object as the data files describe it. Templates that use others copy and change these.

namespace {
struct Draft {
    struct Part {
        const ComponentClass* type;
        std::vector<DataPlace> fields; // later ones win
    };
    std::string name;
    bool isActive = true;
    Vec3 position, angles, scale{1, 1, 1};
    std::vector<Part> parts;
    std::vector<Draft> children;

    // Follows names down from this draft. The first child of a name is taken, with no return to a
    // namesake if the rest of the path fails. The pointer holds until the `children` it lies in
    // change.
    Draft* find(std::string_view path) {
        if (path.empty()) return this;
        const std::size_t slash = path.find('/');
        for (Draft& child : children)
            if (child.name == path.substr(0, slash)) return slash == path.npos ? &child : child.find(path.substr(slash + 1));
        return nullptr;
    }
};

// The same, ready to be copied into the scene: every value read, every path resolved.
struct Blueprint {
    struct Part {
        const ComponentClass* type;
        bool isFirst; // of its class on the object; it may be there already, as another's companion
        std::vector<Setter> setters;
    };
    struct Item {
        std::string name;
        int parent;
        bool isActive;
        Vec3 position, angles, scale;
        std::vector<Part> parts;
    };
    std::vector<Item> items; // parents first, in tree order
    int find(int from, std::string_view path) const;
};

struct Template {
    // Must outlive the drafts: their places point to it, also those copied into other templates.
    std::unique_ptr<DataFile> file;
    std::vector<Draft> roots;
    std::vector<std::string> pages; // a scene's
    std::optional<Blueprint> blueprint;
    bool isBeingRead = true;
};

std::map<std::string, std::unique_ptr<Template>, std::less<>> loaded;
Template* load(std::string_view path);

void describe(Draft& draft, const DataPlace& from);

// Replaces the whole draft, so it has to come before other members are applied. If A uses B and B
// uses A, the inner load() of A returns the unfinished entry, and the fault ends the circle.
void takeOver(Draft& draft, const DataPlace& path) {
    Template* used = load(path.value.text());
    if (!used) return path.fault("there is no template \"" + std::string(path.value.text()) + "\"");
    if (used->isBeingRead) return path.fault("this template uses itself");
    if (!used->roots.empty()) draft = used->roots.front();
}

// The nth mention of a class in one description means the nth part of that class in the draft.
// With parts A, B, A taken over, a second mention of A adds its fields to the last part, and a
// third adds a new A.
void describePart(Draft& draft, const DataPlace& from, std::map<const ComponentClass*, int>& mentioned) {
    const ComponentClass* type = componentClass(from.value.key());
    if (!type) return from.fault("there is no such component");
    if (!type->add) return from.fault("this component is only a base of others");
    if (from.value.kind() != JsonKind::RECORD) return from.fault("{ } with its fields is expected");
    int nth = mentioned[type]++; // a component named twice stands there twice
    auto part = draft.parts.begin();
    while (part != draft.parts.end() && (part->type != type || nth-- > 0)) ++part;
    if (part == draft.parts.end()) part = draft.parts.insert(part, {type, {}});
    // Appended behind the ones taken over, so they override them.
    for (const JsonValue& field : from.value) part->fields.push_back(from.at(field));
}

void describe(Draft& draft, const DataPlace& from) {
    if (from.value.kind() != JsonKind::RECORD) return from.fault("an object, { }, is expected");
    // Looked up ahead of the loop, so "use" may stand anywhere in the object.
    if (const auto path = from.value.find("use")) takeOver(draft, from.at(*path));
    std::map<const ComponentClass*, int> mentioned;
    // Members act in the order of the file: "change" finds children that were taken over or listed
    // above it, not those listed below.
    for (const JsonValue& member : from.value) {
        const std::string_view key = member.key();
        const DataPlace place = from.at(member);
        if (key == "name")
            draft.name = member.text();
        else if (key == "active")
            draft.isActive = place.as<bool>();
        else if (key == "position")
            draft.position = place.as<Vec3>();
        else if (key == "angle")
            draft.angles = {0, 0, place.as<float>()};
        else if (key == "angles")
            draft.angles = place.as<Vec3>();
        else if (key == "scale") {
            const Vec2 scale = place.as<Vec2>();
            draft.scale = {scale.x, scale.y, 1};
        } else if (key == "children") {
            if (member.kind() != JsonKind::LIST)
                place.fault("a list of objects is expected");
            else
                for (const JsonValue& child : member) describe(draft.children.emplace_back(), from.at(child));
        } else if (key == "use")
            continue;
        else if (key == "change") {
            for (const JsonValue& change : member)
                if (Draft* changed = draft.find(change.key()))
                    describe(*changed, from.at(change));
                else
                    from.at(change).fault("there is no such object to change");
        } else if (std::isupper(static_cast<unsigned char>(key.empty() ? 0 : key[0])))
            describePart(draft, place, mentioned);
        else
            place.fault("an object has no such property");
    }
}

void describePages(std::vector<std::string>& names, const DataPlace& from) {
    names = from.as<std::vector<std::string>>();
    for (const std::string& name : names)
        if (pages::named(name).empty()) from.fault("there is no page of pictures called \"" + name + '"');
}

// Null if there is no such file, which isn't remembered and is looked for again next time. A file
// with broken JSON is remembered without roots, so its fault is reported once.
Template* load(std::string_view path) {
    if (const auto known = loaded.find(path); known != loaded.end()) return known->second.get();
    auto text = resources::text(path);
    if (!text) return nullptr;
    // Entered before it is read; takeOver() relies on that to notice a circle.
    Template& fresh = *(loaded[std::string(path)] = std::make_unique<Template>());
    fresh.file = std::make_unique<DataFile>(std::string(path), std::move(*text));
    const JsonDocument& document = fresh.file->document;
    if (const auto& fault = document.fault())
        report(fresh.file->path, *fault);
    else {
        const DataPlace root{document.root(), fresh.file.get()};
        std::vector<JsonValue> objects{root.value};
        if (root.value.kind() == JsonKind::LIST) objects.assign(root.value.begin(), root.value.end()); // a scene
        for (const JsonValue& object : objects) {
            if (const auto pages = object.find("pages")) {
                describePages(fresh.pages, root.at(*pages));
                continue;
            }
            Draft& draft = fresh.roots.emplace_back();
            describe(draft, root.at(object));
            // "Prefabs/Coin" is called "Coin"; without a slash, rfind() + 1 wraps to 0 and the
            // whole path is the name.
            if (draft.name.empty()) draft.name = path.substr(path.rfind('/') + 1);
        }
    }
    fresh.isBeingRead = false;
    return &fresh;
}

// Returns a place in `items`, or -1 if nothing is found. From a top object ".." leads to -1, the
// level of the tops, so "../Other" finds its neighbour; one more ".." fails. An empty path is the
// start itself.
int Blueprint::find(int from, std::string_view path) const { // "Panel/Title"; ".." is the parent, "/" begins at the top
    if (path.starts_with('/')) return path.remove_prefix(1), find(-1, path);
    while (!path.empty()) {
        const std::size_t slash = std::min(path.find('/'), path.size());
        const std::string_view step = path.substr(0, slash);
        path.remove_prefix(std::min(slash + 1, path.size()));
        if (step == ".") continue;
        if (step == "..") {
            if (from < 0) return -1;
            from = items[from].parent;
            continue;
        }
        const auto next = std::ranges::find_if(items, [&](const Item& item) { return item.parent == from && item.name == step; });
        if (next == items.end()) return -1;
        from = static_cast<int>(next - items.begin());
    }
    return from;
}

using Fields = std::vector<std::pair<const std::vector<DataPlace>*, int>>; // of each part, with its object

// Writes a parent ahead of its children, and `fields` in the same order as the parts, which
// blueprintOf() counts on.
void flatten(const Draft& draft, int parent, Blueprint& into, Fields& fields) {
    const int place = static_cast<int>(into.items.size());
    // The next growth of `items` can end this reference, so the parts are written before the
    // children are flattened.
    Blueprint::Item& item = into.items.emplace_back(
        Blueprint::Item{draft.name, parent, draft.isActive, draft.position, draft.angles, draft.scale, {}});
    std::set<const ComponentClass*> seen;
    for (const Draft::Part& part : draft.parts) {
        item.parts.push_back({part.type, seen.insert(part.type).second, {}});
        fields.emplace_back(&part.fields, place);
    }
    for (const Draft& child : draft.children) flatten(child, place, into, fields);
}

// Returns what will set the value on a copy, or an empty setter after a fault, which the caller
// leaves out.
Setter link(const ComponentClass& type, const DataPlace& place) {
    if (place.value.key() == "enabled")
        return [on = place.as<bool>()](Component& component, std::span<Object* const>) { component.setEnabled(on); };
    for (auto field = type.fields.rbegin(); field != type.fields.rend(); ++field) // a class comes after its base
        if (field->name == place.value.key()) return field->link(place);
    place.fault(type.name + " has no such field");
    return {};
}

// Made at the first request and kept. The roots are flattened before a field is linked, so a path
// may lead to an object further down the file.
const Blueprint& blueprintOf(Template& from) {
    if (from.blueprint) return *from.blueprint;
    Blueprint& made = from.blueprint.emplace();
    Fields fields;
    for (const Draft& root : from.roots) flatten(root, -1, made, fields);
    auto next = fields.begin();
    for (Blueprint::Item& item : made.items)
        for (Blueprint::Part& part : item.parts) {
            // Runs in step with the parts, as flatten() added both in one order.
            const auto [places, object] = *next++;
            for (auto place = places->begin(); place != places->end(); ++place) {
                const auto isSame = [&](const DataPlace& later) { return later.value.key() == place->value.key(); };
                // With fields a, b, a the first a is skipped, so an overridden value isn't linked
                // and its mistakes aren't reported.
                if (std::any_of(place + 1, places->end(), isSame)) continue;
                DataPlace found = *place;
                found.findObject = [&made, object](std::string_view path) { return made.find(object, path); };
                if (Setter setter = link(*part.type, found)) part.setters.push_back(std::move(setter));
            }
        }
    return made;
}

// Works in three rounds, objects, components, setters, because a setter gets the whole list of
// objects and may need one that comes later, with its components.
std::vector<Object*> copy(const Blueprint& from, Object* parent) { // its top objects stay inactive
    std::vector<Object*> objects, tops;
    objects.reserve(from.items.size());
    for (const Blueprint::Item& item : from.items) {
        Object& object = Object::create(item.name, item.parent < 0 ? parent : objects[item.parent]);
        objects.push_back(&object);
        if (item.parent < 0) tops.push_back(&object);
        if (item.parent < 0 || !item.isActive) object.setActive(false);
        object.setLocalPosition(item.position);
        object.setLocalAngles(item.angles);
        object.setLocalScale(item.scale);
    }
    std::vector<std::pair<Component*, const Blueprint::Part*>> parts;
    for (std::size_t i = 0; i < objects.size(); ++i)
        for (const Blueprint::Part& part : from.items[i].parts) {
            Component* there = part.isFirst ? objects[i]->get(part.type->type) : nullptr;
            // What is there is reused only if it is of exactly this class, for instance a
            // companion that came with an earlier part; otherwise a new component is added beside
            // it.
            if (!there || typeid(*there) != *part.type->type.exact) there = &part.type->add(*objects[i]);
            parts.emplace_back(there, &part);
        }
    for (auto [component, part] : parts)
        for (const Setter& set : part->setters) set(*component, objects);
    return tops;
}

Object* build(std::string_view path, Object* parent, const Vec3* position) {
    Template* found = load(path);
    // Covers a missing file and one that describes no object, so callers have to expect null.
    if (!found || found->roots.empty()) return nullptr;
    const Blueprint& blueprint = blueprintOf(*found);
    Object* top = copy(blueprint, parent).front();
    // Placed before it is activated, so it doesn't become active at the template's position first.
    if (position) top->setPosition(*position);
    if (blueprint.items.front().isActive) top->setActive(true);
    return top;
}
}

Object* instantiate(std::string_view path, Object* parent) { return build(path, parent, nullptr); }
Object* instantiate(std::string_view path, Vec3 position, Object* parent) { return build(path, parent, &position); }

// Activates nothing: the result holds the tops that the file wants active, for the caller to
// switch on. Inactive ones are in the scene but not in the result.
std::vector<Object*> templates::buildScene(std::string_view name) {
    Template* scene = load("Scenes/" + std::string(name));
    if (!scene) return {};
    const Blueprint& blueprint = blueprintOf(*scene);
    const std::vector<Object*> tops = copy(blueprint, nullptr);
    std::vector<Object*> active;
    auto top = tops.begin();
    for (const Blueprint::Item& item : blueprint.items) {
        if (item.parent >= 0) continue;
        if (item.isActive) active.push_back(*top);
        ++top;
    }
    return active;
}

// Needs just the drafts, so the pages can be known before blueprintOf() links the fields that name
// pictures.
std::vector<std::string> templates::pagesOfScene(std::string_view name) {
    const Template* scene = load("Scenes/" + std::string(name));
    return scene ? scene->pages : std::vector<std::string>();
}

// Finds mistakes in a template by really building it on a shelf that is then destroyed. Templates
// stay loaded, so a mistake met in load() shows up in the check that loads the file first, under
// the path of the file it is in.
std::vector<std::string> templates::check(std::string_view path) {
    std::vector<std::string> mistakes;
    checking = &mistakes;
    // "View/Textures/" has to be tested ahead of "View/", whose files are read as animators.
    if (path.starts_with("Prefabs/") || path.starts_with("Scenes/") || path.starts_with("View/Textures/")) {
        Object& shelf = Object::create("shelf"); // nothing on it becomes active
        shelf.setActive(false);
        if (Template* found = load(path))
            copy(blueprintOf(*found), &shelf);
        else
            data::report(std::string(path) + ": there is no such file");
        for (Animator* animator : shelf.findAll<Animator>()) animator->bind();
        shelf.destroyNow();
    } else if (path.starts_with("View/")) {
        if (!animators::load(path)) data::report(std::string(path) + ": there is no such file");
    } else if (const auto text = resources::text(path)) {
        if (const auto fault = JsonDocument(*text).fault()) data::report(std::string(path), *fault);
    }
    // `mistakes` ends with this call, so later reports must go to the log again.
    checking = nullptr;
    return mistakes;
}

std::vector<std::string> templates::checkAll() {
    std::vector<std::string> mistakes;
    for (const std::string& path : resources::dataFiles())
        for (std::string& mistake : check(path)) mistakes.push_back(std::move(mistake));
    return mistakes;
}
