/*
 * Links the one data tree to the widgets of the current scene. Bindings enter a common list when
 * they are constructed; a change anywhere in the tree arrives in bindChanged, which picks those
 * below the UI root that follow the path and hands them the node. Setting the UI root tells
 * nothing by itself, so notifyAll has to follow to fill the widgets.
 */
#include "ui/binding/data_bind_context.h"

#include "engine/services.h"
#include "engine/templates.h"
#include "engine/text.h"

namespace {

std::list<IBindable*>& allBindings() { // in the order of their creation
    static std::list<IBindable*> all;
    return all;
}

bool isIn(const Object* object, const Object& root) {
    while (object && object != &root) object = object->parent();
    return object;
}

}

IBindable::IBindable() : place(allBindings().insert(allBindings().end(), this)) {}
IBindable::~IBindable() { allBindings().erase(place); }

// The tree is made on the first set; reading never creates it.
DataContext& DataBindContext::root() {
    if (!m_rootContext) {
        m_rootContext = std::make_shared<DataContext>();
        m_rootContext->contextChanged.add(this, &DataBindContext::bindChanged);
    }
    return *m_rootContext;
}

const Value& DataBindContext::operator[](std::string_view key) const {
    static const DataContext NOTHING;
    return m_rootContext ? (*m_rootContext)[key] : NOTHING[key];
}

// A path that leads nowhere gives the deepest context reached, not null; null means only that
// there is no tree yet.
std::shared_ptr<DataContext> DataBindContext::find(std::string_view path) const {
    return m_rootContext ? m_rootContext->getContextByPath(path).shared_from_this() : nullptr;
}

void DataBindContext::runCommmand(std::string_view path, const std::any& argument) {
    const auto node = find(path);
    const auto command = node ? node->getCommandByName(lastKey(path)) : nullptr;
    if (!command) return engine().log.error(concat("Command not found : ", path));
    command->execute(argument);
}

void DataBindContext::setUIRoot(Object* root) {
    if (!root) return engine().log.error("[DataBindContext] root gameObject to find bindings is null");
    m_rootToFindBindings = root;
}

void DataBindContext::notifyAll() {
    if (m_rootContext) m_rootContext->notifyAll();
}

void DataBindContext::bindChanged(const std::string& path) {
    if (!m_rootToFindBindings || !m_rootContext) return;
    std::vector<Ref<IBindable>> bound; // rows of lists come and go meanwhile
    for (IBindable* binding : allBindings())
        if (binding->isBoundTo(path) && isIn(&binding->object(), *m_rootToFindBindings)) bound.push_back(binding);
    // Can't be null, as the tree exists here. The shared pointer keeps the node alive even if a
    // binding replaces it in the tree.
    const auto node = find(path);
    for (const Ref<IBindable>& binding : bound)
        if (binding) binding->Bind(*node, path);
}

void GameModel::describe(Description<GameModel>& d) { d.needs<DataBindContext>(); }
