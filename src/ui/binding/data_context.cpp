/*
 * Stores named values, children and commands, and tells of each change by its path. A child's
 * changes climb through its parents, each putting its key in front, until the root has the full
 * path; getContextByPath goes the same way down. Lists tell their own changes with an empty path,
 * which the parent turns into the list's key.
 */
#include "ui/binding/data_context.h"

#include "engine/culture.h"
#include "engine/text.h"

// A colour, a picture, a callback or an empty value gives an empty text.
std::string textOf(const Value& value) {
    if (const auto* text = std::get_if<std::string>(&value)) return *text;
    if (const auto* number = std::get_if<int>(&value)) return std::to_string(*number);
    if (const auto* flag = std::get_if<bool>(&value)) return *flag ? "True" : "False";
    if (const auto* number = std::get_if<double>(&value)) return formatNumber(*number, "0.######");
    return {};
}

// Without a dot rfind gives npos, and npos + 1 wraps round to 0: the whole path is the key.
std::string_view lastKey(std::string_view path) { return path.substr(path.rfind('.') + 1); }

// A null picture and an unset callback count as empty too, but false, 0 and "" are real values and
// get stored.
static bool isEmpty(const Value& value) {
    const auto* picture = std::get_if<const Picture*>(&value);
    const auto* callback = std::get_if<BindCommandDelegate>(&value);
    return value.index() == 0 || (picture && !*picture) || (callback && !*callback);
}

void DataContext::set(std::string_view key, Value value) {
    if (isEmpty(value)) return;
    // Stored before it is told, since listeners read the value from here.
    m_activeBinds[std::string(key)] = std::move(value);
    contextChanged(std::string(key));
}

void DataContext::set(std::string_view key, std::shared_ptr<DataContext> child) {
    if (!child) return;
    const std::string own(key);
    child->contextChanged.add(
        this, [this, own](const std::string& path) { contextChanged(path.empty() ? own : concat(own, '.', path)); });
    // Must come before notifyAll, whose listeners look for the child by its path. For a child
    // "wallet", its "coins" is told as "wallet.coins".
    m_children[own] = child;
    child->notifyAll();
    child->name = own;
    contextChanged(own);
}

void DataContext::set(std::string_view key, std::shared_ptr<ICommandContext> command) {
    if (!command) return;
    m_commands[std::string(key)] = std::move(command);
    contextChanged(std::string(key));
}

const Value& DataContext::operator[](std::string_view key) const {
    static const Value NOTHING;
    const Value* found = m_activeBinds.find(key);
    return found ? *found : NOTHING;
}

std::shared_ptr<ICommandContext> DataContext::getCommandByName(std::string_view name) const {
    const auto* found = m_commands.find(name);
    return found ? *found : nullptr;
}

// For "wallet.coins" it goes into the child wallet, finds no child coins there and returns wallet,
// the node that holds the value. For "wallet" alone it returns wallet itself.
DataContext& DataContext::getContextByPath(std::string_view path) {
    const std::size_t point = path.find('.');
    const auto* child = m_children.find(path.substr(0, point));
    if (!child) return *this;
    return point == std::string_view::npos ? **child : (*child)->getContextByPath(path.substr(point + 1));
}

void DataContext::notifyAll() { // by index: whoever hears of a change may store something new
    for (std::size_t i = 0; i < m_activeBinds.size(); ++i) contextChanged(std::string(m_activeBinds.at(i).first));
    for (std::size_t i = 0; i < m_commands.size(); ++i) contextChanged(std::string(m_commands.at(i).first));
    for (std::size_t i = 0; i < m_children.size(); ++i) {
        // A copy of the entry, which stays valid if a listener stores more children. The child's
        // own key is told after its contents, for bindings to the child as a whole.
        const auto [key, child] = m_children.at(i);
        child->notifyAll();
        contextChanged(key);
    }
}

// Lists

ObservableList::ObservableList() { refresh(); }

// Valid places run from 0 to end - 1. Insert passes Count() + 1, so that the place just behind the
// last element is allowed.
void ObservableList::check(int index, int end) const {
    if (index < 0 || index >= end) fail(concat("place ", index, " is outside a list of ", Count()));
}

void ObservableList::refresh() {
    set(CountKey, Count());
    set(isEmptyKey, m_list.empty());
    contextChanged({});
}

const ObservableList::Item& ObservableList::at(int index) const {
    check(index, Count());
    return m_list[static_cast<std::size_t>(index)];
}

void ObservableList::Add(Item item) {
    m_list.push_back(std::move(item));
    refresh();
}
void ObservableList::Insert(int index, Item item) {
    check(index, Count() + 1);
    m_list.insert(m_list.begin() + index, std::move(item));
    refresh();
}
void ObservableList::AddRange(const std::vector<Item>& items) {
    m_list.insert(m_list.end(), items.begin(), items.end());
    refresh();
}
// Takes out the first match only, and tells of a change even if there was none.
void ObservableList::Remove(const Item& item) {
    if (const auto found = std::ranges::find(m_list, item); found != m_list.end()) m_list.erase(found);
    refresh();
}
void ObservableList::RemoveRange(int index, int count) {
    check(index, Count() + 1);
    // With 5 elements and index 2 the end is 4, so 0 to 3 elements can go.
    check(count, Count() - index + 1);
    m_list.erase(m_list.begin() + index, m_list.begin() + index + count);
    refresh();
}
void ObservableList::Clear() {
    m_list.clear();
    refresh();
}
// The length stays, so Count and isEmpty aren't told again. The list is changed first because set
// already tells listeners, and the empty path then has the rows matched anew.
void ObservableList::replace(int index, Item item) {
    check(index, Count());
    m_list[static_cast<std::size_t>(index)] = item;
    set(std::to_string(index), std::move(item));
    contextChanged({});
}
