/*
 * Carries values and commands from a DataContext into single widgets, and typed text back. Bind
 * gets the node that holds the value and the full path that changed; as a rule it looks up the
 * last key there and does nothing if the value is of another kind. The bindings that keep a
 * Listener remove their former handler first, so that Bind can run any number of times.
 */
#include "ui/binding/bindings.h"

#include "engine/culture.h"
#include "engine/services.h"
#include "engine/templates.h"
#include "engine/text.h"

#include <algorithm>

// Texts

void BindText::describe(Description<BindText>& d) { d.needs<Text>().fields<&BindText::markup>(); }

// Splits the Text's own words once, before Bind overwrites them. "{{wallet.coins:N0}} coins"
// becomes a placeholder with path "wallet.coins" and format "N0", then the plain part " coins". It
// runs on first need, as isBoundTo can be asked before created.
void BindText::readTemplate() const {
    if (!parts.empty()) return;
    const std::string_view all = get<Text>()->text;
    std::size_t done = 0;
    for (std::size_t open = all.find("{{"); open != std::string_view::npos; open = all.find("{{", open)) {
        const std::size_t close = all.find('}', open);
        // Braces that aren't closed by "}}" stay plain text: done doesn't move, and the search
        // goes on one character further. Without any '}' the min keeps substr within the text.
        if (all.substr(std::min(close, all.size()), 2) != "}}") {
            ++open;
            continue;
        }
        const std::string_view inner = all.substr(open + 2, close - open - 2);
        const std::size_t colon = std::min(inner.find(':'), inner.size());
        // Without a colon, colon + 1 would lie past the end, where substr throws; the min makes
        // the format empty instead.
        const std::string_view format = inner.substr(std::min(colon + 1, inner.size()));
        // A format with a second colon is dropped: "{{a:b:c}}" shows a without any format.
        parts.push_back({std::string(all.substr(done, open - done)), std::string(inner.substr(0, colon)),
                         std::string(format.find(':') == std::string_view::npos ? format : ""), true});
        done = open = close + 2;
    }
    // Added even when it is empty, so parts is never empty after the first reading and the
    // template isn't read again from a text already filled in.
    parts.push_back({std::string(all.substr(done)), {}, {}, false});
}

// Bind may have run before this; then isShown keeps its result from being cleared.
void BindText::created() {
    readTemplate();
    if (!isShown) get<Text>()->text.clear(); // nobody sees braces
}

bool BindText::isBoundTo(std::string_view path) const {
    readTemplate();
    return std::ranges::any_of(parts, [=](const Part& part) { return part.isPlaceholder && part.path == path; });
}

// A change of one value builds the whole text anew, reading the other placeholders from the same
// node.
void BindText::Bind(DataContext& node, std::string_view path) {
    if (!isBoundTo(path)) return;
    std::string shown;
    for (const Part& part : parts) {
        shown += part.text;
        if (!part.isPlaceholder) continue;
        const Value& value = node[lastKey(part.path)];
        const auto* whole = std::get_if<int>(&value);
        const auto* number = std::get_if<double>(&value);
        // Index 0 means that nothing is stored under the key. A format counts only for numbers;
        // other values go in as they are, with their tags made plain if the Text has markup and
        // this binding doesn't allow it.
        if (value.index() == 0)
            shown += "binding error";
        else if (!part.format.empty() && (whole || number))
            shown += formatNumber(whole ? *whole : *number, part.format);
        else
            shown += get<Text>()->markup && !markup ? Text::plain(textOf(value)) : textOf(value);
    }
    get<Text>()->text = std::move(shown);
    isShown = true;
}

// Values

void KeyBinding::describe(Description<KeyBinding>& d) { d.fields<&KeyBinding::key>(); }
void BindVisible::describe(Description<BindVisible>& d) { d.is<KeyBinding>().fields<&BindVisible::invert>(); }
void BindButtonInteractible::describe(Description<BindButtonInteractible>& d) {
    d.is<KeyBinding>().fields<&BindButtonInteractible::invert>();
}
// Bind uses the Sprite without checking for it, so it depends on this needs.
void BindFilled::describe(Description<BindFilled>& d) { d.is<KeyBinding>().needs<Sprite>(); }
void BindTabs::describe(Description<BindTabs>& d) { d.is<KeyBinding>().fields<&BindTabs::tabs>(); }
void BindImage::describe(Description<BindImage>& d) { d.is<KeyBinding>().needs<Sprite>(); }
void BindIcon::describe(Description<BindIcon>& d) { d.is<KeyBinding>().fields<&BindIcon::icons>(); }
void BindColor::describe(Description<BindColor>& d) { d.is<KeyBinding>().fields<&BindColor::graphic>(); }

// The flag is turned round by invert: true with invert set hides the object.
void BindVisible::Bind(DataContext& node, std::string_view path) {
    if (const auto* flag = node.get<bool>(lastKey(path))) object().setActive(*flag != invert);
}

void BindButtonInteractible::Bind(DataContext& node, std::string_view path) {
    const auto* flag = node.get<bool>(lastKey(path));
    auto* button = get<Button>();
    if (flag && button) button->usable = *flag != invert;
}

