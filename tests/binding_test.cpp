// Widgets that follow the data behind the screens.
#include "app/registration.h"
#include "data_files.h"
#include "engine/culture.h"
#include "engine/templates.h"
#include "ui/binding/bind_list.h"

#include <gtest/gtest.h>

namespace {

using Lines = std::vector<std::string>;

class BindingTest : public DataFileTest {
protected:
    BindingTest() {
        registerUiBinding();
        model = &Object::create("Session").add<GameModel>().getRootContext();
    }
    Object& screen(const std::string& json) {
        static int count = 0; // a template is read once
        const std::string path = "Prefabs/T/Screen" + std::to_string(++count);
        file(path, json);
        Object& root = *instantiate(path);
        model->setUIRoot(&root);
        model->notifyAll();
        return root;
    }
    static std::string text(const Object& in, std::string_view name) {
        for (const Text* text : in.findAll<Text>())
            if (text->object().name() == name) return text->text;
        return "there is no " + std::string(name);
    }
    static Lines texts(const Object& in) {
        Lines all;
        for (const Object* row : in.children())
            if (!row->isDoomed()) all.push_back(row->find<Text>()->text);
        return all;
    }
    static std::shared_ptr<DataContext> item(int number, const std::string& name = {}) {
        auto made = std::make_shared<DataContext>();
        made->set("number", number);
        made->set("name", name);
        return made;
    }
    DataBindContext* model;
};

}

TEST(DataContext, TellsOfChangesBelowItByTheirPath) {
    DataContext root;
    Lines heard;
    root.contextChanged.add([&](const std::string& path) { heard.push_back(path); });
    const auto take = [&] { return std::exchange(heard, {}); };

    const auto nested = std::make_shared<DataContext>(), deep = std::make_shared<DataContext>();
    nested->set("value", 1);
    deep->set("value2", 2);
    nested->set("deepNested", deep);
    root.set("nested", nested);
    EXPECT_EQ(take(), (Lines{"nested.value", "nested.deepNested.value2", "nested.deepNested", "nested"}));
    deep->set("value2", 8);
    EXPECT_EQ(take(), Lines{"nested.deepNested.value2"});

    const auto list = std::make_shared<ObservableList>();
    root.set("Items", list);
    take();
    list->Add(std::make_shared<DataContext>());
    EXPECT_EQ(take(), (Lines{"Items.Count", "Items.isEmpty", "Items"}));
    EXPECT_EQ(*list->get<int>("Count"), 1);
    EXPECT_THROW(list->RemoveRange(0, 2), std::logic_error);
    EXPECT_EQ(list->Count(), 1);

    root.set("value", "text");
    take();
    root.set("value", Value{});
    EXPECT_EQ(take(), Lines{});
    EXPECT_EQ(*root.get<std::string>("value"), "text");
    EXPECT_EQ(&root.getContextByPath("nested.value.more"), nested.get());
    EXPECT_EQ(&root.getContextByPath(""), &root);
}

TEST_F(BindingTest, NothingIsThereBeforeTheFirstValue) {
    Object& root = screen(R"({ "children": [ { "name": "Coins", "Text": { "text": "{{coins}}" }, "BindText": {} } ] })");
    model->bindChanged("coins");
    model->runCommmand("buy");
    EXPECT_TRUE(app.log.has("Command not found : buy"));
    EXPECT_FALSE(model->containsKey("coins") || model->getContext<DataContext>("wallet"));

    model->setUIRoot(nullptr);
    EXPECT_TRUE(app.log.has("[DataBindContext] root gameObject to find bindings is null"));
    model->set("coins", 5);
    EXPECT_EQ(text(root, "Coins"), "5") << "the screen is still the old one";
}

