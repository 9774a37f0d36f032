/*
 * Keeps the children of an object in step with an ObservableList. Bind sorts a copy of the
 * elements, takes over the rows that still fit, instantiates the others and destroys what is left
 * behind them. A new row is then tied to its own element, so a change inside that element reaches
 * the row's bindings without going through the list again. The subclasses supply the order and the
 * template of a row.
 */
#include "ui/binding/bind_list.h"

#include "engine/culture.h"
#include "engine/services.h"
#include "engine/templates.h"
#include "engine/text.h"

#include <algorithm>
#include <utility>

void RowsBinding::Bind(DataContext& node, std::string_view path) {
    // The node comes from getContextByPath, which for a path that ends in a child gives that
    // child: here the list itself.
    if (path != key) return;
    const auto* list = dynamic_cast<const ObservableList*>(&node);
    if (!list) return engine().log.error(concat("There is no list under ", path));

    Items items(list->begin(), list->end());
    sort(items);
    std::vector<Row> shown;
    for (const auto& item : items)
        if (const std::string* prefab = prefabOf(*item)) shown.push_back(take(item, *prefab));
    // Only now, because take searches the old rows while the new ones are built.
    std::swap(rows, shown);

    // What nobody took any more goes, with whatever else stood there.
    std::erase_if(rows, [](const Row& row) { return !row.view; });
    // Going up from 0, the places before i are already right. With children A, B, C and rows C, A,
    // C moves to 0, A then stands at 1, and B is left over behind them.
    for (std::size_t i = 0; i < rows.size(); ++i)
        if (object().children()[i] != rows[i].view.get()) rows[i].view->setOrder(i);
    for (std::size_t i = rows.size(); i < object().children().size(); ++i) object().children()[i]->destroy();
    // A new row's follows is empty and so counts as expired. A kept row is tied again only if its
    // element's changes went to something else.
    for (std::size_t i = 0; i < rows.size(); ++i)
        if (rows[i].follows.expired()) follow(rows[i]);
}

RowsBinding::Row RowsBinding::take(const std::shared_ptr<DataContext>& item, const std::string& prefab) {
    const auto known = std::ranges::find_if(
        rows, [&](const Row& row) { return row.item == item && row.prefab == prefab && row.view && !row.view->isDoomed(); });
    // The old row is emptied, so an element that is in the list twice can't get the same view
    // twice.
    if (known != rows.end()) return std::exchange(*known, {});
    Object* view = instantiate(prefab, &object());
    if (view) view->setLocalScale({1, 1, 1});
    return {item, prefab, view, {}};
}

// After this only the listener owns the shared Ref, so follows expires as soon as the listener is
// replaced. The listener holds the element by a bare pointer, since a shared one inside the
// element's own event would keep it alive for ever.
void RowsBinding::follow(Row& row) {
    const auto view = std::make_shared<Ref<Object>>(row.view);
    row.follows = view;
    const std::shared_ptr<DataContext> item = row.item;
    item->contextChanged.set([node = item.get(), view](const std::string& changed) {
        if (!*view) return;
        for (IBindable* binding : (*view)->findAll<IBindable>())
            if (binding->isBoundTo(changed)) binding->Bind(node->getContextByPath(changed), changed);
    });
    // Fills the fresh view, which has missed all earlier changes.
    item->notifyAll();
}

void BindList::describe(Description<BindList>& d) {
    d.is<KeyBinding>()
        .fields<&BindList::itemPrefab, &BindList::orderBy, &BindList::thenBy, &BindList::sortAsc, &BindList::thenAsc>();
}

static int compare(const Value& a, const Value& b) {
    const auto *number = std::get_if<int>(&a), *otherNumber = std::get_if<int>(&b);
    if (number && otherNumber) return *number < *otherNumber ? -1 : *number > *otherNumber;
    const auto *text = std::get_if<std::string>(&a), *otherText = std::get_if<std::string>(&b);
    if (text && otherText) return comesBefore(*text, *otherText) ? -1 : comesBefore(*otherText, *text);
    return 0;
}

// Sorts only by whole numbers or texts. If one element lacks a key or has another kind there, even
// for thenBy alone, the list's own order stays.
void BindList::sort(Items& items) const {
    const auto isSortable = [&](const std::string& name) { // the first element decides, and then all must have it alike
        const std::size_t kind = items.front()->operator[](name).index();
        const bool isKnown = items.front()->get<int>(name) || items.front()->get<std::string>(name);
        return isKnown && std::ranges::all_of(items, [&](const auto& item) { return (*item)[name].index() == kind; });
    };
    if (items.empty() || orderBy.empty() || !isSortable(orderBy) || (!thenBy.empty() && !isSortable(thenBy))) return;
    const auto comesFirst = [&](const auto& a, const auto& b) {
        // With sortAsc false, 5 against 3 gives order 1; (1 < 0) == false is true, so 5 comes
        // first.
        if (const int order = compare((*a)[orderBy], (*b)[orderBy])) return (order < 0) == sortAsc;
        const int order = thenBy.empty() ? 0 : compare((*a)[thenBy], (*b)[thenBy]);
        return order && (order < 0) == thenAsc;
    };
    Items sorted; // equal ones keep their order
    for (auto& item : items) sorted.insert(std::ranges::upper_bound(sorted, item, comesFirst), item);
    items = std::move(sorted);
}

static void read(const DataPlace& from, KeyValuePrefab& into) {
    if (const auto key = from.value.find("key")) data::read(from.at(*key), into.key);
    if (const auto prefab = from.value.find("prefab")) data::read(from.at(*prefab), into.prefab);
}

void MultiPrefabBindList::describe(Description<MultiPrefabBindList>& d) {
    d.is<KeyBinding>().fields<&MultiPrefabBindList::itemTypeKey, &MultiPrefabBindList::itemPrefabs>();
}

// The first entry with the element's type wins. An element without a type, or with an unknown one,
// is logged and gets no row.
const std::string* MultiPrefabBindList::prefabOf(const DataContext& item) const {
    const auto* type = item.get<std::string>(itemTypeKey);
    const auto found = std::ranges::find_if(itemPrefabs, [&](const auto& entry) { return type && entry.key == *type; });
    if (found != itemPrefabs.end()) return &found->prefab;
    engine().log.error(concat("[MultiPrefabBindList] no row for \"", type ? *type : "", "\""));
    return nullptr;
}