// With three tabs, 0 to 2 are valid. Any other number is logged and hides all of them, while a
// value that isn't a whole number changes nothing.
void BindTabs::Bind(DataContext& node, std::string_view path) {
    const auto* chosen = node.get<int>(lastKey(path));
    if (!chosen) return;
    const bool isKnown = *chosen >= 0 && *chosen < std::ssize(tabs);
    if (!isKnown) engine().log.error(concat("[BindTabs] binding error. Incorrect index ", *chosen));
    const Ref<Object> shown = isKnown ? tabs[static_cast<std::size_t>(*chosen)] : nullptr;
    // Compared by object, so one that is listed under two numbers isn't switched off and on again.
    for (const Ref<Object>& tab : tabs)
        if (tab && tab != shown) tab->setActive(false);
    if (shown) shown->setActive(true); // one that was open already isn't disturbed
}

void BindImage::Bind(DataContext& node, std::string_view path) {
    const auto* picture = node.get<const Picture*>(lastKey(path));
    auto* image = get<Sprite>();
    if (picture && image) image->picture = *picture;
}

// Takes whole numbers too, so a stored 1 fills it just as 1.0 does. The number isn't clamped here.
void BindFilled::Bind(DataContext& node, std::string_view path) {
    const Value& value = node[lastKey(path)];
    const auto* whole = std::get_if<int>(&value);
    const auto* share = std::get_if<double>(&value);
    if (whole || share) get<Sprite>()->filled = static_cast<float>(whole ? *whole : *share);
}

void BindIcon::Bind(DataContext& node, std::string_view path) {
    const auto* chosen = node.get<int>(lastKey(path));
    if (!chosen) return;
    // Every child goes, whoever made it, so this object should hold nothing but the icon. It
    // happens before the range check: a wrong number leaves the object empty.
    for (Object* icon : object().children()) icon->destroy();
    if (*chosen < 0 || *chosen >= std::ssize(icons))
        return engine().log.error(concat("BindIcon binding error : index ", *chosen));
    if (Object* icon = instantiate(icons[static_cast<std::size_t>(*chosen)], &object())) icon->setLocalScale({1, 1, 1});
}

void BindColor::Bind(DataContext& node, std::string_view) {
    const auto* colour = node.get<Colour>(key);
    Graphic* coloured = graphic ? graphic.get() : get<Graphic>();
    if (colour && coloured) coloured->colour = *colour;
}

// Storing the same text again is told again and so sets the trigger again, as does a notifyAll.
void BindAnimatorTrigger::Bind(DataContext& node, std::string_view path) {
    const auto* trigger = node.get<std::string>(lastKey(path));
    auto* animator = get<Animator>();
    if (trigger && animator) animator->setTrigger(*trigger);
}

void BindInputField::Bind(DataContext& node, std::string_view path) {
    const std::string name(lastKey(path));
    auto* field = get<InputField>();
    if (!node.ContainsKey(name)) return engine().log.error(concat("BindInputField binding error : ", path));
    if (!field) return;
    // Removed before the text is assigned and added again after it, so that the node's own value
    // isn't written back to it.
    field->changed.remove(listener);
    field->text = textOf(node[name]);
    // What is typed is stored as a text, even where a number stood before: 5 becomes "5", which
    // get<int> no longer finds.
    listener = field->changed.add(&node, [&node, name](std::string text) { node.set(name, std::move(text)); });
}

// Commands

void BindButtonClick::Bind(DataContext& node, std::string_view path) {
    const auto command = node.getCommandByName(lastKey(path));
    if (!command) return engine().log.error(concat("Button binding error : ", path));
    auto* button = get<Button>();
    if (!button) return;
    // Without this, a click would run the command once for each Bind so far. If the command isn't
    // found, the earlier listener stays.
    button->clicked.remove(listener);
    listener = button->clicked.add([command] { command->execute({}); });
}

void BindToggle::Bind(DataContext& node, std::string_view) {
    const auto* callback = node.get<BindCommandDelegate>(key);
    if (!callback) return engine().log.error(concat("Toggle binding error : ", key));
    // The delegate gets the state as a bool inside its std::any.
    if (auto* toggle = get<Toggle>()) toggle->changed.add([call = *callback](bool isOn) { call(isOn); });
}

void BindToggleClick::describe(Description<BindToggleClick>& d) {
    d.fields<&BindToggleClick::commandNameTrue, &BindToggleClick::commandNameFalse>();
}

// Not an else: both names may be the same, and then one command runs for either state.
void BindToggleClick::Bind(DataContext& node, std::string_view path) {
    if (path == commandNameTrue) bind(node, path, true, onTrue);
    if (path == commandNameFalse) bind(node, path, false, onFalse);
}

void BindToggleClick::bind(DataContext& node, std::string_view path, bool state, Listener& listener) {
    const auto command = node.getCommandByName(lastKey(path));
    if (!command) return engine().log.error(concat("Toggle binding error : ", path));
    auto* toggle = get<Toggle>();
    if (!toggle) return;
    toggle->changed.remove(listener);
    // Both listeners hear each change. On switching on, the one with state true runs its command
    // and the other does nothing.
    listener = toggle->changed.add([command, state](bool isOn) {
        if (isOn == state) command->execute(isOn);
    });
}