TEST_F(BindingTest, TextsFollowTheirValues) {
    struct Wallet : DataContext {
        Bindable<int> coins{*this, "coins"};
        Bindable<double> share{*this, "share"};
    };
    const auto wallet = std::make_shared<Wallet>();
    Object& root = screen(R"({ "children": [
        { "name": "Coins", "Text": { "text": "{{wallet.coins}} of {{wallet.max}} {coins}" }, "BindText": {} },
        { "name": "Hidden", "active": false, "Text": { "text": "{{wallet.coins:N0}}, {{wallet.share:0.0}}, {{wallet.coins:a:b}}" }, "BindText": {} },
        { "name": "Other", "Text": { "text": "{{coins}}" }, "BindText": {} },
        { "name": "Owner", "Text": { "text": "<b>{{wallet.owner}}</b>", "markup": true }, "BindText": {} },
        { "name": "Filled", "Sprite": {}, "BindFilled": { "key": "wallet.share" } } ] })");
    EXPECT_EQ(text(root, "Coins"), "") << "nobody sees braces";
    wallet->coins = 12345;
    wallet->share = 0.25;
    model->set("wallet", wallet);
    EXPECT_EQ(text(root, "Coins"), "12345 of binding error {coins}");
    wallet->set("max", 7);
    EXPECT_EQ(text(root, "Coins"), "12345 of 7 {coins}");
    EXPECT_EQ(text(root, "Other"), "");
    wallet->set("owner", "<size=300>Ann");
    EXPECT_EQ(text(root, "Owner"), "<b></>size=300>Ann</b>") << "only the template's own tags count";
    EXPECT_FLOAT_EQ(root.find<Sprite>()->filled, .25f);
    root.children().at(1)->setActive(true);
    EXPECT_EQ(text(root, "Hidden"), "12,345, 0.3, 12345");
}

TEST_F(BindingTest, WidgetsFollowTheirValues) {
    Object& root = screen(R"({ "children": [
        { "name": "Visible", "BindVisible": { "key": "isOpen", "invert": true } },
        { "name": "Button", "Button": {}, "BindButtonInteractible": { "key": "isOpen" }, "BindButtonClick": { "key": "buy" } },
        { "name": "Tabs", "BindTabs": { "key": "tab", "tabs": ["A", "B"] }, "children": [ { "name": "A" }, { "name": "B" } ] },
        { "name": "Field", "InputField": {}, "BindInputField": { "key": "name" } },
        { "name": "Echo", "Text": { "text": "Hello {{name}}" }, "BindText": {} },
        { "name": "Switch", "Toggle": {}, "BindToggle": { "key": "onSwitch" }, "BindToggleClick": { "commandNameTrue": "on", "commandNameFalse": "off" } } ] })");
    Lines heard;
    model->set("isOpen", false);
    model->set("tab", 1);
    model->set("name", "Ann");
    model->set("buy", command([&] { heard.push_back("old"); }));
    model->set("buy", command([&] { heard.push_back("bought"); }));
    model->set("on", command([&] { heard.push_back("on"); }));
    model->set("off", command([&](const std::any& state) { heard.push_back(std::any_cast<bool>(state) ? "?" : "off"); }));
    model->set("onSwitch",
               BindCommandDelegate([&](const std::any& state) { heard.push_back(std::any_cast<bool>(state) ? "1" : "0"); }));

    const auto& widgets = root.children();
    EXPECT_TRUE(widgets.at(0)->isActive());
    EXPECT_FALSE(widgets.at(1)->get<Button>()->usable);
    model->set("isOpen", true);
    EXPECT_FALSE(widgets.at(0)->isActive());
    model->set("isOpen", false);
    EXPECT_TRUE(widgets.at(0)->isActive()) << "what is hidden still listens";
    widgets.at(1)->get<Button>()->clicked();

    const auto& tabs = widgets.at(2)->children();
    EXPECT_TRUE(!tabs.at(0)->isActive() && tabs.at(1)->isActive());
    model->set("tab", 2);
    EXPECT_FALSE(tabs.at(1)->isActive());
    EXPECT_TRUE(app.log.has("[BindTabs] binding error. Incorrect index 2"));

    auto& field = *widgets.at(3)->get<InputField>();
    EXPECT_EQ(field.text, "Ann");
    field.changed("Anna");
    EXPECT_EQ(text(root, "Echo"), "Hello Anna");

    auto& toggle = *widgets.at(5)->get<Toggle>();
    toggle.changed(true);
    toggle.changed(false);
    EXPECT_EQ(heard, (Lines{"bought", "on", "1", "off", "0"}));

    heard.clear();
    model->runCommmand("buy");
    model->runCommmand("shop.buy.it");
    EXPECT_EQ(heard, Lines{"bought"});
    EXPECT_TRUE(app.log.has("Command not found : shop.buy.it"));
}

