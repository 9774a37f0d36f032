// Shows an ObservableList: a row for each element, which stays while its element does. Inside a row's template the paths begin
// at its element: "{{price}}".
#pragma once

#include "ui/binding/bindings.h"

class RowsBinding : public KeyBinding {
public:
    void Bind(DataContext& node, std::string_view path) override;

protected:
    using Items = std::vector<std::shared_ptr<DataContext>>;
    virtual void sort(Items&) const {}
    virtual const std::string* prefabOf(const DataContext& item) const = 0; // none: it gets no row

private:
    struct Row {
        std::shared_ptr<DataContext> item;
        std::string prefab;
        Ref<Object> view;
        std::weak_ptr<Ref<Object>> follows; // ends when something else takes over the element's changes
    };
    Row take(const std::shared_ptr<DataContext>& item, const std::string& prefab);
    void follow(Row& row);
    std::vector<Row> rows;
};

class BindList : public RowsBinding {
public:
    static void describe(Description<BindList>& d);
    std::string itemPrefab;
    std::string orderBy, thenBy; // values of the elements, numbers or texts; empty: the list's own order
    bool sortAsc = true, thenAsc = true;

protected:
    void sort(Items& items) const override;
    const std::string* prefabOf(const DataContext&) const override { return &itemPrefab; }
};

struct KeyValuePrefab {
    std::string key, prefab;
};
class MultiPrefabBindList : public RowsBinding { // each element names its kind of row
public:
    static void describe(Description<MultiPrefabBindList>& d);
    std::string itemTypeKey;
    std::vector<KeyValuePrefab> itemPrefabs;

protected:
    const std::string* prefabOf(const DataContext& item) const override;
};
