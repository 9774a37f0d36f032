// Hands the changes of the data behind the screens to the widgets that show them, and runs its commands by name.
// There is one for the whole run, service<IModel>().getRootContext(); each scene names its own widgets to it.
#pragma once

#include "core/app_services.h"
#include "engine/object.h"
#include "ui/binding/data_context.h"

#include <list>

class IBindable : public Component { // ties a widget to the data; works while its object is inactive, too
public:
    IBindable();
    ~IBindable() override;
    virtual bool isBoundTo(std::string_view path) const = 0;
    virtual void Bind(DataContext& node, std::string_view path) = 0; // the node that holds the last key of the path

private:
    std::list<IBindable*>::iterator place; // among all of them: a long list's rows go at once
};

class DataBindContext : public Component {
public:
    template <class T> void set(std::string_view key, T&& value) { root().set(key, std::forward<T>(value)); }
    const Value& operator[](std::string_view key) const;
    bool containsKey(std::string_view key) const { return m_rootContext && m_rootContext->ContainsKey(key); }
    template <class T> std::shared_ptr<T> getContext(std::string_view path) const { // none where another kind is stored
        return std::dynamic_pointer_cast<T>(find(path));
    }
    void runCommmand(std::string_view path, const std::any& argument = {});

    void setUIRoot(Object* root); // its widgets follow the data from now on
    void notifyAll();             // brings them all up to date
    void bindChanged(const std::string& path);

private:
    DataContext& root();
    std::shared_ptr<DataContext> find(std::string_view path) const;
    std::shared_ptr<DataContext> m_rootContext;
    Ref<Object> m_rootToFindBindings;
};

class GameModel : public Component, public IModel {
public:
    static void describe(Description<GameModel>& d);
    DataBindContext& getRootContext() override { return *m_dataBindContext; }

protected:
    void created() override { m_dataBindContext = get<DataBindContext>(); }

private:
    DataBindContext* m_dataBindContext = nullptr;
};
