/*
 * Makes 300 players out of first and last names in ten scripts and lets a view search them by name
 * and lowest level. The component puts them into the root context once, and from then on the list
 * itself stays as it is. When a view changes one of the two search fields, the context reports it,
 * and the search goes through the whole list, marks who fits and sets the number found.
 */
#include "app/gallery/player_gallery.h"

#include "core/session.h"
#include "engine/resources.h"
#include "engine/templates.h"
#include "engine/text.h"
#include "ui/binding/data_bind_context.h"

#include <cstdlib>

namespace {

constexpr int PORTRAITS = 4, MOST_POINTS = 50;
constexpr int CHAMPIONS = 7; // every seventh player shows what was won
// Each first name of a row is paired with each last name of the same row, which makes 6 * 5 = 30
// players.
struct Names {
    const char *first[6], *last[5], *between;
};
constexpr Names NAMES[] = {
    // ten scripts
    {{"Łucja", "Zoë", "Đorđe", "Ann", "Søren", "Iñaki"}, {"Żak", "O’Neill", "Çelik", "Müller", "Nováková"}, " "},
    {{"Αθηνά", "Νίκος", "Ελένη", "Γιώργος", "Σοφία", "Πέτρος"}, {"Παππάς", "Ρήγα", "Δήμου", "Κώστας", "Λάμπρου"}, " "},
    {{"Юлия", "Иван", "Жанна", "Богдан", "Мія", "Їжак"}, {"Щукин", "Ґалаґан", "Петрова", "Коваль", "Ђурић"}, " "},
    {{"Անի", "Արամ", "Նարե", "Դավիթ", "Մարիամ", "Տիգրան"}, {"Սարգսյան", "Հակոբյան", "Գևորգյան", "Պետրոսյան", "Մելքոնյան"}, " "},
    {{"ნინო", "გიორგი", "მარიამ", "ლუკა", "თამარ", "დავით"}, {"ბერიძე", "კაპანაძე", "ლომიძე", "გელაშვილი", "ჯაფარიძე"}, " "},
    {{"נועה", "איתן", "תמר", "יוסי", "מאיה", "דוד"}, {"כהן", "לוי", "מזרחי", "פרץ", "שלום"}, " "},
    {{"ليلى", "محمد", "فاطمة", "عمر", "نور", "سلمى"}, {"حداد", "الشامي", "خليل", "منصور", "العلي"}, " "},
    {{"小明", "丽华", "伟", "芳", "雪梅", "志强"}, {"王", "李", "张", "刘", "陳"}, ""},
    {{"さくら", "ハルト", "ゆい", "レン", "あおい", "ソラ"}, {"たなか", "さとう", "スズキ", "やまだ", "キムラ"}, " "},
    {{"민준", "서연", "지우", "하은", "도윤", "수아"}, {"김", "이", "박", "최", "정"}, ""},
};

class Player : public DataContext {
public:
    Bindable<std::string> name{*this, "name"}, kind{*this, "kind"};
    Bindable<int> level{*this, "level"};
    Bindable<double> progress{*this, "progress"};
    Bindable<bool> isFound{*this, "isFound"};
};

class Players : public DataContext {
public:
    Players() {
        std::vector<ObservableList::Item> all;
        // The scripts change fastest, so ten players in a row come from ten scripts. The bounds 5
        // and 6 must match the arrays in Names.
        for (int last = 0; last < 5; ++last)
            for (int first = 0; first < 6; ++first)
                for (const Names& names : NAMES) {
                    // An empty between has the closing zero as its first character. The family
                    // name then goes first, with no gap: 王 and 小明 would become 王小明.
                    const bool isFamilyFirst = *names.between == 0; // and written in one word
                    const char *own = names.first[first], *family = names.last[last];
                    all.push_back(player(isFamilyFirst ? concat(family, own) : concat(own, names.between, family),
                                         static_cast<int>(all.size())));
                }
        list->AddRange(all);
        set("list", list);
        set("search", std::string());
        set("fromLevel", std::string());
        // Added after both fields have their first values, so setting those starts no search; the
        // call below does the first one. The test of the name also keeps found, which search sets
        // in this same context, from starting another.
        contextChanged.add(this, [this](const std::string& changed) {
            if (changed == "search" || changed == "fromLevel") search();
        });
        search();
    }

private:
    static std::shared_ptr<Player> player(std::string name, int place) {
        const auto made = std::make_shared<Player>();
        made->name = std::move(name);
        // Places 0, 7, 14 and so on leave no remainder and become champions.
        made->kind = place % CHAMPIONS ? "player" : "champion";
        // Falls from 2000 at place 0 to 206 at place 299, so the list is in order of level.
        made->level = 2000 - place * 6;
        // Whole numbers until the division: place 4 gives 68 % 50 = 18 and so 0.36. The highest is
        // 0.98.
        made->progress = place * 17 % MOST_POINTS / static_cast<double>(MOST_POINTS);
        made->set("portrait", resources::picture(concat("View/Textures/UI/player_", place % PORTRAITS + 1)));
        return made;
    }
    void search() {
        const std::string wanted = lowerCase(*get<std::string>("search"));
        // Text that doesn't begin with a number counts as 0, which lets all these levels through.
        const int fromLevel = std::atoi(get<std::string>("fromLevel")->c_str());
        int found = 0;
        for (const auto& item : *list) {
            Player& player = static_cast<Player&>(*item);
            const bool fits = player.level >= fromLevel && lowerCase(player.name).find(wanted) != std::string::npos;
            // Written only when it changes, so a search touches no player whose state stays the
            // same.
            if (fits != player.isFound) player.isFound = fits;
            found += fits;
        }
        set("found", found);
    }
    const std::shared_ptr<ObservableList> list = std::make_shared<ObservableList>();
};

}

void PlayerGallery::describe(Description<PlayerGallery>& d) { d.fields<&PlayerGallery::uiRoot>(); }

void PlayerGallery::started() {
    DataBindContext& model = service<IModel>().getRootContext();
    model.setUIRoot(uiRoot.get());
    model.set("players", std::make_shared<Players>());
}