TEST_F(BindingTest, AHiddenListIsReadyWhenItOpens) {
    file("Prefabs/T/Row", R"({ "Text": { "text": "{{number}}" }, "BindText": {} })");
    const auto list = std::make_shared<ObservableList>();
    const auto middle = item(1);
    list->AddRange({item(3), middle, item(2)});
    model->set("items", list);
    Object& root = screen(R"({ "children": [ { "name": "Tab", "active": false, "children": [
        { "name": "List", "BindList": { "key": "items", "itemPrefab": "Prefabs/T/Row", "orderBy": "number", "sortAsc": false } } ] } ] })");
    Object& rows = root.find<BindList>()->object();
    root.children().front()->setActive(true);
    EXPECT_EQ(texts(rows), (Lines{"3", "2", "1"}));
    app.step(.1f);

    const auto before = rows.children();
    middle->set("number", 9);
    EXPECT_EQ(texts(rows), (Lines{"3", "2", "9"}));
    EXPECT_EQ(rows.children(), before) << "a changed value makes no new rows";
    list->Add(item(5));
    EXPECT_EQ(texts(rows), (Lines{"9", "5", "3", "2"}));
    app.step(.1f);
    EXPECT_EQ(rows.children().size(), 4u);
    EXPECT_EQ(rows.children()[0], before[2]) << "a row stays with its element";
    list->Remove(middle);
    middle->set("number", 4);
    EXPECT_EQ(texts(rows), (Lines{"5", "3", "2"}));
    list->Clear();
    EXPECT_EQ(texts(rows), Lines{});
}

TEST_F(BindingTest, ListsAreSortedByTwoValues) {
    file("Prefabs/T/NamedRow", R"({ "Text": { "text": "{{name}}{{number}}" }, "BindText": {} })");
    const auto list = std::make_shared<ObservableList>();
    list->AddRange({item(1, "b"), item(1, "\u00c4"), item(2, "b"), item(3, "a"), item(1, "b")});
    model->set("items", list);
    Object& root = screen(
        R"({ "BindList": { "key": "items", "itemPrefab": "Prefabs/T/NamedRow", "orderBy": "name", "thenBy": "number", "thenAsc": false } })");
    EXPECT_EQ(texts(root), (Lines{"a3", "\u00c41", "b2", "b1", "b1"}));
}

TEST_F(BindingTest, RowsOfSeveralKinds) {
    file("Prefabs/T/Big", R"({ "Text": { "text": "BIG {{number}}" }, "BindText": {} })");
    file("Prefabs/T/Small", R"({ "Text": { "text": "small {{number}}" }, "BindText": {} })");
    const auto list = std::make_shared<ObservableList>();
    list->AddRange({item(1, "small"), item(2, "?"), item(3, "big")});
    model->set("items", list);
    Object& root = screen(R"({ "MultiPrefabBindList": { "key": "items", "itemTypeKey": "name", "itemPrefabs": [
        { "key": "small", "prefab": "Prefabs/T/Small" }, { "key": "big", "prefab": "Prefabs/T/Big" } ] } })");
    EXPECT_EQ(texts(root), (Lines{"small 1", "BIG 3"}));
}

TEST_F(BindingTest, NumbersAreWrittenAsInThePlayersCountry) {
    const auto write = [&](const char* locale, double value, const char* format) {
        app.device.locale = locale;
        return formatNumber(value, format);
    };
    EXPECT_EQ(write("en_US", 1234567.891, "N2"), "1,234,567.89");
    EXPECT_EQ(write("de_DE", 1234567.891, "#,0.0#"), "1.234.567,89");
    EXPECT_EQ(write("fr_FR", 1234, "N0"), "1\u00a0234");
    EXPECT_EQ(write("en_US", 7, "000"), "007");
    EXPECT_EQ(write("en_US", 7, "D2"), "07");
    EXPECT_EQ(write("en_US", -0.04, "0.0"), "0.0");
    EXPECT_EQ(write("en_US", 12.5, "0.## %"), "12.5 %");
    app.device.locale = "de_DE";
    EXPECT_EQ(textOf(1234.25), "1234,25");
}
