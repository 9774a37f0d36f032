// Object templates and scenes are data files. What they may say to a component, its class tells once:
//     void RatePopup::describe(Description<RatePopup>& d) {
//         d.is<BasePopup>().fields<&RatePopup::title, &RatePopup::good>().operations<&RatePopup::selectedValue>();
//     }
// and its folder's registration function names it: registerComponent<RatePopup>("RatePopup");
#pragma once

#include "json.h"
#include "names.h"
#include "object.h"

#include <deque>
#include <functional>
#include <span>
#include <variant>

struct Picture;
class Sound;

void registerEngine();                                                               // the components of this folder
Object* instantiate(std::string_view path, Object* parent = nullptr);                // none when there is no such template
Object* instantiate(std::string_view path, Vec3 position, Object* parent = nullptr); // a place in the world

namespace templates {
std::vector<Object*> buildScene(std::string_view name);       // "Scenes/" + name: its top objects, complete and not yet active
std::vector<std::string> pagesOfScene(std::string_view name); // of pictures, as its file names them
void addCompanions(Object& object, const std::type_info& component); // what its class said it needs
// One sentence, with file and line, for each mistake in a data file, or in all that the game has.
std::vector<std::string> check(std::string_view path);
std::vector<std::string> checkAll();
}

// From here on: how descriptions work.

using Argument = std::variant<std::monostate, bool, double, std::string>; // what an operation may be given

struct ComponentClass;

struct DataFile {
    DataFile(std::string path, std::string text) : path(std::move(path)), text(std::move(text)), document(this->text) {}
    const std::string path, text;
    const JsonDocument document;
};

struct DataPlace { // a value in a data file
    JsonValue value;
    const DataFile* file;
    std::function<int(std::string_view path)> findObject = {}; // its number in the template; -1: none
    DataPlace at(JsonValue inner) const { return {inner, file, findObject}; }
    int object() const;        // the one whose path this value is
    std::string where() const; // "Prefabs/UI/Button:12"
    void fault(std::string_view cause) const;
    template <class V> V as(V otherwise = {}) const;
};

struct Operation {
    std::string name;
    bool (*fits)(const Argument&);
    std::function<void(Component&, const Argument&)> call;
};

struct OperationCall { // "RatePopup.selectedValue", or with an argument ["RatePopup.selectedValue", 3]
    const ComponentClass* target = nullptr;
    const Operation* operation = nullptr;
    Argument argument;
    // Calls the nearest such component at or above this one, else the first of the scene.
    void run(Component& from, const Argument& told = {}) const;
    static OperationCall read(const DataPlace& name, std::optional<JsonValue> argument, const Argument& told = {});
};

using Setter = std::function<void(Component&, std::span<Object* const> objects)>;
struct Field {
    std::string name;
    std::function<Setter(const DataPlace&)> link;
};
struct Companion {
    Type type;
    void (*add)(Object&);
};

struct ComponentClass {
    std::string name;
    Type type;
    Component& (*add)(Object&) = nullptr; // none: only classes derived from it can be added
    std::vector<Companion> needs;
    std::vector<Field> fields;
    std::deque<Operation> operations;
};

ComponentClass* newComponentClass(std::string_view name, Type type); // none when it is known already
const ComponentClass* componentClass(std::string_view name);
const ComponentClass* componentClass(const std::type_info& type);

