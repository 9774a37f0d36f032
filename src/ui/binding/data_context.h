// The data behind the screens: a tree of named values, lists and commands that tells of each change by its path.
//
//     class WalletContext : public DataContext {
//     public:
//         Bindable<int> coins{*this, "coins"};
//         WalletContext() { set("buyCommand", command([this] { ... })); }
//     };
//     service<IModel>().getRootContext().set("wallet", wallet); // a text "{{wallet.coins}}" now follows wallet->coins
//
// Widgets are tied to it in their templates by the components of bindings.h and bind_list.h.
#pragma once

#include "engine/event.h"
#include "engine/maths.h"
#include "engine/ordered_map.h"
#include "engine/ref.h"

#include <any>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <variant>

struct Picture;

class ICommandContext { // what buttons run
public:
    virtual ~ICommandContext() = default;
    virtual void execute(const std::any& argument) = 0; // often empty
};
class CommandContext : public ICommandContext {
public:
    explicit CommandContext(std::function<void(const std::any&)> toExecute) : toExecute(std::move(toExecute)) {}
    void execute(const std::any& argument) override { toExecute(argument); }

private:
    std::function<void(const std::any&)> toExecute;
};
template <class F> std::shared_ptr<ICommandContext> command(F toExecute) { // takes the argument, or nothing
    if constexpr (std::invocable<F>)
        return std::make_shared<CommandContext>([toExecute = std::move(toExecute)](const std::any&) mutable { toExecute(); });
    else
        return std::make_shared<CommandContext>(std::move(toExecute));
}

using BindCommandDelegate = std::function<void(const std::any&)>; // what a toggle calls with its state
using Value = std::variant<std::monostate, bool, int, double, std::string, Colour, const Picture*, BindCommandDelegate>;
std::string textOf(const Value& value);

class DataContext : public Tracked, public std::enable_shared_from_this<DataContext> {
public:
    Event<void(const std::string& path)> contextChanged;

    // An empty value changes nothing: what was stored stays. The same value stored again is told again.
    void set(std::string_view key, Value value);
    void set(std::string_view key, std::shared_ptr<DataContext> child); // its changes are told here as "key.path"
    void set(std::string_view key, std::shared_ptr<ICommandContext> command);

    const Value& operator[](std::string_view key) const; // empty when there is none
    template <class T> const T* get(std::string_view key) const { return std::get_if<T>(&(*this)[key]); }
    bool ContainsKey(std::string_view key) const { return m_activeBinds.find(key); }
    std::shared_ptr<ICommandContext> getCommandByName(std::string_view name) const;
    DataContext& getContextByPath(std::string_view path);   // as deep as the path names children
    const std::string& contextName() const { return name; } // the key it was last stored under

    void notifyAll(); // tells of everything in it and below it

protected:
    template <class T> void setBindableProperty(T& field, std::type_identity_t<T> value, std::string_view key) {
        field = std::move(value);
        set(key, field);
        contextChanged(std::string(key)); // also when it has become empty
    }

private:
    template <class T> friend class Bindable;
    OrderedMap<std::string, Value> m_activeBinds;
    OrderedMap<std::string, std::shared_ptr<DataContext>> m_children;
    OrderedMap<std::string, std::shared_ptr<ICommandContext>> m_commands;
    std::string name;
};

template <class T> class Bindable { // a member that is stored under its key whenever it is set
public:
    Bindable(DataContext& in, std::string_view key) : in(in), key(key) {}
    Bindable(const Bindable&) = delete;
    Bindable& operator=(const Bindable&) = delete;
    Bindable& operator=(T fresh) {
        in.setBindableProperty(value, std::move(fresh), key);
        return *this;
    }
    operator const T&() const { return value; }
    const T& operator*() const { return value; }

private:
    DataContext& in;
    const std::string_view key; // a literal
    T value{};
};

class ObservableList : public DataContext { // also tells its length, as "Count" and "isEmpty"
public:
    static constexpr std::string_view CountKey = "Count", isEmptyKey = "isEmpty";
    using Item = std::shared_ptr<DataContext>;

    ObservableList();
    int Count() const { return static_cast<int>(m_list.size()); }
    const Item& at(int index) const;
    auto begin() const { return m_list.begin(); }
    auto end() const { return m_list.end(); }

    // Places outside the list are programming errors.
    void Add(Item item);
    void Insert(int index, Item item);
    void AddRange(const std::vector<Item>& items);
    void Remove(const Item& item);
    void RemoveRange(int index, int count);
    void Clear();
    void replace(int index, Item item);

private:
    void check(int index, int end) const;
    void refresh();
    std::vector<Item> m_list;
};

std::string_view lastKey(std::string_view path); // "coins" of "wallet.coins"
