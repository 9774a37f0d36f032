/*
 * Feeds a scene's data model with a tea party: single values, a list of guests and the commands
 * that change them. Once the component has started, a coroutine puts the party into the root
 * context, adds one more guest after two seconds and then pours for one guest each second, in
 * turn, without end. The commands for inviting and pouring use the same two methods as the
 * coroutine, so the totals stay in step with the list.
 */
#include "app/gallery/bound_gallery.h"

#include "core/session.h"
#include "engine/resources.h"
#include "engine/templates.h"
#include "engine/text.h"
#include "ui/binding/data_bind_context.h"

#include <algorithm>

namespace {

constexpr const char *FIRST_GUESTS[] = {"Nora", "Emil", "Ada", "Theo"}, *LATE_GUEST = "Zo\u00eb";
constexpr double SEATS = 12;
constexpr Colour LIT{1, .89f, .33f}, DARK{.35f, .35f, .5f};
enum Order { BY_CUPS, BY_NAME }; // the tabs

class Guest : public DataContext {
public:
    Bindable<std::string> name{*this, "name"};
    Bindable<int> cups{*this, "cups"};
    Bindable<int> drink{*this, "drink"}; // coffee or tea
};

class Party : public DataContext {
public:
    Bindable<std::string> newGuest{*this, "newGuest"}, cheer{*this, "cheer"};
    Bindable<int> cups{*this, "cups"}, tab{*this, "tab"};
    Bindable<double> share{*this, "share"}, seatsTaken{*this, "seatsTaken"};
    Bindable<bool> isOpen{*this, "isOpen"};
    const std::shared_ptr<ObservableList> guests = std::make_shared<ObservableList>();

    Party() {
        for (const char* name : FIRST_GUESTS) invite(name);
        tab = BY_CUPS;
        isOpen = true;
        set("guests", guests);
        set("showByCups", command([this] { tab = BY_CUPS; }));
        set("showByName", command([this] { tab = BY_NAME; }));
        set("openDoor", command([this] { isOpen = true; }));
        set("closeDoor", command([this] { isOpen = false; }));
        set("invite", command([this] { invite(*get<std::string>("newGuest")); }));
    }

    void invite(const std::string& name) {
        const auto guest = std::make_shared<Guest>();
        guest->name = name;
        guest->cups = 0;
        // Counted before the guest joins, so the drinks alternate 0, 1, 0, 1 and the portraits run
        // from 1 to 4 and begin again with the fifth guest.
        guest->drink = guests->Count() % 2;
        guest->set("portrait", resources::picture(concat("View/Textures/UI/player_", guests->Count() % 4 + 1)));
        // The guest keeps this command itself, so it holds a plain pointer: a shared one would
        // keep the guest alive for ever.
        guest->set("pour", command([this, guest = guest.get()] { pour(*guest); }));
        guests->Add(guest);
        // Three guests give 0.25; from the twelfth on it stays at 1.
        seatsTaken = std::min(1., guests->Count() / SEATS);
        newGuest = "Guest " + std::to_string(guests->Count() + 1);
        // Has to follow Add, as pour divides by the number of guests. The first four get 3, 6, 9 %
        // 7 = 2 and 12 % 7 = 5 cups.
        pour(*guest, guests->Count() * 3 % 7);
    }

    void pour(Guest& guest, int more = 1) {
        guest.cups = guest.cups + more;
        cups = cups + more;
        // The average per guest: 16 cups among the first four make 4. The cast keeps the fraction.
        share = static_cast<double>(cups) / guests->Count();
        cheer = "Change";
    }
};

}

void BoundGallery::describe(Description<BoundGallery>& d) { d.fields<&BoundGallery::uiRoot>(); }

void BoundGallery::started() { start(holdParty()); }

Routine BoundGallery::holdParty() {
    DataBindContext& model = service<IModel>().getRootContext();
    const auto party = std::make_shared<Party>();
    model.setUIRoot(uiRoot.get());
    model.set("lamp", LIT);
    model.set("onLamp",
              BindCommandDelegate([&model](const std::any& isOn) { model.set("lamp", std::any_cast<bool>(isOn) ? LIT : DARK); }));
    model.set("party", party);

    co_await seconds(2);
    party->invite(LATE_GUEST);
    for (int turn = 0;; ++turn) {
        co_await seconds(1);
        // The count is taken anew each turn, so guests invited meanwhile get their cup too.
        party->pour(static_cast<Guest&>(*party->guests->at(turn % party->guests->Count())));
    }
}
