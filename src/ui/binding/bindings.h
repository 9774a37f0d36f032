// Ties single widgets to the data behind the screens. A template names the path: "BindVisible": { "key": "wallet.isOpen" }.
// What is not there, or of another kind, leaves the widget as it is.
#pragma once

#include "engine/widgets.h"
#include "ui/binding/data_bind_context.h"

// All values in one text belong to one context: "{{wallet.coins}}" can't stand beside "{{lives.count}}".
class BindText : public IBindable { // its Text says "{{wallet.coins}} coins", or "{{wallet.coins:N0}}" (see formatNumber)
public:
    static void describe(Description<BindText>& d);
    bool markup = false; // the values may hold tags too; else only the template's own ones count, if its Text has markup
    bool isBoundTo(std::string_view path) const override;
    void Bind(DataContext& node, std::string_view path) override;

protected:
    void created() override;

private:
    void readTemplate() const;
    struct Part { // a piece of plain text, and what follows it
        std::string text, path, format;
        bool isPlaceholder = false;
    };
    mutable std::vector<Part> parts;
    bool isShown = false;
};

class KeyBinding : public IBindable { // follows one path
public:
    static void describe(Description<KeyBinding>& d);
    std::string key;
    bool isBoundTo(std::string_view path) const override { return path == key; }
};

class BindVisible : public KeyBinding { // a flag
public:
    static void describe(Description<BindVisible>& d);
    bool invert = false;
    void Bind(DataContext& node, std::string_view path) override;
};
class BindButtonInteractible : public KeyBinding { // a flag
public:
    static void describe(Description<BindButtonInteractible>& d);
    bool invert = false;
    void Bind(DataContext& node, std::string_view path) override;
};
class BindTabs : public KeyBinding { // a number: which of the objects is shown
public:
    static void describe(Description<BindTabs>& d);
    std::vector<Ref<Object>> tabs;
    void Bind(DataContext& node, std::string_view path) override;
};
class BindImage : public KeyBinding { // a picture
public:
    static void describe(Description<BindImage>& d);
    void Bind(DataContext& node, std::string_view path) override;
};
class BindFilled : public KeyBinding { // a number from 0 to 1: how far its Sprite is filled
public:
    static void describe(Description<BindFilled>& d);
    void Bind(DataContext& node, std::string_view path) override;
};
class BindIcon : public KeyBinding { // a number: which of the templates stands in this object
public:
    static void describe(Description<BindIcon>& d);
    std::vector<std::string> icons;
    void Bind(DataContext& node, std::string_view path) override;
};
class BindColor : public KeyBinding { // a colour
public:
    static void describe(Description<BindColor>& d);
    Ref<Graphic> graphic; // none: the one on this object
    void Bind(DataContext& node, std::string_view path) override;
};
class BindAnimatorTrigger : public KeyBinding { // a text: the trigger that is set
public:
    void Bind(DataContext& node, std::string_view path) override;
};
class BindInputField : public KeyBinding { // a text, in both directions
public:
    void Bind(DataContext& node, std::string_view path) override;

private:
    Listener listener;
};

class BindButtonClick : public KeyBinding { // a command
public:
    void Bind(DataContext& node, std::string_view path) override;

private:
    Listener listener;
};
class BindToggle : public KeyBinding { // a BindCommandDelegate, called with the new state; earlier ones stay
public:
    void Bind(DataContext& node, std::string_view path) override;
};
class BindToggleClick : public IBindable { // two commands: for switching on and off
public:
    static void describe(Description<BindToggleClick>& d);
    std::string commandNameTrue, commandNameFalse;
    bool isBoundTo(std::string_view path) const override { return path == commandNameTrue || path == commandNameFalse; }
    void Bind(DataContext& node, std::string_view path) override;

private:
    void bind(DataContext& node, std::string_view path, bool state, Listener& listener);
    Listener onTrue, onFalse;
};