namespace data {
void report(std::string mistake); // in a data file
void report(const std::string& path, const JsonFault& fault);

// Fields of these types refer to an object or component of the same template. Constant pointers are resources.
template <class V> struct Link : std::type_identity<void> {};
template <class T> struct Link<Ref<T>> : std::type_identity<T> {};
template <class T> struct Link<T*> : std::type_identity<T> {};
template <class T> struct Link<const T*> : std::type_identity<void> {};
template <class V> using LinkTarget = typename Link<V>::type;
template <class V> constexpr bool IS_LINK = !std::is_void_v<LinkTarget<V>>;
template <class V> constexpr bool IS_LIST = false;
template <class V> constexpr bool IS_LIST<std::vector<V>> = true;
template <class V> constexpr bool IS_EVENT = false;
template <class... A> constexpr bool IS_EVENT<Event<void(A...)>> = true;

void read(const DataPlace& from, Colour& into); // "#FF7A1E", "#FF7A1E80"
void read(const DataPlace& from, Vec2& into);   // [x, y]; one number: both
void read(const DataPlace& from, Vec3& into);   // [x, y] or [x, y, z]
void read(const DataPlace& from, const Picture*& into);
void read(const DataPlace& from, const Sound*& into);

template <class V> void read(const DataPlace& from, V& into) { // for a type of your own write a read() like those above
    if constexpr (IS_LIST<V>) {
        into.clear();
        if (from.value.kind() != JsonKind::LIST) return from.fault("a list is expected");
        for (const JsonValue& item : from.value) {
            typename V::value_type fresh{};
            read(from.at(item), fresh);
            into.push_back(std::move(fresh));
        }
    } else if constexpr (std::is_enum_v<V>) {
        constexpr auto& NAMES = DATA_NAMES<V>;
        for (std::size_t i = 0; i < NAMES.size(); ++i)
            if (NAMES[i] == from.value.text()) return static_cast<void>(into = static_cast<V>(i));
        if (const auto value = valueOf<V>(from.value.text()); value && NAMES.empty())
            into = *value;
        else
            from.fault("there is no \"" + std::string(from.value.text()) + "\" to choose");
    } else {
        from.value.read(into);
        if (const auto fault = from.value.takeFault()) report(from.file->path, *fault);
    }
}

// Objects by their place in the template; told where a component that isn't there was asked for.
void reportMissing(const std::type_info& type, const Object& object, const std::string& where);

template <class T> T* resolve(Object* object, const std::string& where) {
    if constexpr (std::same_as<T, Object>)
        return object;
    else {
        T* found = object ? object->template get<T>() : nullptr;
        if (object && !found) reportMissing(typeid(T), *object, where);
        return found;
    }
}

template <class C> C& as(Component& component) {
    if constexpr (requires { static_cast<C&>(component); })
        return static_cast<C&>(component);
    else
        return dynamic_cast<C&>(component);
}

// What a field is set to: read once when the template is loaded, references found anew for each copy of it.
template <class V> std::function<V(std::span<Object* const>)> prepare(const DataPlace& from) {
    if constexpr (IS_LINK<V>) {
        const int place = from.value.kind() == JsonKind::NONE ? -1 : from.object();
        return [place, where = from.where()](std::span<Object* const> objects) {
            return V(resolve<LinkTarget<V>>(place < 0 ? nullptr : objects[place], where));
        };
    } else if constexpr (IS_LIST<V>) {
        std::vector<decltype(prepare<typename V::value_type>(from))> items;
        if (from.value.kind() != JsonKind::LIST)
            from.fault("a list is expected");
        else
            for (const JsonValue& item : from.value) items.push_back(prepare<typename V::value_type>(from.at(item)));
        return [items = std::move(items)](std::span<Object* const> objects) {
            V list;
            for (auto& item : items) list.push_back(item(objects));
            return list;
        };
    } else {
        V value{};
        read(from, value);
        return [value = std::move(value)](std::span<Object* const>) { return value; };
    }
}

template <class A> bool fits(const Argument& given) {
    if constexpr (std::is_enum_v<A>) {
        const auto* name = std::get_if<std::string>(&given);
        return name ? valueOf<A>(*name).has_value() : std::holds_alternative<double>(given);
    } else if constexpr (std::same_as<A, bool>)
        return std::holds_alternative<bool>(given);
    else if constexpr (std::is_arithmetic_v<A>)
        return std::holds_alternative<double>(given);
    else
        return std::holds_alternative<std::string>(given);
}

template <class A> A convert(const Argument& given) {
    if constexpr (std::is_enum_v<A>)
        if (const auto* name = std::get_if<std::string>(&given)) return *valueOf<A>(*name);
    if constexpr (std::same_as<A, bool>)
        return std::get<bool>(given);
    else if constexpr (std::is_arithmetic_v<A> || std::is_enum_v<A>)
        return static_cast<A>(std::get<double>(given));
    else
        return A(std::get<std::string>(given));
}

template <class A> Argument toArgument(const A& value) {
    if constexpr (std::same_as<A, bool>)
        return value;
    else if constexpr (std::is_arithmetic_v<A> || std::is_enum_v<A>)
        return static_cast<double>(value);
    else if constexpr (std::convertible_to<A, std::string>)
        return std::string(value);
    else
        return {};
}

std::vector<OperationCall> readCalls(const DataPlace& from, const Argument& told = {}); // one call, or a list of them
}
template <class V> V DataPlace::as(V otherwise) const {
    data::read(*this, otherwise);
    return otherwise;
}

template <class T> class Description;
template <class T> void describeAs(ComponentClass& into, void (*describe)(Description<T>&)) { // T: who wrote it, a base perhaps
    Description<T> description(into);
    describe(description);
}

template <class T> class Description { // what data files may say to a component
public:
    explicit Description(ComponentClass& into) : into(into) {}
    template <class Base> Description& is() { // takes over the base's fields and operations
        describeAs(into, &Base::describe);
        return *this;
    }
    template <class Other> Description& needs() {
        into.needs.push_back({typeOf<Other>(), [](Object& object) { object.add<Other>(); }});
        return *this;
    }
    template <auto... MEMBERS> Description& fields() { // under the names they have in the code
        (field(names::ofMember<MEMBERS>(), MEMBERS), ...);
        return *this;
    }
    template <auto... CALLS> Description& operations() {
        (operation(names::ofMember<CALLS>(), CALLS), ...);
        return *this;
    }
    // A reference is written as the path of an object, an event as the operation that it calls, an enumeration by name.
    template <class V, class C>
        requires(!std::is_function_v<V>)
    Description& field(std::string_view name, V C::* member) {
        if constexpr (data::IS_EVENT<V>)
            return event(name, member);
        else
            return add(name, [member](const DataPlace& from) -> Setter {
                return [member, value = data::prepare<V>(from)](Component& component, std::span<Object* const> objects) {
                    data::as<C>(component).*member = value(objects);
                };
            });
    }
    template <class R, class C, class V> Description& field(std::string_view name, R (C::*set)(V)) {
        return add(name, [set](const DataPlace& from) -> Setter {
            return [set, value = data::prepare<std::decay_t<V>>(from)](Component& component, std::span<Object* const> objects) {
                (data::as<C>(component).*set)(value(objects));
            };
        });
    }
    // May be called from buttons, other events and marked moments of clips; at most one number, flag, text or enumeration.
    template <class R, class C, class... A> Description& operation(std::string_view name, R (C::*call)(A...)) {
        static_assert(sizeof...(A) <= 1, "data files hand over one argument at most");
        into.operations.push_back({std::string(name),
                                   [](const Argument& given) {
                                       if constexpr (sizeof...(A) == 0)
                                           return std::holds_alternative<std::monostate>(given);
                                       else
                                           return (data::fits<std::decay_t<A>>(given) && ...);
                                   },
                                   [call]([[maybe_unused]] Component& component, [[maybe_unused]] const Argument& given) {
                                       (data::as<C>(component).*call)(data::convert<std::decay_t<A>>(given)...);
                                   }});
        return *this;
    }
private:
    Description& add(std::string_view name, std::function<Setter(const DataPlace&)> link) {
        into.fields.push_back({std::string(name), std::move(link)});
        return *this;
    }
    template <class C, class... A> Description& event(std::string_view name, Event<void(A...)> C::* member) {
        static_assert(sizeof...(A) <= 1);
        return add(name, [member](const DataPlace& from) -> Setter {
            return [member, calls = data::readCalls(from, data::toArgument(std::decay_t<A>{})...)](Component& component,
                                                                                                   std::span<Object* const>) {
                for (const OperationCall& call : calls)
                    (data::as<C>(component).*member).add(&component, [&component, call](A... told) {
                        if constexpr (sizeof...(A) == 0)
                            call.run(component);
                        else
                            call.run(component, data::toArgument<std::decay_t<A>>(told)...);
                    });
            };
        });
    }
    ComponentClass& into;
};

template <class T> void registerComponent(std::string_view name) { // calls T::describe(Description<T>&), if there is one
    ComponentClass* known = newComponentClass(name, typeOf<T>());
    if (!known) return;
    if constexpr (!std::is_abstract_v<T>) known->add = [](Object& object) -> Component& { return object.add<T>(); };
    if constexpr (requires { &T::describe; }) describeAs(*known, &T::describe);
}
